/*
 * Fights with a gun through the same keys, hand movements and pointing that a person would use.
 * `Fight` repeats until its condition holds, and in each round either walks toward an enemy that
 * has kept a standoff too long or makes one `MakeMoveOfFight`. That one looks at the present state
 * and draws, reloads, stalks or shoots, so after a death or an empty magazine the next round finds
 * its own way on. Moves are short because decisions are taken only between them.
 */
#include "game/scripted/Gunplay.h"

#include <stdexcept>
#include <utility>

#include "engine/maths/Numbers.h"
#include "engine/text/NumberText.h"
#include "game/actors/ZelvorActor.h"
#include "game/actors/minerals/MineralSource.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/scripted/ScriptedPlayer.h"
#include "game/scripted/Senses.h"
#include "game/weapons/guns/VRGunHandler.h"

namespace {

// In metres: how far it shoots, and by how much it may be off when it does.
constexpr float ShootingRange = 60;
constexpr float NearEnough = 0.45f;
/// So near, an enemy out of sight is likely at work on the base.
constexpr float StalkingRange = 18;
/// For so long it keeps to one enemy, and holds the trigger.
constexpr float BurstSeconds = 0.2f;
/// By how much a bad shot passes beside its goal.
constexpr float BadlyOff = 0.6f;

// Goes through the keys in order and stops as soon as a gun is in the hand. When none brings one
// it simply ends, and a later move of the fight tries again.
Routine DrawByKey(ScriptedPlayer& player) {
    for (const Key key : {Key::Digit2, Key::Digit3, Key::Digit4, Key::Digit5, Key::Digit6}) {
        if (Senses::HeldGun())
            co_return;
        co_await player.Tap(key, 0.2f);
    }
}

Routine DrawByHand(ScriptedPlayer& player) {
    const Key grip = KeyOn(Senses::MainSide(), Key::LeftGrip);
    // The body follows a level head.
    co_await player.LookAt(Senses::Eyes().Position() + Senses::Facing().Forward() * 100);
    for (const Ref<VRGunHandler>& gun : Senses::OwnGuns()) {
        if (Senses::HeldGun() || !gun)
            continue;
        // The grip is opened before the hand sets out, so that closing it at the gun is a fresh
        // press. The pause then gives the gun time to be in the hand before the next pass of the
        // loop asks for it.
        player.body->Push(grip, 0);
        co_await player.ReachFor(gun->transform.Position());
        player.body->Push(grip, 1);
        co_await RealSeconds(0.3f);
    }
    // With `Hold` the grip has to stay closed, as opening it would let go of the gun.
    if (AppSettings::instance->gripType != AppSettings::GripType::Hold)
        player.body->Push(grip, 0);
    player.body->Rest(Senses::MainSide());
}

/// Bullets hurt one's own units too.
bool IsFriendInTheWay(const ShotRay& shot) {
    const std::optional<Hit> hit = shot.Cast();
    const Ref<ZelvorActor> met = hit ? ZelvorActor::Of(hit->object) : nullptr;
    return met && met->talvecRef && met->IsOnLocalTeam();
}

/// A comrade, a gate, a turret or a deposit in the way takes all shots, though one sees past it.
bool IsCovered(const SceneObject& enemy) {
    // Casts the gun's own shot, but turned to the middle of the enemy and cut off at that
    // distance. So what stands behind the enemy doesn't count, nor does where the gun points at
    // the moment. Without a gun nothing counts as cover.
    const Ref<VRGunHandler> gun = Senses::HeldGun();
    if (!gun)
        return false;
    ShotRay shot = gun->Aim();
    const Vector3 way = Senses::MiddleOf(enemy) - shot.origin;
    shot.direction = way.Normalized();
    shot.range = way.Length();
    const std::optional<Hit> hit = shot.Cast();
    const Ref<ZelvorActor> met = hit ? ZelvorActor::Of(hit->object) : nullptr;
    return (met && met->IsOnLocalTeam()) || (hit && hit->object->GetAbove<MineralSource>());
}

// There are two ways to lurk: seen within 60 m but with something in the line of fire, or unseen
// and nearer than 18 m. One unseen at 30 m is left alone.
bool IsLurking(const Ref<SceneObject>& enemy) {
    if (!enemy || Senses::IsDead(*enemy))
        return false;
    const float distance = Distance(enemy->transform.Position(), Senses::Feet());
    return Senses::Sees(*enemy) ? distance < ShootingRange && IsCovered(*enemy) : distance < StalkingRange;
}

Routine Stalk(ScriptedPlayer& player) {
    constexpr float NoStep = 0.3f;
    const Vector3 start = Senses::Feet();
    // The enemy is chosen once and kept for the whole walk. The goal is asked for again on the
    // way, and an empty one ends the walk once the enemy is dead, gone or open to a shot.
    const Ref<SceneObject> enemy = Thing("enemy").Object();
    co_await player.WalkOn(
        2, [&] { return IsLurking(enemy) ? std::optional(enemy->transform.Position()) : std::nullopt; });
    // A pillar can pin who walks close by it.
    if (IsLurking(enemy) && Distance(start, Senses::Feet()) < NoStep)
        co_await player.JumpOff(enemy->transform.Position());
}

/// Whether that enemy besieges the player, if it neither comes nearer nor is hurt.
bool IsSiege(const SceneObject& enemy) {
    // One behind an edge has to be met from near: the eyes see over it, and the gun doesn't.
    constexpr float Least = 4, Most = 45;
    const float distance = Distance(enemy.transform.Position(), Senses::Feet());
    return distance > Least && distance < Most;
}

Routine Approach(ScriptedPlayer& player, Ref<SceneObject> enemy) {
    co_await player.WalkOn(2, [&] {
        return enemy && IsSiege(*enemy) ? std::optional(enemy->transform.Position()) : std::nullopt;
    });
}

// The player's own prey is preferred only while no other enemy is within 8 m. With the nearest at
// 12 m, a living prey in sight at 40 m is chosen; with the nearest at 5 m, that one is.
Ref<SceneObject> ChooseTarget(const ScriptedPlayer& player) {
    constexpr float Close = 8;
    const auto farOff = [](const SceneObject& one) {
        return Distance(one.transform.Position(), Senses::Feet());
    };
    const Ref<SceneObject> nearest = Thing("enemy").Object(), prey = player.prey;
    const bool isFree = !nearest || farOff(*nearest) > Close;
    const bool isInReach = prey && !Senses::IsDead(*prey) && farOff(*prey) < ShootingRange;
    return isFree && isInReach && Senses::Sees(*prey) ? prey : nearest;
}

Routine Burst(ScriptedPlayer& player) {
    const Clock& clock = Game::Current()->clock;
    const Ref<SceneObject> enemy = ChooseTarget(player);
    // Asked before each frame of the burst, since the enemy can die or hide, and the gun can be
    // lost, while it lasts.
    const auto isWorthIt = [&] {
        return enemy && !Senses::IsDead(*enemy) && Senses::Sees(*enemy) && Senses::HeldGun() &&
               Distance(enemy->transform.Position(), Senses::Feet()) < ShootingRange;
    };
    // Decided once for the whole burst. With luck spread evenly from 0 to 1, a marksmanship of 0.8
    // spoils about one burst in five.
    const bool isBad = player.luck.Float() > player.marksmanship;
    for (const double end = clock.RealNow() + BurstSeconds; isWorthIt() && !clock.HasReachedReal(end);) {
        Vector3 goal = Senses::MiddleOf(*enemy);
        // The girth is added so that the shot passes beside the body for a big enemy as well as
        // for a small one.
        if (isBad)
            goal += Senses::Facing().Right() * (Senses::GirthOf(*enemy) + BadlyOff);
        player.PointToward(goal, Senses::MainSide());
        const ShotRay shot = Senses::HeldGun()->Aim();
        const Vector3 way = goal - shot.origin;
        if (IsFriendInTheWay(shot))
            break;
        // The angle in radians times the distance is about how far the shot passes from the goal.
        // One degree off is 0.35 m at 20 m, which fires, and 0.52 m at 30 m, which waits for a
        // better aim.
        if (Angle(shot.direction, way) * ToRadians * way.Length() < NearEnough)
            player.body->Push(player.Trigger(), 1);
        co_await NextFrame();
    }
    // However the loop ends, also by the break for a friend, the trigger is let go before the next
    // move.
    player.body->Push(player.Trigger(), 0);
}

}  // namespace

Routine DrawGun(ScriptedPlayer& player) {
    co_await (player.body->gear == ScriptedPlayer::Gear::Mouse ? DrawByKey(player) : DrawByHand(player));
}

Routine ReloadGun(ScriptedPlayer& player) {
    if (player.body->gear == ScriptedPlayer::Gear::Mouse) {
        co_await player.Tap(Key::R);
        co_return;
    }
    const BodyPart hand = ScriptedBody::HandOn(Senses::MainSide());
    co_await player.Glide(hand, {player.body->Goal(hand).position, Quaternion::Euler(88, 0, 0)});
    co_await RealSeconds(0.2f);
}

// The order is needed: the bullets can only be asked of a held gun, and a burst only makes sense
// when the enemy isn't behind cover. A dead player just lets a frame pass.
Routine MakeMoveOfFight(ScriptedPlayer& player) {
    const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance;
    if (!rig || rig->IsDead())
        co_await NextFrame();
    else if (!Senses::HeldGun())
        co_await DrawGun(player);
    else if (Senses::HeldGun()->BulletsLeft() == 0)
        co_await ReloadGun(player);
    else if (IsLurking(Thing("enemy").Object()))
        co_await Stalk(player);
    else
        co_await Burst(player);
}

Routine Fight(ScriptedPlayer& player, std::function<bool()> isOver,
              std::function<std::string()> howItStands) {
    constexpr float SiegeSeconds = 20;
    const Clock& clock = Game::Current()->clock;
    Ref<SceneObject> nearest;
    int health = 0;
    double changedAt = clock.RealNow();
    for (const double end = changedAt + player.patience; !isOver(); co_await NextFrame()) {
        if (clock.HasReachedReal(end))
            throw std::runtime_error("After " + Plain(player.patience) + " s, " + howItStands());
        const Ref<SceneObject> enemy = Thing("enemy").Object();
        const Ref<ZelvorActor> actor = ZelvorActor::Of(enemy);
        const int healthBefore = std::exchange(health, actor ? actor->CurrentHealth : 0);
        // The siege clock starts again when the nearest enemy changes, its health changes, there
        // is none, or it is outside 4 to 45 m. The exchange has to come first in the chain, or
        // `nearest` would not be updated whenever an earlier term was already true.
        if (std::exchange(nearest, enemy) != enemy || health != healthBefore || !enemy || !IsSiege(*enemy))
            changedAt = clock.RealNow();
        // Approaching doesn't reset the clock itself, so it goes on round after round until one of
        // the changes above happens.
        if (clock.HasReachedReal(changedAt + SiegeSeconds))
            co_await Approach(player, enemy);
        else
            co_await MakeMoveOfFight(player);
    }
}
