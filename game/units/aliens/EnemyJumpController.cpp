/*
 * Runs the leaps of an alien. Each frame falls into one of two phases, split by isJumping: on the
 * ground the cooldown counts up and the master may choose a leap, in the air every peer watches
 * its own copy for a flight that got stuck. A chosen leap goes through JumpBase to the remote
 * Jump, which launches the RammingBody. That body's clock and ground contacts then tell when Land
 * may end the leap.
 */
#include "game/units/aliens/EnemyJumpController.h"

#include "engine/animation/Animator.h"
#include "engine/input/Input.h"
#include "engine/network/Network.h"
#include "engine/physics/Physics.h"
#include "engine/physics/RigidBody.h"
#include "engine/sound/SoundSource.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/utilities/Dice.h"
#include "game/units/TalvecAISystem.h"
#include "game/units/aliens/JumpEnemyPathChecker.h"
#include "game/units/aliens/RammingBody.h"

void EnemyJumpController::Describe(ClassOf<EnemyJumpController>& it) {
    it.Field("jumpForce", &EnemyJumpController::jumpForce);
    it.Field("jumpDamage", &EnemyJumpController::jumpDamage);
    it.Field("jumpHeightDivider", &EnemyJumpController::jumpHeightDivider);
    it.Field("talvecEnemiesJumpHeightFit", &EnemyJumpController::talvecEnemiesJumpHeightFit);
    it.Field("minDistance", &EnemyJumpController::minDistance);
    it.Field("maxDistance", &EnemyJumpController::maxDistance);
    it.Field("jumpCooldown", &EnemyJumpController::jumpCooldown);
    it.Field("jumpSound", &EnemyJumpController::jumpSound);
    it.Method("Evade", &EnemyJumpController::Evade);
    it.Method("PlayJumpSound", &EnemyJumpController::PlayJumpSound);
    it.Remote("Jump", &EnemyJumpController::Jump, From::Master);
}

void EnemyJumpController::OnCreated() {
    constexpr float TakeOffSeconds = 0.1f;
    myTalvecAI = object.Get<TalvecAISystem>();
    body = object.Get<RammingBody>();
    body->TouchedGround.Add(*this, [this](Vector3 point) {
        // The body still touches the ground that it leaves, so contacts in the first tenth of a
        // second don't count as a landing.
        if (isJumping && body->Seconds() > TakeOffSeconds)
            Land(point, 0.5f);
    });
}

void EnemyJumpController::OnFrame() {
    if (myTalvecAI->IsDead)
        return;
    if (isJumping) {
        WatchFlight();
        return;
    }
    // Counted on every peer before the master is singled out, so one that becomes master later
    // finds the clock already running.
    timeGround += FrameTime();
    if (!network->Room().IsMaster() || myTalvecAI->isPosessed || !myTalvecAI->IsOn() || !myTalvecAI->MayAct())
        return;
    if (AppSettings::instance && AppSettings::instance->GodMode && input->Get(Key::J).wentDown)
        JumpBase(transform.Forward() + Vector3::Up, jumpForce);
    else if (timeGround > jumpCooldown)
        JumpAtTarget();
}

void EnemyJumpController::JumpAtTarget() {
    const Ref<ZelvorActor> target = myTalvecAI->GetCurrentTargetActor();
    if (!target || target->IsDead || target->actorNameId == ZelvorActor::ActorNameId::Drone)
        return;
    const Vector3 way = target->transform.Position() - transform.Position();
    const float distance = way.Length();
    if (distance < minDistance || distance > maxDistance)
        return;
    // Reset before the way is tested, so a blocked leap waits out the cooldown like one that was
    // made.
    timeGround = 0;
    const bool isPlayer = target->actorType == ZelvorActor::ActorType::Player;
    // With the defaults a player is leapt at with 1/8 = 0.125 of upward share, anything else with
    // 3/8 = 0.375, a steeper arc.
    const float flatness = isPlayer ? jumpHeightDivider : jumpHeightDivider / talvecEnemiesJumpHeightFit;
    const Vector3 direction = way.Normalized() + Vector3::Up / flatness;
    // Nearer targets get a weaker push. With a maxDistance of 20, a target at 20 gets 20 / 20, the
    // full jumpForce, and one at 10 gets 20 / 30, two thirds of it. The range test above keeps the
    // divisor from falling below maxDistance.
    if (CanJump(direction))
        JumpBase(direction, jumpForce * maxDistance / (2 * maxDistance - distance));
}

bool EnemyJumpController::CanJump(Vector3 direction) const {
    const LayerMask blocking = LayersNamed({"Ground", "EnergyShield"});
    const Vector3 from = myTalvecAI->HitPointTransform->transform.Position();
    return !isJumping && !physics->Ray(from, direction.Normalized(), 20, blocking) &&
           !physics->Ray(from, Vector3::Up, 2, blocking);
}

void EnemyJumpController::Evade() {
    const int side = dice->Int(0, 10);
    const Ref<SceneObject> target = myTalvecAI->CurrentTarget;
    const Vector3 ahead =
        target ? (target->transform.Position() - transform.Position()).Normalized() : transform.Forward();
    // Numbers below 3 go right, 3 to 5 left, 6 and 7 back. From 8 on it leaps ahead, towards its
    // target if it has one.
    const Vector3 away = side < 3 ? transform.Right() : side < 6 ? -transform.Right() : -transform.Forward();
    JumpBase((side < 8 ? away : ahead) + Vector3::Up, jumpForce);
}

void EnemyJumpController::JumpBase(Vector3 direction, float force) {
    // Evade doesn't ask CanJump, so this test is what keeps it from starting a second leap in the
    // air.
    if (!isJumping && network->Room().IsMaster())
        Call(To::All, &EnemyJumpController::Jump, direction, force);
}

void EnemyJumpController::Jump(Vector3 direction, float force) {
    // Tested again on arrival, since the alien may have died on this peer while the call was under
    // way.
    if (myTalvecAI->IsDead || !IsPlausible(direction * force))
        return;
    isJumping = true;
    body->Launch(direction * force, Vector3::Zero, jumpDamage);
    myTalvecAI->AIAnimator->Set("Jumping", true);
    PlayJumpSound();
}

void EnemyJumpController::PlayJumpSound() {
    if (!jumpSound.IsNone())
        myTalvecAI->m_AudioSource->PlayOnce(jumpSound);
}

void EnemyJumpController::WatchFlight() {
    constexpr float StuckAfter = 1.5f, LostAfter = 15, Crawling = 0.2f, AnyGroundNearby = 20;
    // A body that hardly moves after 1.5 seconds lies somewhere without a proper landing. It may
    // then settle on ground within 20, where a normal contact allows only 0.5.
    if (body->Seconds() > StuckAfter && object.Get<RigidBody>()->Velocity().Length() < Crawling)
        Land(transform.Position(), AnyGroundNearby);
    // Land may have ended the leap just above, hence the second look at isJumping.
    if (isJumping && body->Seconds() > LostAfter && network->Room().IsMaster())
        myTalvecAI->Perish(DamageType::Explosive, 100);
}

void EnemyJumpController::Land(Vector3 point, float within) {
    // If the body can't settle, the leap stays open, and a later contact or the next frame's watch
    // tries again.
    if (!body->Settle(point, within))
        return;
    isJumping = false;
    timeGround = 0;
    myTalvecAI->AIAnimator->Set("Jumping", false);
    if (const Ref<JumpEnemyPathChecker> checker = object.Get<JumpEnemyPathChecker>())
        checker->CheckAgain();
}
