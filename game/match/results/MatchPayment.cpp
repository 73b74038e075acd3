/*
 * Pays the local player when the match ends, or earlier on a direct call, and keeps the result for
 * the end board to show.
 */
#include "game/match/results/MatchPayment.h"

#include <utility>

#include "game/match/GameControllerBase.h"

void MatchPayment::Describe(ClassOf<MatchPayment>& it) {
    it.RunsAfter<WaveManager>();
}

void MatchPayment::OnFirstFrame() {
    if (const Ref<GameControllerBase> hub = GameControllerBase::instance)
        hub->GameEnded.Add(*this, [this] { Pay(GameControllerBase::instance->LastGameWon); });
}

void MatchPayment::Pay(bool hasWon) {
    // The flag is raised before paying, so a repeated call leaves the first result as it is.
    if (!std::exchange(hasPaid, true))
        rewards = MatchRewards::Pay(hasWon);
}
