/*
 * Picks starting places from the hub's spawn points for both sides, and keeps builders away from
 * them. `StartsOf` builds the list afresh for each request, so it follows what the stage has
 * handed to the hub. Players count from its front by their position in the room and bots from its
 * end, so they share a place only when places run short.
 */
#include "game/match/modes/StartingPlaces.h"

#include <algorithm>

#include "engine/content/Templates.h"
#include "engine/network/Network.h"
#include "engine/objects/Create.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/bots/BotController.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/ModeTraits.h"
#include "game/foundation/utilities/FindIn.h"
#include "game/match/GameControllerBase.h"
#include "game/player/ZelvorPlayerController.h"

namespace {

/// Where all are rivals: by turns on either side of the land, for so many as a match can have.
std::vector<Ref<SceneObject>> StartsOfRivals() {
    constexpr std::size_t Rivals = 8;
    const auto& near = GameControllerBase::instance->SpawnPointsOf(0);
    const auto& far = GameControllerBase::instance->SpawnPointsOf(1);
    std::vector<Ref<SceneObject>> starts;
    // Near A, B, C and far X give A, X, B, C; a place in both lists is taken once.
    for (std::size_t i = 0; i < std::max(near.size(), far.size()); ++i)
        for (const auto* side : {&near, &far})
            if (i < side->size())
                AddOnce(starts, (*side)[i]);
    // The smaller of both, since `resize` to more would append empty places.
    starts.resize(std::min(starts.size(), Rivals));
    return starts;
}

/// Where teams fight, those that both sides may come back at are no start: friends begin together.
std::vector<Ref<SceneObject>> StartsOf(int team) {
    if (ModeNow().IsFreeForAll())
        return StartsOfRivals();
    const GameControllerBase& hub = *GameControllerBase::instance;
    std::vector<Ref<SceneObject>> own = hub.SpawnPointsOf(team);
    if (!AppSettings::instance->IsPlayingInTeams())
        return own;
    // `own` is a copy, so the hub's list stays whole.
    std::erase_if(own, [&](const Ref<SceneObject>& place) {
        return Contains(hub.SpawnPointsOf(team == 0 ? 1 : 0), place);
    });
    // When both sides share all places, sharing is better than having none.
    return own.empty() ? hub.SpawnPointsOf(team) : own;
}

}  // namespace

Ref<SceneObject> StartingPlace(int team, int index) {
    const std::vector<Ref<SceneObject>> places = StartsOf(team);
    // Emptiness is tested first, as the upper bound would be -1.
    return places.empty() ? nullptr : places[std::clamp(index, 0, static_cast<int>(places.size()) - 1)];
}

Ref<SceneObject> StartingPlaceOf(const BotController& bot) {
    const ZelvorCharacter& character = *bot.object.Get<ZelvorCharacter>();
    const auto places = StartsOf(character.teamId).size();
    // Of 5 places, bot 1 gets index 4 and bot 2 index 3; bot 6 comes to -1, which is clamped to 0.
    return StartingPlace(character.teamId, static_cast<int>(places) - character.BotID);
}

int PositionInRoom() {
    const auto& players = network->Room().Players();
    // Where the room lists 2, 5 and 9, player 5 gets 1.
    return static_cast<int>(std::distance(players.begin(), players.find(network->Room().Me().number)));
}

void MoveToStartingPlace(int team) {
    const Ref<SceneObject> place = StartingPlace(team, PositionInRoom());
    if (place && ZelvorPlayerController::instance)
        ZelvorPlayerController::instance->MovePlayerTo(place->transform);
}

void ForbidBuildingAtStartsOf(int team) {
    const GameControllerBase& hub = *GameControllerBase::instance;
    // `team` must be 0 or 1 for `1 - team` to name the other side. Shared places get no zone.
    for (const Ref<SceneObject>& place : hub.SpawnPointsOf(team))
        if (place && !Contains(hub.SpawnPointsOf(1 - team), place))
            Create(*Template("No-build zone"), {.position = place->transform.Position()});
}
