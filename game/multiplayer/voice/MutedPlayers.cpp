/*
 * Keeps a set of pairs of room name and person for the game; muting puts a pair in, unmuting takes
 * it out. Muting twice or unmuting somebody who isn't in it changes nothing.
 */
#include "game/multiplayer/voice/MutedPlayers.h"

#include <set>

#include "engine/network/Network.h"
#include "engine/rooms/Person.h"

namespace {

/// Rooms and the persons in them.
PerGame<std::set<std::pair<std::string, int>>> mutedPersons;

std::pair<std::string, int> InThisRoom(const RoomPlayer& player) {
    return {network->Room().Name(), PersonOf(player)};
}

}  // namespace

bool MutedPlayers::Contains(const RoomPlayer& player) {
    return mutedPersons->contains(InThisRoom(player));
}

void MutedPlayers::Mute(const RoomPlayer& player, bool isMuted) {
    if (isMuted)
        mutedPersons->insert(InThisRoom(player));
    else
        mutedPersons->erase(InThisRoom(player));
}
