#include "game/player/hands/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/player/hands/AlignUIToPlayerController.h"
#include "game/player/hands/HandController.h"
#include "game/player/hands/HandPoseController.h"
#include "game/player/hands/HandPoseControllerWeapon.h"
#include "game/player/hands/HeadColliderRotationFixer.h"
#include "game/player/hands/HeadFollower.h"
#include "game/player/hands/HeadRotationFollower.h"
#include "game/player/hands/HoverButton.h"
#include "game/player/hands/IKEnabler.h"
#include "game/player/hands/LooseHand.h"
#include "game/player/hands/PlayerFollower.h"
#include "game/player/hands/PrecisionGrab.h"
#include "game/player/hands/RightHandFollower.h"
#include "game/player/hands/SeatedPlace.h"

void AddHandAndHeadClasses(ClassList& classes) {
    classes.Add<AlignUIToPlayerController>();
    classes.Add<HandController>();
    classes.Add<HandPoseController>();
    classes.Add<HandPoseControllerWeapon>();
    classes.Add<HeadColliderRotationFixer>();
    classes.Add<HeadFollower>();
    classes.Add<HeadRotationFollower>();
    classes.Add<HoverButton>();
    classes.Add<IKEnabler>();
    classes.Add<LooseHand>();
    classes.Add<PlayerFollower>();
    classes.Add<PrecisionGrab>();
    classes.Add<RightHandFollower>();
    classes.Add<SeatedPlace>();
}
