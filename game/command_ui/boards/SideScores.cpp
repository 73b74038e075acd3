#include "game/command_ui/boards/SideScores.h"

#include <algorithm>

#include "engine/maths/Numbers.h"
#include "game/command_ui/boards/PlayerRowData.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/match/MatchMemory.h"
#include "game/match/MatchRoster.h"
#include "game/match/modes/GameControllerSupremacy.h"
#include "game/match/results/ScoreSheet.h"
#include "game/multiplayer/replication/Properties.h"

SideScores SideScores::Of(const std::vector<PlayerRowData>& rows) {
    const AppSettings& settings = *AppSettings::instance;
    const int team = MatchRoster::MyTeam();
    if (const auto supremacy = MatchMode::Played<GameControllerSupremacy>())
        return {static_cast<double>(supremacy->ScoreOf(team)),
                static_cast<double>(supremacy->ScoreOf(team == 0 ? 1 : 0))};
    SideScores scores;
    for (const PlayerRowData& row : rows) {
        const double score = settings.gameType == GameType::TeamDeathMatch ? row.sheet.kills : row.score;
        if (!settings.IsPlayingInTeams() && !row.IsMe())
            scores.rivals = std::max(scores.rivals, score);
        else
            (row.IsMe() || row.teamID == team ? scores.own : scores.rivals) += score;
    }
    // What somebody did for a side before leaving stays done.
    for (const ValueTable& record : MatchMemory::RecordsForSides()) {
        const ScoreSheet sheet = ScoreSheet::Of({.properties = record});
        (PlayerKeys::Team.In(record) == team ? scores.own : scores.rivals) +=
            settings.gameType == GameType::TeamDeathMatch ? sheet.kills : RoundToEven(sheet.Total());
    }
    return scores;
}
