/*
 * Registers the armory and the upgrade controllers with the class list. The entries run by name
 * and not by descent: ActorsUpgradeController and the others derived from UpgradeController may
 * stand before it. The shown classes among them each bring a static Describe, which names their
 * base and the fields a template can set.
 */
#include "game/actors/upgrades/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/actors/upgrades/ActorsUpgradeController.h"
#include "game/actors/upgrades/ArmoryController.h"
#include "game/actors/upgrades/BunkerUpgradeController.h"
#include "game/actors/upgrades/CombatDroidUpgradeController.h"
#include "game/actors/upgrades/MechUpgradeController.h"
#include "game/actors/upgrades/SamUpgradeController.h"
#include "game/actors/upgrades/TurretUpgradeController.h"
#include "game/actors/upgrades/UpgradeController.h"
#include "game/actors/upgrades/VisualUpgradeController.h"
#include "game/actors/upgrades/WallUpgradeController.h"

void AddUpgradeClasses(ClassList& classes) {
    classes.Add<ActorsUpgradeController>();
    classes.Add<ArmoryController>();
    classes.Add<BunkerUpgradeController>();
    classes.Add<CombatDroidUpgradeController>();
    classes.Add<MechUpgradeController>();
    classes.Add<SamUpgradeController>();
    classes.Add<TurretUpgradeController>();
    classes.Add<UpgradeController>();
    classes.Add<VisualUpgradeController>();
    classes.Add<WallUpgradeController>();
}
