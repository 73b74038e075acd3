/*
 * Turns the raw properties of a listed room into plain values once, in the constructor, so that
 * readers need neither the keys nor the defaults.
 */
#include "game/multiplayer/sessions/ListedSession.h"

#include "engine/text/NumberText.h"
#include "game/foundation/user/Anonymous.h"
#include "game/multiplayer/replication/NetUtils.h"
#include "game/multiplayer/replication/Properties.h"
#include "game/multiplayer/sessions/SessionProperties.h"

namespace {

/// Whatever text it holds: rooms of other versions may have values that this one does not know.
template <class T>
std::string LineOf(const ListedRoom& room, const RoomKey<T>& key, const std::string& otherwise = "") {
    // Cleaning comes before the test for emptiness, so a text of which nothing remains gets the
    // default too.
    const std::string line = CleanName(NetUtils::Read<std::string>(room.properties, key.name).value_or(""));
    return line.empty() ? otherwise : line;
}

}  // namespace

// A number that cannot be read leaves `planetId` empty. With a `maximum` of 0 the room does not
// count as full; with 5 it does from the fifth player on.
ListedSession::ListedSession(const ListedRoom& room)
    : level(LineOf(room, RoomKeys::Level)),
      mapUID(LineOf(room, RoomKeys::MapUID)),
      mapTitle(LineOf(room, RoomKeys::MapTitle)),
      creator(LineOf(room, RoomKeys::PlayerName, Anonymous)),
      mode(LineOf(room, RoomKeys::Mode, "Unknown")),
      difficulty(LineOf(room, RoomKeys::Difficulty, "Normal")),
      state(LineOf(room, RoomKeys::GameState, "WaitingToStart")),
      planetId(ReadInt(LineOf(room, RoomKeys::PlanetId))),
      mapVersion(VersionOfMap(room.properties)),
      hasPassword(HasPassword(room.properties)),
      hasCoopMods(RoomKeys::CoopMods.In(room.properties) == true),
      isFull(room.maximum > 0 && room.players >= room.maximum) {}
