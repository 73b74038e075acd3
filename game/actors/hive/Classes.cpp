/*
 * Adds the hive's four classes to the list it is given; another class of the hive would be added
 * here too.
 */
#include "game/actors/hive/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/actors/hive/AlienSentinel.h"
#include "game/actors/hive/AlienSpawner.h"
#include "game/actors/hive/NestStage.h"
#include "game/actors/hive/SpawnerMineralExtractor.h"

void AddHiveClasses(ClassList& classes) {
    classes.Add<AlienSentinel>();
    classes.Add<AlienSpawner>();
    classes.Add<NestStage>();
    classes.Add<SpawnerMineralExtractor>();
}
