/*
 * Works out the two totals of a versus match from this player's side and turns them into text. In
 * teams they are the points of the two teams; otherwise they come from the players' own scores.
 */
#include "game/command_ui/boards/SideScores.h"

#include <algorithm>

#include "game/command_ui/boards/PlayerRowData.h"
#include "game/foundation/language/Filled.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/ModeTraits.h"
#include "game/match/MatchScores.h"

SideScores SideScores::Now() {
    const int side = MatchScores::MyTeam();
    // There are two sides, 0 and 1, so the rivals of side 0 are 1 and those of side 1 are 0.
    if (AppSettings::instance->IsPlayingInTeams())
        return {MatchScores::PointsOf(side), MatchScores::PointsOf(side == 0 ? 1 : 0)};
    SideScores scores;
    for (const PlayerRowData& row : PlayerRowData::OfRoom()) {
        double& whose = row.IsMe() ? scores.own : scores.rivals;
        // With an own score of 300 and others of 420 and 500, the result is 300 against 500. Both
        // start at 0, so neither falls below it.
        whose = std::max<double>(whose, row.score);
    }
    return scores;
}

std::string SideScores::Text(double points) {
    const std::string number = LocalizationManager::GetNumber(points);
    return ModeNow().isForRivalGate ? Filled("Percent", number) : number;
}
