/*
 * Enters the components of a player's body in the class list that the caller passes in. `Add` is
 * given each class as a template argument, so the headers are included here, while the header of
 * this function gets by with a forward declaration and spares its users all of them.
 */
#include "game/player/avatar/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/player/avatar/AvatarModel.h"
#include "game/player/avatar/AvatarNetworkSync.h"
#include "game/player/avatar/AvatarSetup.h"
#include "game/player/avatar/AvatarSkinController.h"
#include "game/player/avatar/AvatarVisualStatus.h"
#include "game/player/avatar/BodyHitBox.h"
#include "game/player/avatar/CarryingHands.h"
#include "game/player/avatar/DeadCharacter.h"
#include "game/player/avatar/DeadPlayerBeacon.h"
#include "game/player/avatar/FallenWeapons.h"
#include "game/player/avatar/LocomotionAvatarController.h"
#include "game/player/avatar/PlayerFootStepsController.h"
#include "game/player/avatar/RagdollPlayerController.h"
#include "game/player/avatar/UnseenFromWithin.h"
#include "game/player/avatar/VisualStatus.h"

void AddBodyClasses(ClassList& classes) {
    // In alphabetical order, like the includes above, with one entry for each header: a class
    // missing from either list is quickly noticed.
    classes.Add<AvatarModel>();
    classes.Add<AvatarNetworkSync>();
    classes.Add<AvatarSetup>();
    classes.Add<AvatarSkinController>();
    classes.Add<AvatarVisualStatus>();
    classes.Add<BodyHitBox>();
    classes.Add<CarryingHands>();
    classes.Add<DeadCharacter>();
    classes.Add<DeadPlayerBeacon>();
    classes.Add<FallenWeapons>();
    classes.Add<LocomotionAvatarController>();
    classes.Add<PlayerFootStepsController>();
    classes.Add<RagdollPlayerController>();
    classes.Add<UnseenFromWithin>();
    classes.Add<VisualStatus>();
}
