#include "game/match/modes/objects/VictorySight.h"

#include <algorithm>

#include "engine/network/Network.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/match/GameControllerBase.h"
#include "game/match/modes/MatchMode.h"

float VictorySight::SecondsToSeeTheEnd() {
    const float ofSight =
        instance && GameControllerBase::instance->LastGameWon ? instance->SecondsToSee() : 0;
    return std::max(ofSight, MatchMode::played ? MatchMode::played->SecondsToSeeTheEnd() : 0);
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
