/*
 * Turns wishes such as a walk, a click or a flight into input for a ScriptedBody, which Seat adds
 * to the input's sources. Perform runs one routine at a time; an exception from a step ends it and
 * leaves its message in Failure. Aiming steps repeat a one-frame method such as TurnToward or
 * PointToward, which sends a correction and reports whether view, mouse or beam is there yet. A
 * correction shows its effect only once the body has been read again, so steps let frames pass
 * between sending and judging.
 */
#include "game/scripted/ScriptedPlayer.h"

#include <algorithm>
#include <stdexcept>

#include "engine/classes/Enumeration.h"
#include "engine/maths/Numbers.h"
#include "engine/objects/Create.h"
#include "engine/panels/Box.h"
#include "engine/panels/Panels.h"
#include "engine/panels/Press.h"
#include "engine/paths/Paths.h"
#include "engine/scenery/Camera.h"
#include "engine/scenery/GameScreen.h"
#include "engine/text/NumberText.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/movement/RigTravel.h"
#include "game/scripted/Leap.h"

namespace {

/// Less than a mouse needs for a degree, so that the view never swings past its goal.
constexpr float PixelsForDegree = 6;
/// In degrees.
constexpr float GoodAim = 0.3f;
constexpr float GoodAimInMetres = 0.1f;
/// Where an aiming right hand is, seen from the eyes toward its goal.
constexpr Vector3 AimingHand{0.15f, -0.2f, 0.4f};
/// What is nearer than this is pointed at from just before it.
constexpr float ArmsLength = 0.9f;
constexpr float BeforePanel = 0.25f;
/// What opens or swings in has come to rest after this.
constexpr float SettlingSeconds = 0.15f;

float PitchOf(Vector3 way) {
    return std::atan2(-way.y, way.Flat().Length()) * ToDegrees;
}

/// For a view that doesn't turn, as a mouse can't turn it then; else empty.
std::string AnyOpenMenu(ScriptedBody::Gear gear) {
    const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance;
    const bool isInTheWay = gear == ScriptedBody::Gear::Mouse && rig && rig->contextualUIOpen;
    return isInTheWay ? " The hand menu is open; \"menu\" puts it away." : "";
}

/// The first bend of the way that is not yet reached. One that is near counts as reached once nothing hides
/// the next: who turned sooner would walk into what the way leads around, step back, and turn again.
Vector3 NextCorner(Vector3 from, Vector3 to) {
    constexpr float Near = 0.8f, There = 0.25f;
    const std::vector<Vector3> corners = Paths::instance->Find(from, to).corners;
    // Beyond 0.8 m a bend is the goal, within 0.25 m it is passed, and in between it stays the
    // goal only while the ray to the next one is blocked. The last bend has no next, so from 0.8 m
    // on the walk heads for the end itself.
    for (std::size_t i = 0; i < corners.size(); ++i) {
        const float left = (corners[i] - from).Flat().Length();
        const bool hidesNext =
            left > There && i + 1 < corners.size() && Paths::instance->Ray(from, corners[i + 1]);
        if (left > Near || hidesNext)
            return corners[i];
    }
    return to;
}

/// As somebody finds it who reads what stands on it.
Key KeyOf(const Controls::Control& control) {
    for (const auto& [sign, key] : {std::pair{"mouse-left", Key::MouseLeft},
                                    {"mouse-right", Key::MouseRight},
                                    {"mouse-middle", Key::MouseMiddle},
                                    {"Esc", Key::Escape},
                                    {"Space", Key::Space},
                                    {"Shift", Key::LeftShift},
                                    {"Ctrl", Key::LeftControl}})
        if (control.icon == sign || control.name == LocalizationManager::GetText(sign))
            return key;
    if (int key = 0; EnumerationOf<Key>().Find(control.name, key))
        return Key(key);
    throw std::runtime_error("The scripted player does not find the control \"" + control.name +
                             control.icon + "\".");
}

}  // namespace

Ref<ScriptedPlayer> ScriptedPlayer::Seat(Gear gear, const std::string& controllers) {
    const Ref<SceneObject> seat = CreateEmpty("Scripted player");
    seat->Persist();
    const Ref<ScriptedPlayer> player = seat->Add<ScriptedPlayer>();
    player->body = std::make_shared<ScriptedBody>(gear, controllers);
    input->sources.push_back(player->body);
    // The first scene asks whether there is a headset.
    player->body->Read(*input);
    // Where nothing is drawn, nobody else tells the panels.
    Panels::Current().window = {float(gameScreen->width), float(gameScreen->height)};
    return player;
}

void ScriptedPlayer::Perform(Routine work) {
    performance.Stop();
    failure.clear();
    performance = Start(Guarded(std::move(work)));
}

Routine ScriptedPlayer::Guarded(Routine work) {
    try {
        co_await std::move(work);
    } catch (const std::exception& error) {
        failure = error.what();
    }
}

// ---- Steps

Routine ScriptedPlayer::Await(std::function<bool()> condition, std::function<std::string()> howItStands) {
    const Clock& clock = Game::Current()->clock;
    // The condition is tested before the time, so what is true already costs no frame, and what
    // comes true in the last frame still counts. What the two functions capture by reference must
    // live until this routine ends; callers ensure that by awaiting it.
    for (const double end = clock.RealNow() + patience; !condition(); co_await NextFrame())
        if (clock.HasReachedReal(end))
            throw std::runtime_error("After " + Plain(patience) + " s, " + howItStands());
}

Routine ScriptedPlayer::Tap(Key key, float seconds) {
    body->Push(key, 1);
    // Without this wait both pushes would be queued for the same Read, and the key would be let go
    // in the frame it went down. The second wait keeps the release apart from a following tap.
    co_await RealSeconds(seconds);
    body->Push(key, 0);
    co_await RealSeconds(0.05f);
}

Routine ScriptedPlayer::Use(Controls::Control control, float seconds) {
    Hold(control);
    co_await RealSeconds(seconds);
    Hold(control, false);
    co_await RealSeconds(0.05f);
}

void ScriptedPlayer::Hold(const Controls::Control& control, bool on) {
    using Part = Controls::Control::Part;
    const auto push = [&](Key left) { body->Push(KeyOn(control.hand, left), on); };
    const auto lean = [&](float forward) { body->PushStick(control.hand, {0, on ? forward : 0}); };
    switch (control.part) {
        case Part::Trigger:
            return push(Key::LeftTrigger);
        case Part::Grip:
            return push(Key::LeftGrip);
        case Part::Lower:
            return push(Key::LeftLower);
        case Part::Upper:
            return push(Key::LeftUpper);
        case Part::Menu:
            return push(Key::LeftMenu);
        case Part::Stick:
            return lean(1);
        case Part::Pad:
        case Part::PadTop:
        case Part::PadMiddle:
        case Part::PadBottom:
            // The four cases share one key, so the place on the pad goes along with the press: 1
            // at the top, 0 in the middle, -1 at the bottom. A plain pad counts as its top.
            lean(control.part == Part::PadMiddle ? 0 : control.part == Part::PadBottom ? -1 : 1);
            return push(Key::LeftStick);
        default:
            body->Push(KeyOf(control), on);
    }
}

Key ScriptedPlayer::Trigger() const {
    return body->gear == Gear::Mouse ? Key::MouseLeft : KeyOn(Senses::MainSide(), Key::LeftTrigger);
}

Routine ScriptedPlayer::TapForHandMenu() {
    const bool isOnHand = body->gear == Gear::Headset;
    if (isOnHand && !ZelvorPlayerController::instance->contextualUIOpen)
        co_await HoldUpOtherHand();
    else if (isOnHand)
        body->Rest(OtherSide());
    co_await Use(Controls::For(Controls::Deed::HandMenu));
    if (isOnHand)
        co_await RealSeconds(0.5f);
}

Routine ScriptedPlayer::HoldUpOtherHand() {
    const float aside = OtherSide() == Side::Left ? -0.12f : 0.12f;
    co_await LookAt(Senses::Eyes().Position() + Senses::Facing().Forward() * 10);
    co_await Glide(ScriptedBody::HandOn(OtherSide()),
                   {{aside, -0.25f, 0.38f}, Quaternion::Euler(-30, 20, 0)});
}

Side ScriptedPlayer::OtherSide() {
    return Senses::MainSide() == Side::Right ? Side::Left : Side::Right;
}

Routine ScriptedPlayer::LookAt(Thing thing) {
    co_await Await(
        [&] { return TurnToward(thing.Place()); },
        [&] { return "the view has not turned to " + thing.Name() + "." + AnyOpenMenu(body->gear); });
}

Routine ScriptedPlayer::AimAt(Thing thing, std::optional<Side> side) {
    co_await Await([&] { return PointToward(thing.Place(), side.value_or(Senses::MainSide())); },
                   [&] { return thing.Name() + " could not be aimed at. Is it in view?"; });
    // The last test has sent one more correction, which the body passes on only with the next
    // frame.
    co_await NextFrame();
}

Routine ScriptedPlayer::Click(Thing thing, std::optional<Key> key) {
    // A ghost takes a moment to follow, and to judge its place.
    co_await AimAt(thing);
    co_await RealSeconds(SettlingSeconds);
    co_await AimAt(thing);
    co_await Tap(key.value_or(Trigger()));
}

Routine ScriptedPlayer::Drag(Thing from, Thing to) {
    // Both places are fixed before the trigger goes down, so a thing that follows the pointer
    // doesn't carry the goal along. Ten steps make eleven stops: from x = 0 to x = 5, one at each
    // half metre.
    const Vector3 start = from.Place(), end = to.Place();
    co_await AimAt(start);
    body->Push(Trigger(), 1);
    constexpr int stations = 10;
    for (int station = 0; station <= stations; ++station) {
        co_await AimAt(Blend(start, end, float(station) / stations));
        co_await RealSeconds(0.05f);
    }
    co_await Tap(Trigger());
}

Routine ScriptedPlayer::PressControl(std::string name, std::optional<Side> half) {
    const Clock& clock = Game::Current()->clock;
    std::string obstacle;
    double since = clock.RealNow();
    float nudge = 0;
    // Looks the control up anew each time, since panels come and go. A failed try, even a lookup
    // that throws, writes its reason to obstacle and restarts the clock, so the control must be
    // hovered and usable for 0.15 s without a break before the tap. When patience runs out, the
    // latest reason becomes the message.
    const auto isPointedAt = [&] {
        try {
            ControlPlace place = FindControlPlace(name);
            // After keys were used, a mouse that lies still doesn't point.
            constexpr float Nudge = 4;
            // Switches between 4 and 0 while there is no hover, so that the mouse really moves;
            // once it hovers, the nudge stays as it is.
            if (body->gear == Gear::Mouse && !place.control->IsHovered())
                nudge = Nudge - nudge;
            place.point.x += nudge;
            if (half)
                place.point.x +=
                    place.control->object.Get<Box>()->Extent().x * (half == Side::Left ? -0.3f : 0.3f);
            obstacle = place.control->Path();
            if (!PointAtControl(place) || !place.control->IsHovered())
                obstacle += " can't be pointed at: it is covered, out of view or seen from behind.";
            else if (!place.control->IsUsable())
                obstacle += " can't be used.";
            else
                return clock.HasReachedReal(since + SettlingSeconds);
        } catch (const std::runtime_error& error) {
            obstacle = error.what();
        }
        since = clock.RealNow();
        return false;
    };
    co_await Await(isPointedAt, [&] { return obstacle; });
    co_await Tap(Trigger());
}

Routine ScriptedPlayer::WalkTo(Thing thing, float nearness) {
    thing.Place();
    float left = 0;
    co_await WalkOn(patience, [&] {
        // A door that leads elsewhere is gone once one is through.
        const std::optional<Vector3> place = thing.Point();
        if (place)
            left = (*place - Senses::Feet()).Flat().Length();
        return place && left > nearness ? place : std::nullopt;
    });
    constexpr float AStep = 1;
    // A thing that vanished close by counts as reached: with a nearness of 1.5 m, a last distance
    // of 2.4 m passes if it is gone, and throws if it is still there.
    if (left > nearness + (thing.Point() ? 0 : AStep))
        throw std::runtime_error("After " + Plain(patience) + " s, " + thing.Name() + " is still " +
                                 Fixed(left, 1) + " m away." + AnyOpenMenu(body->gear));
}

// Ends when there is no goal or the time is up. A leap is awaited whole, so the last one may run
// past the end. Before returning, it lets go of forward and waits a frame, so that the body can
// pass the release on.
Routine ScriptedPlayer::WalkOn(float seconds, std::function<std::optional<Vector3>()> place) {
    const Clock& clock = Game::Current()->clock;
    for (const double end = clock.RealNow() + seconds; !clock.HasReachedReal(end);) {
        const std::optional<Vector3> goal = place();
        if (!goal)
            break;
        if (Leaps()) {
            co_await LeapToward(*this, *goal);
            continue;
        }
        const Vector3 way = (NextCorner(Senses::Feet(), *goal) - Senses::Feet()).Flat();
        TurnToward(Senses::Eyes().Position() + way);
        // Outside 30 degrees of the way it turns on the spot, since walking on at once would lead
        // wide of a sharp bend.
        Stride(Angle(Senses::Facing().Forward(), way) < 30);
        co_await NextFrame();
    }
    Stride(false);
    co_await NextFrame();
}

Routine ScriptedPlayer::JumpOff(Vector3 goal) {
    constexpr float AJump = 0.8f, AnyWay = 80;
    const Clock& clock = Game::Current()->clock;
    // Chance turns the way by up to 80 degrees to either side, so repeated jumps try different
    // ways out while each still heads a little toward the goal.
    const Vector3 way = Quaternion::Euler(0, luck.Float(-AnyWay, AnyWay), 0) * (goal - Senses::Feet()).Flat();
    const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance;
    if (Leaps()) {
        co_await LeapToward(*this, Senses::Feet() + way.Normalized() * luck.Float(2, 5));
        co_return;
    }
    if (body->gear == Gear::Mouse)
        body->Push(Key::Space, 1);
    for (const double end = clock.RealNow() + AJump; rig && !rig->IsDead() && !clock.HasReachedReal(end);) {
        TurnToward(Senses::Eyes().Position() + way);
        Stride(true);
        co_await NextFrame();
    }
    Stride(false);
    body->Push(Key::Space, 0);
}

// Only the direction of launch counts, as the aim goes to a point 30 m off. A rig that is dead or
// gone ends the wait too, since no landing would come to end it.
Routine ScriptedPlayer::Fly(Vector3 launch) {
    constexpr float HoldSeconds = 1.1f, FarOff = 30;
    const Controls::Control control = Controls::For(Controls::Deed::Fly);
    const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance;
    co_await AimAt(Thing(Senses::Eyes().Position() + launch.Normalized() * FarOff), control.hand);
    Hold(control);
    co_await RealSeconds(HoldSeconds);
    Hold(control, false);
    co_await Until([=] { return !rig || rig->IsDead() || !rig->isJumping; });
    co_await RealSeconds(0.5f);
}

Routine ScriptedPlayer::ReachFor(Thing thing, std::optional<Side> side) {
    NeedHeadset();
    const Side used = side.value_or(Senses::MainSide());
    // Measured in the floor's own space, so reach grows with the player's scale, and only across
    // the ground: height doesn't count.
    const Vector3 way = Senses::Floor().VectorToLocal(thing.Place() - Senses::Eyes().Position());
    if (way.Flat().Length() > 1.2f)
        throw std::runtime_error(thing.Name() + " is out of reach. Walk there first.");
    // Once more, since what hangs on the body may have moved meanwhile.
    for (int attempt = 0; attempt < 2; ++attempt) {
        SendHand(used, thing.Place(), Senses::Facing());
        co_await Until([&] { return body->HasArrived(ScriptedBody::HandOn(used)); });
        co_await RealSeconds(0.05f);
    }
}

Routine ScriptedPlayer::Touch(Thing thing, std::optional<Side> side) {
    const Side used = side.value_or(Senses::MainSide());
    co_await ReachFor(thing, used);
    // The first reach has given the hand its turn, so the offset from hand to grip now holds.
    // Subtracting it puts the grip on the thing: with a grip 0.05 m ahead, the hand stops 0.05 m
    // short.
    co_await ReachFor(thing.Place() - Senses::GripOf(used), used);
}

Routine ScriptedPlayer::Glide(BodyPart part, ScriptedBody::Pose goal, float seconds) {
    NeedHeadset();
    body->Glide(part, goal, seconds);
    co_await Until([&] { return body->HasArrived(part); });
}

// ---- One frame's worth

bool ScriptedPlayer::TurnToward(Vector3 point) {
    const Transform& eyes = Senses::Eyes();
    const Vector3 way = point - eyes.Position();
    if (body->gear == Gear::Headset) {
        const Quaternion look = Quaternion::Look(Senses::Floor().DirectionToLocal(way));
        body->Glide(BodyPart::Head, {body->Goal(BodyPart::Head).position, look});
    } else if (input->cursor == Input::Cursor::Bound) {
        // Pitch grows downward but the mouse's y upward, so the goal's pitch is subtracted: from
        // 20 degrees down to 5 degrees down is 15 up, or 90 pixels.
        const Vector2 turn{SignedAngle(Senses::Facing().Forward(), way.Flat(), Vector3::Up),
                           PitchOf(eyes.Forward()) - PitchOf(way)};
        body->MoveMouse(turn * PixelsForDegree);
    }
    return Angle(eyes.Forward(), way) < GoodAim;
}

bool ScriptedPlayer::PointToward(Vector3 point, Side side, Senses::Toward toward) {
    if (body->gear == Gear::Headset) {
        const Vector3 eyes = Senses::Eyes().Position();
        const Vector3 hand = AimingHand.Scaled({side == Side::Left ? -1.0f : 1.0f, 1, 1});
        const bool isLooking = TurnToward(point);
        const float size = Senses::Floor().WorldScale().y;
        // The head's answer is kept from before and PointHand stands left of the &&, so both move
        // in each frame; the other way round, the hand would wait until the view was there.
        return PointHand(side, eyes + Quaternion::Look(point - eyes) * hand * size, point, toward) &&
               isLooking;
    }
    if (input->cursor == Input::Cursor::Bound)
        return TurnToward(point);

    const Vector3 seen = Senses::View()->PixelOf(point);
    const Vector2 pixel{seen.x, seen.y};
    if (seen.z <= 0 || pixel.x < 0 || pixel.y < 0 || pixel.x > gameScreen->width ||
        pixel.y > gameScreen->height)
        return false;
    body->PlaceMouse(pixel);
    return (input->mouse.place - pixel).Length() < 4;
}

void ScriptedPlayer::Stride(bool forward) {
    if (body->gear == Gear::Mouse)
        return body->Push(Key::W, forward);
    // There may be no rig any more, so that nobody knows which one was pushed.
    if (!forward)
        for (const Side side : {Side::Left, Side::Right})
            body->PushStick(side, {});
    else
        body->PushStick(ZelvorPlayerController::instance->LeftStickTurns() ? Side::Right : Side::Left,
                        {0, 1});
}

bool ScriptedPlayer::Leaps() const {
    return body->gear == Gear::Headset && RigTravel::Teleports();
}

bool ScriptedPlayer::PointAtControl(const ControlPlace& place) {
    const Canvas& canvas = *place.canvas;
    if (canvas.onScreen) {
        const Vector2 window = Panels::Current().window;
        // The point counts from the canvas's middle in canvas units: in a window of 1920 by 1080
        // with a canvas 960 wide the scale is 2, and (100, 50) lands on pixel (1160, 640). True
        // comes before the mouse has got there, so PressControl still checks for the hover.
        body->PlaceMouse(window / 2 + place.point * (window.x / canvas.Extent().x));
        return true;
    }
    const Vector3 point = canvas.transform.PointToWorld({place.point.x, place.point.y, 0});
    const float size = Senses::Floor().WorldScale().y;
    if (body->gear == Gear::Mouse || Distance(point, Senses::Eyes().Position()) > ArmsLength * size)
        return PointToward(point, Senses::MainSide(), Senses::Toward::Panel);
    // The head stays: what the other hand holds would turn away with it.
    return PointHand(Senses::MainSide(), point - canvas.transform.Forward() * (BeforePanel * size), point,
                     Senses::Toward::Panel);
}

// Corrects itself over several frames. Where the beam starts and how it runs are measured on the
// hand as it is now and applied to the hand as it should be. That offset turns with the hand, so
// one pass is not exact, and callers repeat it until the beam itself meets the point.
bool ScriptedPlayer::PointHand(Side side, Vector3 from, Vector3 point, Senses::Toward toward) {
    const Senses::Beam beam = Senses::Pointing(side, toward);
    const Transform& floor = Senses::Floor();
    const TrackedPose& hand = input->Hand(side);
    const Quaternion handTurn = floor.Rotation() * hand.rotation;
    // Barrels and beams neither start in the palm nor run quite along the hand.
    const Vector3 start = from + (beam.origin - floor.PointToWorld(hand.position));
    const Vector3 along = handTurn.Inverse() * beam.direction;
    // True when the point lies between hand and beam start: with the hand at 0, the start at 0.3
    // and the point at 0.2, the product is -0.1 * 0.2. Aiming from the start would turn the hand
    // about, so it is aimed from its own place and accepted at once.
    const bool isBeyond = Dot(point - start, point - from) <= 0;
    // The product works from the right: the beam's own direction is first brought to forward, then
    // forward is turned to the point.
    SendHand(
        side, from,
        Quaternion::Look(point - (isBeyond ? from : start)) * Quaternion::FromTo(along, Vector3::Forward));
    const Vector3 way = point - beam.origin;
    const float off = Angle(beam.direction, way);
    // Near by the 0.9 degrees decide, from about 6.4 m on the 0.1 m. At 10 m, 0.9 degrees would
    // miss by 0.16 m, so less than 0.57 is needed.
    return isBeyond || (off < 3 * GoodAim && off * ToRadians * way.Length() < GoodAimInMetres);
}

// The reverse of what ReadHeadset does: from the world into the floor's space, then into the
// chest's. The goal suits the chest as it is now, so a head that turns later carries the hand
// along until it is sent again.
void ScriptedPlayer::SendHand(Side side, Vector3 position, Quaternion rotation) {
    const Transform& floor = Senses::Floor();
    const ScriptedBody::Pose chest = body->Chest();
    const Quaternion back = chest.rotation.Inverse();
    body->Glide(ScriptedBody::HandOn(side), {back * (floor.PointToLocal(position) - chest.position),
                                             back * floor.Rotation().Inverse() * rotation});
}

void ScriptedPlayer::NeedHeadset() const {
    if (body->gear != Gear::Headset)
        throw std::runtime_error(
            "Only a player with a headset can do that. Begin the line with \"headset:\".");
}
