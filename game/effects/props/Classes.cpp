#include "game/effects/props/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/effects/props/ChestController.h"
#include "game/effects/props/HoriDoorManager.h"
#include "game/effects/props/Lid.h"
#include "game/effects/props/PoolDetection.h"
#include "game/effects/props/RandomClipPlayer.h"
#include "game/effects/props/ShieldAnimationController.h"
#include "game/effects/props/SlidingDoor.h"
#include "game/effects/props/TriggerBehaviour.h"
#include "game/effects/props/VertDoorManager.h"

void AddPropClasses(ClassList& classes) {
    classes.Add<ChestController>();
    classes.Add<HoriDoorManager>();
    classes.Add<Lid>();
    classes.Add<PoolDetection>();
    classes.Add<RandomClipPlayer>();
    classes.Add<ShieldAnimationController>();
    classes.Add<SlidingDoor>();
    classes.Add<TriggerBehaviour>();
    classes.Add<VertDoorManager>();
}
