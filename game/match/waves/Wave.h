#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/content/Asset.h"

struct WaveBoss {
    std::string enemyType;

    static void Describe(ClassOf<WaveBoss>& it);
};

/// One wave of enemies. Kinds are names of templates; each enemy draws one, so what is listed twice comes
/// twice as often.
struct Wave {
    /// For editors.
    std::string name;
    std::vector<WaveBoss> bossTypes;
    std::vector<std::string> enemyTypes;
    // For one player.
    int enemiesToSpawn = 0, bossesToSpawn = 0;
    float secondsBetweenEnemies = 0;
    /// The next two count, instead of the director's share and any group.
    bool mainAttackOverride = false;
    /// The share that comes with the main group; -1 is an equal share.
    float mainAttackRatio = 0.8f;
    /// -1 is any group.
    int mainAttackIndex = 0;
    bool alwaysRunOverride = false;
    // Shares that are added: 0.5 is half as much again.
    float hpBonus = 0, damageBonus = 0;
    /// Where points have restrictions, each rests after an enemy.
    bool isEvenSpawn = false;

    static void Describe(ClassOf<Wave>& it);
};

/// The waves of a level or a stage in one difficulty, as files and maps hold them.
struct WaveManagerConfig {
    std::vector<Wave> waves;
    std::string Difficulty;

    /// None when the text is malformed, which is logged.
    static std::optional<WaveManagerConfig> LoadFromJSON(const std::string& json);
    static std::string ToJSON(const WaveManagerConfig& config);
    static void Describe(ClassOf<WaveManagerConfig>& it);
};

/// Waves come from players and strangers. This leaves only enemies of these kinds and the waves that still
/// have some, with numbers that can be played.
std::vector<Wave> PlayableWaves(std::vector<Wave> waves, const std::vector<std::string>& kinds);

/// The files with the waves of a level or a stage.
struct WaveFiles {
    TextAsset waveConfigJsonEasy, waveConfigJsonNormal, waveConfigJsonHard, waveConfigJsonInsane;

    /// Those of the match's difficulty. At Custom they are the player's own of the level, or without any
    /// those of Normal. None when the file is missing or malformed.
    std::optional<WaveManagerConfig> ReadWaves() const;

    static void Describe(ClassOf<WaveFiles>& it);
};
