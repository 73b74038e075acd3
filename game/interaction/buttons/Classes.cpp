/*
 * Adds the button components to the given class list. Their base `PhysicalControl` is left out,
 * being abstract.
 */
#include "game/interaction/buttons/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/interaction/buttons/PhysicalButtonController.h"
#include "game/interaction/buttons/PhysicsPusherListener.h"
#include "game/interaction/buttons/PushableControl.h"

void AddPhysicalButtonClasses(ClassList& classes) {
    classes.Add<PhysicalButtonController>();
    classes.Add<PhysicsPusherListener>();
    classes.Add<PushableControl>();
}
