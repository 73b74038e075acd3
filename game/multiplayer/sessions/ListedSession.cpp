#include "game/multiplayer/sessions/ListedSession.h"

#include "engine/text/NumberText.h"
#include "game/multiplayer/replication/NetUtils.h"
#include "game/multiplayer/sessions/SessionProperties.h"

namespace {

std::string LineOf(const ListedRoom& room, const std::string& key, const std::string& otherwise = "") {
    const std::string line = CleanName(NetUtils::Read<std::string>(room.properties, key).value_or(""));
    return line.empty() ? otherwise : line;
}

}  // namespace

ListedSession::ListedSession(const ListedRoom& room)
    : level(LineOf(room, "l")),
      mapUID(LineOf(room, "MapUID")),
      mapTitle(LineOf(room, "MapTitle")),
      creator(LineOf(room, "PlayerName", "Anonymous")),
      mode(LineOf(room, "t", "Unknown")),
      difficulty(LineOf(room, "Difficulty", "Normal")),
      state(LineOf(room, "GameState", "WaitingToStart")),
      planetId(ReadInt(LineOf(room, "pid"))),
      hasPassword(HasPassword(room.properties)),
      hasCoopMods(NetUtils::Read<int>(room.properties, "CoopMods") == 1),
      isFull(room.maximum > 0 && room.players >= room.maximum) {}
