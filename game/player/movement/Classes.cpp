#include "game/player/movement/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/player/movement/ArcTeleporter.h"
#include "game/player/movement/Climber.h"
#include "game/player/movement/JetPack.h"
#include "game/player/movement/TeleportSnapPoint.h"
#include "game/player/movement/TunnelVisionController.h"
#include "game/player/movement/VRSmooth.h"

void AddMovementClasses(ClassList& classes) {
    classes.Add<ArcTeleporter>();
    classes.Add<Climber>();
    classes.Add<JetPack>();
    classes.Add<TeleportSnapPoint>();
    classes.Add<TunnelVisionController>();
    classes.Add<VRSmooth>();
}
