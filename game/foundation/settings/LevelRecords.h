#pragma once

#include <string>
#include <vector>

#include "game/foundation/settings/MatchSettings.h"

/// The levels that come with the game, and which ones the player has won. A part of `AppSettings`.
///
/// A level is recorded under its map name, a players' map under its id.
class LevelRecords : public MatchSettings {
public:
    static void Describe(ClassOf<LevelRecords>& it);

    std::vector<LevelsData> levels;
    std::vector<std::string> unlockedLevels;
    std::vector<std::string> completedLevels;

    /// By the scene; players' maps also by the map name. A null pointer when there is none.
    const LevelsData* GetLevel(const std::string& mapName) const;
    const LevelsData* GetLevelByMapName(const std::string& mapName) const;
    /// The map name that belongs to a scene; of scenes that are no level, the scene itself.
    std::string GetMapName(const std::string& mapName) const;
    /// The level being played comes with the game.
    bool IsOfficialMap() const;
    /// This build has its scene.
    static bool CanBePlayed(const LevelsData& level);

    /// Sets up a match alone in the level with this scene. Nothing happens when there is none.
    void PrepareSoloMatch(const std::string& sceneName);

    bool IsTutorialCompleted() const;
    // All levels of a planet are won.
    bool isTitanCompleted() const;
    bool isBorealCompleted() const;

    // The preferences of a level. The first holds "Outpost_Hard", or the name alone; the second the name.
    static std::string CompletedKey(const std::string& name) { return name + "completed"; }
    static std::string UnlockedKey(const std::string& name) { return name + "unlocked"; }
    /// The name of the hardest difficulty at which it was won; none when it wasn't, or nobody noted at which.
    static std::optional<std::string> CompletedDifficulty(const std::string& name);

    /// It was won before, at this difficulty or a harder one. Nobody can tell how hard a custom match was.
    static bool WasWonAt(Difficulty difficulty, const std::string& name);
    /// Records a win; the record keeps the hardest difficulty. The result is whether it was already
    /// completed.
    bool SetLevelCompleted(const std::string& sceneName, const std::string& difficultyName);

    /// Shows the tips of the current level once more; in match/SettingsInMatch.cpp.
    void ActivateLevelTips();

protected:
    void LoadLevelRecords();
};
