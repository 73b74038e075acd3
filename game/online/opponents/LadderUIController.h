#pragma once

#include <string>
#include <vector>

#include "engine/panels/Button.h"
#include "engine/panels/List.h"
#include "engine/panels/Text.h"
#include "engine/time/Routine.h"

/// The ladder of all who play against each other: who is around this player, or the best. It also learns this
/// player's own place, and the rating by which opponents are found.
class LadderUIController : public Component {
public:
    static void Describe(ClassOf<LadderUIController>& it);

    // ---- Set by the template. Each may be missing.

    /// Its rows have the texts "Place", "Name", "Games" and "Points"; "Games" may be missing.
    Ref<List> list;
    int maxRowsPerPage = 13;
    /// In place of rows.
    Ref<Text> ifEmpty;
    Ref<Button> btnYou, btnGlobal, btnFriends;
    Ref<Text> playerName, playerRank;
    /// What has changed since this player last looked.
    Ref<Text> change;
    /// Says why no more points come today.
    Ref<Text> limit;

    struct wsPlayerInfo {
        int position = 0;
        std::string username;
        int score = 0, wins = 0, loses = 0;
        /// From players behind the same address; told of this player alone.
        bool NoMoreAtHome = false;

        static void Describe(ClassOf<wsPlayerInfo>& it);
    };

    void InitScoreboard();

private:
    static constexpr const char *You = "u", *Top = "t", *Friends = "f", *Own = "i";

    void OnCreated() override;
    void OnEnabled() override { InitScoreboard(); }

    void ShowView(const std::string& view);
    void MarkView(const std::string& view) const;
    Routine Load(std::string view);
    Routine LoadOwn();
    void ShowScoreBoard(std::vector<wsPlayerInfo> players);
    void ShowChange(int score);

    RoutineHandle loading, loadingOwn;
};
