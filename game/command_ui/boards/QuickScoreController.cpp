#include "game/command_ui/boards/QuickScoreController.h"

#include "engine/panels/Text.h"
#include "game/command_ui/boards/PlayerRowData.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/match/MatchRoster.h"
#include "game/match/modes/GameControllerSupremacy.h"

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
    int rank = 0;
    double own = 0, rivals = 0;
    for (const PlayerRowData& row : PlayerRowData::Ranked()) {
        const bool isOwn = !inTeams || row.teamID == MatchRoster::MyTeam();
        (isOwn ? own : rivals) += countsKills ? row.sheet.kills : row.score;
        rank += isOwn;
        if (!row.IsMe())
            continue;
        kills->SetText(LocalizationManager::GetNumber(row.sheet.kills));
        deaths->SetText(LocalizationManager::GetNumber(row.sheet.deaths));
        score->SetText(LocalizationManager::GetNumber(row.score));
        position->SetText(settings.gameState == GameState::WaitingToStart ? "-" : std::to_string(rank));
    }

    if (const auto supremacy = MatchMode::Played<GameControllerSupremacy>()) {
        own = supremacy->ScoreOf(MatchRoster::MyTeam());
        rivals = supremacy->ScoreOf(MatchRoster::MyTeam() == 0 ? 1 : 0);
    }
    teamData->SetActive(inTeams);
    rivalData->SetActive(inTeams);
    lblTeamAPoints->SetText(LocalizationManager::GetText(countsKills ? "Your Kills" : "Your Points"));
    lblTeamBPoints->SetText(LocalizationManager::GetText(countsKills ? "Enemy Kills" : "Enemy Points"));
    teamPoints->SetText(LocalizationManager::GetNumber(own));
    rivalPoints->SetText(LocalizationManager::GetNumber(rivals));
}
