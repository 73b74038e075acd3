#pragma once

// How many gates lie in the land of the edited map. In Supremacy these are the bases that one fights for, in
// Conquer the places where the players may begin.

inline constexpr int MostGates = 4;

int CountGates();
/// For the master. The last ones go; new ones come where all new things do.
void ChangeGateCount(int count);
