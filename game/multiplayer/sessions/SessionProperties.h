#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/rooms/RoomData.h"
#include "game/foundation/settings/GameModes.h"
#include "game/world/map/MapFolder.h"

// What a session tells about itself in the properties of its room, and a player in their own. Enumerations
// travel by their names.

/// Levels that are no row of the level table, or more than that.
inline constexpr const char* LobbyLevel = "Lobby";
inline constexpr const char* BuiltLevel = "WorldBuilder";
inline constexpr const char* EditorLevel = "WorldEditor";

/// The level is named by the id of a players' map.
inline bool IsNamedByMapId(const std::string& level) {
    return level.size() > 35;
}

/// Where a session plays.
struct SessionMap {
    std::string level;
    /// Of a players' map; empty for levels that come with the game.
    std::string uid;
    std::string title;
    /// Of a players' map; 0 for as many as usual.
    int maxPlayers = 0;
    /// Of the galaxy, for a match that is begun on its map.
    int planetId = -1;
};

/// The keys that the list of rooms shows.
const std::vector<std::string>& ListedKeys();

/// Sets a mode in the settings, with the end and the waves that it has in sessions.
void ChooseMode(GameType mode);
/// The same by its name; one that is unknown is Defense.
void ChooseMode(const std::string& name);
/// The mode with its end and waves, as the settings have them and `TakeMode` takes them.
ValueTable ModeProperties();
/// The same with its difficulty and further rules.
ValueTable RuleProperties();
/// Which players' map is played, if it is one, and in which version. On the way there no guest can change it
/// any more.
ValueTable MapProperties(const SessionMap& map);
/// The id and the version from those, for the level that comes next or is played.
ValueTable MapOfRoom();
/// The way back for the version; none when any will do.
std::optional<MapVersion> VersionOfMap(const ValueTable& room);
/// All that a session writes before a level: those, the map, and a new seed where the mode needs one.
ValueTable SessionProperties(const SessionMap& map, bool hasPassword);
/// The way back, for the rules. What is missing or makes no sense stays in the settings as it is.
void TakeRules(const ValueTable& room);
/// Only the mode, its end and its waves.
void TakeMode(const ValueTable& room);

/// "Password" only says that there is one.
std::string PasswordMarker(bool hasPassword);
bool HasPassword(const ValueTable& room);

int MaximumPlayers(const SessionMap& map, int usually);

/// How this player looks to others.
ValueTable AvatarProperties();
