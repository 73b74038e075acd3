#pragma once

#include "game/command_ui/boards/PlayerRowData.h"
#include "game/command_ui/boards/RowCopies.h"

class DeathMatchPanelController;
class DestroyTheBaseController;
class PlayerScoreRowControllerV2;
class Text;

/// The standings where players fight each other: this player's team above the rivals, or one list where each
/// is on their own. It shows how things stood when it was switched on.
class TeamsScoreBoardController : public Component {
public:
    static void Describe(ClassOf<TeamsScoreBoardController>& it);

    // ---- Set by the template

    /// The name of the mode; may be none.
    Ref<Text> gameType;
    /// Hidden rows to copy. Each stands directly in its list, which is hidden with it.
    Ref<PlayerScoreRowControllerV2> playerTeamList, rivalTeamList, deathMatchRowsList;
    /// The sides' totals in those modes. The panel of Supremacy sees to itself.
    Ref<DeathMatchPanelController> deathTeamMatchPanel;
    Ref<DestroyTheBaseController> captureTheFlagPanel;
    /// The same in the sides' headings, for boards without room for those panels.
    Ref<Text> playerTeamStatus, rivalTeamStatus;
    Ref<SceneObject> winnerIconPlayerTeam, winnerIconRivalTeam;

    /// The best first.
    std::vector<PlayerRowData> playersData;

    void FillPanel();
    void SetWinnerTeam(int winner);

private:
    void OnEnabled() override { FillPanel(); }

    RowCopies<PlayerScoreRowControllerV2> rows;
};
