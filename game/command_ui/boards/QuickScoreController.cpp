/*
 * Refreshes the small standings display about once a second while it is switched on. The frame
 * handler only counts down; GetInfo then reads the ranked rows and the side totals anew and writes
 * them into the texts. Nothing is kept between refreshes but the timer, which OnEnabled sets to 0
 * so that the first frame after switching on already shows fresh numbers.
 */
#include "game/command_ui/boards/QuickScoreController.h"

#include "engine/panels/Text.h"
#include "game/command_ui/boards/PlayerRowData.h"
#include "game/command_ui/boards/SideScores.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/ModeTraits.h"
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
    // Set anew rather than added to, so a long frame is not followed by several refreshes to catch
    // up.
    infoTimer = 1;
    GetInfo();
}

void QuickScoreController::GetInfo() const {
    const AppSettings& settings = *AppSettings::instance;
    const bool inTeams = settings.IsPlayingInTeams();
    // The names of what decides for a side.
    const auto [ownName, rivalsName] = ModeNow().doKillsDecide    ? std::pair("Your Kills", "Enemy Kills")
                                       : ModeNow().isForRivalGate ? std::pair("Your team", "Rivals")
                                                                  : std::pair("Your Points", "Enemy Points");
    const std::vector<PlayerRowData> rows = PlayerRowData::Ranked();
    int rank = 0;
    for (const PlayerRowData& row : rows) {
        // The rows come best first, so counting them up to the own row gives the rank. In teams
        // only team mates count: with a rival first, a mate second and this player third, the rank
        // is 2, but 3 where each plays alone.
        rank += !inTeams || row.teamID == MatchRoster::MyTeam();
        if (!row.IsMe())
            continue;
        kills->SetText(LocalizationManager::GetNumber(row.sheet.kills));
        deaths->SetText(LocalizationManager::GetNumber(row.sheet.deaths));
        score->SetText(LocalizationManager::GetNumber(row.score));
        // Before the start there is no standing yet, so a dash takes the place of the rank.
        position->SetText(settings.gameState == GameState::WaitingToStart ? "-" : std::to_string(rank));
    }

    teamData->SetActive(inTeams);
    rivalData->SetActive(inTeams);
    lblTeamAPoints->SetText(LocalizationManager::GetText(ownName));
    lblTeamBPoints->SetText(LocalizationManager::GetText(rivalsName));
    const SideScores totals = SideScores::Now();
    teamPoints->SetText(SideScores::Text(totals.own));
    rivalPoints->SetText(SideScores::Text(totals.rivals));
}
