/*
 * Enters the eight effect animators in the list that the caller hands over, one `Add` for each
 * type. `LootDropTiming` and `Swing` get no entry: they are bases, and their fields come in
 * through `Inherits` in the derived types.
 */
#include "game/effects/animators/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/effects/animators/LootDrop_ActivatonDelay.h"
#include "game/effects/animators/LootDrop_Light.h"
#include "game/effects/animators/MoveBlock.h"
#include "game/effects/animators/MoveThisObject.h"
#include "game/effects/animators/ObjectShowEffect.h"
#include "game/effects/animators/PulsateSize.h"
#include "game/effects/animators/RotateThisObject.h"
#include "game/effects/animators/VFXActivatorController.h"

void AddEffectAnimatorClasses(ClassList& classes) {
    classes.Add<LootDrop_ActivatonDelay>();
    classes.Add<LootDrop_Light>();
    classes.Add<MoveBlock>();
    classes.Add<MoveThisObject>();
    classes.Add<ObjectShowEffect>();
    classes.Add<PulsateSize>();
    classes.Add<RotateThisObject>();
    classes.Add<VFXActivatorController>();
}
