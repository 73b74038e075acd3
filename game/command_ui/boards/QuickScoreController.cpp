#include "game/command_ui/boards/QuickScoreController.h"

#include "engine/panels/Text.h"
#include "game/command_ui/boards/PlayerRowData.h"
#include "game/command_ui/boards/SideScores.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/match/MatchRoster.h"

void QuickScoreController::Describe(ClassOf<QuickScoreController>& it) {
    it.Field("kills", &QuickScoreController::kills);
    it.Field("deaths", &QuickScoreController::deaths);
    it.Field("score", &QuickScoreController::score);
    it.Field("position", &QuickScoreController::position);
    it.Field("teamPoints", &QuickScoreController::teamPoints);
    it.Field("rivalPoints", &QuickScoreController::rivalPoints);
    it.Field("lblTeamAPoints", &QuickScoreController::lblTeamAPoints);
    it.Field("lblTeamBPoints", &QuickScoreController::lblTeamBPoints);
    it.Field("teamData", &QuickScoreController::teamData);
    it.Field("rivalData", &QuickScoreController::rivalData);
}

void QuickScoreController::OnFrame() {
    if ((infoTimer -= FrameTime()) > 0)
        return;
    infoTimer = 1;
    GetInfo();
}

void QuickScoreController::GetInfo() const {
    const AppSettings& settings = *AppSettings::instance;
    const bool inTeams = settings.IsPlayingInTeams();
    const bool countsKills = settings.gameType == GameType::TeamDeathMatch;
    const std::vector<PlayerRowData> rows = PlayerRowData::Ranked();
    int rank = 0;
    for (const PlayerRowData& row : rows) {
        rank += !inTeams || row.teamID == MatchRoster::MyTeam();
        if (!row.IsMe())
            continue;
        kills->SetText(LocalizationManager::GetNumber(row.sheet.kills));
        deaths->SetText(LocalizationManager::GetNumber(row.sheet.deaths));
        score->SetText(LocalizationManager::GetNumber(row.score));
        position->SetText(settings.gameState == GameState::WaitingToStart ? "-" : std::to_string(rank));
    }

    teamData->SetActive(inTeams);
    rivalData->SetActive(inTeams);
    lblTeamAPoints->SetText(LocalizationManager::GetText(countsKills ? "Your Kills" : "Your Points"));
    lblTeamBPoints->SetText(LocalizationManager::GetText(countsKills ? "Enemy Kills" : "Enemy Points"));
    const SideScores totals = SideScores::Of(rows);
    teamPoints->SetText(LocalizationManager::GetNumber(totals.own));
    rivalPoints->SetText(LocalizationManager::GetNumber(totals.rivals));
}
