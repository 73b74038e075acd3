#include "game/galaxy/GalaxyBattlesController.h"

#include <algorithm>

#include "game/foundation/settings/AppSettings.h"

void GalaxyBattlesController::OnCreated() {
    if (!instance)
        instance = *this;
}

void GalaxyBattlesController::GetBattleReward(const std::string& sceneName, const std::string& difficulty,
                                              const std::string& mapID) {
    const bool isMap = sceneName.empty() || sceneName == "WorldBuilder";
    const auto battle = std::ranges::find_if(galaxyBattles.ActiveBattles, [&](const GalaxyBattle& one) {
        return one.difficulty == difficulty && (isMap ? one.mapId == mapID : one.sceneName == sceneName);
    });
    if (battle == galaxyBattles.ActiveBattles.end())
        return;
    AppSettings& settings = *AppSettings::instance;
    if (battle->rewardType == "Tech")
        settings.AddResearchPoints(battle->rewardValue);
    else if (battle->rewardType == "Exp")
        settings.AddExperiencePoints(battle->rewardValue, false);
    else if (battle->rewardType == "Minerals")
        settings.AddMinerals(battle->rewardValue);
}
