/*
 * Makes the components of the fighting display known to the engine's class list, in one function
 * that the set-up code can call.
 */
#include "game/command_ui/hud/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/command_ui/hud/BannerStripes.h"
#include "game/command_ui/hud/ClearOfMenu.h"
#include "game/command_ui/hud/ClearOfSigns.h"
#include "game/command_ui/hud/GiantHint.h"
#include "game/command_ui/hud/GuardedRows.h"
#include "game/command_ui/hud/GuardedSign.h"
#include "game/command_ui/hud/HeadDisplay.h"
#include "game/command_ui/hud/HealingHint.h"
#include "game/command_ui/hud/HitArc.h"
#include "game/command_ui/hud/HudNumbers.h"
#include "game/command_ui/hud/HudRim.h"
#include "game/command_ui/hud/InterComManager.h"
#include "game/command_ui/hud/MainObjectiveAttackAlert.h"
#include "game/command_ui/hud/MissionLine.h"
#include "game/command_ui/hud/PlayerDamageEffects.h"
#include "game/command_ui/hud/PlayerHUDController.h"
#include "game/command_ui/hud/ReloadHint.h"
#include "game/command_ui/hud/ScoreLine.h"
#include "game/command_ui/hud/TargetUI.h"

// A new component of this folder needs its header above and a line here. Plain helpers such as
// DrawnNearby are no components and have no entry. The list is alphabetical and says nothing about
// which class runs first: ClearOfMenu, for one, states in its own Describe that it runs after
// ClearOfSigns.
void AddHudClasses(ClassList& classes) {
    classes.Add<BannerStripes>();
    classes.Add<ClearOfMenu>();
    classes.Add<ClearOfSigns>();
    classes.Add<GiantHint>();
    classes.Add<GuardedRows>();
    classes.Add<GuardedSign>();
    // It has no include under its own name and comes in with one of the other headers.
    classes.Add<GuardedSigns>();
    classes.Add<HeadDisplay>();
    classes.Add<HealingHint>();
    classes.Add<HitArc>();
    classes.Add<HudNumbers>();
    classes.Add<HudRim>();
    classes.Add<InterComManager>();
    classes.Add<MainObjectiveAttackAlert>();
    classes.Add<MissionLine>();
    classes.Add<PlayerDamageEffects>();
    classes.Add<PlayerHUDController>();
    classes.Add<ReloadHint>();
    classes.Add<ScoreLine>();
    classes.Add<TargetUI>();
}
