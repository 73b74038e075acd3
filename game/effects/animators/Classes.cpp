#include "game/effects/animators/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/effects/animators/AlphaThisObject.h"
#include "game/effects/animators/LootDrop_ActivatonDelay.h"
#include "game/effects/animators/LootDrop_AudioCurves.h"
#include "game/effects/animators/LootDrop_Light.h"
#include "game/effects/animators/MoveBlock.h"
#include "game/effects/animators/MoveThisObject.h"
#include "game/effects/animators/ObjectShowEffect.h"
#include "game/effects/animators/PulsateColor.h"
#include "game/effects/animators/PulsateSize.h"
#include "game/effects/animators/RotateThisObject.h"
#include "game/effects/animators/ScaleThisObject.h"
#include "game/effects/animators/VFXActivatorController.h"

void AddEffectAnimatorClasses(ClassList& classes) {
    classes.Add<AlphaThisObject>();
    classes.Add<LootDrop_ActivatonDelay>();
    classes.Add<LootDrop_AudioCurves>();
    classes.Add<LootDrop_Light>();
    classes.Add<MoveBlock>();
    classes.Add<MoveThisObject>();
    classes.Add<ObjectShowEffect>();
    classes.Add<PulsateColor>();
    classes.Add<PulsateSize>();
    classes.Add<RotateThisObject>();
    classes.Add<ScaleThisObject>();
    classes.Add<VFXActivatorController>();
}
