/*
 * Puts the classes of the map and the radar into the caller's list; a further one needs its own
 * line here.
 */
#include "game/command_ui/map/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/command_ui/map/Blips.h"
#include "game/command_ui/map/ContextualUIMap.h"
#include "game/command_ui/map/MapSurface.h"
#include "game/command_ui/map/RadarController.h"

void AddMapClasses(ClassList& classes) {
    classes.Add<Blips>();
    classes.Add<ContextualUIMap>();
    classes.Add<MapSurface>();
    classes.Add<RadarController>();
}
