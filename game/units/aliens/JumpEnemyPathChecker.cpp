/*
 * Every three seconds tests whether the alien can reach what it is bound for, and leaps toward it
 * when it can't. A way found with no current target switches the component off, and `CheckAgain`
 * switches it on for another search. With no way for thirty seconds the alien perishes.
 */
#include "game/units/aliens/JumpEnemyPathChecker.h"

#include "engine/network/Network.h"
#include "game/units/TalvecAIDetection.h"
#include "game/units/UnitMovement.h"
#include "game/units/aliens/EnemyJumpController.h"

void JumpEnemyPathChecker::Describe(ClassOf<JumpEnemyPathChecker>& it) {
    it.Field("noPathJumpDivider", &JumpEnemyPathChecker::noPathJumpDivider);
}

void JumpEnemyPathChecker::CheckAgain() {
    // While a search still runs this changes nothing, so landing after each leap can't put off the
    // end.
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
    // Where it was sent at first may be right here, while the base has moved on.
    const bool isBoundForBase = alien.goToTheBase && alien.movement->HasBase();
    const Ref<SceneObject> base = isBoundForBase ? alien.defaultTargetTransform : nullptr;
    const Ref<SceneObject> target = alien.CurrentTarget ? alien.CurrentTarget : base;
    // The goal is the current target, else the base's object, else the base's position, else the
    // single destination.
    const Vector3 goal = target           ? target->transform.Position()
                         : isBoundForBase ? alien.defaultTargetPosition
                                          : alien.SingleDestination;
    const bool canGo = target ? detection.CanReachTarget(target, true) : detection.CanReachDestination(goal);
    // Whom it fights may share a rock with it from which no way leads on.
    pathFounded = canGo && !alien.CurrentTarget;
    if (pathFounded || alien.IsDead) {
        SetEnabled(false);
        return;
    }
    if (canGo) {
        // Reaching a current target clears the wait but keeps the search on.
        autoDestructionTimer = 0;
        return;
    }
    if (!network->Room().IsMaster())
        return;
    if (autoDestructionTimer >= Patience) {
        alien.Perish(DamageType::Melee, 1);
        return;
    }
    EnemyJumpController& legs = *object.Get<EnemyJumpController>();
    // Toward a level goal the direction is 1 ahead and, with a divider of 6, about 0.17 up.
    legs.JumpBase((goal - transform.Position()).Normalized() + Vector3::Up / noPathJumpDivider,
                  legs.jumpForce);
}
