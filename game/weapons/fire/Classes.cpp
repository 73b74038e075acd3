#include "game/weapons/fire/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/weapons/fire/FlameThrowerController.h"
#include "game/weapons/fire/FlamethrowerDamager.h"
#include "game/weapons/fire/ParticleWeaponsReplicator.h"

void AddFireClasses(ClassList& classes) {
    classes.Add<FlameThrowerController>();
    classes.Add<FlamethrowerDamager>();
    classes.Add<ParticleWeaponsReplicator>();
}
