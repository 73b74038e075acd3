/*
 * Enters the five camera components in the list that the caller hands over, one `Add` for each
 * type, so a new camera needs its own line here.
 */
#include "game/effects/cameras/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/effects/cameras/CameraFlyByController.h"
#include "game/effects/cameras/DollyCamera.h"
#include "game/effects/cameras/KeepsWidth.h"
#include "game/effects/cameras/SmoothCameraChange.h"
#include "game/effects/cameras/SpectatorCameraActor.h"

void AddCameraClasses(ClassList& classes) {
    classes.Add<CameraFlyByController>();
    classes.Add<DollyCamera>();
    classes.Add<KeepsWidth>();
    classes.Add<SmoothCameraChange>();
    classes.Add<SpectatorCameraActor>();
}
