#pragma once

/// For the master, when a guest asks it to end the match. A guest finds only two ends: it has reached an end
/// volume, or it has lost the last life of its side. True when the master sees the same, and that end is the
/// one asked for; a `winnerTeam` below 0 names no winner.
bool IsEndFounded(int player, bool victory, int winnerTeam);
