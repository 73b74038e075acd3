#pragma once

#include <vector>

class ZelvorCharacter;

/// Is dead and, in a match that gives only so many lives, stays so.
bool IsOutOfLives(const ZelvorCharacter& character);

/// The teams of which that is true of everybody.
std::vector<int> TeamsWithoutLives();
/// All that the team's players and bots have left together; below 0 they have no end.
int LivesOf(int team);
