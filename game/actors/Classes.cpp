/*
 * Fills the class list with the actor types of a match: it adds the three that lie directly in
 * this folder and hands the same list to one function per subfolder, so a class from a subfolder
 * is registered in that function and not here.
 */
#include "game/actors/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/actors/ZelvorStructure.h"
#include "game/actors/effects/Classes.h"
#include "game/actors/hive/Classes.h"
#include "game/actors/minerals/Classes.h"
#include "game/actors/orders/Classes.h"
#include "game/actors/placed/Classes.h"
#include "game/actors/rewards/Classes.h"
#include "game/actors/structures/Classes.h"
#include "game/actors/turrets/Classes.h"
#include "game/actors/upgrades/Classes.h"
#include "game/actors/visuals/Classes.h"

void AddActorClasses(ClassList& classes) {
    AddHiveClasses(classes);
    AddOrderClasses(classes);
    classes.Add<ZelvorActor>();
    classes.Add<ZelvorCharacter>();
    classes.Add<ZelvorStructure>();
    AddActorVisualClasses(classes);
    AddActorEffectClasses(classes);
    AddStructureClasses(classes);
    AddTurretClasses(classes);
    AddMineralClasses(classes);
    AddUpgradeClasses(classes);
    AddPlacedActorClasses(classes);
    AddRewardClasses(classes);
}
