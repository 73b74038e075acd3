#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/PerGame.h"
#include "engine/panels/Dialog.h"
#include "engine/panels/Panels.h"
#include "engine/panels/TextField.h"
#include "engine/time/Routine.h"
#include "game/foundation/settings/GameModes.h"
#include "game/foundation/settings/MatchSettings.h"
#include "game/multiplayer/sessions/SessionTrouble.h"

class CoreCustomServerButtonController;
struct SessionMap;

/// The part of the menu that deals with sessions, in the main menu and in the lobby: going online, what has
/// been chosen, starting it, and the dialogs on the way.
class MultiplayerMenu : public Component {
public:
    static void Describe(ClassOf<MultiplayerMenu>& it);

    static inline Instance<MultiplayerMenu> instance;

    // ---- Online and offline

    /// Connects to the chosen region, unless online already, and lists its rooms.
    void SetMultiPlayerMode();
    void SetSinglePlayerMode();
    /// Chooses a region, and connects to it anew.
    void SelectRegion(const std::string& region);

    // ---- Starting what has been chosen

    /// The scenes of the levels that can be played in this mode; those that are made for it come first.
    std::vector<std::string> LevelsFor(GameType mode) const;
    void SelectLevel(const std::string& sceneName);
    /// A players' map that is on this device.
    void SelectMap(const SessionMap& map);
    /// In the lobby, as the master: what the choice is by now, for all to see.
    static void TellChoice(const SessionMap& map);

    /// Who may come into a new room, and where they meet.
    struct NewRoom {
        std::string roomPswd;
        /// Makes it a private one.
        std::string privateName;
        /// The level is then only the lobby's first choice.
        bool meetsInLobby = false;
        /// The creator plays it as if alone.
        bool isMission = false;
        /// Makes what it takes, such as a new map, once it is sure to begin, here or alone. False keeps the
        /// player in the menu.
        std::function<bool()> prepare;
    };
    /// Connects first if need be. Where no service answers, the player is asked whether to go on alone.
    void CreateGame(const NewRoom& room);
    /// With the rules that are in the settings, and without a service.
    void StartOfflineGame();
    /// In the mode that the level or map is made for.
    void StartSinglePlayerGame(MatchSettings::Difficulty difficulty, bool allowOtherPlayers);
    // The answers to `noInternetConnectionPanelSp`.
    void PlayAlone();
    void ChooseServer();
    void JoinByName(const Ref<TextField>& input);
    /// In the lobby, as the master: tells the room the choice, and loads it when all are ready.
    void LoadLevelFromRoom();
    /// From the hangar, whose panels can still be pressed behind the loading screen.
    static bool HasSetOff();
    void LoadLevelWithClientsReady();

    // ---- For the rows of the list

    void AskForPassword(CoreCustomServerButtonController& row);
    /// Hands the row what was typed.
    void SetRoomPassword();
    /// Names the weapons that the map allows; the row goes on if the player accepts that.
    void OpenLoadoutWarningPanel(CoreCustomServerButtonController& row);
    void AcceptLoadout();
    /// One of those two dialogs is open for it.
    bool IsAskingFor(const CoreCustomServerButtonController& row) const;
    /// The name of a picture; a plain one for unknown levels.
    const std::string& GetMapImage(const std::string& sceneName) const;

    // Set by the pages.
    std::string selectedLevel, mapUID, mapTitle;
    int maxPlayers = 0;
    int planetId = -1;

    // Set by the template.
    struct LevelAssets {
        std::string sceneName;
        PictureAsset image;
        /// Besides the one that the level table names.
        std::vector<GameType> moreModes;

        static void Describe(ClassOf<LevelAssets>& it);
    };
    /// The levels that a session can be started in.
    std::vector<LevelAssets> levelAssets;
    PictureAsset defaultMapImage;
    Ref<Dialog> roomFullAlertPanel, gameEndedPanel, enterPinPanel, wrongPasswordPanel, loadoutWarningPanel;
    Ref<Dialog> noInternetConnectionPanelSp;
    Ref<Text> allowedLoadoutWarningTxt;

private:
    void OnCreated() override;
    void OnFirstFrame() override;
    void OnFrame() override;

    void OnSectionOpened();
    void Tell(SessionTrouble trouble);
    Routine ConnectAndCreate(NewRoom room);

    Ref<CoreCustomServerButtonController> selectedRow;
    /// Of the game that may go on alone.
    std::function<bool()> prepareAlone;
    RoutineHandle creating;
};
