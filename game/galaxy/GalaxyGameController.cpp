#include "game/galaxy/GalaxyGameController.h"

#include <algorithm>

#include "game/foundation/settings/AppSettings.h"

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
