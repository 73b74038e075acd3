#include "game/galaxy/GalaxyConfiguration.h"

#include <algorithm>

#include "game/foundation/settings/AppSettings.h"

bool GalaxyPlanet::CheckAllMissionsCompletedInDifficulty(const std::string& difficulty) const {
    return std::ranges::all_of(missions, [&](const GalaxyMission& mission) {
        const std::optional<std::string> won = AppSettings::CompletedDifficulty(
            mission.official ? AppSettings::instance->GetMapName(mission.sceneName) : mission.mapId);
        return won == "Insane" || won == "Hard" || (won == "Normal" && difficulty == "Normal");
    });
}
