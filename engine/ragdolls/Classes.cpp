/*
 * Registers the ragdoll and ground components in the caller's class list.
 */
#include "engine/ragdolls/Classes.h"

#include "engine/classes/ClassList.h"
#include "engine/ragdolls/Ragdoll.h"
#include "engine/ragdolls/SolidGround.h"

void AddRagdollClasses(ClassList& classes) {
    classes.Add<Ragdoll>();
    classes.Add<SolidGround>();
}
