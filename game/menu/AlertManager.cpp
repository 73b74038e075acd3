/*
 * Collects what the player has newly unlocked or can newly afford, and tells listeners through
 * AlertsUpdated when badges may have changed. Experience and mineral events feed the lists, and
 * NoteSeen and Dismiss empty them. Structures, research and avatars are loaded in OnCreated and
 * written back by Save. The weapon alert is worked out afresh from the minerals, and for it
 * Dismiss stores a date and a price that keep it quiet for a while.
 */
#include "game/menu/AlertManager.h"

#include <algorithm>

#include "engine/text/Date.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/Saved.h"
#include "game/foundation/sound/SoundManager.h"
#include "game/foundation/tables/AvatarsConfiguration.h"
#include "game/foundation/tables/StructuresConfiguration.h"
#include "game/foundation/tables/WeaponsConfiguration.h"
#include "game/foundation/utilities/FindIn.h"
#include "game/menu/loadout/Loadout.h"

namespace {

// Loading and saving both walk this table, so a list added here is covered by both.
// newWeaponsAvailable is left out because CheckPossibleNewWeapons rebuilds it.
constexpr std::pair<const char*, std::vector<int> AlertManager::*> SavedAlerts[] = {
    {AppSettings::newStructuresUnlockedPrefKey, &AlertManager::newStructuresUnlocked},
    {AppSettings::newResearchUnlocked, &AlertManager::newResearchUnlocked},
    {AppSettings::newAvatarsUnlocked, &AlertManager::newAvatarsAvailable}};

// The lower bound is exclusive and the upper inclusive: going from 100 to 200 notes a row at 200,
// but not one at 100 or 201. Clamping prevExp to 0 keeps rows that need no experience from being
// noted, even if prevExp is negative.
void NoteUnlocked(std::vector<int>& alerts, const auto& table, int prevExp, int newExp) {
    for (const auto& row : table)
        if (row.reqExperience > std::max(prevExp, 0) && row.reqExperience <= newExp)
            AddOnce(alerts, row.id);
}

constexpr TimeSpan BetweenMentions{7 * TimeSpan::Day};
/// The price of the dearest weapon that the player could afford when the last mention was dismissed.
constexpr const char* DearestMentionedKey = "dearestMentionedWeapon";

/// Within a week, when the player could afford one at least as dear.
bool WasMentionedLately(const Loadout::Weapon& weapon) {
    // Starts at the weapon's own cost, so unless Read replaces it, the price test passes and the
    // date alone decides.
    int dearest = weapon.cost;
    Saved::Read(DearestMentionedKey, dearest);
    std::string stored;
    Saved::Read(AppSettings::nextWeaponNotifPrefKey, stored);
    const std::optional<Date> next = Date::ReadStored(stored);
    // Read once, so both bounds use the same moment. After a dismissal on day 0 the stored date is
    // day 7: day 3 is still quiet, day 8 is not.
    const Date now = Date::Now();
    // Later than that, it comes from a clock that was ahead.
    return weapon.cost <= dearest && next && now <= *next && *next <= now + BetweenMentions;
}

}  // namespace

void AlertManager::Describe(ClassOf<AlertManager>& it) {
    it.Event("AlertsUpdated", &AlertManager::AlertsUpdated);
}

void AlertManager::OnCreated() {
    instance = *this;
    for (const auto& [key, list] : SavedAlerts)
        Saved::Read(key, this->*list);
}

void AlertManager::OnFirstFrame() {
    AppSettings::instance->ExperienceEarned.Add(*this, &AlertManager::NewRankReached);
    AppSettings::instance->OnMineralsUpdate.Add(*this, &AlertManager::CheckPossibleNewWeapons);
    // The weapon list isn't among those loaded in OnCreated, so it has to be filled once without
    // waiting for the minerals to change.
    CheckPossibleNewWeapons();
}

void AlertManager::Save() const {
    for (const auto& [key, list] : SavedAlerts)
        Saved::Write(key, this->*list);
}

void AlertManager::NewRankReached(int prevExp, int newExp) {
    const AppSettings& settings = *AppSettings::instance;
    // A copy, because godOnly rows are erased from it and the configuration must keep them.
    std::vector<StructureData> structures = settings.structuresConfig.structures;
    std::erase_if(structures, [](const StructureData& one) { return one.godOnly; });
    NoteUnlocked(newStructuresUnlocked, structures, prevExp, newExp);
    NoteUnlocked(newAvatarsAvailable, settings.avatarsConfig.avatars, prevExp, newExp);
    Save();
}

// An id that is already waiting returns early, so it causes no second entry, save, sound or event.
void AlertManager::NewResearchUnlocked(int id) {
    if (Contains(newResearchUnlocked, id))
        return;
    newResearchUnlocked.push_back(id);
    Save();
    if (SoundManager::instance)
        SoundManager::instance->PlayTaskComplete();
    AlertsUpdated.Raise();
}

// The 0 is a flag, not a weapon id, and AddOnce keeps it single. If the best weapon was mentioned
// lately, the list stays as it is.
void AlertManager::CheckPossibleNewWeapons() {
    const Loadout::Weapon* const best = Loadout::BestAffordable();
    if (!best)
        newWeaponsAvailable.clear();
    else if (!WasMentionedLately(*best))
        AddOnce(newWeaponsAvailable, 0);
    AlertsUpdated.Raise();
}

// Returns the list itself, not a copy; NoteSeen clears through this reference.
std::vector<int>& AlertManager::Pending(AlertType type) {
    using enum AlertType;
    return type == Weapons      ? newWeaponsAvailable
           : type == Avatars    ? newAvatarsAvailable
           : type == Experience ? newStructuresUnlocked
                                : newResearchUnlocked;
}

// For weapons this lasts only until the next CheckPossibleNewWeapons, which puts the flag back
// unless a dismissal still holds.
void AlertManager::NoteSeen(AlertType type) {
    Pending(type).clear();
    Save();
    AlertsUpdated.Raise();
}

// Date and price are written before NoteSeen raises the event, so a listener that checks again
// already finds them. If the best affordable weapon cost 500, another at 500 stays quiet for the
// week, while one at 800 is mentioned.
void AlertManager::Dismiss(AlertType type) {
    if (type == AlertType::Weapons) {
        Saved::Write(AppSettings::nextWeaponNotifPrefKey, (Date::Now() + BetweenMentions).Stored());
        if (const Loadout::Weapon* const best = Loadout::BestAffordable())
            Saved::Write(DearestMentionedKey, best->cost);
    }
    NoteSeen(type);
}
