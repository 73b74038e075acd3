/*
 * Makes the calibration components known to the class list by their types alone. Their fields and
 * methods are told by each one's own Describe, so a new field needs no change here.
 */
#include "game/player/calibration/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/player/calibration/AvatarAutoCalibrator.h"
#include "game/player/calibration/AvatarCalibration.h"
#include "game/player/calibration/CalibrationWindow.h"
#include "game/player/calibration/IKArmStretcher.h"
#include "game/player/calibration/PlayerAutoCalibrate.h"

void AddCalibrationClasses(ClassList& classes) {
    classes.Add<AvatarAutoCalibrator>();
    classes.Add<AvatarCalibration>();
    classes.Add<CalibrationWindow>();
    classes.Add<IKArmStretcher>();
    classes.Add<PlayerAutoCalibrate>();
}
