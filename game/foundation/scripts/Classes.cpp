#include "game/foundation/scripts/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/foundation/scripts/AutoDestroy.h"
#include "game/foundation/scripts/DeactivateThisOnAwake.h"
#include "game/foundation/scripts/DemoReseter.h"
#include "game/foundation/scripts/Exit.h"
#include "game/foundation/scripts/FPSComponentEnabler.h"
#include "game/foundation/scripts/FollowWithOffset.h"
#include "game/foundation/scripts/HealthBar.h"
#include "game/foundation/scripts/MoveCylinder.h"
#include "game/foundation/scripts/QuitGame.h"
#include "game/foundation/scripts/ShadowDistance.h"
#include "game/foundation/scripts/ShowApplicationVersion.h"
#include "game/foundation/scripts/UIOptimizer.h"
#include "game/foundation/scripts/URLOpener.h"
#include "game/foundation/scripts/disableOnStart.h"

void AddScripts(ClassList& classes) {
    classes.Add<AutoDestroy>();
    classes.Add<DeactivateThisOnAwake>();
    classes.Add<DemoReseter>();
    classes.Add<Exit>();
    classes.Add<FPSComponentEnabler>();
    classes.Add<FollowWithOffset>();
    classes.Add<HealthBar>();
    classes.Add<MoveCylinder>();
    classes.Add<QuitGame>();
    classes.Add<ShadowDistance>();
    classes.Add<ShowApplicationVersion>();
    classes.Add<UIOptimizer>();
    classes.Add<URLOpener>();
    classes.Add<disableOnStart>();
}
