/*
 * Hands one entry for each kind of gun part to the caller's class list, and keeps no state of its
 * own.
 */
#include "game/weapons/parts/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/weapons/parts/HandSliderManager.h"
#include "game/weapons/parts/LoadedRounds.h"
#include "game/weapons/parts/Scope.h"
#include "game/weapons/parts/ScopeSwapper.h"
#include "game/weapons/parts/VRAttachment.h"
#include "game/weapons/parts/VRAttachmentReceiver.h"
#include "game/weapons/parts/VRBulletReceiver.h"
#include "game/weapons/parts/VRGunSlide.h"
#include "game/weapons/parts/VRGunTrigger.h"
#include "game/weapons/parts/VRLoadableBullet.h"
#include "game/weapons/parts/VRMagazine.h"
#include "game/weapons/parts/VRSecondHeld.h"

// Each type stands by itself here, with no base class added on its behalf: VRSecondHeld has its
// own entry although VRGunSlide inherits from it. A new part needs its header above and an entry
// below.
void AddGunPartClasses(ClassList& classes) {
    classes.Add<HandSliderManager>();
    classes.Add<Scope>();
    classes.Add<ScopeSwapper>();
    classes.Add<VRAttachment>();
    classes.Add<VRAttachmentReceiver>();
    classes.Add<VRBulletReceiver>();
    classes.Add<VRGunSlide>();
    classes.Add<VRGunTrigger>();
    classes.Add<VRLoadableBullet>();
    classes.Add<VRMagazine>();
    classes.Add<VRSecondHeld>();
    classes.Add<LoadedRounds>();
}
