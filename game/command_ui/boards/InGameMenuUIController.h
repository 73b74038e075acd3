#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"

class PlayerScoreController;
class Text;

/// The menu that stands in a level until the match begins: the mission, who plays on which side, and the
/// button that starts. Its forward axis points to where players gather. There is one in a level; find it by
/// its class.
class InGameMenuUIController : public Component {
public:
    static void Describe(ClassOf<InGameMenuUIController>& it);

    // ---- Set by the template

    /// Both go when the match begins.
    Ref<SceneObject> UICanvas, HoloProjector;
    /// The hub hides it for a moment after every change of teams.
    Ref<SceneObject> startButton;
    Ref<Text> title;
    /// Alone, the mission; with others, one of the two lists.
    Ref<Text> missionPanel;
    Ref<SceneObject> playersCanvas, teamsPanel;
    std::vector<Ref<PlayerScoreController>> scoreBoards, team0ScoreBoards, team1ScoreBoards;
    std::vector<Ref<SceneObject>> botButtons;
    /// Has the switch for tips, in levels that have any.
    Ref<SceneObject> showLevelTipObject;

    // ---- For its controls

    void StartGame();
    void AddBot();
    void RemoveBot();
    void SetShowLevelTip(bool enabled);
    /// To the other side; from a full one, its last member comes over in exchange.
    void ChangeTeam(const PlayerScoreController& score);

    /// Shows them to the master where players fight each other, and to nobody else.
    void ActivateBotButtons();
    void OnGameStarted();

private:
    void OnFirstFrame() override;
    void OnFrame() override;

    bool gameStarted = false;
};
