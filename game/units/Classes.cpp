/*
 * Puts the component types of the units on the class list that the caller hands in. Subfolders add
 * theirs through functions of their own, and the types of this folder follow one by one; those for
 * debugging come last. Nothing is kept here between calls.
 */
#include "game/units/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/units/FootStepSoundController.h"
#include "game/units/SwarmSteps.h"
#include "game/units/TalvecAIBehaviors.h"
#include "game/units/TalvecAIDetection.h"
#include "game/units/TalvecAIEventsManager.h"
#include "game/units/TalvecAIInitializer.h"
#include "game/units/TalvecAIProjectile.h"
#include "game/units/TalvecAISystem.h"
#include "game/units/UnitAttacks.h"
#include "game/units/UnitDefence.h"
#include "game/units/UnitGait.h"
#include "game/units/UnitMovement.h"
#include "game/units/UnitReactions.h"
#include "game/units/UnitRunAttacks.h"
#include "game/units/UnitStream.h"
#include "game/units/UnitSupport.h"
#include "game/units/UnitVoice.h"
#include "game/units/WalkingView.h"
#include "game/units/aliens/Classes.h"
#include "game/units/debug/Classes.h"
#include "game/units/flames/Classes.h"
#include "game/units/shells/Classes.h"
#include "game/units/tanks/Classes.h"

void AddUnitClasses(ClassList& classes) {
    // A new type in one of these subfolders belongs in that folder's function, and needs no line
    // here.
    AddAlienClasses(classes);
    AddFlameClasses(classes);
    AddShellClasses(classes);
    AddTankClasses(classes);
    // Types are named as template arguments, so one that is renamed elsewhere but not here fails
    // to compile. One that is left out does compile, and is merely absent from the list.
    classes.Add<FootStepSoundController>();
    classes.Add<SwarmSteps>();
    classes.Add<TalvecAIBehaviors>();
    classes.Add<TalvecAIDetection>();
    classes.Add<TalvecAIEventsManager>();
    classes.Add<TalvecAIInitializer>();
    classes.Add<TalvecAIProjectile>();
    classes.Add<TalvecAISystem>();
    classes.Add<UnitAttacks>();
    classes.Add<UnitDefence>();
    classes.Add<UnitGait>();
    classes.Add<UnitMovement>();
    classes.Add<UnitReactions>();
    classes.Add<UnitRunAttacks>();
    classes.Add<UnitStream>();
    classes.Add<UnitSupport>();
    classes.Add<UnitVoice>();
    classes.Add<WalkingView>();
    AddUnitDebugClasses(classes);
}
