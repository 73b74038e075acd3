/*
 * Carries progress between the running game, the record in savedGame and JSON text in a file. On
 * the way out Gather fills the record, ToJSON writes it as text and WriteDataToFile stores that;
 * on the way in ReadFile hands the text to LoadFromJSON, and Apply puts savedGame back into
 * settings and preferences. The steps of Apply share state through AppSettings: the unlocked lists
 * must be set there before the methods that read them run.
 */
#include "game/menu/saving/SavedProgress.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "engine/data/DataFolder.h"
#include "engine/data/ParseJson.h"
#include "engine/data/Preferences.h"
#include "engine/data/Records.h"
#include "engine/objects/Find.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/Saved.h"
#include "game/foundation/utilities/FindIn.h"
#include "game/galaxy/GalaxyGameController.h"
#include "game/galaxy/GalaxyReward.h"
#include "game/menu/ShipConfigurationController.h"

namespace {

using Keys = PreferenceKeys;

/// What was bought here stays, since a copy may be older.
void RestoreThemes(const std::vector<int>& themes) {
    // The exchange puts the record's themes in place and leaves the loop with the old list. With 1
    // and 3 here and 1 and 2 in the record, the list becomes 1, 2, and 3 is then added if Owns
    // doesn't find it.
    auto own = ShipConfigurationController::LoadConfiguration();
    for (const int bought : std::exchange(own.availableThemes, themes))
        if (!own.Owns(bought))
            own.availableThemes.push_back(bought);
    ShipConfigurationController::SaveConfiguration(own);
}

// Sets the live setting and its stored preference together, so that this run and the next one
// agree. Field and value must have exactly the same type, since T is deduced from both.
template <class T>
void Restore(T& field, const char* key, const T& value) {
    field = value;
    Saved::Write(key, value);
}

/// "Outpost_Hard"; none for a level that was never won.
std::optional<std::string> CompletionOf(const std::string& level) {
    // Asking Has first keeps a stored empty text apart from no entry at all.
    const Preferences& preferences = Game::Current()->preferences;
    const std::string key = AppSettings::CompletedKey(level);
    return preferences.Has(key) ? std::optional(preferences.GetText(key)) : std::nullopt;
}

/// Drops what says nothing, so that the rest can be read.
void Weed(Json& record) {
    // One entry of another type would make FromJson report a problem, and LoadFromJSON gives up on
    // the whole record at the first. So [3, "x", null, 4] becomes [3, 4]. A number with a fraction
    // part, such as 3.0, goes too.
    for (const char* list :
         {"unlockedTech", "availableThemes", "acquiredAchievements", "paidPlanets", "planetsPaidInFull"})
        if (record.contains(list) && record[list].is_array())
            std::erase_if(record[list].get_ref<Json::array_t&>(),
                          [](const Json& entry) { return !entry.is_number_integer(); });
    // A dropped field keeps its default from the new record. Erasing returns the following
    // position, so the loop steps on only past what stays. Nulls deeper down, as within a loadout
    // entry, are left alone.
    for (auto field = record.begin(); field != record.end();)
        field = field->is_null() ? record.erase(field) : std::next(field);
}

}  // namespace

std::string SavedProgress::ToJSON(const SaveGameObject& record) {
    return ToJson(record);
}

// The handler covers the whole body, so text that can't be parsed, a foreign object and a field of
// the wrong type all end the same way. A record is taken entirely or not at all.
std::optional<SaveGameObject> SavedProgress::LoadFromJSON(const std::string& json) try {
    const std::string name = "The saved progress";
    Json read = ParseJson(json, name);
    // Any other JSON would read as a record of nothing, and wipe what the player has.
    const Json fields = ParseJson(ToJSON({}), name);
    // One known key is enough, and unknown ones beside it do no harm. A value that isn't an object
    // contains no keys, so null and [] are turned away here, before Weed treats the value as an
    // object.
    if (std::ranges::none_of(fields.items(), [&](const auto& field) { return read.contains(field.key()); }))
        throw std::runtime_error(name + " is something else");
    Weed(read);

    SaveGameObject record;
    // The weeded tree goes back to text because FromJson reads text. Only the first problem
    // reaches the log.
    if (const std::vector<std::string> problems = FromJson(record, read.dump(), name); !problems.empty())
        throw std::runtime_error(problems.front());
    return record;
} catch (const std::exception& error) {
    LogWarning(error.what());
    return std::nullopt;
}

void SavedProgress::WriteDataToFile(const std::string& json) {
    DataFolder& files = Game::Current()->files;
    files.Write(FileName, json);
    LogInfo("AssetPath:" + files.PathOf(FileName));
}

std::optional<SaveGameObject> SavedProgress::ReadFile() {
    DataFolder& files = Game::Current()->files;
    // Having no file is normal for a new player, so this gives no warning.
    if (!files.Exists(FileName))
        return std::nullopt;
    const std::string text = files.Read(FileName);
    std::optional<SaveGameObject> record = LoadFromJSON(text);
    if (!record) {
        // The copy is written before the original goes, so the text exists somewhere at every
        // moment. Once the original is gone, the next read finds no file instead of failing again.
        files.Write(std::string(FileName) + ".damaged", text);
        files.Delete(FileName);
    }
    return record;
}

void SavedProgress::Gather() {
    const AppSettings& settings = *AppSettings::instance;
    const Preferences& preferences = Game::Current()->preferences;
    // The points are asked of the joined campaign and not read from settings, because points from
    // a backup may be waiting there for a campaign that hasn't been joined yet.
    const JoinedCampaign::Influence influence = GalaxyGameController::instance->joined.InfluenceForBackup();
    // The right side is built in full before it replaces the record, so introCompleted can still
    // read the old value: once true, it stays true. The lists not named here, completedLevels and
    // loadoutList, come out empty.
    savedGame = {
        .expPoints = settings.totalExpPoints,
        .totalMinerals = settings.totalMinerals,
        .totalResearchPoints = settings.totalResearchPoints,
        .totalInfluencePoints = influence.points,
        .avatarPrefabName = settings.AvatarPrefabName,
        .avatarHeadSkinName = settings.AvatarHeadSkinName,
        .avatarBodySkinName = settings.AvatarBodySkinName,
        .unlockedLevels = settings.unlockedLevels,
        .unlockedWeapons = settings.unlockedWeapons,
        .favouriteMaps = settings.favouriteMaps,
        .shownNotifications = settings.shownNotifications,
        .unlockedTech = settings.unlockedTech,
        .researchStartDay = preferences.GetText(Keys::researchStartDatePrefKey),
        .lastResearchId = preferences.GetInt(Keys::lastResearchIdPrefKey),
        .availableThemes = ShipConfigurationController::LoadConfiguration().availableThemes,
        .introCompleted = savedGame.introCompleted || preferences.Has(Keys::hasCompledIntroPrefKey),
        .acquiredAchievements = settings.acquiredAchievements,
        .paidPlanets = GalaxyReward::Paid(),
        .planetsPaidInFull = GalaxyReward::PaidInFull(),
        .influenceCampaign = influence.version,
        .influenceService = influence.service,
    };
    // Has to follow the assignment above, which would otherwise empty the list again.
    GetCompletedLevels();
    for (const InventoryMap& entry : settings.initialLoadout)
        savedGame.loadoutList.push_back({std::string(NameOf(entry.position)), entry.itemId});
}

// Collects the stored entries, difficulty included, from three sources in turn. The later two go
// through AddOnce, since the same level may have turned up before.
void SavedProgress::GetCompletedLevels() {
    std::vector<std::string>& completed = savedGame.completedLevels;
    completed.clear();
    for (const AppSettings::LevelsData& level : AppSettings::instance->levels)
        if (const auto entry = CompletionOf(level.mapName))
            completed.push_back(*entry);
    for (const auto& planet : GalaxyGameController::instance->config.planets)
        for (const auto& cell : planet.planetCells)
            if (const auto entry = CompletionOf(cell.mapId); entry && !entry->empty())
                AddOnce(completed, *entry);
    // Settings hold bare level names, so each is looked up again for its full entry. This brings
    // in won maps that neither the level list nor the galaxy names.
    for (const std::string& level : AppSettings::instance->completedLevels)
        if (const auto entry = CompletionOf(level))
            AddOnce(completed, *entry);
}

void SavedProgress::Apply() {
    AppSettings& settings = *AppSettings::instance;
    Restore(settings.totalExpPoints, Keys::totalExpPointsPrefKey, savedGame.expPoints);
    Restore(settings.totalMinerals, Keys::totalMineralsPrefKey, savedGame.totalMinerals);
    Restore(settings.totalResearchPoints, Keys::totalResearchPointsPrefKey, savedGame.totalResearchPoints);
    // The points travel with their campaign and service, so that they can't count towards another
    // campaign.
    GalaxyGameController::instance->joined.RestoreInfluence(
        {savedGame.totalInfluencePoints, savedGame.influenceCampaign, savedGame.influenceService});
    Restore(settings.AvatarPrefabName, Keys::playerAvatar, savedGame.avatarPrefabName);
    Restore(settings.AvatarHeadSkinName, Keys::playerAvatarHeadSkin, savedGame.avatarHeadSkinName);
    Restore(settings.AvatarBodySkinName, Keys::playerAvatarBodySkin, savedGame.avatarBodySkinName);
    // Only ever set: a record from before the intro leaves a finished intro finished.
    if (savedGame.introCompleted)
        Saved::Write(Keys::hasCompledIntroPrefKey, true);

    // Has to be set first, since the next call reads the unlocked levels from settings and not
    // from the record.
    settings.unlockedLevels = savedGame.unlockedLevels;
    SetCompletedAndUnlockedLevels();
    settings.unlockedWeapons = savedGame.unlockedWeapons;
    SetUnlockedWeapons();
    SetInitialLoadout();
    RestoreThemes(savedGame.availableThemes);

    Restore(settings.favouriteMaps, Keys::favouriteCommunityMapsPrefKey, savedGame.favouriteMaps);
    Restore(settings.shownNotifications, Keys::shownNotificationsPrefKey, savedGame.shownNotifications);
    Restore(settings.unlockedTech, Keys::unlockedTeckPrefKey, savedGame.unlockedTech);
    Restore(settings.acquiredAchievements, Keys::acquiredAchievementsPrefKey, savedGame.acquiredAchievements);
    GalaxyReward::Restore(savedGame.paidPlanets, savedGame.planetsPaidInFull);
    // These two have no member in settings here; Gather reads them straight from preferences as
    // well.
    Saved::Write(Keys::researchStartDatePrefKey, savedGame.researchStartDay);
    Saved::Write(Keys::lastResearchIdPrefKey, savedGame.lastResearchId);
    GalaxyGameController::instance->CalculatePercentComplete();
}

void SavedProgress::SetCompletedAndUnlockedLevels() const {
    AppSettings& settings = *AppSettings::instance;
    for (const std::string& level : settings.unlockedLevels)
        Saved::Write(AppSettings::UnlockedKey(level), level);
    for (const std::string& entry : savedGame.completedLevels) {
        // The name ends at the first underscore: "Outpost_Hard" gives "Outpost", and "plain",
        // which has none, stays whole. The complete entry is what gets stored under that name, so
        // the difficulty survives.
        const std::string level = entry.substr(0, entry.find('_'));
        settings.completedLevels.push_back(level);
        Saved::Write(AppSettings::CompletedKey(level), entry);
    }
}

void SavedProgress::SetUnlockedWeapons() {
    AppSettings& settings = *AppSettings::instance;
    // The list is emptied before the loop and each id goes through UnlockWeapon, just as for a
    // newly won weapon. Looping over a copy taken out also means that the loop doesn't depend on
    // what UnlockWeapon does to the list.
    for (const std::string& id : std::exchange(settings.unlockedWeapons, {}))
        settings.UnlockWeapon(id);
}

void SavedProgress::SetInitialLoadout() const {
    using enum SlotPositions;
    // The positions that have a preference of their own. A weapon at any other position is kept in
    // the loadout but not written.
    static const std::map<SlotPositions, const char*> slots{
        {LeftTop, Keys::slotLeftTop},   {LeftBottom, Keys::slotLeftBottom},
        {RightTop, Keys::slotRightTop}, {RightBottom, Keys::slotRightBottom},
        {Back, Keys::slotBack1},        {Special, Keys::slotSpecial}};

    std::vector<InventoryMap>& loadout = AppSettings::instance->initialLoadout;
    loadout.clear();
    for (const SavedLoadout& saved : savedGame.loadoutList) {
        loadout.push_back({saved.itemId, ValueOf<SlotPositions>(saved.position)});
        // Looks at the converted position, not at the saved text, so the preference and the
        // loadout agree even for a name that is spelt differently.
        if (const auto slot = slots.find(loadout.back().position); slot != slots.end())
            Saved::Write(slot->second, saved.itemId);
    }
}
