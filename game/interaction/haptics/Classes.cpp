/*
 * Adds the two haptic components, the vest player and the controller vibration, to the caller's
 * class list.
 */
#include "game/interaction/haptics/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/interaction/haptics/KeltarsBhapticsPlayer.h"
#include "game/interaction/haptics/VibrationManager.h"

void AddHapticClasses(ClassList& classes) {
    classes.Add<KeltarsBhapticsPlayer>();
    classes.Add<VibrationManager>();
}
