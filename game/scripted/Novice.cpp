/*
 * Plays lessons, or a match without them, by what the game shows: control hints, marks, quoted
 * button names and the trail on the ground. PlayAsNovice repeats one round per frame: Fear judges
 * the nearest enemy, Builder may put something up where no lessons run, and otherwise
 * DoWhatIsShown turns the present hint into a single short routine. Since moves are short and keep
 * hardly any state, the next round decides afresh from what is shown then. A move that fails with
 * a runtime_error is dropped and its message kept, and a lesson step that takes too long ends the
 * play with an exception.
 */
#include "game/scripted/Novice.h"

#include <algorithm>
#include <memory>
#include <stdexcept>

#include "engine/effects/WorldLine.h"
#include "engine/objects/Find.h"
#include "engine/panels/Button.h"
#include "engine/panels/Group.h"
#include "engine/panels/Text.h"
#include "engine/paths/Paths.h"
#include "engine/text/NumberText.h"
#include "game/actors/ZelvorActor.h"
#include "game/actors/rewards/DropshipParachute.h"
#include "game/actors/visuals/FloatingSign.h"
#include "game/command_ui/menu/StructuresCooldownController.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/interaction/VRInteractor.h"
#include "game/match/GameControllerBase.h"
#include "game/match/modes/objects/DrawnWay.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/scripted/Gunplay.h"
#include "game/scripted/ScriptedPlayer.h"
#include "game/scripted/Snapshot.h"
#include "game/tutorials/ControlHint.h"
#include "game/tutorials/JetPackArcTutorial.h"
#include "game/tutorials/LessonGuide.h"
#include "game/tutorials/Lessons.h"
#include "game/tutorials/ReloadIndicatorController.h"
#include "game/weapons/guns/VRGunHandler.h"
#include "game/weapons/parts/VRGunSlide.h"
#include "game/weapons/parts/VRMagazine.h"

namespace {

using Controls::Deed;
using Gear = ScriptedPlayer::Gear;

bool IsBattleOver() {
    return AppSettings::instance->gameState == GameState::GameEnded;
}

/// All that there was to learn.
bool HasLearned() {
    // Lessons without any steps don't count as learned; otherwise 0 >= 0 would end the play before
    // it begins.
    const Ref<Lessons> lessons = Lessons::instance;
    return lessons && !lessons->steps.empty() && lessons->currentStep >= std::ssize(lessons->steps);
}

bool IsNoviceDown() {
    const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance;
    // A missing rig or character counts as down too, so that callers needn't tell these cases
    // apart.
    return !rig || !rig->myCharacter || rig->IsDead();
}

/// The sign of a lesson hangs over it, or that of the nearest crate; none without one.
Ref<SceneObject> MarkedThing() {
    // The mark of a lesson goes before any crate. What is returned is the thing that the mark
    // hangs on, not the mark.
    const Ref<SceneObject> mark = Thing("Lesson mark").Object();
    if (mark)
        return mark->Parent();
    Ref<SceneObject> nearest;
    // Other things carry floating signs as well; only those with a parachute component count as
    // crates here.
    for (const Ref<FloatingSign>& sign : FindAll<FloatingSign>())
        if (const Ref<SceneObject> thing = sign->object.Parent();
            thing && thing->Get<DropshipParachute>() &&
            (!nearest || Distance(thing->transform.Position(), Senses::Feet()) <
                             Distance(nearest->transform.Position(), Senses::Feet())))
            nearest = thing;
    return nearest;
}

/// Whom it fights, and whether that is of any use.
class Fear {
public:
    /// An enemy is near and in sight. One that is shot at in vain, since something covers it, is to be met
    /// from elsewhere: for a while the novice goes on.
    bool IsNear() {
        // Patience is how long it fights without effect, GoingOn how long it then ignores the
        // enemy. If neither enemy nor health changes from second 0 on, the answer is yes until 5,
        // no until 8, and then the count starts anew.
        constexpr float Alarming = 22;
        constexpr double Patience = 5, GoingOn = 3;
        const double now = Game::Current()->clock.RealNow();
        const Ref<SceneObject> nearest = Thing("enemy").Object();
        const Ref<ZelvorActor> actor = ZelvorActor::Of(nearest);
        const int healthNow = actor ? actor->CurrentHealth : 0;
        // Asking changes the state: each call compares the nearest enemy and its health with those
        // of the call before. A hit, or another enemy coming nearest, restarts the time.
        if (std::exchange(enemy, nearest) != nearest || std::exchange(health, healthNow) != healthNow ||
            now > changedAt + Patience + GoingOn)
            changedAt = now;
        return nearest && Distance(nearest->transform.Position(), Senses::Feet()) < Alarming &&
               Senses::Sees(*nearest) && now < changedAt + Patience;
    }

private:
    Ref<SceneObject> enemy;
    int health = 0;
    // Real time of the last change in enemy or health, or of the last fresh start after a pause.
    double changedAt = 0;
};

/// By the marks of any language.
bool Quotes(const std::string& words, const std::string& name) {
    // A closing mark in one language opens in another, so the pairs are tested whole. The last
    // pair has a space inside the marks.
    constexpr std::pair<const char*, const char*> Marks[] = {{"“", "”"}, {"«", "»"},   {"„", "“"},
                                                             {"”", "”"}, {"「", "」"}, {"« ", " »"}};
    // The name has to fill the quotation marks entirely: “Gun turret” doesn't quote "Gun".
    return std::ranges::any_of(Marks, [&](const auto& marks) {
        return words.find(marks.first + name + marks.second) != std::string::npos;
    });
}

/// One that the words quote. What it brings may stand behind its name.
std::string NamedButton() {
    if (!Lessons::instance)
        return "";
    const std::string words = Lessons::instance->Words();
    // A label such as "Turret +5" is compared as "Turret"; without " +" the whole label is
    // compared. The full label is returned, as that is what Press looks for. Buttons that are off
    // or have no text are skipped, and the first match wins.
    for (const Ref<Button>& button : FindAll<Button>())
        if (const Ref<Text> text = button->object.GetBelow<Text>(); text && button->IsOn())
            if (const std::string name = text->Get().substr(0, text->Get().find(" +")); Quotes(words, name))
                return text->Get();
    return "";
}

/// The only thing that can be built.
std::string OnlyCard() {
    std::vector<Ref<StructuresCooldownController>> cards = FindAll<StructuresCooldownController>();
    // A card with an alpha of 0 counts as not on offer. If two or more are left, the answer is
    // empty, since nothing tells which one is meant.
    std::erase_if(cards, [](const auto& card) { return card->object.template Get<Group>()->Alpha() == 0; });
    return cards.size() == 1 ? cards.front()->object.Name() : "";
}

Routine WalkFor(ScriptedPlayer& player, Vector3 goal, float seconds, float nearness) {
    // Used twice: as the distance below which it counts as stuck, and as a margin on the goal.
    // With a nearness of 1 and the goal 1.2 away, a very short walk is all that was needed and no
    // jump follows.
    constexpr float Nowhere = 0.3f;
    const Vector3 start = Senses::Feet();
    // The goal is asked for again during the walk, and an empty answer ends it: on arrival, or
    // when the player goes down.
    co_await player.WalkOn(seconds, [&] {
        const bool isThere = IsNoviceDown() || (goal - Senses::Feet()).Flat().Length() <= nearness;
        return isThere ? std::nullopt : std::optional(goal);
    });
    // A rock or a comrade can be in the way.
    if (!IsNoviceDown() && Distance(start, Senses::Feet()) < Nowhere &&
        (goal - start).Flat().Length() > nearness + Nowhere)
        co_await player.JumpOff(goal);
}

// The name is taken by value because the routine outlives its caller's variables: DoWhatIsShown
// hands it a local string and returns before the routine is through. The patience set here stays
// in force afterwards.
Routine Press(ScriptedPlayer& player, std::string button) {
    player.patience = 4;
    co_await player.PressControl(button);
    co_await RealSeconds(0.4f);
}

/// As the arc in the air shows it.
Routine JumpAlong(ScriptedPlayer& player, Ref<SceneObject> goal) {
    constexpr float Edge = 0.8f;
    const Vector3 place = goal->transform.Position();
    // The last corner is as near as one can get on foot, which need not be at the goal.
    const std::vector<Vector3> way = Paths::instance->Find(Senses::Feet(), place).corners;
    // A launch of zero length means that no flight leads from that point to the goal.
    const auto leadsOn = [&](Vector3 point) {
        // No flight leads up from right below a ledge.
        return Distance(point, place) < Edge || JetPackArcTutorial::LaunchTo(point, place).Length() > 0;
    };
    // Walking comes first where it still gains ground and ends at a point from which the goal can
    // be reached, by a flight or because it is right there.
    if (!way.empty() && (way.back() - Senses::Feet()).Flat().Length() > Edge && leadsOn(way.back())) {
        co_await WalkFor(player, way.back(), 1.5f, Edge);
        co_return;
    }
    const Vector3 launch = JetPackArcTutorial::LaunchTo(Senses::Feet(), place);
    if (launch.Length() == 0) {
        // The point opposite the goal, as seen from the feet: with the feet at 8 and the goal at
        // 10 it walks toward 6. Farther from the ledge, a later round may find a launch.
        co_await WalkFor(player, Senses::Feet() * 2 - place, 1.5f, Edge);
        co_return;
    }
    co_await player.Fly(launch);
}

/// Onto what the arc locks onto.
Routine RiseTo(ScriptedPlayer& player, Ref<SceneObject> goal, Controls::Control control) {
    // From where it can't be reached, one tries from nearer.
    const float near = player.luck.Float(2, 9);
    // The distance has been drawn anew for this call, so a goal missed from 9 metres is tried from
    // another distance next time.
    const Vector3 place = goal->transform.Position();
    if ((place - Senses::Feet()).Flat().Length() > near) {
        co_await WalkFor(player, place, 1.5f, near);
        co_return;
    }
    // It aims a little above the goal, holds the control for half a second and lets go. The last
    // wait leaves time for the flight before the next round decides.
    co_await player.AimAt(Thing(place + Vector3::Up * 0.8f), control.hand);
    player.Hold(control);
    co_await RealSeconds(0.5f);
    player.Hold(control, false);
    co_await RealSeconds(0.7f);
}

/// As a figure shows it: a palm before the eyes, as if to stop somebody.
Routine HoldUpHand(ScriptedPlayer& player) {
    const bool isLeft = Senses::MainSide() == Side::Right;
    const Side other = isLeft ? Side::Left : Side::Right;
    // Mirrors the pose, so that one set of numbers serves either hand.
    const float side = isLeft ? 1 : -1;
    co_await player.Glide(
        ScriptedBody::HandOn(other),
        {{-0.1f * side, -0.05f, 0.4f}, Quaternion::Look(Vector3::Up, Vector3::Right * side)});
    // Held long enough to be taken for the gesture; then the hand is given free again.
    co_await RealSeconds(1.5f);
    player.body->Rest(other);
}

/// A panel or another building may be before it.
Routine WalkAround(ScriptedPlayer& player, Ref<SceneObject> thing) {
    constexpr float Away = 3.5f, Seconds = 1.5f;
    // Any direction will do, since each call draws a new one: if the thing is still hidden from
    // there, the next try comes from another side.
    const Vector3 side = Quaternion::Euler(0, player.luck.Float(0, 360), 0) * Vector3::Forward;
    co_await WalkFor(player, thing->transform.Position() + side * Away, Seconds, 0.5f);
}

// Makes a single try and doesn't check whether it worked. The callers come back as long as the
// player is still placing.
Routine PlaceBuilding(ScriptedPlayer& player) {
    player.patience = 4;
    // Now and then one looks for room behind oneself.
    const float widest = player.luck.Float() < 0.8f ? 60 : 180;
    const float turn = player.luck.Float(-widest, widest), far = player.luck.Float(3, 8);
    // The turn counts from where the player faces, and the height is that of the feet. A turn of 0
    // and a distance of 5 give the point five metres straight ahead.
    const Vector3 place =
        Senses::Feet() + Senses::Facing() * Quaternion::Euler(0, turn, 0) * Vector3::Forward * far;
    co_await player.Click(Thing(place));
    co_await RealSeconds(0.5f);
}

/// In a match that teaches nothing more: guns and droids, by the menu that both lessons have shown.
class Builder {
public:
    /// The next that there are minerals for; empty for none, or when the last try was just now.
    std::string Next() const {
        const Ref<GameControllerBase> hub = GameControllerBase::instance;
        // Even counts give a turret, odd ones a droid: the first try is a turret, the second a
        // droid, the third a turret again.
        const std::string what = built % 2 ? "CombatDroid" : "Turret";
        // The order matters: the resources are read from the hub only once a match is known to be
        // running. Both names have to be in the structures config, as the result of the lookup is
        // used unchecked.
        const bool canPay = !Lessons::instance && GameControllerBase::IsRunning() &&
                            hub->availableResources() >=
                                float(AppSettings::instance->structuresConfig.FindByName(what)->cost);
        return canPay && Game::Current()->clock.HasReachedReal(nextTry) ? what : "";
    }

    Routine Build(ScriptedPlayer& player, std::string what) {
        constexpr double Pause = 8;
        constexpr int Patience = 6;
        // Time and count are set before anything that can throw. A failed try therefore also costs
        // the pause, and the next one goes for the other kind.
        nextTry = Game::Current()->clock.RealNow() + Pause;
        ++built;
        // The same tap also closes an open menu, as PlayAsNovice uses it, so it is made only when
        // the menu is closed.
        if (!ZelvorPlayerController::instance->contextualUIOpen)
            co_await player.TapForHandMenu();
        co_await Press(player, what + " card");
        // Each round is another random place, until one is accepted, the player goes down or the
        // patience is used up.
        for (int i = 0; i < Patience && !IsNoviceDown() && ZelvorPlayerController::instance->IsPlacing(); ++i)
            co_await PlaceBuilding(player);
        // No place was accepted, so it uses the hand menu control rather than go on placing.
        if (!IsNoviceDown() && ZelvorPlayerController::instance->IsPlacing())
            co_await player.Use(Controls::For(Deed::HandMenu));
    }

private:
    // Counts tries, not finished buildings; whether it is even or odd picks the next kind.
    int built = 0;
    double nextTry = 0;
};

// One stage for each call: draw the gun, come near and into sight, see to an empty gun, or shoot.
// After each stage it returns, so that the next round can react to a new hint or an enemy.
Routine ShootAt(ScriptedPlayer& player, Ref<SceneObject> thing) {
    constexpr float Near = 12;
    if (!Senses::HeldGun()) {
        co_await DrawGun(player);
        co_return;
    }
    if (Distance(thing->transform.Position(), Senses::Feet()) > Near || !Senses::Sees(*thing)) {
        co_await WalkFor(player, thing->transform.Position(), 1, 3);
        co_return;
    }
    if (Senses::HeldGun()->BulletsLeft() == 0) {
        co_await MakeMoveOfFight(player);
        co_return;
    }
    co_await player.AimAt(Thing(Senses::MiddleOf(*thing)));
    co_await player.Tap(player.Trigger(), 0.4f);
}

/// Where the trail on the ground leads next, for who follows it with their eyes; or onto it.
std::optional<Vector3> NextOfDrawnWay() {
    constexpr float Ahead = 5;
    const Ref<DrawnWay> way = FindFirst<DrawnWay>();
    const std::vector<Vector3> trail = way ? way->pathTrail->PointsInWorld() : std::vector<Vector3>();
    // Without a way the trail is empty, so the first condition also keeps the second from using a
    // null reference.
    if (trail.empty() || !way->pathTrail->IsOn())
        return {};
    const auto fromFeet = [](Vector3 point) { return Distance(point, Senses::Feet()); };
    // The search begins at the nearest point, so that stretches already walked don't call the
    // player back. With points at 0, 2, 4, 6 and 8 metres and the feet at 2, the next is 8, the
    // first that is more than 5 away. Near the end it is the last point.
    const auto nearest = std::ranges::min_element(trail, {}, fromFeet);
    const auto next =
        std::find_if(nearest, trail.end(), [&](Vector3 point) { return fromFeet(point) > Ahead; });
    return next == trail.end() ? trail.back() : *next;
}

/// The arrows in the air lead to the magazines on the belt, to the gun or to its slide.
Routine UseFreeHand(ScriptedPlayer& player, Ref<SceneObject> place, Controls::Control grip) {
    constexpr float Pull = 0.12f;
    const Side side = Senses::MainSide() == Side::Right ? Side::Left : Side::Right;
    const ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    // A hand that already holds something only has to bring it there. An empty one closes on the
    // place, and pulls if that is a slide.
    const bool pulls = bool(place->Get<VRGunSlide>()), brings = bool(rig.SecondaryHand()->heldItem);
    // Comes from a little below first, so that the item approaches the place from underneath.
    if (brings)
        co_await player.ReachFor(Thing(place->transform.PointToWorld({0, -0.2f, 0})), side);
    co_await player.ReachFor(place->transform.Position(), side);
    if (brings)
        co_return;
    player.Hold(grip);
    co_await RealSeconds(0.1f);
    // However long a frame takes, the hand has closed before it moves on.
    co_await NextFrame();
    co_await NextFrame();
    // Back against the direction the player faces, with the grip still closed; it is released only
    // after the pull.
    if (pulls)
        co_await player.ReachFor(Thing(place->transform.Position() - Senses::Facing().Forward() * Pull),
                                 side);
    player.Hold(grip, false);
    co_await RealSeconds(0.2f);
}

/// What a panel before it asks for; empty for none.
std::string ButtonToPress(Deed shown) {
    const ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    // With the multitool in hand, a hint to fire means the world and not a panel, so quoted names
    // are ignored then. An only card counts just while the menu is open.
    const std::string named = rig.HoldsMultitool() && shown == Deed::Fire ? "" : NamedButton();
    return !named.empty() ? named : rig.contextualUIOpen ? OnlyCard() : "";
}

/// Mostly where a lesson marks the ground.
Routine PlaceWhereShown(ScriptedPlayer& player) {
    const Ref<SceneObject> sign = Thing("Lesson mark").Object();
    // One time in five it tries elsewhere, so it doesn't insist forever on a spot that isn't
    // accepted.
    return sign && player.luck.Float() < 0.8f ? player.Click(Thing(sign->Parent()->transform.Position()))
                                              : PlaceBuilding(player);
}

/// With the multitool, on what is marked; none to build.
Routine Command(ScriptedPlayer& player, Ref<SceneObject> marked) {
    if (!marked)
        return PlaceBuilding(player);
    // Even a thing in sight is walked around in three of ten cases; otherwise clicks without
    // effect could go on from the same spot.
    if (!Senses::Sees(*marked) || player.luck.Float() < 0.3f)
        return WalkAround(player, marked);
    return player.Click(Thing(Senses::MiddleOf(*marked)));
}

/// Where nothing tells what to do with the hands.
Routine GoOn(ScriptedPlayer& player, Deed shown) {
    const Ref<VRGunHandler> gun = Senses::HeldGun();
    // A gun without a magazine counts as not full, and is therefore reloaded below.
    const bool isFull = gun && gun->magazine && gun->BulletsLeft() >= gun->magazine->clipSize;
    // The trail goes first, then reloading if no control is shown, then the guide if there is no
    // enemy, and a move of fight when nothing else applies.
    if (const std::optional<Vector3> next = NextOfDrawnWay())
        return WalkFor(player, *next, 0.6f, 1);
    if (shown == Deed::None && gun && !isFull)
        return ReloadGun(player);
    if (const Ref<LessonGuide> guide = FindFirst<LessonGuide>(); guide && !Thing("enemy").Object())
        return WalkFor(player, guide->transform.Position(), 0.6f, 2);
    return MakeMoveOfFight(player);
}

// Not a coroutine itself: it chooses at once and returns the one routine to be awaited. The order
// is the priority. Buttons, menu, placing, reloading and the free hand come before fear, so an
// enemy in sight doesn't keep it from finishing these; all that follows gives way to a fight.
Routine DoWhatIsShown(ScriptedPlayer& player, bool isAfraid) {
    const Deed shown = ControlHint::Shown();
    const bool hasHeadset = player.body->gear == Gear::Headset;
    const auto press = [&] { return player.Use(Controls::For(shown), 0.3f); };
    if (const std::string button = ButtonToPress(shown); !button.empty())
        return Press(player, button);
    if (shown == Deed::HandMenu)
        return player.TapForHandMenu();
    if (shown == Deed::Fire && ZelvorPlayerController::instance->IsPlacing())
        return PlaceWhereShown(player);
    if (shown == Deed::Reload)
        return press();
    // The hint alone isn't enough: without arrows that have a goal, there is nothing to reach for,
    // and the choice goes on below.
    if (const auto arrows = FindFirst<ReloadIndicatorController>();
        shown == Deed::FreeHand && arrows && arrows->Goal())
        return UseFreeHand(player, arrows->Goal(), Controls::For(shown));
    if (isAfraid)
        return MakeMoveOfFight(player);

    const Ref<SceneObject> marked = MarkedThing();
    switch (shown) {
        case Deed::Weapons:
            // With a headset the hint is followed by the control itself, otherwise by the routine
            // that draws a gun.
            return hasHeadset ? press() : DrawGun(player);
        case Deed::Grip:
            return DrawGun(player);
        case Deed::Pulse:
            return hasHeadset ? HoldUpHand(player) : press();
        case Deed::Jump:
        case Deed::Map:
        case Deed::ViewFromAbove:
        case Deed::Scope:
            return press();
        case Deed::Fire:
            if (ZelvorPlayerController::instance->HoldsMultitool())
                return Command(player, marked);
            return marked ? ShootAt(player, marked) : GoOn(player, shown);
        case Deed::Fly:
            if (!marked)
                return GoOn(player, shown);
            // The arc in the air decides which way up is meant: if it is there, the player flies
            // along it, if not, it uses the control that was shown.
            return FindFirst<JetPackArcTutorial>() ? JumpAlong(player, marked)
                                                   : RiseTo(player, marked, Controls::For(shown));
        case Deed::None:
        case Deed::Walk:
            return marked ? WalkFor(player, marked->transform.Position(), 0.6f, 0.5f) : GoOn(player, shown);
        default:
            return GoOn(player, shown);
    }
}

/// All that the player is asked for; it changes within a step too.
std::string AskedNow() {
    // The result serves only for comparison: step, words, hint, menu and placing are joined, so a
    // change in any one of them makes a new request. It needs Lessons::instance, which
    // PlayAsNovice tests beforehand.
    const ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    return std::to_string(Lessons::instance->currentStep) + Lessons::instance->Words() +
           std::to_string(int(ControlHint::Shown())) + (rig.contextualUIOpen ? "menu" : "") +
           (rig.IsPlacing() ? "placing" : "");
}

/// Where the eyes go first.
Vector3 EyeCatcher() {
    // From the most particular to the most general: what is marked, the trail, an enemy in sight,
    // and finally a point ten metres ahead. Marks and trail are raised by one metre, since their
    // positions are at the ground.
    if (const Ref<SceneObject> marked = MarkedThing())
        return marked->transform.Position() + Vector3::Up;
    if (const std::optional<Vector3> next = NextOfDrawnWay())
        return *next + Vector3::Up;
    if (const Ref<SceneObject> enemy = Thing("enemy").Object(); enemy && Senses::Sees(*enemy))
        return Senses::MiddleOf(*enemy);
    return Senses::Eyes().Position() + Senses::Facing().Forward() * 10;
}

/// Of somebody who is shown a control there, or a menu.
void HoldHandsInView(ScriptedPlayer& player) {
    const bool isInMenu = ZelvorPlayerController::instance->contextualUIOpen;
    // The part of the look that the body's facing doesn't have. Turned by it, the hands stay in
    // view when the eyes look up or down; in a menu they keep to the body.
    const Quaternion nod = isInMenu ? Quaternion() : Senses::Facing().Inverse() * Senses::Eyes().Rotation();
    for (const Side side : {Side::Left, Side::Right}) {
        const bool holdsMenu = isInMenu && side != Senses::MainSide();
        // The hand with the menu comes closer to the middle. With the right as main hand, the left
        // is at -0.12 then and the right at 0.17.
        const float aside = (side == Side::Left ? -1 : 1) * (holdsMenu ? 0.12f : 0.17f);
        player.body->Glide(ScriptedBody::HandOn(side), {nod * Vector3{aside, -0.25f, 0.4f},
                                                        nod * Quaternion::Euler(holdsMenu ? -30 : 0, 0, 0)});
    }
}

/// What the player sees who was asked for something new three seconds ago.
Routine TakePictureOfRequest(ScriptedPlayer& player, std::string file) {
    constexpr double Seconds = 3;
    const Clock& clock = Game::Current()->clock;
    const std::string request = AskedNow();
    // These can be read once, because a change in either also changes AskedNow and so ends the
    // loop.
    const bool isPlacing = ZelvorPlayerController::instance->IsPlacing();
    const bool isInMenu = ZelvorPlayerController::instance->contextualUIOpen;
    const bool hasHands = player.body->gear == Gear::Headset;
    for (const double end = clock.RealNow() + Seconds; !clock.HasReachedReal(end); co_await NextFrame()) {
        // A request that doesn't last the three seconds gets no picture. Its number is used up
        // nevertheless, so the files in an album may have gaps.
        if (IsNoviceDown() || AskedNow() != request)
            co_return;
        if (hasHands && !isPlacing)
            HoldHandsInView(player);
        // Placing goes by the hand, so the main hand points to the ground below the eye-catcher.
        // In a menu the view stays as it is.
        if (isPlacing)
            player.PointToward(EyeCatcher() - Vector3::Up, Senses::MainSide());
        else if (!isInMenu)
            player.TurnToward(EyeCatcher());
    }
    // The picture is taken only when the frame is complete.
    co_await EndOfFrame();
    WriteSnapshot(file);
    if (player.print)
        player.print(file + ": " + Lessons::instance->Words());
    // With the menu open the hands stay where they are.
    if (hasHands && !isInMenu)
        for (const Side side : {Side::Left, Side::Right})
            player.body->Rest(side);
}

}  // namespace

Routine PlayAsNovice(ScriptedPlayer& player, std::string album) {
    constexpr float LongestStep = 240, ReadingSeconds = 2;
    const Clock& clock = Game::Current()->clock;
    // Not used by name: it exists from here to the end of the routine, and only if pictures are
    // wanted.
    const auto studio = album.empty() ? nullptr : std::make_unique<SnapshotStudio>();
    Fear fear;
    Builder builder;
    // A step of -1 stands for no lessons. As that is also the first value, a match without them
    // begins with no pause for reading.
    int step = -1, pictures = 0;
    std::string request, trouble;
    double since = clock.RealNow();
    for (; !IsBattleOver() && !HasLearned(); co_await NextFrame()) {
        const int now = Lessons::instance ? Lessons::instance->currentStep : -1;
        if (now != step) {
            if (player.print && step >= 0)
                player.print("step " + std::to_string(step) + ": " +
                             Fixed(float(clock.RealNow() - since), 1) + " s");
            step = now;
            since = clock.RealNow();
            trouble.clear();
            // The time for reading counts toward the step, since the clock was set before. With an
            // enemy near it goes without reading.
            if (!fear.IsNear())
                co_await RealSeconds(ReadingSeconds);
        }
        // This stands before the test for being down, so that a player who never gets up again
        // also runs into the limit. The message carries the last error, which is cleared at each
        // new step.
        if (now >= 0 && clock.RealNow() - since > LongestStep)
            throw std::runtime_error("The novice does not get beyond step " + std::to_string(step) + ": " +
                                     Lessons::instance->Words() + " It stands at " +
                                     Thing(Senses::Feet()).Name() + ". " + trouble);
        // In this loop, continue still waits for the next frame.
        if (IsNoviceDown())
            continue;
        if (!album.empty() && Lessons::instance && std::exchange(request, AskedNow()) != request)
            co_await TakePictureOfRequest(player, album + "/" + std::to_string(++pictures) + ".png");
        try {
            // Asked once and passed on, so that building and the hint go by the same answer in
            // this round.
            const bool isAfraid = fear.IsNear();
            // Fear keeps it from starting a building. If there is none to start and no lessons
            // run, a menu left open is closed before anything else.
            if (const std::string what = isAfraid ? "" : builder.Next(); !what.empty())
                co_await builder.Build(player, what);
            else if (!Lessons::instance && ZelvorPlayerController::instance->contextualUIOpen)
                co_await player.TapForHandMenu();
            else
                co_await DoWhatIsShown(player, isAfraid);
        } catch (const std::runtime_error& error) {
            // What can't be done now is tried again.
            trouble = error.what();
            // A move cut short by the error may have left the player striding.
            player.Stride(false);
        }
    }
}
