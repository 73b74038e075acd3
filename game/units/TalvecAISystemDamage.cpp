/*
 * Damage to a unit takes two steps. The peer that deals the blow filters it by side and softens
 * it, then sends the result to all. There each peer checks it against its own copy, records the
 * attacker, takes off the health and starts the death if none is left. Whether a blow kills is
 * judged by the sender's copy, the owner's copy or, after a wait, whoever owns the unit by then.
 */
#include <algorithm>

#include "engine/maths/Numbers.h"
#include "game/actors/MayCaller.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/units/TalvecAIBehaviors.h"
#include "game/units/TalvecAISystem.h"
#include "game/units/Targets.h"
#include "game/units/UnitDefence.h"
#include "game/units/UnitReactions.h"
#include "game/units/aliens/RammingBody.h"

namespace {

constexpr float SecondsForTheOwnersWord = 2;

// Bullets are not in the list, so a shot from the same team passes here. Between two bots it is
// dropped later, in `TakeNetworkAIDamage`, whatever `FriendlyFire` says.
bool IsSparedByItsSide(const TalvecAISystem& unit, DamageType type) {
    if (AppSettings::instance && AppSettings::instance->FriendlyFire)
        return false;
    return type == DamageType::Fire || type == DamageType::Melee ||
           (type == DamageType::Explosive && unit.object.GetAbove<ZelvorCharacter>());
}

}  // namespace

void TalvecAISystem::TakeDamage(int DamageAmount, DamageType damageType, float ImpactForce,
                                Ref<SceneObject> Instigator, Ref<SceneObject> Causer) {
    if (isIndestructible || IsDead)
        return;
    const Ref<ZelvorActor> attacker = Of(Instigator), carrier = Of(Causer);
    if (attacker && (IsSparedBy(attacker->teamId) ||
                     (attacker->teamId == teamId && IsSparedByItsSide(*this, damageType))))
        return;
    // Here and not on arrival, so that all subtract the same, whenever their copies have begun to block.
    if (defence)
        DamageAmount = defence->Mitigate(DamageAmount);
    // The fatal flag comes from the sender's copy: 30 damage against 30 health is fatal, against
    // 31 it is not. An id of -1 stands for no actor.
    Call(To::All, &TalvecAISystem::TakeNetworkAIDamage, DamageAmount, false, attacker ? attacker->id : -1,
         Truncate(ImpactForce), std::max(CurrentHealth, 0) <= DamageAmount, carrier ? carrier->id : -1);
}

void TalvecAISystem::TakePointDamage(int DamageAmount, DamageType damageType, Vector3 /*DamageDirection*/,
                                     const Hit& /*hit*/, float ImpactForce, Ref<SceneObject> Instigator,
                                     Ref<SceneObject> Causer) {
    TakeDamage(DamageAmount, damageType, ImpactForce, Instigator, Causer);
}

void TalvecAISystem::TakeNetworkAIDamage(int DamageAmount, bool /*canHaveBonus*/, int AttackerID,
                                         int RagdollForce, bool isFatal, int causerId) {
    const Ref<ZelvorActor> attacker = Find(AttackerID);
    if (IsDead || DamageAmount < 0 || !MayCaller::Strike(*this, attacker, Find(causerId)))
        return;
    // It has curled up here, and was hit before that came to where it is dead now.
    const Ref<RammingBody> roll = object.Get<RammingBody>();
    if (isIndestructible && !(isFatal && roll && roll->IsOn()))
        return;
    if (attacker && attacker->talvecRef && attacker->teamId == teamId && actorType == ActorType::Bot &&
        attacker->actorType == ActorType::Bot)
        return;
    LastHitBy = attacker ? Ref<SceneObject>(attacker->object) : nullptr;
    if (attacker)
        LastHitByPosition = TargetObjectOf(*attacker)->transform.Position();
    // A refusal leaves the health as it is, but `LastHitBy` and its position are already noted by
    // then.
    if (!reactions->ReactTo(attacker))
        return;

    // Health below zero counts as zero before the blow. A fatal one leaves nothing even where this
    // copy had more: with 50 here and 30 damage, 20 would remain, so it is cut to 0.
    CurrentHealth = std::max(CurrentHealth, 0) - DamageAmount;
    if (isFatal)
        CurrentHealth = std::min(CurrentHealth, 0);
    DamageReceived = DamageAmount;
    ReceivedRagdollForceAmount = RagdollForce;
    SettleHealthSoon();
    NotifyAttack();
    DamageEvent.Raise();
    if (CurrentHealth > 0)
        reactions->FleeIfWeak();
    else if (IsMine())
        TalvecBehaviorsComponent->DeadState();
    else if (isFatal)
        TalvecBehaviorsComponent->DeadStateNetwork();
    else
        // The sums of the peers may differ, so the owner says whether it is dead. But it may leave before.
        Delay(SecondsForTheOwnersWord, &TalvecAISystem::EndIfSpent);
}

void TalvecAISystem::EndIfSpent() {
    // All is asked again, since in the meantime the unit may have changed owner, died or got
    // health back.
    if (IsMine() && !IsDead && CurrentHealth <= 0)
        TalvecBehaviorsComponent->DeadState();
}

// A Collector takes no damage from its own team, not even with `FriendlyFire` on.
bool TalvecAISystem::IsSparedBy(int team) const {
    return team == teamId && actorNameId == ActorNameId::Collector;
}

void TalvecAISystem::Perish(DamageType damageType, float impactForce) {
    // Where players fight each other, it counts for who has hurt it: the master would win by lost aliens.
    const Ref<ZelvorActor> killer = AppSettings::instance && AppSettings::instance->IsPlayingInVersusMode()
                                        ? Of(LastHitBy)
                                        : Ref<ZelvorActor>(ZelvorCharacter::Local());
    const bool isFoe = killer && killer->teamId != teamId;
    const Ref<SceneObject> instigator = isFoe ? Ref<SceneObject>(killer->object) : nullptr;
    // Before `TakeDamage`, which lets the defence lower the amount: less than the whole health
    // would not be fatal.
    if (defence)
        defence->Release();
    // At least 1, so that a unit without health still gets a fatal blow. A killer of its own team
    // was left out above, or the checks for sides could stop it.
    TakeDamage(std::max(CurrentHealth, 1), damageType, impactForce, instigator, instigator);
}
