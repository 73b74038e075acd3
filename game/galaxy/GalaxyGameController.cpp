#include "game/galaxy/GalaxyGameController.h"

#include <algorithm>

#include "engine/Game.h"
#include "engine/content/Scenes.h"
#include "engine/network/Network.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/galaxy/GalaxyBattlesController.h"
#include "game/world/WorldBuilder.h"

void GalaxyGameController::OnCreated() {
    if (!instance)
        instance = *this;
}

void GalaxyGameController::CalculatePercentComplete() {
    float won = 0, all = 0;
    for (const GalaxyPlanet& planet : config.planets)
        for (const GalaxyMission& mission : planet.missions) {
            ++all;
            if (AppSettings::CompletedDifficulty(
                    mission.official ? AppSettings::instance->GetMapName(mission.sceneName) : mission.mapId))
                ++won;
        }
    progress = all > 0 ? won / all : 0;
}

int GalaxyGameController::GetPlanetIndexFromMap(const std::string& sceneName,
                                                const std::string& MapUID) const {
    for (std::size_t i = 0; i < config.planets.size(); ++i)
        for (const GalaxyMission& mission : config.planets[i].missions)
            if (sceneName == "WorldBuilder" ? mission.mapId == MapUID : mission.sceneName == sceneName)
                return static_cast<int>(i);
    return -1;
}

const GalaxyPlanet* GalaxyGameController::GetPlanetNameById(int id) const {
    const auto found = std::ranges::find(config.planets, id, &GalaxyPlanet::planetId);
    return found == config.planets.end() ? nullptr : &*found;
}

bool GalaxyGameController::SceneIsGalaxyMission() {
    const std::string mapId = WorldBuilder::instance ? WorldBuilder::instance->currentWorld.UID : "";
    return instance && instance->GetPlanetIndexFromMap(Game::Current()->scenes.Active().Name(), mapId) >= 0;
}

bool GalaxyGameController::SceneIsBugAttack() {
    return WorldBuilder::instance && GalaxyBattlesController::instance &&
           GalaxyBattlesController::instance->IsGalaxyBattle("WorldBuilder",
                                                             WorldBuilder::instance->currentWorld.UID) >= 0;
}

int GalaxyGameController::CalculateGainedInfluence() {
    const AppSettings::Difficulty difficulty = AppSettings::instance->difficulty;
    if (difficulty == AppSettings::Difficulty::Custom)
        return 0;
    return static_cast<int>(network->Room().Players().size()) << static_cast<int>(difficulty);
}
