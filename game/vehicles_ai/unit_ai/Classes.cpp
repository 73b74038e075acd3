/*
 * Enters the components that units are made of into a class list, one Add for each type. It holds
 * no state and does nothing else. The includes above the function are needed because Add is given
 * the types themselves, and the list is kept in the order of the alphabet.
 */
#include "game/vehicles_ai/unit_ai/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/vehicles_ai/unit_ai/FootStepSoundController.h"
#include "game/vehicles_ai/unit_ai/SwarmSteps.h"
#include "game/vehicles_ai/unit_ai/TalvecAIBehaviors.h"
#include "game/vehicles_ai/unit_ai/TalvecAIDetection.h"
#include "game/vehicles_ai/unit_ai/TalvecAIEventsManager.h"
#include "game/vehicles_ai/unit_ai/TalvecAIInitializer.h"
#include "game/vehicles_ai/unit_ai/TalvecAIProjectile.h"
#include "game/vehicles_ai/unit_ai/TalvecAISystem.h"
#include "game/vehicles_ai/unit_ai/UnitAttacks.h"
#include "game/vehicles_ai/unit_ai/UnitDefence.h"
#include "game/vehicles_ai/unit_ai/UnitGait.h"
#include "game/vehicles_ai/unit_ai/UnitMovement.h"
#include "game/vehicles_ai/unit_ai/UnitReactions.h"
#include "game/vehicles_ai/unit_ai/UnitRunAttacks.h"
#include "game/vehicles_ai/unit_ai/UnitStream.h"
#include "game/vehicles_ai/unit_ai/UnitSupport.h"
#include "game/vehicles_ai/unit_ai/UnitVoice.h"

// The caller owns the list, which is only added to here. A further component of this folder joins
// with its include and its own Add line, since nothing here finds classes by itself.
void AddUnitAiClasses(ClassList& classes) {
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
}
