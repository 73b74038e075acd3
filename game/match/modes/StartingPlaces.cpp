#include "game/match/modes/StartingPlaces.h"

#include <algorithm>

#include "engine/content/Templates.h"
#include "engine/network/Network.h"
#include "engine/objects/Create.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/foundation/utilities/FindIn.h"
#include "game/match/GameControllerBase.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/vehicles_ai/bots/BotController.h"

Ref<SceneObject> StartingPlace(int team, int index) {
    const std::vector<Ref<SceneObject>>& places = GameControllerBase::instance->SpawnPointsOf(team);
    return places.empty() ? nullptr : places[std::clamp(index, 0, static_cast<int>(places.size()) - 1)];
}

Ref<SceneObject> StartingPlaceOf(const BotController& bot) {
    const ZelvorCharacter& character = *bot.object.Get<ZelvorCharacter>();
    const auto places = GameControllerBase::instance->SpawnPointsOf(character.teamId).size();
    return StartingPlace(character.teamId, static_cast<int>(places) - character.BotID);
}

void MoveToStartingPlace(int team, int taken) {
    const auto& players = network->Room().Players();
    const auto position = std::distance(players.begin(), players.find(network->Room().Me().number));
    const Ref<SceneObject> place = StartingPlace(team, taken + static_cast<int>(position));
    if (place && ZelvorPlayerController::instance)
        ZelvorPlayerController::instance->MovePlayerTo(place->transform);
}

void ForbidBuildingAtStartsOf(int team) {
    const GameControllerBase& hub = *GameControllerBase::instance;
    for (const Ref<SceneObject>& place : hub.SpawnPointsOf(team))
        if (place && !Contains(hub.SpawnPointsOf(1 - team), place))
            Create(*Template("No-build zone"), {.position = place->transform.Position()});
}
