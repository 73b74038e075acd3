#pragma once

#include "engine/time/Routine.h"

class ScriptedPlayer;

/// Who plays a match. All know the level and what it asks for.
enum class Character {
    /// Does nothing.
    Idler,
    /// Goes where it is needed, and shoots.
    Shooter,
    /// Also mines, builds and repairs.
    Commander,
    /// As a commander, but slow: one thing in a while.
    Newcomer
};

/// Plays the match that has begun to its end.
Routine PlayMatch(ScriptedPlayer& player, Character character);
