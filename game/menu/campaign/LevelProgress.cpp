/*
 * Saves which levels are won and open, and answers from that what the player can do next.
 * SetCompletedAndUnlockedLevels first completes the saved records and then reads them back into
 * the level table and the settings' lists of names. The questions about missions go by those
 * lists, while difficulty and stars are read straight from the saved records. A win is kept as
 * text under a key made from the level's name, with the difficulty behind the name where it is
 * known.
 */
#include "game/menu/campaign/LevelProgress.h"

#include <algorithm>

#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/Saved.h"
#include "game/foundation/travel/CoreSceneLoader.h"
#include "game/foundation/utilities/FindIn.h"
#include "game/multiplayer/sessions/SessionProperties.h"

namespace {

bool HasWon(const std::string& name) {
    return Saved::Has(AppSettings::CompletedKey(name));
}

void WriteOnce(const std::string& key, const std::string& name) {
    // A record that is there may already carry a difficulty, as in "name_Hard", and the bare name
    // would wipe that out.
    if (!Saved::Has(key))
        Saved::Write(key, name);
}

/// A players' map is recorded under its name and under its id.
void MirrorRecord(const AppSettings::LevelsData& level) {
    if (!HasWon(level.mapName) && !HasWon(level.sceneName))
        return;
    // The record under the name goes first; the one under the id is asked when that tells no known
    // difficulty.
    std::string difficulty = GetCompletedDifficulty(level.mapName);
    if (difficulty.empty())
        difficulty = GetCompletedDifficulty(level.sceneName);
    // Both are written, so they agree afterwards: a win known under the id alone as "Hard" becomes
    // "_Hard" behind each of the two names.
    for (const std::string& name : {level.mapName, level.sceneName})
        Saved::Write(AppSettings::CompletedKey(name), difficulty.empty() ? name : name + "_" + difficulty);
}

}  // namespace

void SetCompletedAndUnlockedLevels() {
    AppSettings& settings = *AppSettings::instance;
    // All records are written before any is read back. A won mission may open one that stands
    // earlier in the table, and a single pass would have marked that one as closed already.
    for (const AppSettings::LevelsData& level : settings.levels) {
        if (level.completed)
            WriteOnce(AppSettings::CompletedKey(level.mapName), level.mapName);
        if (level.unlocked)
            WriteOnce(AppSettings::UnlockedKey(level.mapName), level.mapName);
        if (IsNamedByMapId(level.sceneName))
            MirrorRecord(level);
        // This comes after the mirroring, so a win that was known under the id alone counts here
        // too.
        if (level.campaignLevel && HasWon(level.mapName) && !level.nextLevel.empty())
            WriteOnce(AppSettings::UnlockedKey(level.nextLevel), level.nextLevel);
    }
    for (AppSettings::LevelsData& level : settings.levels) {
        // A flag that was set has been saved by the first pass, so reading it back doesn't clear
        // it.
        level.completed = HasWon(level.mapName);
        level.unlocked = Saved::Has(AppSettings::UnlockedKey(level.mapName));
        if (level.completed)
            AddOnce(settings.completedLevels, level.mapName);
        if (level.unlocked)
            AddOnce(settings.unlockedLevels, level.mapName);
    }
}

bool IsFirstBattle(const MatchSettings::LevelsData& level) {
    return level.sceneName == CoreSceneLoader::RescueIntroScene;
}

bool HasMissionCard(const MatchSettings::LevelsData& level) {
    return (level.campaignLevel || IsFirstBattle(level)) && AppSettings::CanBePlayed(level);
}

bool IsToWin(const MatchSettings::LevelsData& level) {
    const AppSettings& settings = *AppSettings::instance;
    // Points or any won level count as having played. With 0 points and no wins the first battle
    // is still offered; a single point is enough to pass it over.
    const bool hasPlayed = settings.totalExpPoints > 0 || !settings.completedLevels.empty();
    return HasMissionCard(level) && !Contains(settings.completedLevels, level.mapName) &&
           (settings.UnlockAllLevels || Contains(settings.unlockedLevels, level.mapName)) &&
           !(hasPlayed && IsFirstBattle(level));
}

const MatchSettings::LevelsData* MissionToWin() {
    const AppSettings& settings = *AppSettings::instance;
    // The order of the table decides which of several open missions comes first. The result points
    // into the settings' own table, so it must not be kept across a change of that.
    const auto found = std::ranges::find_if(settings.levels, IsToWin);
    return found == settings.levels.end() ? nullptr : &*found;
}

bool HasWonMissionsOn(const std::string& planet) {
    const AppSettings& settings = *AppSettings::instance;
    // Levels outside the campaign or on other planets don't count against it, so a planet without
    // campaign missions counts as won.
    return std::ranges::all_of(settings.levels, [&](const AppSettings::LevelsData& level) {
        return !level.campaignLevel || level.planet != planet ||
               Contains(settings.completedLevels, level.mapName);
    });
}

bool HasWonCampaign() {
    const AppSettings& settings = *AppSettings::instance;
    return std::ranges::all_of(settings.levels, [&](const AppSettings::LevelsData& level) {
        return !level.campaignLevel || Contains(settings.completedLevels, level.mapName);
    });
}

std::string GetCompletedDifficulty(const std::string& name) {
    const std::string recorded = AppSettings::CompletedDifficulty(name).value_or("");
    return Contains(MatchSettings::DifficultyNames, recorded) ? recorded : "";
}

int StarsOfLevel(const std::string& mapName) {
    if (!HasWon(mapName))
        return 0;
    // These stand in for a win saved without a difficulty: "Normal" gives 2 stars, and the
    // Holodeck's "Insane" gives 4.
    const std::string recorded =
        AppSettings::CompletedDifficulty(mapName).value_or(mapName == "Holodeck" ? "Insane" : "Normal");
    const std::vector<std::string>& ranked = MatchSettings::DifficultyNames;
    // The place in the list gives the stars: "Hard" is at index 2, so it gives 3. A name that
    // isn't in the list gives 0.
    const auto found = std::ranges::find(ranked, recorded);
    return found == ranked.end() ? 0 : static_cast<int>(found - ranked.begin()) + 1;
}

std::string StarSigns(int stars) {
    std::string signs;
    for (int star = 0; star < stars; ++star)
        signs += "<icon=star>";
    return signs;
}
