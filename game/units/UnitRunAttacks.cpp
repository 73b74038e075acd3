/*
 * Lets a unit strike while it runs after its target, at intervals drawn by dice. Pursue picks a
 * blow, hands it to the attacks component and starts the clip.
 */
#include "game/units/UnitRunAttacks.h"

#include "engine/animation/Animator.h"
#include "engine/paths/Agent.h"
#include "game/foundation/utilities/Dice.h"
#include "game/units/TalvecAICombatManager.h"
#include "game/units/UnitAttacks.h"
#include "game/units/UnitMovement.h"

void UnitRunAttacks::Describe(ClassOf<UnitRunAttacks>& it) {
    it.Field("MeleeRunAttacks", &UnitRunAttacks::MeleeRunAttacks);
    it.Field("RunAttackDistance", &UnitRunAttacks::RunAttackDistance);
    it.Field("MinimumRunAttackSpeed", &UnitRunAttacks::MinimumRunAttackSpeed);
    it.Field("MaximumRunAttackSpeed", &UnitRunAttacks::MaximumRunAttackSpeed);
}

void UnitRunAttacks::Pursue(TalvecAISystem& unit) {
    // The time is added last, so it stands still while another condition fails, and goes on from
    // there instead of starting over.
    if (unit.Attacking || !unit.movement->IsMoving() ||
        unit.attacks->Gap() > unit.m_NavMeshAgent->stoppingDistance + RunAttackDistance ||
        (RunAttackTimer += FrameTime()) < RunAttackSpeed)
        return;
    RunAttackTimer = 0;
    RunAttackSpeed = static_cast<float>(dice->Int(MinimumRunAttackSpeed, MaximumRunAttackSpeed));
    // The blow is stored before the trigger, so it is in place when the clip's event comes.
    unit.attacks->blow = TalvecAICombatManager::GenerateMeleeAttack(MeleeRunAttacks);
    unit.AIAnimator->ResetTrigger("Hit");
    // The animator counts from one: animation 0 becomes index 1.
    unit.AIAnimator->Set("Run Attack Index", unit.attacks->blow.AttackAnimaition + 1);
    unit.AIAnimator->Trigger("Run Attack");
}
