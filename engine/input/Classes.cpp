#include "engine/input/Classes.h"

#include "engine/classes/ClassList.h"
#include "engine/input/TrackedPart.h"
#include "engine/input/Visitor.h"

void AddInputClasses(ClassList& classes) {
    classes.Add<TrackedPart>();
    classes.Add<Visitor>();
}
