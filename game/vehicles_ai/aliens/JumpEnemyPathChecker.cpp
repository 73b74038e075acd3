/*
 * Asks every three seconds whether an alien can reach its target, or its destination if it has
 * none, and switches itself off once it can. Until then the master makes it leap that way.
 * CheckAgain starts the search over.
 */
#include "game/vehicles_ai/aliens/JumpEnemyPathChecker.h"

#include "engine/network/Network.h"
#include "game/vehicles_ai/aliens/EnemyJumpController.h"
#include "game/vehicles_ai/unit_ai/TalvecAIDetection.h"

void JumpEnemyPathChecker::Describe(ClassOf<JumpEnemyPathChecker>& it) {
    it.Field("noPathJumpDivider", &JumpEnemyPathChecker::noPathJumpDivider);
}

void JumpEnemyPathChecker::CheckAgain() {
    // A search under way keeps its timers, so repeated calls can't put off the end of its
    // patience.
    if (!pathFounded)
        return;
    pathFounded = false;
    checkPathTimer = autoDestructionTimer = 0;
    SetEnabled(true);
}

void JumpEnemyPathChecker::OnFrame() {
    constexpr float CheckEvery = 3, Patience = 30;
    autoDestructionTimer += FrameTime();
    if ((checkPathTimer += FrameTime()) < CheckEvery)
        return;
    checkPathTimer = 0;

    TalvecAISystem& alien = *object.Get<TalvecAISystem>();
    TalvecAIDetection& detection = *alien.TalvecDetectionComponent;
    const Ref<SceneObject> target = alien.CurrentTarget;
    pathFounded = target ? detection.CanReachTarget(target, true)
                         : detection.CanReachDestination(alien.SingleDestination);
    if (pathFounded || alien.IsDead) {
        SetEnabled(false);
        return;
    }
    if (!network->Room().IsMaster())
        return;
    // Looked at only on a check, so the alien perishes at about the tenth.
    if (autoDestructionTimer >= Patience) {
        alien.Perish(DamageType::Melee, 1);
        return;
    }
    const Vector3 way =
        (target ? target->transform.Position() : alien.SingleDestination) - transform.Position();
    EnemyJumpController& legs = *object.Get<EnemyJumpController>();
    // A divider of 2 adds 0.5 upwards to a way of length 1; a greater one makes the leap flatter.
    legs.JumpBase(way.Normalized() + Vector3::Up / noPathJumpDivider, legs.jumpForce);
}
