/*
 * Keeps a scene's own waves as JSON in a text file named after the scene, such as Desert.txt.
 * Reading gives nothing when the file is missing, malformed or has no wave with enemies.
 */
#include "game/match/waves/CustomWaves.h"

#include <algorithm>

#include "engine/Game.h"
#include "engine/data/DataFolder.h"
#include "game/foundation/utilities/SafeNames.h"

std::optional<WaveManagerConfig> ReadCustomWaves(const std::string& sceneName) {
    const DataFolder& files = Game::Current()->files;
    const std::string name = sceneName + ".txt";
    // The scene's name becomes part of a path, so it must pass as a plain file name first.
    if (sceneName.empty() || !IsFileName(name) || !files.Exists(name))
        return std::nullopt;
    LogInfo("Overriding wave json config file with " + files.PathOf(name));
    try {
        std::optional<WaveManagerConfig> config = WaveManagerConfig::LoadFromJSON(files.Read(name));
        const bool isPlayable = config && std::ranges::any_of(config->waves, HasEnemies);
        return isPlayable ? std::move(config) : std::nullopt;
    } catch (const std::exception& error) {
        LogWarning(error.what());
        return std::nullopt;
    }
}

void WriteCustomWaves(const std::string& sceneName, WaveManagerConfig waves) {
    // The config came by value, so zeroing counts that have no types to draw from leaves the
    // caller's waves alone.
    for (Wave& wave : waves.waves) {
        if (wave.enemyTypes.empty())
            wave.enemiesToSpawn = 0;
        if (wave.bossTypes.empty())
            wave.bossesToSpawn = 0;
    }
    Game::Current()->files.Write(sceneName + ".txt", WaveManagerConfig::ToJSON(waves));
}
