/*
 * Adds the component classes of a level's mode objects to the class list it is given, one call for
 * each class.
 */
#include "game/match/modes/objects/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/match/modes/objects/BaseActivator.h"
#include "game/match/modes/objects/Beacon.h"
#include "game/match/modes/objects/Doors.h"
#include "game/match/modes/objects/DrawnWay.h"
#include "game/match/modes/objects/Finale.h"
#include "game/match/modes/objects/GateBeam.h"
#include "game/match/modes/objects/GateTeamVisualizer.h"
#include "game/match/modes/objects/LiftOff.h"
#include "game/match/modes/objects/LightWave.h"
#include "game/match/modes/objects/NestSign.h"
#include "game/match/modes/objects/SideColours.h"
#include "game/match/modes/objects/ZelvorBridge.h"
#include "game/match/modes/objects/ZelvorElevator.h"
#include "game/match/modes/objects/ZelvorPayload.h"

// Each class is named as a template argument, so a new one needs its header above as well as a
// line here. VictorySight has no line of its own: Finale and LiftOff name it as their base in
// their Describe.
void AddModeObjectClasses(ClassList& classes) {
    classes.Add<BaseActivator>();
    classes.Add<Beacon>();
    classes.Add<Doors>();
    classes.Add<DrawnWay>();
    classes.Add<Finale>();
    classes.Add<GateBeam>();
    classes.Add<GateTeamVisualizer>();
    classes.Add<LiftOff>();
    classes.Add<LightWave>();
    classes.Add<NestSign>();
    classes.Add<SideColours>();
    classes.Add<ZelvorBridge>();
    classes.Add<ZelvorElevator>();
    classes.Add<ZelvorPayload>();
}
