/*
 * Registers the components for desk, hand and called keyboard in the class list that the caller
 * passes in.
 */
#include "engine/pointing/Classes.h"

#include "engine/classes/ClassList.h"
#include "engine/pointing/DeskPointer.h"
#include "engine/pointing/HandPointer.h"
#include "engine/pointing/KeyboardCaller.h"

void AddPointingClasses(ClassList& classes) {
    classes.Add<DeskPointer>();
    classes.Add<HandPointer>();
    classes.Add<KeyboardCaller>();
}
