#pragma once

#include <string>
#include <vector>

#include "engine/objects/SceneObject.h"
#include "game/command_ui/boards/RowCopies.h"
#include "game/online/LeaderBoardRowController.h"

/// The high scores of a level: the rows around this player, or the best while the player has none. Without a
/// service, or while nobody has a score there, it shows nothing.
class LeaderBoardUIController : public Component {
public:
    static void Describe(ClassOf<LeaderBoardUIController>& it);

    // ---- Set by the template

    /// Hidden, and copied for each.
    Ref<LeaderBoardRowController> firstRow;
    /// Hidden until there are rows: the way to them.
    Ref<SceneObject> tab;
    int maxRowsPerPage = 13;

    void ShowLevelRanking(const std::string& leaderBoardId);

    struct wsPlayerInfo {
        int position = 0;
        std::string username;
        int score = 0;
        std::string timestamp;

        static void Describe(ClassOf<wsPlayerInfo>& it);
    };
    /// The best first.
    struct wsPlayersInfo {
        std::vector<wsPlayerInfo> players;
    };

private:
    Routine Load(std::string leaderBoardId);
    void ShowScoreBoard(const wsPlayersInfo& info);

    RowCopies<LeaderBoardRowController> playerRows;
};
