/*
 * Makes the components of multiplayer sessions known to the engine's class list, one Add for each
 * class.
 */
#include "game/multiplayer/sessions/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/multiplayer/sessions/CoreCustomServerButtonController.h"
#include "game/multiplayer/sessions/CorePhotonLauncher.h"
#include "game/multiplayer/sessions/DisconnectAlertUIController.h"
#include "game/multiplayer/sessions/GameControllerLobby.h"
#include "game/multiplayer/sessions/GameStartLoader.h"
#include "game/multiplayer/sessions/JourneyTakeOver.h"
#include "game/multiplayer/sessions/MapHandShake.h"
#include "game/multiplayer/sessions/MasterClientController.h"
#include "game/multiplayer/sessions/OnlyMasterClientUI.h"
#include "game/multiplayer/sessions/PasswordCheck.h"
#include "game/multiplayer/sessions/RoomBrowser.h"
#include "game/multiplayer/sessions/UI_MenuManager.h"

// Each class needs both its include above and its line here. The two that are shown with their
// code, CoreCustomServerButtonController and CorePhotonLauncher, have a static Describe that names
// their fields and methods for the engine. The lines are in alphabetical order, like the includes.
void AddSessionClasses(ClassList& classes) {
    classes.Add<CoreCustomServerButtonController>();
    classes.Add<CorePhotonLauncher>();
    classes.Add<DisconnectAlertUIController>();
    classes.Add<GameControllerLobby>();
    classes.Add<GameStartLoader>();
    classes.Add<JourneyTakeOver>();
    classes.Add<MapHandShake>();
    classes.Add<MasterClientController>();
    classes.Add<OnlyMasterClientUI>();
    classes.Add<PasswordCheck>();
    classes.Add<RoomBrowser>();
    classes.Add<UI_MenuManager>();
}
