/*
 * Puts the components for spare bodies, hands and heads on a list of classes, one line for each
 * type.
 */
#include "game/spares/players/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/spares/players/AlignUIToPlayerController.h"
#include "game/spares/players/AvatarCameraRigSync.h"
#include "game/spares/players/AvatarSelector.h"
#include "game/spares/players/CoreCalibrateIK.h"
#include "game/spares/players/CoreCalibrationController.h"
#include "game/spares/players/EquipLeftHand.h"
#include "game/spares/players/HeadColliderRotationFixer.h"
#include "game/spares/players/HeadFollower.h"
#include "game/spares/players/HeadRotationFollower.h"
#include "game/spares/players/JetPackAnimationController.h"
#include "game/spares/players/MultiplayerMeshVisibility.h"
#include "game/spares/players/PlayerFollower.h"
#include "game/spares/players/RightHandFollower.h"
#include "game/spares/players/ShieldAnimationController.h"
#include "game/spares/players/VRHandAnimator.h"

// A new component of this kind needs its header above and a line here. `CorePlayer` has neither,
// as it is a namespace of functions and no component.
void AddSparePlayerClasses(ClassList& classes) {
    // The lines go by the alphabet, as the headers do.
    classes.Add<AlignUIToPlayerController>();
    classes.Add<AvatarCameraRigSync>();
    classes.Add<AvatarSelector>();
    classes.Add<CoreCalibrateIK>();
    classes.Add<CoreCalibrationController>();
    classes.Add<EquipLeftHand>();
    // Stands before `HeadRotationFollower` although it has to run after it: its own `Describe`
    // asks for that order.
    classes.Add<HeadColliderRotationFixer>();
    classes.Add<HeadFollower>();
    classes.Add<HeadRotationFollower>();
    classes.Add<JetPackAnimationController>();
    classes.Add<MultiplayerMeshVisibility>();
    classes.Add<PlayerFollower>();
    classes.Add<RightHandFollower>();
    classes.Add<ShieldAnimationController>();
    classes.Add<VRHandAnimator>();
}
