#pragma once

#include <string>

#include "engine/time/Routine.h"

class ScriptedPlayer;

/// Plays a match that teaches, as somebody who has never played: with mouse or headset, and knowing nothing
/// but what is shown at each moment. That is the control that lights up, the marked thing, a button that the
/// words name, the drawn way, and enemies in sight. Where it gets stuck, a person would.
///
/// It prints how long each step has taken. In the folder `album` it leaves a picture of what it sees, each
/// time that something new is asked of it: somebody who has read nothing should tell from it what to do.
Routine PlayAsNovice(ScriptedPlayer& player, std::string album = "");
