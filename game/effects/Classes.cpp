#include "game/effects/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/effects/CameraFlyByController.h"

void AddCinematicClasses(ClassList& classes) {
    classes.Add<CameraFlyByController>();
}
