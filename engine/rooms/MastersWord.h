#pragma once

#include "engine/classes/Value.h"

// What only the master of a room decides. The room is created with this property: a list of names, at most
// 64, of properties of the room and of its players. In them "#" stands for any number: "Bot#Kills". Whoever
// else writes one of these, or has it on entering, is not heard; nor can it change the list itself. So a
// score is still right when the master has left.

inline constexpr const char* MastersWord = "MastersWord";

/// Takes from a guest's changes what is not for guests to say, and returns it.
ValueTable TakeMastersWord(ValueTable& changes, const ValueTable& room);
