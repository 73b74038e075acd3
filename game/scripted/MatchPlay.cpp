#include "game/scripted/MatchPlay.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>
#include <utility>

#include "engine/paths/Paths.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/match/GameControllerBase.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/movement/RigTravel.h"
#include "game/scripted/BaseWorks.h"
#include "game/scripted/Duty.h"
#include "game/scripted/Gunplay.h"
#include "game/scripted/ScriptedPlayer.h"
#include "game/units/TalvecAISystem.h"

namespace {

/// In metres: whom it fights where it stands, and on its way.
constexpr float FightingRange = 60, RangeOnTheWay = 25;

bool IsMatchOver() {
    return AppSettings::instance->gameState == GameState::GameEnded;
}

bool IsDown() {
    const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance;
    return !rig || !rig->myCharacter || rig->IsDead();
}

/// Who may hardly come back goes on only when nothing follows.
bool HasFewLives() {
    constexpr int Few = 3;
    const int lives = GameControllerBase::instance->GetRespawnLimit(false);
    return lives >= 0 && lives <= Few;
}

bool IsFollowed() {
    constexpr float CatchingUp = 45;
    const std::vector<Ref<SceneObject>> enemies = Thing("enemy").All();
    return !enemies.empty() && enemies.front()->Get<TalvecAISystem>() &&
           Distance(enemies.front()->transform.Position(), Senses::Feet()) < CatchingUp;
}

/// It is seen within that range, or heard round the corner.
bool IsEnemyAbout(float range) {
    constexpr float Hearing = 10;
    const Ref<SceneObject> enemy = Thing("enemy").Object();
    const float distance = enemy ? Distance(enemy->transform.Position(), Senses::Feet()) : INFINITY;
    return distance < Hearing || (distance < range && Senses::Sees(*enemy));
}

bool CarriesIt(const Duty& duty) {
    return ZelvorPlayerController::instance->jetPackDisabled && duty.kind == Duty::Kind::Carry;
}

/// One of the last of a wave, that does not come any nearer: somebody has to go and look for it.
Ref<SceneObject> Straggler(const Duty& duty) {
    constexpr int Last = 3;
    constexpr float Vicinity = 80;
    std::vector<Ref<SceneObject>> enemies = Thing("enemy").All();
    std::erase_if(enemies, [](const Ref<SceneObject>& one) { return !one->Get<TalvecAISystem>(); });
    const bool isLast = !enemies.empty() && std::ssize(enemies) <= Last &&
                        !GameControllerBase::instance->waveManager->IsSpawningWave();
    return isLast && Distance(enemies.front()->transform.Position(), duty.place) < Vicinity ? enemies.front()
                                                                                            : nullptr;
}

/// Runs toward it for a moment.
Routine RunOn(ScriptedPlayer& player, Vector3 goal, float nearness) {
    constexpr float AMoment = 0.4f, Nowhere = 0.6f;
    const Vector3 start = Senses::Feet();
    player.body->Push(Key::LeftShift, 1);
    co_await player.WalkOn(AMoment, [&] {
        const bool isThere = IsDown() || (goal - Senses::Feet()).Flat().Length() <= nearness;
        return isThere ? std::nullopt : std::optional(goal);
    });
    player.body->Push(Key::LeftShift, 0);
    if (Distance(start, Senses::Feet()) < Nowhere && (goal - start).Flat().Length() > nearness)
        co_await player.JumpOff(goal);
}

/// Goes to look for it, and shoots from where it can't get on.
Routine Hunt(ScriptedPlayer& player, Ref<SceneObject> prey) {
    constexpr float NoStep = 0.3f;
    const Vector3 start = Senses::Feet();
    co_await RunOn(player, prey->transform.Position(), 1);
    if (Distance(start, Senses::Feet()) < NoStep)
        co_await MakeMoveOfFight(player);
}

Routine PressAndTake(ScriptedPlayer& player, Ref<SceneObject> thing, float nearness) {
    constexpr float ArmsLength = 0.9f;
    const bool reaches = player.body->gear == ScriptedPlayer::Gear::Headset;
    co_await player.WalkTo(Senses::MiddleOf(*thing), reaches ? ArmsLength : nearness);
    co_await player.LookAt(Senses::MiddleOf(*thing));
    co_await RealSeconds(0.1f);
    if (!reaches) {
        co_await player.Tap(Key::G);
        co_return;
    }
    // The main hand keeps its gun. A grip that is held lasts until what it carries has arrived.
    const Side other = ScriptedPlayer::OtherSide();
    player.body->Push(KeyOn(other, Key::LeftGrip), 0);
    co_await player.ReachFor(Senses::MiddleOf(*thing), other);
    player.body->Push(KeyOn(other, Key::LeftGrip), 1);
    co_await RealSeconds(0.2f);
    player.body->Rest(other);
}

/// After a burden that has fallen, or a button, it would go on reaching out.
void LetGrip(const ScriptedPlayer& player) {
    if (player.body->gear == ScriptedPlayer::Gear::Headset)
        player.body->Push(KeyOn(ScriptedPlayer::OtherSide(), Key::LeftGrip), 0);
}

/// One move toward what the match wants.
Routine GoAbout(ScriptedPlayer& player, Duty duty) {
    const float left = (duty.place - Senses::Feet()).Flat().Length();
    if (duty.kind == Duty::Kind::Carry && !CarriesIt(duty)) {
        if (Distance(duty.thing->transform.Position(), Senses::Feet()) > 3)
            co_await RunOn(player, duty.thing->transform.Position(), 1.5f);
        else
            co_await PressAndTake(player, duty.thing, 1.2f);
    } else if (left > duty.nearness) {
        co_await RunOn(player, duty.place, duty.nearness);
    } else if (duty.kind == Duty::Kind::Destroy && !Senses::Sees(*duty.thing)) {
        co_await RunOn(player, duty.place, 5);
    } else if (duty.kind == Duty::Kind::Capture) {
        co_await PressAndTake(player, duty.thing->FindChild("DominationPush")->FindChild("Button"), 1.3f);
    } else {
        co_await MakeMoveOfFight(player);
    }
}

/// What can't be done now is tried again later.
Routine TryTo(ScriptedPlayer& player, Routine move) {
    try {
        co_await std::move(move);
    } catch (const std::runtime_error&) {
        player.Stride(false);
    }
}

/// Who carries something can't fly, and there are places that one leaves only so.
class Trap {
public:
    /// The player has carried it for a while without coming nearer to its goal.
    bool Holds(const Duty& duty) {
        constexpr float Progress = 3;
        constexpr double Patience = 10;
        const double now = Game::Current()->clock.RealNow();
        const Vector3 feet = Senses::Feet();
        const bool isUnderWay = CarriesIt(duty) && (duty.place - feet).Flat().Length() > duty.nearness;
        const Path way = Paths::instance->Find(feet, duty.place);
        if (!isUnderWay || (way.status == PathStatus::Complete && way.Length() < least - Progress)) {
            least = isUnderWay ? way.Length() : INFINITY;
            since = now;
        }
        return now > since + Patience;
    }

private:
    float least = INFINITY;
    double since = 0;
};

/// What is let go of comes to rest on the way from which it was carried off.
Routine FlyBackToWay(ScriptedPlayer& player, Ref<SceneObject> burden) {
    constexpr float UntilItRests = 2, BesideTheWay = 0.6f, AnyWay = 120;
    constexpr int Tries = 8;
    LetGrip(player);
    if (player.body->gear == ScriptedPlayer::Gear::Mouse)
        co_await player.Tap(Key::G);
    co_await RealSeconds(UntilItRests);
    for (int tries = 0; tries < Tries && burden && !IsDown(); ++tries) {
        const Vector3 goal = burden->transform.Position();
        const std::optional<Vector3> ground = Paths::instance->NearestPoint(Senses::Feet(), BesideTheWay);
        if (ground && Paths::instance->CanReach(*ground, goal))
            break;
        const Vector3 aside =
            Quaternion::Euler(0, player.luck.Float(-AnyWay, AnyWay), 0) * (goal - Senses::Feet()).Flat();
        if (RigTravel::Teleports())
            co_await player.JumpOff(goal);
        else
            co_await player.Fly(aside.Normalized() + Vector3::Up * player.luck.Float(1, 4));
    }
}

bool Builds(Character character) {
    return character == Character::Commander || character == Character::Newcomer;
}

Duty DutyOf(Character character, const BaseWorks& works, const Ref<SceneObject>& prey) {
    const Duty duty = Duty::Now(prey), home = Duty::AtHome();
    // A newcomer sets out for a nest with nothing built, but digs in where lives are few.
    const bool leavesHome = (duty.IsSortie() && character == Character::Commander) ||
                            (duty.kind == Duty::Kind::Reach && HasFewLives());
    const bool isHome = home.thing && Distance(home.place, Senses::Feet()) < FightingRange;
    const bool prepares = Builds(character) && leavesHome && isHome && !works.IsHomeSafe();
    return prepares ? home : duty;
}

}  // namespace

Routine PlayMatch(ScriptedPlayer& player, Character character) {
    if (character == Character::Idler)
        co_await Until(IsMatchOver);
    constexpr float PauseOfNewcomer = 40;
    BaseWorks works(player, character == Character::Newcomer ? PauseOfNewcomer : 1);
    Trap trap;
    for (; !IsMatchOver(); co_await NextFrame()) {
        if (IsDown()) {
            player.prey = nullptr;
            continue;
        }
        const Duty duty = DutyOf(character, works, player.prey);
        player.prey = duty.kind == Duty::Kind::Destroy ? duty.thing : nullptr;
        if (!CarriesIt(duty))
            LetGrip(player);
        if (trap.Holds(duty)) {
            co_await TryTo(player, FlyBackToWay(player, duty.thing));
            continue;
        }
        if (Builds(character))
            if (const std::optional<BaseWorks::Job> job = works.Next(duty)) {
                co_await works.Do(*job);
                continue;
            }
        const bool isThere = (duty.place - Senses::Feet()).Flat().Length() <= duty.nearness + 1;
        // Rivals also shoot from afar.
        const bool standsItsGround = isThere || AppSettings::instance->IsPlayingInVersusMode();
        const bool waits = duty.kind == Duty::Kind::Reach && HasFewLives() && IsFollowed();
        if (!CarriesIt(duty) && (waits || IsEnemyAbout(standsItsGround ? FightingRange : RangeOnTheWay)))
            co_await MakeMoveOfFight(player);
        else if (const Ref<SceneObject> prey = duty.kind == Duty::Kind::Defend ? Straggler(duty) : nullptr)
            co_await Hunt(player, prey);
        else
            co_await TryTo(player, GoAbout(player, duty));
    }
    LetGrip(player);
}
