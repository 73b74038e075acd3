#include "game/effects/cameras/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/effects/cameras/CameraFlyByController.h"
#include "game/effects/cameras/SmoothCameraChange.h"

void AddCameraClasses(ClassList& classes) {
    classes.Add<CameraFlyByController>();
    classes.Add<SmoothCameraChange>();
}
