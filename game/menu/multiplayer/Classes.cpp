/*
 * Registers the components of the multiplayer menu with the engine's list of classes, in one call
 * for the whole folder.
 */
#include "game/menu/multiplayer/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/menu/multiplayer/AccessPicker.h"
#include "game/menu/multiplayer/ForTheMaster.h"
#include "game/menu/multiplayer/JoinPage.h"
#include "game/menu/multiplayer/LobbyAccess.h"
#include "game/menu/multiplayer/LobbyRoster.h"
#include "game/menu/multiplayer/MapPicker.h"
#include "game/menu/multiplayer/MultiplayerMenu.h"
#include "game/menu/multiplayer/PublicLobby.h"
#include "game/menu/multiplayer/RegionPicker.h"
#include "game/menu/multiplayer/RulesPicker.h"
#include "game/menu/multiplayer/WaitingForPlayers.h"

// Each class here derives from Component. LastGame is not among them, as it is a plain struct that
// is reached through its static methods and the global lastGame.
void AddMultiplayerMenuClasses(ClassList& classes) {
    classes.Add<AccessPicker>();
    classes.Add<ForTheMaster>();
    classes.Add<JoinPage>();
    classes.Add<LobbyAccess>();
    classes.Add<LobbyRoster>();
    classes.Add<MapPicker>();
    classes.Add<MultiplayerMenu>();
    classes.Add<PublicLobby>();
    classes.Add<RegionPicker>();
    classes.Add<RulesPicker>();
    classes.Add<WaitingForPlayers>();
}
