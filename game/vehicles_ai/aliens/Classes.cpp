/*
 * Adds the alien components to the class list, one call for each type. AddVehicleAndAiClasses
 * calls this as one of its groups.
 */
#include "game/vehicles_ai/aliens/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/vehicles_ai/aliens/BattlefrontCommander.h"
#include "game/vehicles_ai/aliens/CirclingBiter.h"
#include "game/vehicles_ai/aliens/CorruptorController.h"
#include "game/vehicles_ai/aliens/EnemyJumpController.h"
#include "game/vehicles_ai/aliens/EnemyRollController.h"
#include "game/vehicles_ai/aliens/EnemyVolumeSpawner.h"
#include "game/vehicles_ai/aliens/InsectCollisionDetection.h"
#include "game/vehicles_ai/aliens/JumpEnemyPathChecker.h"
#include "game/vehicles_ai/aliens/RammingBody.h"
#include "game/vehicles_ai/aliens/WormController.h"

// The type is the template argument and nothing else is passed, so a new component takes two
// steps: include its header above, then add a line here. The lines stand in alphabetical order.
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
