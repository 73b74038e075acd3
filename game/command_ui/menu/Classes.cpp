/*
 * Registers the components of the hand menu and its pages with the ClassList that the caller
 * passes in. Each class added here has its header included above, and both lists are in
 * alphabetical order.
 */
#include "game/command_ui/menu/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/command_ui/menu/ActionsCooldownController.h"
#include "game/command_ui/menu/CabinRepair.h"
#include "game/command_ui/menu/ContextualUIController.h"
#include "game/command_ui/menu/ContextualUIEditActor.h"
#include "game/command_ui/menu/ContextualUIEditStructure.h"
#include "game/command_ui/menu/ContextualUIGame.h"
#include "game/command_ui/menu/ContextualUIInventory.h"
#include "game/command_ui/menu/ContextualUISpawn.h"
#include "game/command_ui/menu/MenuPlacement.h"
#include "game/command_ui/menu/MultiSelectIconInfo.h"
#include "game/command_ui/menu/OfferBoard.h"
#include "game/command_ui/menu/SelectionSummary.h"
#include "game/command_ui/menu/StructuresCooldownController.h"
#include "game/command_ui/menu/UpgradeIconsController.h"
#include "game/command_ui/menu/WeaponSlotButton.h"

// Only the type is given here; what the template can set is told by the class itself in its static
// Describe, as CabinRepair does with its button. A new component needs both its header above and a
// line below.
void AddHandMenuClasses(ClassList& classes) {
    classes.Add<ActionsCooldownController>();
    classes.Add<CabinRepair>();
    classes.Add<ContextualUIController>();
    classes.Add<ContextualUIEditActor>();
    classes.Add<ContextualUIEditStructure>();
    classes.Add<ContextualUIGame>();
    classes.Add<ContextualUIInventory>();
    classes.Add<ContextualUISpawn>();
    classes.Add<MenuPlacement>();
    classes.Add<MultiSelectIconInfo>();
    classes.Add<OfferBoard>();
    classes.Add<SelectionSummary>();
    classes.Add<StructuresCooldownController>();
    classes.Add<UpgradeIconsController>();
    classes.Add<WeaponSlotButton>();
}
