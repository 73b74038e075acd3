#pragma once

#include "engine/maths/Vector.h"
#include "engine/time/Routine.h"

class ScriptedPlayer;

/// Of a player who gets about by teleport: one leap on the way to a place, as far as the arc reaches and the
/// eyes see. As people do it: the arc opens, the hand looks for the ground with it, and lets go.
Routine LeapToward(ScriptedPlayer& player, Vector3 place);
