#pragma once

#include "engine/time/Routine.h"

class ScriptedPlayer;

/// Plays as a cat does on the keyboard: presses what panels have, keys, triggers and sticks, types odd texts,
/// looks, points and reaches anywhere. The same seed does the same again, as long as the game is the same. It
/// leaves only "Quit" alone, with which it would end the game.
Routine Mash(ScriptedPlayer& player, float seconds, int seed);

/// From wherever the player is to the hangar, and to a menu that can be used. It presses what leads out of
/// matches, editor, hall and lobby, and throws when nothing does in time.
Routine LeaveForHangar(ScriptedPlayer& player);
