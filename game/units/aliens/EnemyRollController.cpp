/*
 * Rolls an alien at a target that is farther away than its ranged attack reaches. The master waits
 * for the cooldown, checks for room and calls RollNetworked on all peers, which curls the alien
 * up, launches its RammingBody and sets a timer. Land is tried when that timer runs out and again
 * at later ground contacts, until the body settles. While isRolling is set, the master starts no
 * new roll and only looks out for one that lasts too long.
 */
#include "game/units/aliens/EnemyRollController.h"

#include <algorithm>

#include "engine/animation/Animator.h"
#include "engine/network/Network.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/sound/SoundSource.h"
#include "game/units/TalvecAIBehaviors.h"
#include "game/units/aliens/RammingBody.h"

namespace {

// Shared by the contact handler and the timer, so that neither ends a roll before the other would.
constexpr float RollSeconds = 2;

}  // namespace

void EnemyRollController::Describe(ClassOf<EnemyRollController>& it) {
    it.Field("rollForce", &EnemyRollController::rollForce);
    it.Field("jumpDamage", &EnemyRollController::jumpDamage);
    it.Field("rollCooldown", &EnemyRollController::rollCooldown);
    it.Field("rollSound", &EnemyRollController::rollSound);
    it.Field("boxCollider", &EnemyRollController::boxCollider);
    it.Field("sphereCollider", &EnemyRollController::sphereCollider);
    it.Method("PlayRollSound", &EnemyRollController::PlayRollSound);
    it.Method("StopRollSound", &EnemyRollController::StopRollSound);
    it.Remote("RollNetworked", &EnemyRollController::RollNetworked, From::Master);
}

void EnemyRollController::OnCreated() {
    myTalvecAI = object.Get<TalvecAISystem>();
    body = object.Get<RammingBody>();
    body->TouchedGround.Add(*this, [this](Vector3) {
        // A ball touches the ground all the way, so contacts mean nothing until the roll has had
        // its time.
        if (isRolling && body->Seconds() > RollSeconds)
            Land();
    });
}

void EnemyRollController::OnFrame() {
    constexpr float LostAfter = 15;
    TalvecAISystem& alien = *myTalvecAI;
    if (alien.IsDead || !network->Room().IsMaster())
        return;
    if (isRolling) {
        if (body->Seconds() > LostAfter)
            alien.Perish(DamageType::Explosive, 100);
        return;
    }
    // Not reached during a roll, so the time spent rolling doesn't count towards the cooldown.
    rollCooldownTimer += FrameTime();
    if (rollCooldownTimer < rollCooldown || !alien.CurrentTarget || alien.isPosessed || !alien.IsOn() ||
        !alien.MayAct())
        return;
    const Vector3 way = alien.CurrentTarget->transform.Position() - transform.Position();
    // Leaves the timer as it is, so the alien can roll as soon as its target moves out of range.
    if (way.Length() <= alien.RangedAttackDistance)
        return;
    // Spent even if the alien is attacking or Roll finds no room. The next try then comes a full
    // cooldown later.
    rollCooldownTimer = 0;
    if (!alien.Attacking)
        Roll(way.Flat().Normalized(), rollForce);
}

void EnemyRollController::Roll(Vector3 direction, float force) {
    if (HasRoom(direction))
        Call(To::All, &EnemyRollController::RollNetworked, direction, force);
}

bool EnemyRollController::HasRoom(Vector3 direction) const {
    constexpr float Ahead = 5, Around = 6;
    const Vector3 middle = myTalvecAI->HitPointTransform->transform.Position();
    const std::optional<Hit> hit = physics->Ray(middle, direction, Ahead, LayersForRays, Triggers::Skip);
    // The target itself may stand in the way, as it is what the roll is meant to hit.
    if (hit && ZelvorActor::Of(hit->object) != myTalvecAI->GetCurrentTargetActor())
        return false;
    // Any collider within 6 that isn't on this object forbids the roll, even one behind it. Ground
    // is left out, or there would hardly ever be room.
    return std::ranges::all_of(
        physics->InSphere(transform.Position(), Around, ~LayersNamed({"Ground"}), Triggers::Skip),
        [&](const Ref<Collider>& collider) { return &collider->Owner() == &object; });
}

void EnemyRollController::RollNetworked(Vector3 direction, float force) {
    if (myTalvecAI->IsDead || !IsPlausible(direction * force))
        return;
    isRolling = isInvulnerable = myTalvecAI->isIndestructible = true;
    Curl(true);
    PlayRollSound();
    body->Launch(direction * force, Vector3::One, jumpDamage);
    // A timer left from an earlier roll would otherwise end this one too soon.
    CancelDelays(&EnemyRollController::Land);
    Delay(RollSeconds, &EnemyRollController::Land);
}

void EnemyRollController::Land() {
    constexpr float GroundWithin = 3;
    StopRollSound();
    // Comes before the attempt to settle, so a ball that is still moving after its two seconds can
    // be hurt again, although isRolling stays set.
    isInvulnerable = myTalvecAI->isIndestructible = false;
    if (!isRolling || !body->Settle(sphereCollider->WorldBounds().Centre(), GroundWithin))
        return;
    isRolling = false;
    Curl(false);
    myTalvecAI->TalvecBehaviorsComponent->DefaultState();
}

void EnemyRollController::Curl(bool isBall) {
    myTalvecAI->AIAnimator->Set("Roll", isBall);
    // The two shapes take turns, so the alien collides either as a box or as a ball.
    boxCollider->SetEnabled(!isBall);
    sphereCollider->SetEnabled(isBall);
}

void EnemyRollController::PlayRollSound() {
    if (!rollSound.IsNone())
        myTalvecAI->m_AudioSource->Play(rollSound);
}

void EnemyRollController::StopRollSound() {
    // Other sounds use the same source, and one that has replaced the roll must not be cut off.
    if (!rollSound.IsNone() && myTalvecAI->m_AudioSource->Clip() == rollSound)
        myTalvecAI->m_AudioSource->SetClip({});
}
