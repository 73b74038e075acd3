/*
 * Hands the component classes of this folder to the given ClassList, in alphabetical order; a new
 * component needs its own include and its own Add line to be in the list.
 */
#include "game/actors/effects/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/actors/effects/ActorDamageEffects.h"
#include "game/actors/effects/AllySwitcher.h"
#include "game/actors/effects/PlayerUnitColorizer.h"
#include "game/actors/effects/SplashDamageController.h"
#include "game/actors/effects/StuntExplosionController.h"
#include "game/actors/effects/StuntStateManager.h"

void AddActorEffectClasses(ClassList& classes) {
    classes.Add<ActorDamageEffects>();
    classes.Add<AllySwitcher>();
    classes.Add<PlayerUnitColorizer>();
    classes.Add<SplashDamageController>();
    classes.Add<StuntExplosionController>();
    classes.Add<StuntStateManager>();
}
