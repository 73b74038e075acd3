/*
 * Builds the full versus standings each time the board is switched on. FillPanel picks the lists
 * that suit the mode, throws away the rows of the last time, copies a hidden pattern for each
 * ranked player and then writes the side totals into headings and mode panels. The winner icons
 * are separate: only SetWinnerTeam touches them, so whoever knows the result must call it.
 */
#include "game/command_ui/boards/TeamsScoreBoardController.h"

#include "engine/panels/Text.h"
#include "game/command_ui/boards/PlayerScoreRowControllerV2.h"
#include "game/command_ui/boards/SideScores.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/ModeTraits.h"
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
    if (gameType)
        gameType->SetText(LocalizationManager::GetText(ModeNow().Name()));
    const bool inTeams = AppSettings::instance->IsPlayingInTeams();
    // The patterns themselves stay hidden; it is the list around them, their parent, that is
    // switched. A pattern must therefore stand directly in its list, or the wrong object is shown
    // or hidden.
    playerTeamList->object.Parent()->SetActive(inTeams);
    rivalTeamList->object.Parent()->SetActive(inTeams);
    deathMatchRowsList->object.Parent()->SetActive(!inTeams);

    playersData = PlayerRowData::Ranked();
    // Without this, switching the board on again would add a second set of rows below the first.
    rows.Clear();
    // The ranking covers everybody, and handing it out in order leaves each team's list with its
    // best player first too.
    for (const PlayerRowData& row : playersData)
        rows.Add(!inTeams                              ? deathMatchRowsList
                 : row.teamID == MatchRoster::MyTeam() ? playerTeamList
                                                       : rivalTeamList)
            .SetPlayerParams(row);
    const auto [own, rivals] = SideScores::Now();
    playerTeamStatus->SetText(SideScores::Text(own));
    rivalTeamStatus->SetText(SideScores::Text(rivals));
    deathTeamMatchPanel->object.SetActive(ModeNow().doKillsDecide);
    // The panel takes whole numbers, so fractions are cut off: 44.9 arrives as 44. Both mode
    // panels get the totals even when they have just been hidden.
    deathTeamMatchPanel->SetStatus(static_cast<int>(own), static_cast<int>(rivals));
    captureTheFlagPanel->object.SetActive(ModeNow().isForRivalGate);
    captureTheFlagPanel->SetStatus(static_cast<float>(own), static_cast<float>(rivals));
}

// A draw hides both icons. Otherwise one of them shows: a winner that is not this player's team
// counts as the rivals.
void TeamsScoreBoardController::SetWinnerTeam(int winner) {
    const bool isDrawn = winner == MatchScores::Draw;
    winnerIconPlayerTeam->SetActive(!isDrawn && winner == MatchRoster::MyTeam());
    winnerIconRivalTeam->SetActive(!isDrawn && winner != MatchRoster::MyTeam());
}
