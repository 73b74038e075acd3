/*
 * Registers the alien components with the class list that the caller hands in, by one templated
 * call for each class.
 */
#include "game/units/aliens/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/units/aliens/BattlefrontCommander.h"
#include "game/units/aliens/CirclingBiter.h"
#include "game/units/aliens/CorruptorController.h"
#include "game/units/aliens/EnemyJumpController.h"
#include "game/units/aliens/EnemyRollController.h"
#include "game/units/aliens/EnemyVolumeSpawner.h"
#include "game/units/aliens/InsectCollisionDetection.h"
#include "game/units/aliens/JumpEnemyPathChecker.h"
#include "game/units/aliens/RammingBody.h"
#include "game/units/aliens/WormController.h"

// A class is named twice, by its include and by its call here. Both stand in alphabetical order,
// so a missing half is easy to spot.
void AddAlienClasses(ClassList& classes) {
    classes.Add<BattlefrontCommander>();
    classes.Add<CirclingBiter>();
    classes.Add<CorruptorController>();
    classes.Add<EnemyJumpController>();
    classes.Add<EnemyRollController>();
    classes.Add<EnemyVolumeSpawner>();
    classes.Add<InsectCollisionDetection>();
    classes.Add<JumpEnemyPathChecker>();
    classes.Add<RammingBody>();
    classes.Add<WormController>();
}
