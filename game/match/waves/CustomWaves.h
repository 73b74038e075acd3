#pragma once

#include <optional>
#include <string>

#include "game/match/waves/Wave.h"

// Waves that a player has written for a level that comes with the game. They are played at the difficulty
// "Custom", and lie in the data folder, in a file named after the level's scene.

/// Without any, a wave is left out of matches.
inline bool HasEnemies(const Wave& wave) {
    return !wave.enemyTypes.empty() || !wave.bossTypes.empty();
}

/// None when there is no such file, or none of its waves has enemies.
std::optional<WaveManagerConfig> ReadCustomWaves(const std::string& sceneName);
/// Throws when the disk refuses them.
void WriteCustomWaves(const std::string& sceneName, WaveManagerConfig waves);
