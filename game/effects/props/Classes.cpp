/*
 * Enters the one prop component, TriggerBehaviour, in the class list.
 */
#include "game/effects/props/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/effects/props/TriggerBehaviour.h"

void AddPropClasses(ClassList& classes) {
    classes.Add<TriggerBehaviour>();
}
