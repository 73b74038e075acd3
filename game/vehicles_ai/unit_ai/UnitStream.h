#pragma once

#include "engine/network/Streamed.h"
#include "game/vehicles_ai/unit_ai/TalvecAISystem.h"

/// Keeps the copies of a unit near the owner's. They all walk by themselves, so a few words a second are
/// enough: where it is, and whom it fights. Newcomers are told all that it has been told.
class UnitStream : public Component, public Streamed {
public:
    static void Describe(ClassOf<UnitStream>& it);

    void WriteState(ValueList& state) override;
    void ReadState(StateReader& state) override;

private:
    void OnCreated() override;
    void OnFrame() override;

    void FollowPlace(Vector3 place, Vector3 velocity, float age);
    void FollowTarget(int targetId);

    void Welcome(int player);
    void NetworkBriefing(const ValueList& briefing);

    Ref<TalvecAISystem> unit;
    int statesUntilNext = 0;
    /// What the copy has yet to make up for.
    Vector3 drift;
};
