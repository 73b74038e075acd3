/*
 * Adds the collector, its way points, and the components that detect, place, hold and extract
 * minerals to the class list. The list is the caller's; nothing is kept here.
 */
#include "game/actors/minerals/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/actors/minerals/CollectorAI.h"
#include "game/actors/minerals/MinerWayPoints.h"
#include "game/actors/minerals/MineralDetector.h"
#include "game/actors/minerals/MineralExtractor.h"
#include "game/actors/minerals/MineralPositioner.h"
#include "game/actors/minerals/MineralSource.h"

void AddMineralClasses(ClassList& classes) {
    classes.Add<CollectorAI>();
    classes.Add<MinerWayPoints>();
    classes.Add<MineralDetector>();
    classes.Add<MineralExtractor>();
    classes.Add<MineralPositioner>();
    classes.Add<MineralSource>();
}
