/*
 * Fills the page anew when it is enabled and leaves it alone after that, so scores do not move
 * while it is open. A versus match shows the teams' board, another match a copied card for each
 * row of the room, and a place without a match neither.
 */
#include "game/command_ui/boards/ContextualUIScoreboard.h"

#include "game/command_ui/boards/PlayerScoreController.h"
#include "game/foundation/PlaceRules.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/match/GameControllerBase.h"

void ContextualUIScoreboard::Describe(ClassOf<ContextualUIScoreboard>& it) {
    it.Field("playerScorePrefab", &ContextualUIScoreboard::playerScorePrefab);
    it.Field("teamsScoreboard", &ContextualUIScoreboard::teamsScoreboard);
    it.Field("legend", &ContextualUIScoreboard::legend);
}

void ContextualUIScoreboard::OnEnabled() {
    // The page can be enabled many times; without this, the cards of the last opening would stay
    // beside the new ones.
    instantiatedScoreBoards.Clear();
    const bool isInMatch = GameControllerBase::instance && PlaceRules::Here().hasMatch;
    const bool isVersus = isInMatch && AppSettings::instance->IsPlayingInVersusMode();
    teamsScoreboard->SetActive(isVersus);
    const std::vector<PlayerRowData> rows =
        isInMatch && !isVersus ? PlayerRowData::OfRoom() : std::vector<PlayerRowData>();
    constexpr std::size_t MostBelowLegend = 3;
    // One to three cards leave room for the legend; with none, or with four, it is hidden.
    legend->SetActive(!rows.empty() && rows.size() <= MostBelowLegend);
    for (const PlayerRowData& row : rows)
        instantiatedScoreBoards.Add(playerScorePrefab).SetPlayerParams(row);
}
