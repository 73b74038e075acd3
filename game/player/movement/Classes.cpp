/*
 * Adds the movement components to the class list, one call for each. A new component here needs
 * both its header above and its own Add.
 */
#include "game/player/movement/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/player/movement/ArcLook.h"
#include "game/player/movement/ArcTeleporter.h"
#include "game/player/movement/Climber.h"
#include "game/player/movement/DisableOnSmooth.h"
#include "game/player/movement/JetPack.h"
#include "game/player/movement/JetPackController.h"
#include "game/player/movement/TeleportLadder.h"
#include "game/player/movement/TeleportSnapPoint.h"
#include "game/player/movement/TunnelVisionController.h"
#include "game/player/movement/VRLocomotionSwitcher.h"
#include "game/player/movement/VRSmooth.h"

// The calls are in alphabetical order, which says nothing about when components run: ArcTeleporter
// states in its Describe that it follows Hinge.
void AddMovementClasses(ClassList& classes) {
    classes.Add<ArcLook>();
    classes.Add<ArcTeleporter>();
    classes.Add<Climber>();
    classes.Add<DisableOnSmooth>();
    classes.Add<JetPack>();
    classes.Add<JetPackController>();
    classes.Add<TeleportLadder>();
    classes.Add<TeleportSnapPoint>();
    classes.Add<TunnelVisionController>();
    classes.Add<VRLocomotionSwitcher>();
    classes.Add<VRSmooth>();
}
