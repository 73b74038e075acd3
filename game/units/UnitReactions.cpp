/*
 * Turns a hit on a unit into changes of its temper and its target. ReactTo first counts the hit
 * towards aggro and rage, then sends a unit that is idle or only warning on to Retaliate or Flee,
 * while one in the middle of a fight changes its target through the aggro count alone. The results
 * are written to the shared TalvecAISystem, and the detection and behaviour components act on
 * them. FleeIfWeak looks at health instead of hits, and makes a coward that later hits send to
 * Flee.
 */
#include "game/units/UnitReactions.h"

#include "engine/Game.h"
#include "game/units/TalvecAIBehaviors.h"
#include "game/units/TalvecAIDetection.h"
#include "game/units/Targets.h"

void UnitReactions::OnCreated() {
    unit = object.Get<TalvecAISystem>();
}

bool UnitReactions::ReactTo(Ref<ZelvorActor> attacker) {
    using Behavior = UnitTuning::CurrentBehavior;
    if (unit->UseAggro == UnitTuning::YesOrNo::Yes)
        CountAggro(attacker);
    // The count grows only while rage is in use. With MaxRageHits at 3, the fourth hit brings the
    // rage and sets the count back to 0.
    if (unit->UseRage == UnitTuning::YesOrNo::Yes && ++CurrentRageHits > unit->MaxRageHits) {
        unit->isInRageMode = true;
        CurrentRageHits = 0;
    }

    const bool isCoward = unit->ConfidenceRef == UnitTuning::ConfidenceType::Coward;
    const bool isIdle = (!unit->CurrentTarget && !unit->IsInCombat()) || unit->DeathDelayActive;
    // A cautious unit that isn't a coward may have a target and still be open to provocation, so
    // having one doesn't end the matter here.
    const bool isWarning = unit->BehaviorRef == Behavior::Cautious && !isCoward && unit->CurrentTarget;
    if (!isIdle && !isWarning)
        return true;
    if (unit->BehaviorRef == Behavior::Companion || unit->BehaviorRef == Behavior::Pet)
        return !attacker || unit->CurrentFollowTarget.Get() != &attacker->object;
    if (unit->RelationToPlayers() == UnitTuning::RelationType::Friendly)
        return true;

    // Aggressive units strike back even as cowards. What is left for the other branch is cowards
    // only, and one that is neither cautious nor able to flee does nothing.
    if (unit->BehaviorRef == Behavior::Aggressive || !isCoward)
        Retaliate(attacker);
    else if (unit->BehaviorRef == Behavior::Cautious || unit->canFleeOrAttack)
        Flee(attacker);
    return true;
}

void UnitReactions::CountAggro(Ref<ZelvorActor> attacker) {
    constexpr double LeastSecondsBetween = 0.5;
    // A hit by the present target clears the count, so only hits by others since then add up.
    if (!unit->IsInCombat() || attacker == unit->GetCurrentTargetActor()) {
        CurrentAggroHits = 0;
        return;
    }
    if (!CanFight(attacker) || unit->hasOrderedTarget)
        return;
    lastAttacker = attacker;
    // Hits in quick succession count as one: of those at 0, 0.2, 0.4 and 0.6 seconds, the first
    // and the last count.
    if (const double now = Game::Current()->clock.Now(); now - lastAggroHit >= LeastSecondsBetween) {
        lastAggroHit = now;
        ++CurrentAggroHits;
    }
    // During a blow or right after one the count is kept, so a later call can still make the turn.
    if (unit->AttackTimer > 0.2f && !unit->Attacking)
        TurnOnAttackers();
}

bool UnitReactions::TurnOnAttackers() {
    // The floor of 1 keeps a total of zero from making the unit turn without a hit.
    if (unit->UseAggro == UnitTuning::YesOrNo::No || CurrentAggroHits < std::max(unit->TotalAggroHits, 1))
        return false;
    CurrentAggroHits = 0;
    TalvecAIDetection& detection = *unit->TalvecDetectionComponent;
    // Writing the flag both ways clears a random search left from before. The result is true
    // whether or not the search finds anybody.
    if (unit->AggroActionRef != UnitTuning::AggroAction::LastAttacker) {
        detection.SearchForRandomTarget = unit->AggroActionRef == UnitTuning::AggroAction::RandomAttacker;
        detection.SearchForTarget();
        return true;
    }
    // The attacker was fit when it was counted, but may have died or been discarded by the time of
    // this call.
    if (!CanFight(lastAttacker))
        return false;
    detection.SetDetectedTargetAttacker(*lastAttacker);
    unit->AttackSpeed = 3;
    unit->AttackTimer = 0;
    return true;
}

void UnitReactions::Retaliate(Ref<ZelvorActor> attacker) {
    // Without an attacker to name, the ranges are widened before the search starts. An attacker
    // that can't be fought changes nothing.
    if (!attacker) {
        BecomeWatchful();
        unit->TalvecDetectionComponent->SearchForTarget();
    } else if (CanFight(attacker)) {
        unit->BehaviorRef = UnitTuning::CurrentBehavior::Aggressive;
        unit->TalvecBehaviorsComponent->Engage(TargetObjectOf(*attacker));
        unit->MaxChaseDistance = unit->ExpandedChaseDistance;
    }
}

void UnitReactions::Flee(Ref<ZelvorActor> attacker) {
    if (attacker && attacker->actorType == ZelvorActor::ActorType::Player)
        unit->SetRelationToPlayers(UnitTuning::RelationType::Enemy);
    unit->BehaviorRef = UnitTuning::CurrentBehavior::Cautious;
    BecomeWatchful();
}

void UnitReactions::FleeIfWeak() {
    const bool isTimid = unit->BehaviorRef == UnitTuning::CurrentBehavior::Cautious ||
                         unit->ConfidenceRef == UnitTuning::ConfidenceType::Coward;
    const float percent =
        100 * static_cast<float>(unit->CurrentHealth) / static_cast<float>(unit->StartingHealth);
    // With 30 of 200 health left the share is 15 percent: a limit of 20 makes the unit flee, a
    // limit of exactly 15 doesn't yet.
    if (!isTimid || !unit->canFleeOrAttack || percent >= static_cast<float>(unit->HealthPercentageToFlee))
        return;
    unit->BehaviorRef = UnitTuning::CurrentBehavior::Cautious;
    unit->ConfidenceRef = UnitTuning::ConfidenceType::Coward;
}

void UnitReactions::BecomeWatchful() {
    unit->MaxChaseDistance = unit->ExpandedChaseDistance;
    unit->DetectionRadius = unit->ExpandedDetectionRadius;
    unit->fieldOfViewAngle = unit->ExpandedFieldOfViewAngle;
}

bool UnitReactions::CanFight(Ref<ZelvorActor> attacker) const {
    // The test for null has to stay first, since the others look into the attacker.
    return attacker && !attacker->IsDead && attacker->teamId != unit->teamId &&
           IsLowEnoughFor(*unit, *attacker) &&
           !unit->TalvecDetectionComponent->IsDiscarded(TargetObjectOf(*attacker));
}
