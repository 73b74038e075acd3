/*
 * Turns the teleport arc into a flight of the rig that is reckoned by hand in small even steps. A
 * held arc, a double press and a flick of the stick each choose a force and end in Jump, which
 * looks for obstacles and foretells the whole way before Fall starts the flight and AddImpulse
 * gives it speed. Fly then carries the rig on from frame to frame until a step lands or the flight
 * is stuck in one place. The foretelling in WayAlong works on a copy of the flight with the same
 * two steps, Accelerate and Proceed, so a change to either alters both what is promised and what
 * is flown.
 */
#include "game/player/movement/JetPack.h"

#include <algorithm>
#include <cmath>
#include <tuple>

#include "engine/maths/Numbers.h"
#include "engine/paths/Paths.h"
#include "engine/physics/Collider.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/platform/PlayerGear.h"
#include "game/foundation/sound/SoundManager.h"
#include "game/interaction/VREvent.h"
#include "game/interaction/VRInteractor.h"
#include "game/interaction/haptics/KeltarsBhapticsPlayer.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/flat/FPSController.h"
#include "game/player/movement/ArcTeleporter.h"
#include "game/player/movement/RigTravel.h"
#include "game/world/WorldBuilder.h"

namespace {

constexpr int SmallJumpResearch = 4;
/// The seconds within which two presses, or a flick of the stick, are a small jump.
constexpr float QuickPress = 0.3f;
/// Slower than this a flight has stalled, and can be launched again.
constexpr float StallSpeed = 0.5f;
// A younger flight can't land, or the ground it starts from would end it at once. With steps of
// 0.012 s the ninth, at 0.108 s, is the first that may.
constexpr float ShortestFlight = 0.1f;
/// Steps of one length, in seconds, fly alike at every frame rate: a little decides at the rim of a cliff.
constexpr float FlightStep = 0.012f;

/// How far the chest keeps off walls.
constexpr float ChestGap = 0.02f;
/// Ground whose normal points up less than this is slid down.
constexpr float LandingSlope = 0.7f;
// The share of the speed into a surface that is also taken from the speed along it.
constexpr float SlidingFriction = 0.6f;
/// How fast one bounces off what is too low to stand in.
constexpr float Rebound = 1;

AppSettings::JetPackMode Mode() {
    return playerGear->Uses(&AppSettings::jetPackMode);
}

/// Whoever leans into the wall around a level would fly on through it.
Vector3 BeforeBorder(Vector3 feet) {
    constexpr float Thickness = 2;
    const std::optional<Hit> border = FlyingBody::BorderBefore(feet);
    // How far the feet are behind the border, measured along its normal. At 0.5 m they are moved
    // by 0.52 m, which leaves the chest's gap; from 2 m on they stay where they are.
    const float depth = border ? Dot(border->point - feet, border->normal) : 0;
    return border && depth < Thickness ? feet + border->normal * (depth + ChestGap) : feet;
}

/// What is left of a velocity that meets a surface.
Vector3 Along(Vector3 normal, Vector3 velocity) {
    // The part into the surface is removed, and what remains is shortened by friction, at most to
    // a standstill. Falling at 4 with 3 forward onto level ground leaves 3 - 4 * 0.6 = 0.6
    // forward. A velocity that already leads away stays as it is.
    const float into = -Dot(velocity, normal);
    return into > 0 ? MoveToward(velocity + normal * into, Vector3::Zero, into * SlidingFriction) : velocity;
}

}  // namespace

void JetPack::Describe(ClassOf<JetPack>& it) {
    it.Field("bigJumpForce", &JetPack::bigJumpForce);
    it.Field("smallJumpForce", &JetPack::smallJumpForce);
    it.Field("liftForce", &JetPack::liftForce);
    it.Field("onlyLiftWhenFalling", &JetPack::onlyLiftWhenFalling);
    it.Field("secondsToJump", &JetPack::secondsToJump);
    it.Field("showTrajectoryBlocked", &JetPack::showTrajectoryBlocked);
    it.Field("landingEffect", &JetPack::landingEffect);
    it.Method("AddImpulse", &JetPack::AddImpulse);
}

void JetPack::OnCreated() {
    rig = object.Get<ZelvorPlayerController>();
}

void JetPack::OnFirstFrame() {
    // Where there is a world builder, Land marks the rig when it comes down beside the baked
    // ground, and IsLanding turns such places down while climbing is enabled.
    checkNavmesh = bool(WorldBuilder::instance);
    EnableSmallJump();
}

void JetPack::OnFrame() {
    // Both run down ahead of the return below, so that a first press or a flick lapses for the
    // dead too.
    clickTimer = std::max(clickTimer - FrameTime(), 0.0f);
    tapTimer = std::max(tapTimer - FrameTime(), 0.0f);
    if (!AppSettings::instance || (rig->myCharacter && rig->myCharacter->IsDead))
        return;
    if (rig->isJumping)
        Fly(FrameTime() * Ease());
    // The flag is asked again because Fly may just have landed.
    if (rig->isJumping && flight.GetsNowhere())
        EndBetweenRocks();
    if (const Ref<KeltarsBhapticsPlayer> vest = KeltarsBhapticsPlayer::Worn(); vest && rig->isJumping) {
        // At 120 degrees or more from the head's down, the flight goes within 60 degrees of where
        // the top of the head points.
        const bool feelsItBehind = Angle(flight.velocity, -rig->centerEyeAnchor->transform.Up()) >= 120;
        vest->PlayEffect(KeltarsBhapticsPlayer::Effect::JetPackFlying, feelsItBehind);
    }
    // A stalled flight isn't under way either, so holding the arc can launch it again in the air.
    if (!IsUnderWay())
        ShouldFireJetPack();
}

bool JetPack::Flight::GetsNowhere() const {
    constexpr float Long = 1.2f;
    // Accelerate starts this clock anew whenever the feet have got more than 0.4 m away, so this
    // means less progress than that in 1.2 s.
    return secondsHere > Long;
}

void JetPack::EndBetweenRocks() {
    const std::optional<Vector3> way =
        AppSettings::instance->FPSMode ? std::nullopt : FlyingBody::NearestWayHome(RigTravel::Feet(*rig));
    // With keys, or where no way home is found, the flight just ends on the spot.
    if (!way)
        return ForceLand();
    Land(*way);
    rig->PutDown(true);
}

bool JetPack::IsUnderWay() const {
    return rig->isJumping && flight.velocity.Length() >= StallSpeed;
}

// ---- Launching

void JetPack::ShouldFireJetPack() {
    const Ref<ArcTeleporter> arc = RigTravel::TeleporterOf(*rig);
    if (!arc || !arc->teleportActive() || arc->canTeleport()) {
        counter = 0;
        return;
    }
    // The counter is zero only in the first frame of holding, so the sound comes once for each
    // attempt.
    if (counter == 0 && SoundManager::instance && Mode() != AppSettings::JetPackMode::Disabled &&
        !RigTravel::Teleports())
        SoundManager::instance->PlayJumpActivating();
    counter += FrameTime();
    // Jump sets the counter back, so an arc that stays open tries again only after the full time.
    if (counter > secondsToJump) {
        force = bigJumpForce;
        Jump();
    }
}

void JetPack::EnableSmallJump() {
    // Returning when it is enabled already keeps the listener from being added twice, which would
    // make one press count as two.
    if (smallJumpEnabled || !AppSettings::instance ||
        !std::ranges::count(AppSettings::instance->unlockedTech, SmallJumpResearch))
        return;
    smallJumpEnabled = true;
    VREvent::Listen("TELEPORT", *this, &JetPack::Clicked);
}

void JetPack::Clicked() {
    // The press comes also when it could not open the arc, as for who is frozen.
    const Ref<ArcTeleporter> arc = RigTravel::TeleporterOf(*rig);
    if (IsUnderWay() || !arc || !arc->teleportActive())
        return;
    // The first press only starts the timer. A second one 0.2 s later still finds 0.1 s left and
    // goes on to the jump.
    if (std::exchange(clickTimer, QuickPress) <= 0)
        return;
    // Cleared, so that a third press begins a new pair and doesn't jump again.
    clickTimer = 0;
    force = smallJumpForce;
    Jump();
}

void JetPack::GetTeleport(bool teleportState) {
    // Opening the arc starts the time, and closing it takes what is left: closed after 0.2 s it is
    // a flick, after 0.4 s it isn't. A flick where the arc can teleport doesn't jump.
    const bool wasFlick = std::exchange(tapTimer, teleportState ? QuickPress : 0) > 0 && !teleportState;
    if (!wasFlick || !smallJumpEnabled || !ArcTeleporter::AimsByStick() || clickTimer > 0 || IsUnderWay() ||
        RigTravel::TeleporterOf(*rig)->canTeleport())
        return;
    // Set just around the call, since Jump and Refuse read it to stay quiet.
    smallJumping = true;
    force = smallJumpForce;
    Jump();
    smallJumping = false;
}

bool JetPack::CanJump() const {
    const Ref<ArcTeleporter> arc = RigTravel::TeleporterOf(*rig);
    return arc && !WayAlong(*arc, bigJumpForce).empty();
}

const char* JetPack::WhyNotAlong(const ArcTeleporter& arc, float speed) const {
    // How to aim is no advice for who can't fly at all.
    if (IsOff())
        return "Jetpack Disabled";
    const char* const obstacle = ObstacleTo(arc);
    // WayAlong is empty for an obstacle too, so that is asked first to give its own key. When a
    // way is found, the obstacle is null, and that is the answer.
    return obstacle || !WayAlong(arc, speed).empty() ? obstacle : "NowhereToLand";
}

bool JetPack::IsOff() const {
    const Ref<FPSController> flat = *FPSController::active;
    return rig->jetPackDisabled || (flat && flat->freezeMouse) ||
           Mode() == AppSettings::JetPackMode::Disabled;
}

void JetPack::Jump() {
    counter = 0;
    const Ref<ArcTeleporter> arc = RigTravel::TeleporterOf(*rig);
    if (!arc || rig->IsDead())
        return Refuse();
    // This comes before any refusal, because a blocked attempt is the very thing that can free the
    // player. Whoever is freed isn't launched as well.
    if (FreeFromCrevice(ObstacleTo(*arc)) || RigTravel::Teleports())
        return;
    if (WhyNotAlong(*arc, force)) {
        if (showTrajectoryBlocked && !smallJumping)
            arc->TellWhyNot();
        return Refuse();
    }
    // The order matters: AddImpulse does nothing unless the rig is jumping, and Fall clears the
    // velocity of a new flight.
    Fall();
    AddImpulse(force);
}

bool JetPack::FreeFromCrevice(bool isBlocked) {
    constexpr int Patience = 3;
    // Out of a wider place one can fly.
    constexpr float SamePlace = 3, BesideWays = 0.6f, Crevice = 2.5f;
    const Vector3 feet = RigTravel::Feet(*rig);
    // Measured from the last attempt, not the first, so small moves between attempts don't start
    // the count again.
    if (Distance(feet, lastAttempt) > SamePlace)
        attempts = 0;
    lastAttempt = feet;
    // The count goes up on every call, as it stands first in the condition. Two unblocked attempts
    // pass without help and the third looks for a way; a blocked one looks at once.
    if ((++attempts < Patience && !isBlocked) || rig->isOnVehicle || !body.IsHemmedIn(feet, Crevice))
        return false;
    const std::optional<Vector3> here = Paths::instance->NearestPoint(feet, BesideWays);
    // Whoever has ground within 0.6 m that leads home can walk out, and isn't moved.
    const std::optional<Vector3> way =
        here && FlyingBody::LeadsHome(*here) ? std::nullopt : FlyingBody::NearestWayHome(feet);
    if (way)
        Land(*way);
    return way.has_value();
}

void JetPack::Refuse() const {
    if (!smallJumping && SoundManager::instance)
        SoundManager::instance->PlayError();
}

bool JetPack::IsAimTooStraight(const ArcTeleporter& arc) const {
    const Vector3 toEnd = arc.ArcHit.point - RigTravel::Feet(*rig);
    // The angle between the aim and the straight line from the feet to the arc's end: the smaller,
    // the flatter the arc. Toward an end at the feet's height, 8 degrees is too straight and 12 is
    // enough. The slope has no sign, so downhill counts like uphill.
    const float bend = Angle(arc.ArcDirection, toEnd);
    const float slope = Angle(toEnd, toEnd.Flat());
    return (bend < 10.5f && slope < 5) || (bend < 5 && slope > 10 && toEnd.Length() < 15);
}

const char* JetPack::ObstacleTo(const ArcTeleporter& arc) const {
    constexpr const char* TooLow = "Aim higher";
    constexpr float LeastRiseOfAFloor = 0.7f;
    if (IsAimTooStraight(arc))
        return TooLow;
    const LayerMask obstacles = LayersNamed({"Ground", "EnergyShield"});
    const Vector3 hand = rig->MainHand()->transform.Position();
    // Raised a little, so that the rays don't start in the ground underfoot.
    const Vector3 ankles = RigTravel::Feet(*rig) + Vector3::Up * 0.1f;
    const Vector3 ahead = arc.ArcDirection.Normalized();
    const Vector3 lower = (Quaternion::Look(ahead) * Quaternion::Euler(30, 0, 0)).Forward();
    const std::tuple<Vector3, Vector3, float> rays[] = {
        {hand, lower, 8.0f}, {hand, ahead, 8.0f}, {ankles, ahead, 5.0f}, {ankles, Vector3::Up, 5.0f}};
    const char* obstacle = nullptr;
    for (const auto& [from, way, length] : rays)
        if (const std::optional<Hit> hit = physics->Ray(from, way, length, obstacles)) {
            // A steep face or a ceiling, whose normal points down, blocks at once. A floor is only
            // noted, because a later ray may still meet a wall, and that answer goes first.
            if (hit->normal.y < LeastRiseOfAFloor)
                return "PATH BLOCKED";
            obstacle = TooLow;
        }
    return !obstacle && body.IsBelowDeck(RigTravel::Feet(*rig), LaunchWay(arc), bigJumpForce) ? "PATH BLOCKED"
                                                                                              : obstacle;
}

void JetPack::Fall() {
    if (Mode() == AppSettings::JetPackMode::Tunnel)
        RigTravel::NarrowView(*rig, true);
    if (!rig->isJumping) {
        // Both begin at one place, or the first frame would blend in a point from the flight
        // before.
        shown = stepBefore = BeforeWall();
        flight = {.feet = shown};
        ahead = 0;
        transform.SetPosition(transform.Position() + shown - RigTravel::Feet(*rig));
    }
    // A flight launched again in the air keeps its place and velocity, but gets a new soft start
    // and a full time before it counts as stuck.
    flight.time = flight.secondsHere = 0;
    rig->Jump();
}

Vector3 JetPack::BeforeWall() const {
    constexpr float Lean = 1;
    const Vector3 feet = RigTravel::Feet(*rig);
    const std::optional<Vector3> ground = AppSettings::instance && !AppSettings::instance->FPSMode
                                              ? Paths::instance->NearestPoint(feet, Lean)
                                              : std::nullopt;
    // How far the feet lean out, level, from the nearest baked ground. If a wall stands on that
    // stretch, the flight starts at its near end.
    const Vector3 out = ground ? (feet - *ground).Flat() : Vector3::Zero;
    return BeforeBorder(body.WallAhead(feet - out, out) ? feet - out : feet);
}

bool JetPack::StepOff(Vector3 way) {
    // In metres a second. The hop carries over the rim.
    constexpr float Stride = 3, Hop = 2;
    const Vector3 ahead = way.Flat().Normalized(), feet = RigTravel::Feet(*rig);
    if (rig->isJumping || rig->isOnVehicle || !body.StandsOnLand(feet) || !body.LeadsDown(feet, ahead))
        return false;
    Fall();
    // Set and not added, after Fall has cleared the flight.
    flight.velocity = ahead * Stride + Vector3::Up * Hop;
    return true;
}

void JetPack::AddImpulse(float impulse) {
    const Ref<ArcTeleporter> arc = RigTravel::TeleporterOf(*rig);
    if (arc && rig->isJumping)
        flight.velocity += LaunchWay(*arc) * impulse;
}

Vector3 JetPack::LaunchWay(const ArcTeleporter& arc) const {
    constexpr float AboutThere = 20;
    const Vector3 aim = arc.ArcDirection.Normalized();
    // Only the headings are compared. An aim 15 degrees beside the shown way flies exactly that,
    // its height included; at 25 degrees the own aim counts.
    const bool isShown = shownWay != Vector3::Zero &&
                         std::abs(SignedAngle(aim.Flat(), shownWay.Flat(), Vector3::Up)) < AboutThere;
    return isShown ? shownWay : aim;
}

// ---- Flying

// The rig is moved by hand and not as a body: that way it moves evenly in every frame, and what it carries
// keeps its own physics.
float JetPack::Ease() const {
    // This clock is itself slowed, so its 0.4 s take about 0.8 s of real time. Since only time is
    // stretched, the path remains the one foretold.
    constexpr float SlowestStart = 0.2f, SoftSeconds = 0.4f;
    return RigTravel::StartsSoftly() || Mode() == AppSettings::JetPackMode::Tunnel
               ? Blend(SlowestStart, 1.0f, Clamp01(flight.time / SoftSeconds))
               : 1;
}

void JetPack::Fly(float seconds) {
    // In a headset one also moves about by oneself.
    const Vector3 aside = BeforeBorder(RigTravel::Feet(*rig)) - shown;
    flight.feet += aside;
    stepBefore += aside;
    // Steps are taken until the flight is level with this frame or past it. With 0.004 s in hand,
    // a frame of 0.011 s leaves -0.007, and one step brings that to 0.005. The feet are then shown
    // 0.005 / 0.012, or about 42 %, of the way back to the step before.
    for (ahead -= seconds; ahead < 0; ahead += FlightStep) {
        stepBefore = flight.feet;
        Accelerate(flight, FlightStep);
        Proceed(flight, FlightStep);
        if (flight.hasLanded)
            return Land(flight.feet);
    }
    shown = Blend(flight.feet, stepBefore, ahead / FlightStep);
    transform.SetPosition(transform.Position() + shown - RigTravel::Feet(*rig));
}

std::vector<Vector3> JetPack::WayAlong(const ArcTeleporter& arc, float speed) const {
    if (RigTravel::Teleports() || IsOff() || ObstacleTo(arc))
        return {};
    // In the open nothing has to be felt for, which makes it much cheaper.
    constexpr int StepsAtOnce = 8, StepsToPoint = 4, MostPoints = 160;
    // A copy, so that foretelling leaves the real flight untouched.
    Flight next = flight;
    if (!IsUnderWay())
        next = {.velocity = LaunchWay(arc) * speed};
    next.feet = rig->isJumping ? RigTravel::Feet(*rig) : BeforeWall();
    std::vector<Vector3> way{next.feet};
    // Each round of eight steps adds two points, so the limit is reached after 80 rounds, or about
    // 7.7 s. A way cut off there is still returned, and counts as one that can be flown.
    while (!next.hasLanded && !next.GetsNowhere() && way.size() < MostPoints) {
        const bool isOpen = body.IsInTheOpen(next.feet, next.velocity * (FlightStep * StepsAtOnce));
        for (int i = 0; i < StepsAtOnce && !next.hasLanded; ++i) {
            Accelerate(next, FlightStep);
            if (isOpen)
                next.feet += next.velocity * FlightStep;
            else
                Proceed(next, FlightStep);
            if (next.hasLanded || i % StepsToPoint == 0)
                way.push_back(next.feet);
        }
    }
    // A way that doesn't get stuck is good as it is, and with keys a stuck one is too.
    if (!next.GetsNowhere() || AppSettings::instance->FPSMode)
        return way;
    // It would end between rocks. From the rim of a plateau one is brought onto that, which is as good.
    constexpr float Near = 7, Lower = 1.5f;
    const std::optional<Vector3> onward = FlyingBody::NearestWayHome(next.feet);
    if (!onward || Distance(*onward, next.feet) > Near || onward->y < next.feet.y - Lower)
        return {};
    way.push_back(*onward);
    return way;
}

void JetPack::Accelerate(Flight& flight, float seconds) const {
    constexpr float Near = 0.4f;
    if (Distance(flight.feet, flight.lastPlace) > Near) {
        flight.lastPlace = flight.feet;
        flight.secondsHere = 0;
    }
    flight.secondsHere += seconds;
    flight.time += seconds;
    // The velocity changes before the feet move. Both callers keep that order, or the shown arc
    // and the flight would drift apart.
    flight.velocity += (physics->Gravity() + Lift(flight.velocity)) * seconds;
}

void JetPack::Proceed(Flight& flight, float seconds) const {
    if (PullOver(flight, seconds))
        return;
    Vector3 feet = flight.feet, way = flight.velocity * seconds;
    if (const auto wall = body.WallAhead(feet, way + way.Normalized() * ChestGap)) {
        // Stops short of the wall by the gap. The lower bound keeps a chest that is already closer
        // from being thrown backwards.
        way = way.Normalized() * std::max(wall->distance - ChestGap, 0.0f);
        // Between a rock and the wall around a level, one would push the player through the other.
        const Vector3 off = wall->normal * (ChestGap / 4);
        if (!body.WallAhead(feet + way, off * 2))
            way += off;
        flight.velocity = Along(wall->normal, flight.velocity);
        // Kept after the wall is left behind, since PullOver needs it in later steps to find the
        // rim.
        flight.wall = -wall->normal.Flat().Normalized();
    }
    feet += way;
    if (const auto ground = body.GroundAt(feet)) {
        // Who flies into such a place bounces off, and falls before it. Who falls has to land somewhere.
        if (const Vector3 onward = flight.velocity.Flat();
            onward.Length() > Rebound && !body.HasRoomAbove(feet, ground->point.y)) {
            // All level speed is replaced by 1 m/s backwards: 4 forward becomes 1 back, while
            // rising or falling goes on. Returning here leaves the feet where the step began.
            flight.velocity -= onward + onward.Normalized() * Rebound;
            return;
        }
        // The feet are set onto the ground even when it doesn't count as a landing. On a slope
        // that is too steep, the flight then slides along it.
        feet = ground->point;
        flight.hasLanded = IsLanding(*ground, flight.time);
        if (!flight.hasLanded)
            flight.velocity = Along(ground->normal, flight.velocity);
    }
    flight.feet = feet;
}

bool JetPack::PullOver(Flight& flight, float seconds) const {
    // In metres a second. Who still rises faster than that needs no help yet.
    constexpr float Speed = 3, Soles = 0.1f;
    if (flight.wall == Vector3::Zero || flight.velocity.y > Speed)
        return false;
    const std::optional<Hit> rim = body.RimAhead(flight.feet, flight.wall);
    // A rim that one couldn't land on is no help, as the pull would lead to a place where the
    // flight can't end.
    if (!rim || !IsLanding(*rim, flight.time))
        return false;
    const bool isBelow = flight.feet.y < rim->point.y;
    // Straight up until the feet are level with the rim, then level over it. The velocity is
    // replaced, so gravity doesn't add up during the pull.
    flight.velocity = (isBelow ? Vector3::Up : flight.wall) * Speed;
    flight.feet += flight.velocity * seconds;
    // Looked for a little below the soles, and only once the feet are no longer below the rim.
    const auto ground = isBelow ? std::nullopt : body.GroundAt(flight.feet - Vector3::Up * Soles);
    flight.hasLanded = ground && IsLanding(*ground, flight.time);
    if (flight.hasLanded)
        flight.feet = ground->point;
    return true;
}

Vector3 JetPack::Lift(Vector3 velocity) const {
    if (onlyLiftWhenFalling && velocity.y >= 0)
        return Vector3::Zero;
    const Vector3 span =
        rig->rightHandAnchor->transform.Position() - rig->leftHandAnchor->transform.Position();
    // The lift stands square to the line between the hands, so holding one higher leans it
    // sideways and steers. Level hands 1.5 m apart give 1.5 * 5.5 = 8.25 m/s² against gravity at
    // the default force.
    return Quaternion::Look(span).Up() * (span.Length() * liftForce);
}

bool JetPack::IsLanding(const Hit& ground, float time) const {
    // Keys walk on anything that is solid; sticks only on the ground that is baked, and a roof can be left by
    // another flight.
    const bool isFloor =
        AppSettings::instance->FPSMode ||
        (LayerBit(ground.collider->object.layer) & LayersNamed({"Ground", "TeleportPoints", "Alive"}));
    const bool climbsBesideWays =
        checkNavmesh && rig->climbingEnabled && !Paths::instance->NearestPoint(ground.point, 0.5f);
    // A normal of 0.7 upwards is a slope of about 45 degrees; steeper ground doesn't end the
    // flight.
    return isFloor && time > ShortestFlight && ground.normal.y > LandingSlope && !climbsBesideWays;
}

// The point has to be a copy: Fly passes the flight's own feet, which ForceLand clears before the
// effect is shown there.
void JetPack::Land(Vector3 point) {
    if (checkNavmesh && !Paths::instance->NearestPoint(point, 0.5f))
        rig->failedLanding = true;
    RigTravel::StandAt(*rig, point);
    ForceLand();
    if (landingEffect)
        RigTravel::ShowEffect(*landingEffect, point, Quaternion::Identity);
}

void JetPack::ForceLand() {
    // Cleared even when the rig doesn't fly, as when someone is freed from a crevice while
    // standing. The rest undoes what Fall began, and so is only for a rig in flight.
    flight = {};
    counter = 0;
    if (!rig->isJumping)
        return;
    rig->Land();
    if (Mode() == AppSettings::JetPackMode::Tunnel)
        RigTravel::NarrowView(*rig, false);
}
