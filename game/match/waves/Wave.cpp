/*
 * Reads wave configurations from JSON and trims them to what can be played. ReadWaves chooses the
 * text by difficulty, at Custom first the player's file or, for guests, the master's copy in the
 * room. It returns the waves as written; PlayableWaves is the separate step that drops unknown
 * kinds, limits numbers and removes waves without enemies.
 */
#include "game/match/waves/Wave.h"

#include <algorithm>
#include <cmath>
#include <functional>

#include "engine/Game.h"
#include "engine/content/Content.h"
#include "engine/data/Records.h"
#include "engine/network/Network.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/utilities/FindIn.h"
#include "game/match/waves/CustomWaves.h"
#include "game/multiplayer/replication/Properties.h"

namespace {

constexpr std::size_t MostWaves = 1000;
constexpr int MostEnemiesOfWave = 1000, MostBossesOfWave = 50, MostGroups = 100;
constexpr float LongestGap = 120, GreatestBonus = 100;

float Within(float value, float low, float high) {
    // Comparisons with NaN are false, so clamp would pass it on; it becomes 0, which lies within
    // all the ranges used below. Infinity ends at the nearer limit.
    return std::isnan(value) ? 0 : std::clamp(value, low, high);
}

// The kinds are filtered first, because the counts depend on what remains: a wave of 40 enemies
// whose only kind is unknown gets a count of 0, so nobody has to draw from an empty list.
void MakePlayable(Wave& wave, const std::vector<std::string>& kinds) {
    std::erase_if(wave.enemyTypes, [&](const std::string& kind) { return !Contains(kinds, kind); });
    std::erase_if(wave.bossTypes, [&](const WaveBoss& boss) { return !Contains(kinds, boss.enemyType); });
    wave.enemiesToSpawn = std::clamp(wave.enemiesToSpawn, 0, wave.enemyTypes.empty() ? 0 : MostEnemiesOfWave);
    wave.bossesToSpawn = std::clamp(wave.bossesToSpawn, 0, wave.bossTypes.empty() ? 0 : MostBossesOfWave);
    wave.secondsBetweenEnemies = Within(wave.secondsBetweenEnemies, 0, LongestGap);
    // The value -1 means an equal share and must survive the clamping; other negatives, such as
    // -0.5, become 0.
    if (wave.mainAttackRatio != -1)
        wave.mainAttackRatio = Within(wave.mainAttackRatio, 0, 1);
    wave.mainAttackIndex = std::clamp(wave.mainAttackIndex, -1, MostGroups);
    // At -1 the bonus takes away the whole value, so lower ones would turn it negative.
    wave.hpBonus = Within(wave.hpBonus, -1, GreatestBonus);
    wave.damageBonus = Within(wave.damageBonus, -1, GreatestBonus);
}

/// Guests have those of the master.
std::optional<WaveManagerConfig> CustomWavesOfMatch() {
    const auto& level = AppSettings::instance->currentLevel;
    // The master reads its own disk, and without a level has nothing to read. A guest takes the
    // text from the room; a missing or empty property means no custom waves.
    if (network->Room().IsMaster())
        return level ? ReadCustomWaves(level->sceneName) : std::nullopt;
    const std::string text = RoomKeys::CustomWaves.Read().value_or("");
    return text.empty() ? std::nullopt : WaveManagerConfig::LoadFromJSON(text);
}

}  // namespace

void WaveBoss::Describe(ClassOf<WaveBoss>& it) {
    it.Field("enemyType", &WaveBoss::enemyType);
}

void Wave::Describe(ClassOf<Wave>& it) {
    it.Field("name", &Wave::name);
    it.Field("bossTypes", &Wave::bossTypes);
    it.Field("enemyTypes", &Wave::enemyTypes);
    it.Field("enemiesToSpawn", &Wave::enemiesToSpawn);
    it.Field("bossesToSpawn", &Wave::bossesToSpawn);
    it.Field("secondsBetweenEnemies", &Wave::secondsBetweenEnemies);
    it.Field("mainAttackOverride", &Wave::mainAttackOverride);
    it.Field("mainAttackRatio", &Wave::mainAttackRatio);
    it.Field("mainAttackIndex", &Wave::mainAttackIndex);
    it.Field("alwaysRunOverride", &Wave::alwaysRunOverride);
    it.Field("hpBonus", &Wave::hpBonus);
    it.Field("damageBonus", &Wave::damageBonus);
    it.Field("isEvenSpawn", &Wave::isEvenSpawn);
}

void WaveManagerConfig::Describe(ClassOf<WaveManagerConfig>& it) {
    it.Field("waves", &WaveManagerConfig::waves);
    it.Field("Difficulty", &WaveManagerConfig::Difficulty);
}

std::optional<WaveManagerConfig> WaveManagerConfig::LoadFromJSON(const std::string& json) {
    try {
        WaveManagerConfig config;
        // Problems that FromJson returns are only logged, and the config is still used; an
        // exception gives none.
        for (const std::string& problem : FromJson(config, json, "The file of waves"))
            LogWarning(problem);
        return config;
    } catch (const std::exception& error) {
        LogWarning(error.what());
        return std::nullopt;
    }
}

std::string WaveManagerConfig::ToJSON(const WaveManagerConfig& config) {
    return ToJson(config);
}

std::vector<Wave> PlayableWaves(std::vector<Wave> waves, const std::vector<std::string>& kinds) {
    for (Wave& wave : waves)
        MakePlayable(wave, kinds);
    // Empty waves go before the number is cut, so they take up no places: of 1200 waves with 300
    // empty, all 900 others stay.
    std::erase_if(waves, std::not_fn(HasEnemies));
    waves.resize(std::min(waves.size(), MostWaves));
    return waves;
}

void WaveFiles::Describe(ClassOf<WaveFiles>& it) {
    it.Field("waveConfigJsonEasy", &WaveFiles::waveConfigJsonEasy);
    it.Field("waveConfigJsonNormal", &WaveFiles::waveConfigJsonNormal);
    it.Field("waveConfigJsonHard", &WaveFiles::waveConfigJsonHard);
    it.Field("waveConfigJsonInsane", &WaveFiles::waveConfigJsonInsane);
}

std::optional<WaveManagerConfig> WaveFiles::ReadWaves() const {
    using enum AppSettings::Difficulty;
    const AppSettings::Difficulty difficulty = AppSettings::instance->difficulty;
    // When there are no custom waves, control falls through to the choice below, where Custom
    // matches no case and so gets the file for Normal.
    if (difficulty == Custom)
        if (std::optional<WaveManagerConfig> written = CustomWavesOfMatch())
            return written;
    const TextAsset& file = difficulty == Easy     ? waveConfigJsonEasy
                            : difficulty == Hard   ? waveConfigJsonHard
                            : difficulty == Insane ? waveConfigJsonInsane
                                                   : waveConfigJsonNormal;
    // A level needn't have a file for each difficulty; there is no fallback to another one.
    if (file.IsNone())
        return std::nullopt;
    return WaveManagerConfig::LoadFromJSON(Game::Current()->content.ReadText(file));
}
