/*
 * Adds the controller of camera flights to the given class list.
 */
#include "game/cinematics/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/cinematics/CameraFlyByController.h"

void AddCinematicClasses(ClassList& classes) {
    classes.Add<CameraFlyByController>();
}
