/*
 * Lets a unit spend an attack on healing itself or on summoning a helper. `Pick` runs as the
 * attack begins and keeps its choice in `picked`; `Cast` takes it out again, shows the effect on
 * each copy, and lets the owner's copy alone restore health or create the helper. The owner then
 * announces the helper through `SummonedNetworked`, which fills `summoned`, the list that `Pick`
 * counts against the limit.
 */
#include "game/units/UnitSupport.h"

#include "engine/Game.h"
#include "engine/network/Network.h"
#include "engine/paths/Agent.h"
#include "engine/paths/Paths.h"
#include "game/foundation/utilities/Dice.h"
#include "game/units/MatchForUnits.h"
#include "game/units/TalvecAIObjectPool.h"

void UnitSupport::Ability::Describe(ClassOf<Ability>& it) {
    it.Field("healing", &Ability::healing);
    it.Field("summons", &Ability::summons);
    it.Field("castEffect", &Ability::castEffect);
    it.Field("AbilityAnimaition", &Ability::AbilityAnimaition);
}

void UnitSupport::Describe(ClassOf<UnitSupport>& it) {
    it.Field("SupportAbilities", &UnitSupport::SupportAbilities);
    it.Field("SummoningAbilities", &UnitSupport::SummoningAbilities);
    it.Field("HealthPercentageToHeal", &UnitSupport::HealthPercentageToHeal);
    it.Field("HealingCooldown", &UnitSupport::HealingCooldown);
    it.Field("MaxAllowedSummonedAI", &UnitSupport::MaxAllowedSummonedAI);
    it.Remote("SummonedNetworked", &UnitSupport::SummonedNetworked, From::Owner);
}

void UnitSupport::OnCreated() {
    unit = object.Get<TalvecAISystem>();
    // A newcomer's list starts empty, so it is told of each helper that still exists.
    unit->NewcomerArrived.Add(*this, [this](int player) {
        for (const Ref<ZelvorActor>& one : summoned)
            if (one)
                Call(Receivers::Player(player), &UnitSupport::SummonedNetworked, one->id);
    });
}

bool UnitSupport::Pick() {
    // Drops the dead and the vanished before the count below, so that their places are free again.
    std::erase_if(summoned, [](const Ref<ZelvorActor>& one) { return !one || one->IsDead; });
    // With the default of 40, a share of 0.35 gives 35 and is weak, while 0.5 gives 50 and is not.
    const bool isWeak = unit->HealthShare() * 100 < static_cast<float>(HealthPercentageToHeal);
    picked.reset();
    // Healing comes first. A weak unit that is still cooling down may summon instead.
    if (!SupportAbilities.empty() && isWeak && Game::Current()->clock.Now() >= nextHealing)
        picked = dice->Pick(SupportAbilities);
    else if (!SummoningAbilities.empty() && std::ssize(summoned) < MaxAllowedSummonedAI)
        picked = dice->Pick(SummoningAbilities);
    if (picked)
        unit->CurrentAnimationIndex = picked->AbilityAnimaition;
    return picked.has_value();
}

bool UnitSupport::Cast() {
    constexpr float EffectSeconds = 2;
    // Emptied at once, so a second call for the same attack returns false.
    const std::optional<Ability> ability = std::exchange(picked, std::nullopt);
    if (!ability)
        return false;
    if (ability->castEffect)
        TalvecAIObjectPool::SpawnEffect(*ability->castEffect, unit->HitPointTransform->transform.Position(),
                                        Quaternion::Identity, EffectSeconds);
    if (ability->healing > 0)
        nextHealing = Game::Current()->clock.Now() + HealingCooldown;
    if (IsMine() && ability->healing > 0)
        unit->RestoreHealthToActor(ability->healing);
    if (IsMine() && !ability->summons.empty())
        Summon(ability->summons);
    return true;
}

void UnitSupport::Summon(const std::string& kind) {
    constexpr float Within = 5;
    // A random direction on the level: an agent of radius 0.5 gets its helper 2 metres away.
    const Vector3 beside =
        Quaternion::Euler(0, dice->Float(0, 360), 0).Forward() * (unit->m_NavMeshAgent->radius + 1.5f);
    const std::optional<Vector3> place = Paths::instance->NearestPoint(transform.Position() + beside, Within);
    const OwnedBy owner = unit->photonView->Owner() == 0 ? OwnedBy::Room : OwnedBy::Me;
    const Ref<SceneObject> made =
        place ? network->Create(kind, *place, transform.Rotation(), owner) : nullptr;
    if (const Ref<TalvecAISystem> helper = made ? made->Get<TalvecAISystem>() : nullptr) {
        ReportSummoned(*unit, *helper);
        Call(To::All, &UnitSupport::SummonedNetworked, helper->id);
    }
}

void UnitSupport::SummonedNetworked(int viewId) {
    const Ref<ZelvorActor> helper = ZelvorActor::Find(viewId);
    // A copy that can't find the helper, or finds it under another owner, doesn't count it.
    if (!helper || !helper->talvecRef || helper->ownerId != unit->ownerId)
        return;
    summoned.push_back(helper);
    helper->talvecRef->activeBeforeStart = unit->activeBeforeStart;
}
