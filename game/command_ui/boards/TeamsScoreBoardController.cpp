#include "game/command_ui/boards/TeamsScoreBoardController.h"

#include "engine/panels/Text.h"
#include "game/command_ui/boards/PlayerScoreRowControllerV2.h"
#include "game/command_ui/boards/SideScores.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/match/MatchScores.h"
#include "game/match/modes/panels/DeathMatchPanelController.h"

void TeamsScoreBoardController::Describe(ClassOf<TeamsScoreBoardController>& it) {
    it.Field("gameType", &TeamsScoreBoardController::gameType);
    it.Field("playerTeamList", &TeamsScoreBoardController::playerTeamList);
    it.Field("rivalTeamList", &TeamsScoreBoardController::rivalTeamList);
    it.Field("deathMatchRowsList", &TeamsScoreBoardController::deathMatchRowsList);
    it.Field("deathTeamMatchPanel", &TeamsScoreBoardController::deathTeamMatchPanel);
    it.Field("captureTheFlagPanel", &TeamsScoreBoardController::captureTheFlagPanel);
    it.Field("playerTeamStatus", &TeamsScoreBoardController::playerTeamStatus);
    it.Field("rivalTeamStatus", &TeamsScoreBoardController::rivalTeamStatus);
    it.Field("winnerIconPlayerTeam", &TeamsScoreBoardController::winnerIconPlayerTeam);
    it.Field("winnerIconRivalTeam", &TeamsScoreBoardController::winnerIconRivalTeam);
}

void TeamsScoreBoardController::FillPanel() {
    const AppSettings& settings = *AppSettings::instance;
    if (gameType)
        gameType->SetText(LocalizationManager::GetText(std::string(NameOf(settings.gameType))));
    const bool inTeams = settings.IsPlayingInTeams();
    playerTeamList->object.Parent()->SetActive(inTeams);
    rivalTeamList->object.Parent()->SetActive(inTeams);
    deathMatchRowsList->object.Parent()->SetActive(!inTeams);

    playersData = PlayerRowData::Ranked();
    rows.Clear();
    for (const PlayerRowData& row : playersData)
        rows.Add(!inTeams                              ? deathMatchRowsList
                 : row.teamID == MatchRoster::MyTeam() ? playerTeamList
                                                       : rivalTeamList)
            .SetPlayerParams(row);
    const auto [own, rivals] = SideScores::Now();
    playerTeamStatus->SetText(SideScores::Text(own));
    rivalTeamStatus->SetText(SideScores::Text(rivals));
    deathTeamMatchPanel->object.SetActive(settings.gameType == GameType::TeamDeathMatch);
    deathTeamMatchPanel->SetStatus(static_cast<int>(own), static_cast<int>(rivals));
    captureTheFlagPanel->object.SetActive(settings.gameType == GameType::CaptureTheFlag);
    captureTheFlagPanel->SetStatus(static_cast<float>(own), static_cast<float>(rivals));
}

void TeamsScoreBoardController::SetWinnerTeam(int winner) {
    const bool isDrawn = winner == MatchScores::Draw;
    winnerIconPlayerTeam->SetActive(!isDrawn && winner == MatchRoster::MyTeam());
    winnerIconRivalTeam->SetActive(!isDrawn && winner != MatchRoster::MyTeam());
}
