#pragma once

#include <string>
#include <vector>

#include "engine/panels/Button.h"
#include "engine/panels/Text.h"
#include "engine/panels/Tooltip.h"
#include "engine/time/Routine.h"
#include "game/command_ui/boards/RowCopies.h"
#include "game/online/LeaderBoardRowController.h"

/// The high scores of a level: the rows around this player, or the best while the player has none. Without a
/// service, or while nobody has a score there, it has no rows.
class LeaderBoardUIController : public Component {
public:
    static void Describe(ClassOf<LeaderBoardUIController>& it);

    // ---- Set by the template

    /// Hidden, and copied for each.
    Ref<LeaderBoardRowController> firstRow;
    int maxRowsPerPage = 13;
    /// The best, and this player's own row in place of the last if it isn't among them.
    bool isBrief = false;
    // Each may be missing.
    /// Hidden until there are rows: the way to them.
    Ref<SceneObject> tab;
    /// Shows the player's surroundings, the best, and the player's friends, for who has any.
    Ref<Button> btnYou, btnGlobal, btnFriends;
    /// In place of rows.
    Ref<Text> ifEmpty;
    /// Says while there are rows what would stand in their place.
    Ref<Tooltip> tip;

    /// With what is said in place of scores; otherwise that is why there are none.
    void ShowLevelRanking(const std::string& leaderBoardId, const std::string& otherwise = "");
    /// For pages that are filled again and again: asks only when it is another level than before.
    void Follow(const std::string& leaderBoardId);
    /// In a dialog of its own, in the menu.
    void ShowAll();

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
    static constexpr const char *You = "u", *Top = "t", *Friends = "f";

    void OnCreated() override;
    void OnEnabled() override;
    void ShowView(const std::string& view);
    void MarkView(const std::string& view) const;
    Routine Load(std::string view);
    void ShowScoreBoard(const wsPlayersInfo& info);
    /// With the key of a text, or one from the service.
    void ShowNone(const std::string& reason);

    std::string leaderBoardID, description;
    /// The view whose scores have not come yet.
    std::string awaited;
    RowCopies<LeaderBoardRowController> playerRows;
    RoutineHandle loading;
};
