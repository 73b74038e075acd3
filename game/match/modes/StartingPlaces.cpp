#include "game/match/modes/StartingPlaces.h"

#include <algorithm>

#include "engine/content/Templates.h"
#include "engine/network/Network.h"
#include "engine/objects/Create.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/bots/BotController.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/utilities/FindIn.h"
#include "game/match/GameControllerBase.h"
#include "game/player/ZelvorPlayerController.h"

namespace {

/// Where teams fight, those that both sides may come back at are no start: friends begin together.
std::vector<Ref<SceneObject>> StartsOf(int team) {
    const GameControllerBase& hub = *GameControllerBase::instance;
    std::vector<Ref<SceneObject>> own = hub.SpawnPointsOf(team);
    if (!AppSettings::instance->IsPlayingInTeams())
        return own;
    std::erase_if(own, [&](const Ref<SceneObject>& place) {
        return Contains(hub.SpawnPointsOf(team == 0 ? 1 : 0), place);
    });
    return own.empty() ? hub.SpawnPointsOf(team) : own;
}

}  // namespace

Ref<SceneObject> StartingPlace(int team, int index) {
    const std::vector<Ref<SceneObject>> places = StartsOf(team);
    return places.empty() ? nullptr : places[std::clamp(index, 0, static_cast<int>(places.size()) - 1)];
}

Ref<SceneObject> StartingPlaceOf(const BotController& bot) {
    const ZelvorCharacter& character = *bot.object.Get<ZelvorCharacter>();
    const auto places = StartsOf(character.teamId).size();
    return StartingPlace(character.teamId, static_cast<int>(places) - character.BotID);
}

void MoveToStartingPlace(int team) {
    const auto& players = network->Room().Players();
    const auto position = std::distance(players.begin(), players.find(network->Room().Me().number));
    const Ref<SceneObject> place = StartingPlace(team, static_cast<int>(position));
    if (place && ZelvorPlayerController::instance)
        ZelvorPlayerController::instance->MovePlayerTo(place->transform);
}

void ForbidBuildingAtStartsOf(int team) {
    const GameControllerBase& hub = *GameControllerBase::instance;
    for (const Ref<SceneObject>& place : hub.SpawnPointsOf(team))
        if (place && !Contains(hub.SpawnPointsOf(1 - team), place))
            Create(*Template("No-build zone"), {.position = place->transform.Position()});
}
