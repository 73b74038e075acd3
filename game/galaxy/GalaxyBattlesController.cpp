#include "game/galaxy/GalaxyBattlesController.h"

#include <algorithm>

#include "game/foundation/settings/AppSettings.h"

void GalaxyBattlesController::OnCreated() {
    if (!instance)
        instance = *this;
}

int GalaxyBattlesController::IsGalaxyBattle(const std::string& mapName, const std::string& mapUID) const {
    const std::vector<GalaxyBattle>& battles = galaxyBattles.ActiveBattles;
    const auto found = std::ranges::find_if(battles, [&](const GalaxyBattle& one) {
        return one.sceneName == mapName && (mapName != "WorldBuilder" || one.mapId == mapUID);
    });
    return found == battles.end() ? -1 : static_cast<int>(found - battles.begin());
}

Date GalaxyBattlesController::EndOf(int index) const {
    return Date::Read(galaxyBattles.ActiveBattles.at(index).ends).value_or(Date());
}

const GalaxyBattlesController::GalaxyBattle* GalaxyBattlesController::FindBattle(
    const std::string& sceneName, const std::string& difficulty, const std::string& mapID) const {
    const bool isMap = sceneName.empty() || sceneName == "WorldBuilder";
    const auto battle = std::ranges::find_if(galaxyBattles.ActiveBattles, [&](const GalaxyBattle& one) {
        return one.difficulty == difficulty && (isMap ? one.mapId == mapID : one.sceneName == sceneName);
    });
    return battle == galaxyBattles.ActiveBattles.end() ? nullptr : &*battle;
}

void GalaxyBattlesController::GetBattleReward(const std::string& sceneName, const std::string& difficulty,
                                              const std::string& mapID) {
    const GalaxyBattle* battle = FindBattle(sceneName, difficulty, mapID);
    if (!battle)
        return;
    AppSettings& settings = *AppSettings::instance;
    if (battle->rewardType == "Tech")
        settings.AddResearchPoints(battle->rewardValue);
    else if (battle->rewardType == "Exp")
        settings.AddExperiencePoints(battle->rewardValue, false);
    else if (battle->rewardType == "Minerals")
        settings.AddMinerals(battle->rewardValue);
}
