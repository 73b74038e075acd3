/*
 * Registers the components for objects that a map has placed, so that the class list holds all
 * three after one call.
 */
#include "game/actors/placed/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/actors/placed/ActorRuntimeInitializer.h"
#include "game/actors/placed/LootBoxNetworkInitializer.h"
#include "game/actors/placed/StandarActorInitializer.h"

void AddPlacedActorClasses(ClassList& classes) {
    classes.Add<ActorRuntimeInitializer>();
    classes.Add<LootBoxNetworkInitializer>();
    classes.Add<StandarActorInitializer>();
}
