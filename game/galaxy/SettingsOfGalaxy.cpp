// What settings and tables say of the galaxy. They lie below it, so it is said here.

#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/PlayerReward.h"
#include "game/foundation/tables/AchievementsConfiguration.h"
#include "game/foundation/utilities/FindIn.h"
#include "game/galaxy/GalaxyBattlesController.h"
#include "game/galaxy/GalaxyGameController.h"
#include "game/multiplayer/replication/Properties.h"

// Asks three sources in turn: the planet set for a single player, then the one the room tells of,
// then the planet that the level's scene belongs to. An id of 0 is valid, and only a negative one
// counts as unset. An empty text means that no planet is played for.
std::string AppSettings::GetCurrentPlanetId() const {
    if (isSinglePlayer && currentPlanetID >= 0)
        return std::to_string(currentPlanetID);
    if (const std::string told = isSinglePlayer ? "" : RoomKeys::PlanetId.Read().value_or(""); !told.empty())
        return told;
    // Who fights other players there doesn't do so for the planet.
    if (!currentLevel || IsPlayingInVersusMode() || !GalaxyGameController::instance)
        return "";
    const GalaxyGameController& galaxy = *GalaxyGameController::instance;
    const int index = galaxy.GetPlanetIndexFromMap(currentLevel->sceneName, "");
    // The index is a place in the list and not the planet's id, so the id is looked up there.
    return index < 0 ? "" : std::to_string(galaxy.config.planets[index].planetId);
}

// Off a planet nothing is paid and the reward is empty. Otherwise the reward for the win is paid
// here, and the one from the battles is handed to the caller.
PlayerReward AppSettings::NewMapCompleted(const std::string& sceneName, const std::string& difficultyName,
                                          const std::string& mapId, bool alreadyCompleted) {
    if (GetCurrentPlanetId().empty())
        return {};
    PlayerReward::ForWin(difficultyName, alreadyCompleted).Pay();
    const Ref<GalaxyBattlesController> battles = GalaxyBattlesController::instance;
    return battles ? battles->GetBattleReward(sceneName, difficultyName, mapId) : PlayerReward();
}

bool AchievementsConfiguration::HasAchievement(int achievementId) const {
    const AchievementData* achievement = FindById(achievementId);
    if (!achievement || !GalaxyGameController::instance)
        return false;
    // The achievement only says how hard it must be; which missions count comes from the planet
    // that names it. Without such a planet it isn't earned.
    const GalaxyPlanet* planet =
        FindIn(GalaxyGameController::instance->config.planets, &GalaxyPlanet::achievementId, achievementId);
    return planet && planet->CheckAllMissionsCompletedInDifficulty(achievement->reqDif);
}
