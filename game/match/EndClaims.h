#pragma once

/// For the master, when a guest asks it to end the match. A guest finds only two ends: it has reached an end
/// volume, or it has lost its last life where each fights alone. True when the master sees the same, and that
/// end is the one asked for, without a winner.
bool IsEndFounded(int player, bool victory, int winnerTeam);
