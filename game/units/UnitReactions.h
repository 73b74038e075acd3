#pragma once

#include "game/units/TalvecAISystem.h"

/// What a unit does about being hit: it turns on the attacker, gets angry, or flees. Every peer sees the
/// same hits, so nothing of this is sent.
class UnitReactions : public Component {
public:
    static void Describe(ClassOf<UnitReactions>&) {}

    /// The attacker may be none. False when the hit is not to hurt: it came from whom the unit follows.
    bool ReactTo(Ref<ZelvorActor> attacker);
    void FleeIfWeak();
    /// Picks another target if others than the present one have hit it often enough, and says whether.
    bool TurnOnAttackers();

private:
    void OnCreated() override;

    void CountAggro(Ref<ZelvorActor> attacker);
    void Retaliate(Ref<ZelvorActor> attacker);
    void Flee(Ref<ZelvorActor> attacker);
    void BecomeWatchful();
    bool CanFight(Ref<ZelvorActor> attacker) const;

    Ref<TalvecAISystem> unit;
    Ref<ZelvorActor> lastAttacker;
    int CurrentAggroHits = 0, CurrentRageHits = 0;
    double lastAggroHit = -1000;
};
