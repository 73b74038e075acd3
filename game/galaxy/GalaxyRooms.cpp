/*
 * Finds the listed rooms whose players fight on a given planet. On filters the client's list
 * through IsOn, and CountPlayers adds up what is left.
 */
#include "game/galaxy/GalaxyRooms.h"

#include "engine/network/Network.h"
#include "game/galaxy/GalaxyGameController.h"
#include "game/multiplayer/sessions/ListedSession.h"

namespace {

bool IsOn(const ListedRoom& room, const GalaxyPlanet& planet) {
    const ListedSession session(room);
    // A planet named by the session decides alone, even if its map belongs to another one. Only
    // without it is the planet looked up by level and map; a negative index means that none has
    // it.
    if (session.planetId)
        return session.planetId == planet.planetId;
    const GalaxyGameController& galaxy = *GalaxyGameController::instance;
    const int index = galaxy.GetPlanetIndexFromMap(session.level, session.mapUID);
    return index >= 0 && galaxy.config.planets[index].planetId == planet.planetId;
}

}  // namespace

std::vector<ListedRoom> GalaxyRooms::On(const GalaxyPlanet& planet) {
    std::vector<ListedRoom> rooms = network->Client().Rooms();
    // Works on its own copy of the list. Empty rooms go first, without the lookup.
    std::erase_if(rooms, [&](const ListedRoom& room) { return room.players == 0 || !IsOn(room, planet); });
    return rooms;
}

int GalaxyRooms::CountPlayers(const GalaxyPlanet& planet) {
    int players = 0;
    for (const ListedRoom& room : On(planet))
        players += room.players;
    return players;
}
