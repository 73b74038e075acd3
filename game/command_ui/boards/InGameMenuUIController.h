#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"

class Button;
class PlayerScoreController;
class Text;
struct PlayerRowData;

/// The menu that stands in a level until the match begins: the mission, who plays on which side, and the
/// button that starts. Its forward axis points to where players gather. There is one in a level; find it by
/// its class.
class InGameMenuUIController : public Component {
public:
    static void Describe(ClassOf<InGameMenuUIController>& it);

    // ---- Set by the template

    /// Both go when the match begins.
    Ref<SceneObject> UICanvas, HoloProjector;
    /// Leads back whoever has walked off.
    Ref<SceneObject> farSign;
    /// The hub hides it for a moment after every change of teams.
    Ref<SceneObject> startButton;
    /// The level, and its mode and difficulty.
    Ref<Text> title, rules;
    /// Alone, what happens here, and the mission; with others, the mission, and one of the two lists. The
    /// first has a card for each player and bot, the second a column of cards for each team.
    Ref<Text> briefing, missionPanel;
    Ref<SceneObject> playersCanvas, teamsPanel;
    /// For headsets.
    Ref<SceneObject> buttonHints;
    std::vector<Ref<SceneObject>> botButtons;
    Ref<Button> addBot, removeBot;
    /// The switch for tips, in levels that have any.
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
    using Cards = std::vector<Ref<PlayerScoreController>>;

    void OnFirstFrame() override;
    void OnFrame() override;

    /// It can be read and pressed from all sides, and from above, where it is larger.
    void TurnToViewer() const;
    void ShowFarSign() const;
    /// On a flat screen, what is in the hand would cover it.
    void MoveGunAside() const;
    /// On a flat screen the hand menu would lie over it, and it over the ground where something is placed.
    /// That menu has a button for the start too.
    static bool IsInTheWay();
    void Refresh();
    void ShowMission() const;
    void OfferTips();
    void Fill(const Cards& cards, const std::vector<PlayerRowData>& rows) const;
    std::vector<PlayerRowData> MembersOf(int team) const;

    void OnPropertiesChanged(int player, const ValueTable& changes);
    /// For the master, who alone may move others.
    void MakeRoomFor(const PlayerRowData& newcomer) const;

    Cards scoreBoards, teamScoreBoards[2];
    /// Of the panel, as it stands for who is on the ground.
    Vector3 panelPlace, panelScale;
    bool gameStarted = false;
    /// In seconds, until the lists are filled again.
    float timer = 0;
};
