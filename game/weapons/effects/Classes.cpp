/*
 * Registers the component types of weapon effects with the class list, in one call.
 */
#include "game/weapons/effects/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/weapons/effects/CalmFlash.h"
#include "game/weapons/effects/Casing.h"
#include "game/weapons/effects/DamageableComponent.h"
#include "game/weapons/effects/FireBurn.h"
#include "game/weapons/effects/IceCollisionDetection.h"
#include "game/weapons/effects/IceParalyzer.h"
#include "game/weapons/effects/Icicle.h"
#include "game/weapons/effects/ImpactManager.h"
#include "game/weapons/effects/IncreaseDamagePowerUp.h"
#include "game/weapons/effects/InvisibilityPowerUp.h"
#include "game/weapons/effects/LowGlowSelector.h"

// A new component of this kind needs its header above and a line here. `Exposure` has none, being
// a plain class that other code holds and not a component on an object.
void AddWeaponEffectClasses(ClassList& classes) {
    classes.Add<CalmFlash>();
    classes.Add<Casing>();
    classes.Add<DamageableComponent>();
    classes.Add<IceCollisionDetection>();
    classes.Add<IceParalyzer>();
    classes.Add<Icicle>();
    classes.Add<FireBurn>();
    classes.Add<ImpactManager>();
    classes.Add<IncreaseDamagePowerUp>();
    classes.Add<InvisibilityPowerUp>();
    classes.Add<LowGlowSelector>();
}
