/*
 * Sets up agent and animator from the unit's tuning, and at death shuts down agent and colliders
 * before the fall begins. `TalvecAISystem` calls `Initialize` once it has found its parts, since
 * agent and animator are used unchecked, and `InitializeAIDeath` from its `ActorDeath`.
 */
#include "game/units/TalvecAIInitializer.h"

#include <algorithm>

#include "engine/animation/Animator.h"
#include "engine/paths/Agent.h"
#include "engine/paths/Paths.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"
#include "engine/ragdolls/Ragdoll.h"
#include "game/foundation/utilities/Dice.h"
#include "game/units/TalvecAISystem.h"

void TalvecAIInitializer::Initialize(TalvecAISystem& unit) {
    // Not every level has ways of their own for the large ones.
    if (!Paths::instance->Mesh(unit.m_NavMeshAgent->kind))
        unit.m_NavMeshAgent->kind.clear();
    unit.m_NavMeshAgent->stoppingDistance = unit.StoppingDistance;
    unit.m_NavMeshAgent->speed = unit.WalkSpeed;
    unit.AttackSpeed = static_cast<float>(unit.MinimumAttackSpeed);
    // A bot's mind has no body to move.
    if (!unit.AIAnimator->IsEnabled())
        return;
    // Or a squad would breathe as one.
    unit.AIAnimator->Play(std::string(unit.AIAnimator->State()), dice->Float());
    unit.AIAnimator->Trigger("Birth");
}

void TalvecAIInitializer::SkipBirth(TalvecAISystem& unit) const {
    // The trigger may still be waiting or may already have started the clip, so both are dealt
    // with: the first is withdrawn, the second replaced by idling at a random moment.
    unit.AIAnimator->ResetTrigger("Birth");
    if (unit.AIAnimator->State() == "Birth")
        unit.AIAnimator->Play("Idle", dice->Float());
}

void TalvecAIInitializer::InitializeAIDeath(TalvecAISystem& unit) {
    unit.m_NavMeshAgent->ResetPath();
    unit.m_NavMeshAgent->SetEnabled(false);
    for (const Ref<Collider>& collider : object.GetAllBelow<Collider>())
        collider->SetEnabled(false);

    Animator& animator = *unit.AIAnimator;
    // A hit or attack that is still waiting could otherwise play over the death.
    animator.ResetTrigger("Hit");
    animator.ResetTrigger("Attack");
    animator.Set("Attacking", false);
    animator.Set("Death Index", dice->Int(1, unit.TotalDeathAnimations + 1));
    animator.Trigger("Dead");
    if (unit.DeathTypeRef == UnitTuning::DeathType::Ragdoll)
        EnableRagdoll(unit);
}

void TalvecAIInitializer::EnableRagdoll(const TalvecAISystem& unit) {
    // In metres a second.
    constexpr float SpeedForAUnitOfForce = 0.02f, LeastThrow = 1.5f, MostThrow = 8;
    // A unit whose death type is `Ragdoll` must have this component, as it isn't checked.
    Ragdoll& ragdoll = *object.Get<Ragdoll>();
    ragdoll.Fall();
    // The body flies away from where the last hit came from or, if nobody is known to have hit it,
    // falls backwards.
    const Vector3 away = unit.LastHitBy ? (transform.Position() - unit.LastHitByPosition).Flat().Normalized()
                                        : -transform.Forward();
    // A force of 100 gives 2, one of 50 gives 1 and is raised to 1.5, and one of 1000 gives 20 and
    // is cut to 8.
    const float speed = std::clamp(static_cast<float>(unit.ReceivedRagdollForceAmount) * SpeedForAUnitOfForce,
                                   LeastThrow, MostThrow);
    for (const Ref<RigidBody>& limb : ragdoll.Bodies())
        limb->SetVelocity((away + Vector3::Up * 0.3f) * speed);
}
