/*
 * Makes the components for play at a flat screen known to the class list, from the controller and
 * its hands to the hints. Only types are named here; BoardingHint, for one, tells its fields in
 * its own Describe.
 */
#include "game/player/flat/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/player/flat/BoardingHint.h"
#include "game/player/flat/FPSController.h"
#include "game/player/flat/FPSHud.h"
#include "game/player/flat/FPSVRInputBridge.h"
#include "game/player/flat/FlatGrip.h"
#include "game/player/flat/FlatGunner.h"
#include "game/player/flat/FlatHands.h"
#include "game/player/flat/FlatKeys.h"
#include "game/player/flat/KeyHints.h"
#include "game/player/flat/LookHint.h"

void AddFlatScreenClasses(ClassList& classes) {
    classes.Add<BoardingHint>();
    classes.Add<FPSController>();
    classes.Add<FPSHud>();
    classes.Add<FPSVRInputBridge>();
    classes.Add<FlatGrip>();
    classes.Add<FlatGunner>();
    classes.Add<FlatHands>();
    classes.Add<FlatKeys>();
    classes.Add<KeyHints>();
    classes.Add<LookHint>();
}
