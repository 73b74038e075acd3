/*
 * Sums finds by the number from `PersonOf`, not by the player's number in the room.
 */
#include "game/match/FoundMinerals.h"

#include <algorithm>

#include "engine/network/Network.h"
#include "engine/rooms/Person.h"

void FoundMinerals::Note(int player, int minerals) {
    // What nobody owns any more works for the master.
    const RoomPlayer* finder = network->Room().FindPlayer(player == 0 ? network->Room().Master() : player);
    // A negative amount counts as 0, so a sum never shrinks.
    if (finder)
        byPerson[PersonOf(*finder)] += std::max(minerals, 0);
}

void FoundMinerals::Believe(int person, int minerals) {
    double& found = byPerson[person];
    // The larger one stays: with 300 noted here, a score that says 250 changes nothing.
    found = std::max(found, double(minerals));
}

double FoundMinerals::Of(const RoomPlayer& player) const {
    const auto found = byPerson.find(PersonOf(player));
    return found == byPerson.end() ? 0 : found->second;
}
