#include "game/player/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/player/AvatarModel.h"
#include "game/player/AvatarNetworkSync.h"
#include "game/player/AvatarSkinController.h"
#include "game/player/FPSController.h"
#include "game/player/LocomotionAvatarController.h"
#include "game/player/VisualStatus.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/movement/Classes.h"

void AddPlayerClasses(ClassList& classes) {
    classes.Add<AvatarModel>();
    classes.Add<AvatarNetworkSync>();
    classes.Add<AvatarSkinController>();
    classes.Add<FPSController>();
    classes.Add<LocomotionAvatarController>();
    classes.Add<VisualStatus>();
    classes.Add<ZelvorPlayerController>();
    AddMovementClasses(classes);
}
