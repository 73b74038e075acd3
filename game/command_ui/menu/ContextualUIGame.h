#pragma once

#include <string>

#include "engine/objects/Component.h"

class Selector;
class Text;

/// The menu's page for the match: what it is about, and how to start, pause and leave it. It always offers
/// what this player may do just now.
class ContextualUIGame : public Component {
public:
    static void Describe(ClassOf<ContextualUIGame>& it);

    // Set by the template.
    Ref<Text> mapName, typeDesc, missionDesc;
    Ref<SceneObject> btnStartGame, btnPauseGame, btnContinue, btnResetGame, btnBackToLobby, btnEditor,
        btnLeave;
    /// For the lobby, whose panels may be out of sight.
    Ref<SceneObject> btnNextMatch;
    /// For the others, while the master has stopped time.
    Ref<SceneObject> pausedNotice;
    /// For the master, until the match begins.
    Ref<Selector> difficulty;

    /// Leads to the panels at which the match is chosen, and closes the menu.
    void ChooseNextMatch();
    /// Starts the match, and closes the menu.
    void StartGame();
    /// For the master: stops time for all.
    void PauseGame();
    /// Lets it go on, and closes the menu.
    void Continue();

    // Once a match has gone on for a while, these want to be pressed twice.

    /// For the master: the level begins anew for all.
    void ResetGame();
    /// For the master: all go there.
    void BackToLobby();
    /// For the maker of the map that is played.
    void BackToEditor();
    void GoToMainMenu();

    /// From 0, easy, to 3, insane.
    void SetGameDifficulty(int level);
    void ApplySettingsNetworked();

private:
    void OnEnabled() override;
    void OnFrame() override { ShowButtons(); }

    void ShowMission();
    void ShowButtons();

    bool IsSure(Ref<SceneObject> button);
    void ForgetQuestion();

    bool isOwnMap = false;
    /// The button that asks whether the player is sure.
    Ref<SceneObject> asking;
};
