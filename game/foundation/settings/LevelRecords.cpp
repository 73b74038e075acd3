/*
 * Finds levels, sets up a solo match in one, and keeps the record of wins. `LoadLevelRecords`
 * merges the saved preferences into `levels` and the name lists, and `SetLevelCompleted` adds
 * later wins to `completedLevels` and the preferences. The planet checks read that list, while
 * `WasWonAt` reads the preference.
 */
#include "game/foundation/settings/LevelRecords.h"

#include <algorithm>

#include "engine/Game.h"
#include "engine/content/Scenes.h"
#include "game/foundation/settings/Saved.h"
#include "game/foundation/utilities/FindIn.h"

namespace {

using Difficulty = MatchSettings::Difficulty;

/// Only ids of players' maps are that long.
constexpr std::size_t ShortestMapId = 36;

int Hardness(Difficulty difficulty) {
    using enum Difficulty;
    // Ranks by place in this list, since the enumeration itself puts Custom after Insane: Easy is
    // 0, Normal 1, Custom 2, Hard 3, Insane 4.
    constexpr Difficulty order[] = {Easy, Normal, Custom, Hard, Insane};
    return static_cast<int>(std::ranges::find(order, difficulty) - order);
}

/// A win in a custom match counts for nothing, so it must not take the place of one that does.
int Worth(Difficulty difficulty) {
    // -1 lies below the 0 of Easy, so any ranked win replaces a custom one, never the reverse.
    return difficulty == Difficulty::Custom ? -1 : Hardness(difficulty);
}

/// None for a text that names no difficulty.
std::optional<Difficulty> DifficultyCalled(const std::string& name) {
    // The value counts only if its own name gives the text back, whatever `ValueOf` returns for an
    // unknown text.
    const Difficulty difficulty = ValueOf<Difficulty>(name);
    return NameOf(difficulty) == name ? std::optional(difficulty) : std::nullopt;
}

bool ContainsAll(const std::vector<std::string>& list, std::initializer_list<const char*> names) {
    return std::ranges::all_of(names, [&](const char* name) { return Contains(list, name); });
}

}  // namespace

void LevelRecords::Describe(ClassOf<LevelRecords>& it) {
    it.Field("levels", &LevelRecords::levels);
    it.Field("CompanionUnits", &LevelRecords::CompanionUnits);
}

const LevelRecords::LevelsData* LevelRecords::GetLevel(const std::string& mapName) const {
    // The first fit wins, and the result points into `levels`, so it must not be kept across
    // changes to that vector.
    for (const LevelsData& level : levels)
        if (level.sceneName == mapName ||
            (level.sceneName.size() >= ShortestMapId && level.mapName == mapName))
            return &level;
    return nullptr;
}

const LevelRecords::LevelsData* LevelRecords::GetLevelByMapName(const std::string& mapName) const {
    return FindIn(levels, &LevelsData::mapName, mapName);
}

std::string LevelRecords::GetMapName(const std::string& mapName) const {
    const LevelsData* level = FindIn(levels, &LevelsData::sceneName, mapName);
    return level ? level->mapName : mapName;
}

bool LevelRecords::IsOfficialMap() const {
    return currentLevel && !currentLevel->mapName.empty();
}

bool LevelRecords::CanBePlayed(const LevelsData& level) {
    return Game::Current()->scenes.Exists(level.sceneName);
}

void LevelRecords::PrepareSoloMatch(const std::string& sceneName) {
    const LevelsData* level = GetLevel(sceneName);
    if (!level)
        return;
    // A copy, so the match keeps its level even if `levels` changes.
    currentLevel = *level;
    SetSinglePlayerLevelConfig(currentLevel);
    isSinglePlayer = true;
    currentPlanetID = -1;
    gameState = GameState::WaitingToStart;
}

bool LevelRecords::IsTutorialCompleted() const {
    const LevelsData* tutorial = GetLevel("Tutorial");
    return tutorial && tutorial->completed;
}

bool LevelRecords::isTitanCompleted() const {
    return ContainsAll(completedLevels, {"Outpost", "Refinery", "Protect", "Nebula Mountains"});
}

bool LevelRecords::isBorealCompleted() const {
    return ContainsAll(completedLevels, {"Frozen Caves", "SnowProtect", "Snow Hill", "Snow Rescue"});
}

std::optional<std::string> LevelRecords::CompletedDifficulty(const std::string& name) {
    std::string mark;
    Saved::Read(CompletedKey(name), mark);
    // Cuts at the first underscore: "Outpost_Hard" gives "Hard", "Outpost" gives none. Names must
    // therefore hold no underscore themselves.
    const std::size_t gap = mark.find('_');
    return gap == std::string::npos ? std::nullopt : std::optional(mark.substr(gap + 1));
}

bool LevelRecords::WasWonAt(Difficulty difficulty, const std::string& name) {
    const std::optional<Difficulty> won = DifficultyCalled(CompletedDifficulty(name).value_or(""));
    // After a win at Hard (3), Normal (1) counts as won and Insane (4) doesn't.
    return won && won != Difficulty::Custom && Hardness(*won) >= Hardness(difficulty);
}

bool LevelRecords::SetLevelCompleted(const std::string& sceneName, const std::string& difficultyName) {
    // Has to be asked before the write below, which can turn the answer to true.
    const bool wasCompleted = WasWonAt(difficulty, sceneName);
    AddOnce(completedLevels, sceneName);

    const std::optional<std::string> recorded = CompletedDifficulty(sceneName);
    const std::optional<Difficulty> won = DifficultyCalled(recorded.value_or(""));
    // Written when no difficulty is noted yet, or for a higher worth: Easy (0) replaces Custom
    // (-1). A noted difficulty that can't be read stays. `difficulty` is compared but
    // `difficultyName` is stored, so both must mean the same.
    if (!recorded || (won && Worth(difficulty) > Worth(*won)))
        Saved::Write(CompletedKey(sceneName), sceneName + "_" + difficultyName);
    return wasCompleted;
}

void LevelRecords::LoadLevelRecords() {
    for (LevelsData& level : levels) {
        // Only ever switches on, so levels that are completed or unlocked in the table stay so
        // without a preference.
        level.completed |= Saved::Has(CompletedKey(level.mapName));
        level.unlocked |= Saved::Has(UnlockedKey(level.mapName));
        if (level.completed)
            AddOnce(completedLevels, level.mapName);
        if (level.unlocked)
            AddOnce(unlockedLevels, level.mapName);
    }
}
