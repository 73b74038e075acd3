#pragma once

#include <string>

#include "engine/PerGame.h"
#include "engine/objects/Component.h"
#include "engine/objects/Event.h"
#include "engine/rooms/RoomData.h"

/// The way from scene to scene. Each scene has its own, from the template "Scene loader":
///
///     CoreSceneLoader::instance->LoadSceneLoader("Desert");
///
/// In a room only the master travels, and the others come along.
class CoreSceneLoader : public Component {
public:
    static void Describe(ClassOf<CoreSceneLoader>& it);

    static inline Instance<CoreSceneLoader> instance;

    /// The scene between two others, and the first of a run.
    static constexpr const char* LoaderScene = "SceneLoader";
    static constexpr const char* MenuScene = "MainMenu";
    static constexpr const char* RescueIntroScene = "f0f2e17e-c61c-4277-a6c1-40ea7f5a2d8d";
    /// No scene: stands in `LoadSceneName` until the first journey.
    static constexpr const char* FirstStart = "init";

    // ---- What one scene tells the next

    /// Where the scene between leads.
    static inline PerGame<std::string> LoadSceneName{FirstStart};
    /// For the next scene: a map's name or id.
    static inline PerGame<std::string> LoadSceneParams;
    /// The id and version of the players' map to which the master leads the room, as in the room's
    /// properties; those could be changed by any guest on the way. Empty for whoever enters later.
    static inline PerGame<ValueTable> MapOfNextLevel;
    /// The next world is generated.
    static inline PerGame<bool> ProceduralLevel;
    /// The stage at which a staged match goes on when its level is loaded again.
    static inline PerGame<int> Checkpoint{0};
    /// The level starts anew; whoever places the avatars takes this back.
    static inline PerGame<bool> ReloadingLevel;
    /// The scene between joins the room `RoomName` instead of loading a scene.
    static inline PerGame<bool> ConnectingToGame;
    static inline PerGame<std::string> RoomName;
    /// Who answers the questions of a first start in the menu goes on to `RescueIntroScene`.
    static inline PerGame<bool> LeadsToFirstBattle;
    /// The key of a text that the main menu shows once: why the player has come back.
    static inline PerGame<std::string> MenuMessage;

    // ---- Set by the scene

    /// The loading screen stays until the scene hides it, as those do that are built from a map.
    bool CompositorVisibleOnStart = false;

    // ---- Travelling

    /// The usual way: through the scene between, where the old scene's memory is freed first.
    void LoadSceneLoader(const std::string& sceneName);
    /// Straight there, behind the loading screen.
    void LoadScene(const std::string& sceneName);
    void LoadMainMenu();
    /// At once, for this player alone, without loading screen.
    void LoadSyncScene(const std::string& sceneName);
    /// When a journey has failed: out of any room and into the main menu, which shows the text of this key.
    static void FallBackToMenu(const std::string& messageKey = "The level could not be loaded.");
    /// In a room of which another is the master.
    static bool IsFollower();

    void ShowLoadingScreen();
    void HideLoadingScreen();

    /// As the master, before the whole room goes elsewhere: for what the room must forget.
    Event<> LeavingWithRoom;
    /// The same before all hear that the level starts anew: for what they will need.
    Event<> ChosenToRestart;
    /// Then on every peer.
    Event<> Restarting;

    // ---- For the master; others ask in vain

    /// The next start of the level is at its first checkpoint.
    void ResetLevel();
    /// The level starts anew for all.
    void ReloadCurrentLevel();

private:
    void OnCreated() override { instance = *this; }
    void OnFirstFrame() override;

    Routine Travel(std::string sceneName);
    void TakeMapOfNextLevel(const ValueTable& map) { *MapOfNextLevel = map; }
    void ResetLevelNetworked();
    void NetworkReloadCurrentLevel();
};
