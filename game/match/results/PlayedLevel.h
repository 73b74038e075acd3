#pragma once

#include <string>

// What is being played, and by how many.

/// In the player's language; that of a map is a stranger's text.
std::string PlayedLevelTitle();
/// It was built from a map that doesn't come with the game.
bool IsPlayersMap();
/// Nobody else can join.
bool IsSinglePlayerMode();
/// That, or nobody has.
bool IsSoloMatch();
