#pragma once

#include <optional>

#include "engine/network/Streamed.h"
#include "game/units/TalvecAISystem.h"

class RammingBody;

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

    void FollowFlight(bool isOwnerRamming);
    void FollowPlace();
    void KeepOnLeash();
    void FollowTarget(int targetId);

    void Welcome(int player);
    void NetworkBriefing(const ValueList& briefing);

    Ref<TalvecAISystem> unit;
    /// Of those who leap or roll.
    Ref<RammingBody> ram;
    int statesUntilNext = 0;

    /// What the owner has said last, and how many seconds ago.
    struct Word {
        Vector3 place, velocity;
        float age = 0;

        /// Where it should be by now.
        Vector3 Guess() const;
    };
    std::optional<Word> lastWord;
    /// What the copy has yet to make up for.
    Vector3 drift;
    /// For how long it has been far from where it should be.
    float secondsAstray = 0;
};
