/*
 * Takes a unit's damage in two stages. TakeDamage runs where the hit is dealt, refuses what its
 * side is spared, lets the defence reduce the amount and sends it to all games.
 * TakeNetworkAIDamage then subtracts it in each of them and leads on to death or flight. Perish
 * kills through the same path.
 */
#include <algorithm>

#include "engine/maths/Numbers.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/vehicles_ai/unit_ai/TalvecAIBehaviors.h"
#include "game/vehicles_ai/unit_ai/TalvecAISystem.h"
#include "game/vehicles_ai/unit_ai/Targets.h"
#include "game/vehicles_ai/unit_ai/UnitDefence.h"
#include "game/vehicles_ai/unit_ai/UnitReactions.h"

namespace {

// Asked only when attacker and unit share a team. Without settings friendly fire counts as off.
// Types not named here, such as bullets, are not spared at this point.
bool IsSparedByItsSide(const TalvecAISystem& unit, DamageType type) {
    const bool friendlyFire = AppSettings::instance && AppSettings::instance->FriendlyFire;
    if (type == DamageType::Fire || type == DamageType::Melee)
        return !friendlyFire;
    return type == DamageType::Explosive && unit.object.GetAbove<ZelvorCharacter>() &&
           (!friendlyFire || unit.actorNameId == ZelvorActor::ActorNameId::Collector);
}

}  // namespace

void TalvecAISystem::TakeDamage(int DamageAmount, DamageType damageType, float ImpactForce,
                                Ref<SceneObject> Instigator, Ref<SceneObject> /*Causer*/) {
    if (isIndestructible || IsDead)
        return;
    const Ref<ZelvorActor> attacker = Of(Instigator);
    if (attacker && attacker->teamId == teamId && IsSparedByItsSide(*this, damageType))
        return;
    // Here and not on arrival, so that all subtract the same, whenever their copies have begun to block.
    if (defence)
        DamageAmount = defence->Mitigate(DamageAmount);
    // An id of -1 stands for no attacker. The force travels as a whole number, so 99.9 arrives as
    // 99.
    Call(To::All, &TalvecAISystem::TakeNetworkAIDamage, DamageAmount, false, attacker ? attacker->id : -1,
         Truncate(ImpactForce), false);
}

void TalvecAISystem::TakePointDamage(int DamageAmount, DamageType damageType, Vector3 /*DamageDirection*/,
                                     const Hit& /*hit*/, float ImpactForce, Ref<SceneObject> Instigator,
                                     Ref<SceneObject> Causer) {
    TakeDamage(DamageAmount, damageType, ImpactForce, Instigator, Causer);
}

void TalvecAISystem::TakeNetworkAIDamage(int DamageAmount, bool /*canHaveBonus*/, int AttackerID,
                                         int RagdollForce, bool /*CriticalHit*/) {
    // Asked again, because the unit can have died while the message was under way. An amount of 0
    // passes and still counts as a hit.
    if (isIndestructible || IsDead || DamageAmount < 0)
        return;
    const Ref<ZelvorActor> attacker = ZelvorActor::Find(AttackerID);
    // Bots of one team do not hurt each other, whatever the damage type and the friendly fire
    // setting.
    if (attacker && attacker->talvecRef && attacker->teamId == teamId && actorType == ActorType::Bot &&
        attacker->actorType == ActorType::Bot)
        return;
    LastHitBy = attacker ? Ref<SceneObject>(attacker->object) : nullptr;
    if (attacker)
        LastHitByPosition = TargetObjectOf(*attacker)->transform.Position();
    // May refuse the hit. The attacker has been noted by then, but no health is lost.
    if (!reactions->ReactTo(attacker))
        return;

    CurrentHealth = std::max(CurrentHealth, 0) - DamageAmount;
    // Set before the event and DeadState, so that both find the values of this hit.
    DamageReceived = DamageAmount;
    ReceivedRagdollForceAmount = RagdollForce;
    SettleHealthSoon();
    NotifyAttack();
    DamageEvent.Raise();
    if (CurrentHealth <= 0)
        TalvecBehaviorsComponent->DeadState();
    else
        reactions->FleeIfWeak();
}

void TalvecAISystem::Perish(DamageType damageType, float impactForce) {
    const Ref<ZelvorCharacter> player = ZelvorCharacter::Local();
    const bool isFoe = player && player->teamId != teamId;
    // A player of the unit's own team is not named, as TakeDamage could then spare it.
    const Ref<SceneObject> instigator = isFoe ? Ref<SceneObject>(player->object) : nullptr;
    if (defence)
        defence->Release();
    // At least 1, so that a unit at 0 health still drops below it and dies.
    TakeDamage(std::max(CurrentHealth, 1), damageType, impactForce, instigator, instigator);
}
