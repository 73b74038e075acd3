/*
 * Answers what can be researched and carries it out, with its state in the settings and the saved
 * values. The questions build on each other: `IsOpen` looks at earlier technologies and
 * achievements, `CanBegin` adds the points and that no long research runs, and `IsWorthwhile` adds
 * that the result would be of use. `Begin` takes the points and either unlocks at once or saves a
 * start date and an id, from which `InProgress` works out the time passed.
 * `CheckPossibleResearchUpdates` has to be called again and again, as it is what turns a finished
 * run into an unlocked technology.
 */
#include "game/menu/progression/ResearchTree.h"

#include <algorithm>
#include <stdexcept>

#include "engine/Game.h"
#include "engine/data/Preferences.h"
#include "engine/objects/Find.h"
#include "engine/text/Date.h"
#include "game/foundation/language/Filled.h"
#include "game/foundation/platform/PlayerGear.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/Saved.h"
#include "game/foundation/tables/StructuresConfiguration.h"
#include "game/foundation/tables/WeaponsConfiguration.h"
#include "game/foundation/utilities/FindIn.h"
#include "game/menu/AlertManager.h"
#include "game/menu/loadout/Loadout.h"
#include "game/player/movement/JetPack.h"
#include "game/player/movement/RigTravel.h"

namespace ResearchTree {
namespace {

constexpr double SecondsInGodMode = 5;

bool IsUnlocked(int id) {
    return Contains(AppSettings::instance->unlockedTech, id);
}

void Unlock(const Tech& tech) {
    std::vector<int>& unlocked = AppSettings::instance->unlockedTech;
    // The new level replaces the first one it requires. `IsResearched` then finds the lower level
    // through its `greaterLevels`.
    if (tech.supersedesPrevUpgrade && !tech.prevUpgradesRequired.empty())
        std::erase(unlocked, tech.prevUpgradesRequired.front());
    AddOnce(unlocked, tech.id);
    Saved::Write(AppSettings::unlockedTeckPrefKey, unlocked);
    // The one technology that is of use in the hangar.
    if (const Ref<JetPack> jetPack = FindFirst<JetPack>())
        jetPack->EnableSmallJump();
}

void ForgetRunning() {
    for (const char* key : {AppSettings::researchStartDatePrefKey, AppSettings::lastResearchIdPrefKey})
        Game::Current()->preferences.Delete(key);
}

/// What the player has to choose under "Settings" for it; empty when nothing there is in its way.
std::string MissingChoice(const Tech& tech) {
    constexpr int JumpThrusters = 4;
    const auto choice = [](const char* setting, const char* value) {
        return LocalizationManager::GetText(setting) + " · " + LocalizationManager::GetText(value);
    };
    if (tech.id != JumpThrusters)
        return "";
    // Asked first, so when both settings are in the way only the one for moving is named.
    if (RigTravel::Teleports())
        return choice("Moving", "Smoothly");
    const bool isOff = playerGear->Uses(&AppSettings::jetPackMode) == AppSettings::JetPackMode::Disabled;
    return isOff ? choice("Jet pack", "On") : "";
}

}  // namespace

// For ids that must be in the table, as an unknown one throws. A saved id goes through `FindById`
// instead, where it may be missing.
const Tech& WithId(int id) {
    if (const Tech* tech = AppSettings::instance->techUpgradesConfig.FindById(id))
        return *tech;
    throw std::runtime_error("The research tree has no id " + std::to_string(id));
}

bool IsResearched(const Tech& tech) {
    return IsUnlocked(tech.id) || std::ranges::any_of(tech.greaterLevels, IsUnlocked);
}

bool IsComplete() {
    return std::ranges::all_of(AppSettings::instance->techUpgradesConfig.techUpgrades, IsResearched);
}

// Gives the first requirement that is not met, in the order of the list, or null. Negative ids are
// passed over. `running` counts as missing even if it is unlocked already; it is compared by
// address, so it has to point into the table of the settings.
const Tech* MissingBefore(const Tech& tech, const Tech* running) {
    for (const int id : tech.prevUpgradesRequired)
        if (id >= 0 && (!IsResearched(WithId(id)) || &WithId(id) == running))
            return &WithId(id);
    return nullptr;
}

bool LacksAchievement(const Tech& tech) {
    const AppSettings& settings = *AppSettings::instance;
    return tech.reqAchievement != 0 && !settings.GodMode &&
           !Contains(settings.acquiredAchievements, tech.reqAchievement);
}

int PointsMissing(const Tech& tech) {
    const AppSettings& settings = *AppSettings::instance;
    // A cost of 50 with 30 points gives 20. A surplus gives 0, so the result also serves as a yes
    // or no.
    return settings.UnlimitedResources ? 0 : std::max(0, tech.cost - settings.totalResearchPoints);
}

bool IsOpen(const Tech& tech) {
    return !IsResearched(tech) && !MissingBefore(tech) && !LacksAchievement(tech);
}

bool CanBegin(const Tech& tech) {
    return IsOpen(tech) && !PointsMissing(tech) && !InProgress();
}

// Names only the first obstacle: a locked weapon, then a structure that needs more experience,
// then a setting. None of them keeps the research from beginning.
std::string MissingForUse(const Tech& tech) {
    const AppSettings& settings = *AppSettings::instance;
    const auto* weapon = settings.weaponConfig.FindById(tech.weapon);
    if (weapon && Loadout::IsLocked(*weapon))
        return LocalizationManager::GetText(weapon->longName);
    const auto* structure = settings.structuresConfig.FindByName(tech.structure);
    if (structure && !settings.GodMode && settings.totalExpPoints < structure->reqExperience)
        return LocalizationManager::GetText(structure->name) + " (" +
               Filled("ExperiencePoints", LocalizationManager::GetNumber(structure->reqExperience)) + ")";
    return MissingChoice(tech);
}

bool IsUseful(const Tech& tech) {
    return IsOpen(tech) && MissingForUse(tech).empty();
}

bool IsWorthwhile(const Tech& tech) {
    return CanBegin(tech) && IsUseful(tech);
}

std::size_t CountWorthwhile() {
    return std::ranges::count_if(AppSettings::instance->techUpgradesConfig.techUpgrades, IsWorthwhile);
}

bool Begin(const Tech& tech) {
    if (!CanBegin(tech))
        return false;
    // The subtraction yields the new total, so 100 points less a cost of 30 saves 70, the same as
    // the settings now hold.
    Saved::Write(AppSettings::totalResearchPointsPrefKey,
                 AppSettings::instance->totalResearchPoints -= tech.cost);
    // A short one leaves no start date, so it is the player's even if the game is closed at once,
    // and `InProgress` does not report it.
    if (tech.time <= LongestShortResearch) {
        Unlock(tech);
    } else {
        Saved::Write(AppSettings::researchStartDatePrefKey, Date::Now().Stored());
        Saved::Write(AppSettings::lastResearchIdPrefKey, tech.id);
    }
    return true;
}

std::optional<Running> InProgress() {
    if (!Saved::Has(AppSettings::researchStartDatePrefKey))
        return std::nullopt;
    std::string stored;
    int id = -1;
    Saved::Read(AppSettings::researchStartDatePrefKey, stored);
    Saved::Read(AppSettings::lastResearchIdPrefKey, id);
    std::optional<Date> start = Date::ReadStored(stored);
    const Tech* tech = AppSettings::instance->techUpgradesConfig.FindById(id);
    // A date that cannot be read or an id that the table lacks counts as no research, and both
    // keys are deleted. Asking can thus change what is saved.
    if (!start || !tech) {
        ForgetRunning();
        return std::nullopt;
    }
    // It began while the clock was ahead, which must not hold it up.
    if (Date::Now() < *start) {
        // A start at 12:00 read at 11:00 becomes 11:00, and the whole duration runs from there. It
        // has to be saved, or each call would begin again at 0.
        start = Date::Now();
        Saved::Write(AppSettings::researchStartDatePrefKey, start->Stored());
    }
    // The duration is not saved but taken at each call, so god mode also shortens a research that
    // began without it.
    return Running{tech, (Date::Now() - *start).TotalSeconds(),
                   AppSettings::instance->GodMode ? SecondsInGodMode : tech->time};
}

void CheckPossibleResearchUpdates() {
    const std::optional<Running> running = InProgress();
    if (!running || running->elapsed < running->duration)
        return;
    // Forgotten before the notice is given, so that whoever reacts to it finds nothing in
    // progress.
    ForgetRunning();
    // What is unlocked by now in another way gets no second notice.
    if (IsResearched(*running->tech))
        return;
    Unlock(*running->tech);
    AlertManager::instance->NewResearchUnlocked(running->tech->id);
}

}  // namespace ResearchTree
