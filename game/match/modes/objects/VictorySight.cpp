/*
 * Starts a level's victory show and works out how long the end stays in view. OnFirstFrame makes
 * the sight known as the instance and has Show run when the game ends in a win. SecondsToSeeTheEnd
 * then takes the longest of sight, mode and bursting nests; without a win, the mode's time alone
 * counts.
 */
#include "game/match/modes/objects/VictorySight.h"

#include <algorithm>

#include "engine/network/Network.h"
#include "engine/objects/Find.h"
#include "game/actors/hive/AlienSpawner.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/match/GameControllerBase.h"
#include "game/match/modes/MatchMode.h"

namespace {

float SecondsToSeeNestsBurst() {
    double longest = 0;
    // A nest that died at 100 and bursts for 3 seconds leaves 2 at 101. Bursts already over come
    // out negative and lose against 0.
    for (const Ref<AlienSpawner>& nest : FindAll<AlienSpawner>())
        if (nest->IsDead)
            longest = std::max(longest, nest->diedAt + nest->secondsToBurst - Game::Current()->clock.Now());
    return float(longest);
}

}  // namespace

float VictorySight::SecondsToSeeTheEnd() {
    const float ofMode = MatchMode::played ? MatchMode::played->SecondsToSeeTheEnd() : 0;
    if (!GameControllerBase::instance || !GameControllerBase::instance->LastGameWon)
        return ofMode;
    return std::max({instance ? instance->SecondsToSee() : 0, ofMode, SecondsToSeeNestsBurst()});
}

void VictorySight::OnFirstFrame() {
    const Ref<GameControllerBase> hub = GameControllerBase::instance;
    if (!hub || (network->Client().IsOnline() && AppSettings::instance->gameState == GameState::GameEnded))
        return Destroy();
    instance = *this;
    hub->GameEnded.Add(*this, [this] {
        if (GameControllerBase::instance->LastGameWon)
            Start(Show());
    });
}
