#include "game/command_ui/boards/ContextualUIScoreboard.h"

#include "game/command_ui/boards/PlayerScoreController.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/match/GameControllerBase.h"

void ContextualUIScoreboard::Describe(ClassOf<ContextualUIScoreboard>& it) {
    it.Field("playerScorePrefab", &ContextualUIScoreboard::playerScorePrefab);
    it.Field("teamsScoreboard", &ContextualUIScoreboard::teamsScoreboard);
}

void ContextualUIScoreboard::OnEnabled() {
    instantiatedScoreBoards.Clear();
    const bool isInMatch = GameControllerBase::instance && !GameControllerBase::instance->isLobby;
    const bool isVersus = isInMatch && AppSettings::instance->IsPlayingInVersusMode();
    teamsScoreboard->SetActive(isVersus);
    if (isInMatch && !isVersus)
        for (const PlayerRowData& row : PlayerRowData::OfRoom())
            instantiatedScoreBoards.Add(playerScorePrefab).SetPlayerParams(row);
}
