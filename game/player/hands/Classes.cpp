/*
 * Enters seven component types of the hands in the ClassList it is given, with one Add for each; a
 * type that isn't named here has to get into the list elsewhere.
 */
#include "game/player/hands/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/player/hands/HandController.h"
#include "game/player/hands/HandPoseController.h"
#include "game/player/hands/HandPoseControllerWeapon.h"
#include "game/player/hands/IKEnabler.h"
#include "game/player/hands/LooseHand.h"
#include "game/player/hands/PrecisionGrab.h"
#include "game/player/hands/SeatedPlace.h"

void AddHandAndHeadClasses(ClassList& classes) {
    classes.Add<HandController>();
    classes.Add<HandPoseController>();
    classes.Add<HandPoseControllerWeapon>();
    classes.Add<IKEnabler>();
    classes.Add<LooseHand>();
    classes.Add<PrecisionGrab>();
    classes.Add<SeatedPlace>();
}
