// What the settings say of the match that is on. They lie below maps, modes and lessons, so it is said here.

#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/tables/StructuresConfiguration.h"
#include "game/match/GameControllerBase.h"
#include "game/match/modes/GameControllerProtect.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/tutorials/OnBoardingManager.h"
#include "game/tutorials/hall/GameControllerTutorial.h"
#include "game/world/WorldBuilder.h"

// Answers questions whose result depends on both the stored settings and the objects of the
// current match. For wave rests and resources, a map's own number wins when it is above zero;
// otherwise mode or difficulty decides. Match objects may be absent, so each instance is tested
// before use.
float AppSettings::GetWaveCoolDownTime(bool getDefault) const {
    const WorldBuilder::WorldGamePlayParameters* map = WorldBuilder::RulesOfMap(getDefault);
    // The 5 of an escort holds only without map rules: a map whose timeBetweenWaves is 0 goes on
    // to the difficulty, with 30, 20 or 15.
    if (!map && GameControllerProtect::Escort())
        return 5;
    if (map && map->timeBetweenWaves > 0)
        return static_cast<float>(map->timeBetweenWaves);
    return difficulty == Difficulty::Easy ? 30 : difficulty == Difficulty::Normal ? 20 : 15;
}

float AppSettings::GetResourcesXSecond(bool getDefault) const {
    const WorldBuilder::WorldGamePlayParameters* map = WorldBuilder::RulesOfMap(getDefault);
    if (map && map->mineralRate > 0)
        return static_cast<float>(map->mineralRate);
    return IsPlayingInVersusMode() ? resourcesXSecondVS : resourcesXSecondCoop;
}

// One reason is enough, and experience equal to reqExperience already unlocks.
bool AppSettings::IsStructureUnlocked(const StructureData& item) const {
    const bool isOldTutorial = GameControllerBase::instance && GameControllerTutorial::instance &&
                               GameControllerTutorial::instance->oldTutorial;
    return GodMode || IsPlayingInVersusMode() || totalExpPoints >= item.reqExperience || isOldTutorial;
}

bool AppSettings::GetShowInventoryWeapons() const {
    const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance;
    return showInventoryWeapons && !(rig && rig->climbingEnabled);
}

// Makes the lessons tied to the current map count as not achieved; those of other maps keep their
// state.
void LevelRecords::ActivateLevelTips() {
    if (!OnBoardingManager::instance || !currentLevel)
        return;
    for (OnBoardingManager::TutorialAchievements& lesson : OnBoardingManager::instance->achievements)
        if (lesson.map == currentLevel->mapName)
            lesson.achieved = false;
}
