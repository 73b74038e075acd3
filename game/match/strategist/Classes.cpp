/*
 * Enters the strategist's component classes in the list it is given, `Overmind` among them.
 */
#include "game/match/strategist/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/match/strategist/DebugCanvasController.h"
#include "game/match/strategist/Overmind.h"

void AddStrategistClasses(ClassList& classes) {
    classes.Add<DebugCanvasController>();
    classes.Add<Overmind>();
}
