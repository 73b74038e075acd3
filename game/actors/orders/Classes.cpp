/*
 * Adds the components for aiming, for taking orders and for special abilities to the class list,
 * along with the one that tells an actor what kind it is.
 */
#include "game/actors/orders/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/actors/orders/AIInitializer.h"
#include "game/actors/orders/AimAtTarget.h"
#include "game/actors/orders/ControllableAbility.h"
#include "game/actors/orders/ControllableActor.h"
#include "game/actors/orders/ControllablePlayerActor.h"
#include "game/actors/orders/LookAtTargetInRange.h"

void AddOrderClasses(ClassList& classes) {
    classes.Add<AIInitializer>();
    classes.Add<AimAtTarget>();
    classes.Add<ControllableAbility>();
    classes.Add<ControllableActor>();
    classes.Add<ControllablePlayerActor>();
    classes.Add<LookAtTargetInRange>();
}
