/*
 * Enters the helper components of this folder in the given list. A scene names its components by
 * class, as the one in the tests does with `disableOnStart`, so a new helper needs its include and
 * its line here before a scene can use it.
 */
#include "game/spares/scripts/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/spares/scripts/DeactivateThisOnAwake.h"
#include "game/spares/scripts/DemoReseter.h"
#include "game/spares/scripts/Exit.h"
#include "game/spares/scripts/FollowWithOffset.h"
#include "game/spares/scripts/HealthBar.h"
#include "game/spares/scripts/MoveCylinder.h"
#include "game/spares/scripts/QuitGame.h"
#include "game/spares/scripts/disableOnStart.h"

void AddSpareScriptClasses(ClassList& classes) {
    classes.Add<DeactivateThisOnAwake>();
    classes.Add<DemoReseter>();
    classes.Add<Exit>();
    classes.Add<FollowWithOffset>();
    classes.Add<HealthBar>();
    classes.Add<MoveCylinder>();
    classes.Add<QuitGame>();
    classes.Add<disableOnStart>();
}
