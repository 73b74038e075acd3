#include "game/player/hands/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/player/hands/AlignUIToPlayerController.h"
#include "game/player/hands/HandController.h"
#include "game/player/hands/HandPoseController.h"
#include "game/player/hands/HeadFollower.h"
#include "game/player/hands/HeadRotationFollower.h"
#include "game/player/hands/HoverButton.h"
#include "game/player/hands/PlayerFollower.h"
#include "game/player/hands/RightHandFollower.h"

void AddHandAndHeadClasses(ClassList& classes) {
    classes.Add<AlignUIToPlayerController>();
    classes.Add<HandController>();
    classes.Add<HandPoseController>();
    classes.Add<HeadFollower>();
    classes.Add<HeadRotationFollower>();
    classes.Add<HoverButton>();
    classes.Add<PlayerFollower>();
    classes.Add<RightHandFollower>();
}
