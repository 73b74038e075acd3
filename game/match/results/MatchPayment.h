#pragma once

#include "engine/PerGame.h"
#include "engine/objects/Component.h"
#include "game/match/results/MatchRewards.h"

/// Pays this player when the match ends, whatever becomes of the board that tells of it. It sits beside that.
class MatchPayment : public Component {
public:
    static void Describe(ClassOf<MatchPayment>& it);

    /// None outside of levels.
    static inline Instance<MatchPayment> instance;

    /// For who was cut off before the end; the others are paid by themselves. Only the first call counts.
    void Pay(bool hasWon);
    /// What that has brought; nothing yet before it.
    const MatchRewards& Rewards() const { return rewards; }

private:
    void OnCreated() override { instance = *this; }
    void OnFirstFrame() override;

    bool hasPaid = false;
    MatchRewards rewards;
};
