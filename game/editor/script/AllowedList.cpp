/*
 * Shows what a map may allow, weapons or units, as rows with marks, and writes the allowed names
 * into the draft. An empty list stands for all of them throughout, so reading, marking and writing
 * each treat it as a case of its own. `Open` picks the kind and shows it. A press on a row or on
 * `reset` only changes the draft, whose `Changed` then leads back to `Show`.
 */
#include "game/editor/script/AllowedList.h"

#include <algorithm>

#include "engine/panels/Button.h"
#include "engine/panels/List.h"
#include "engine/panels/Text.h"
#include "game/editor/draft/MapDraft.h"
#include "game/editor/pages/Refusal.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/tables/StructuresConfiguration.h"
#include "game/foundation/tables/WeaponsConfiguration.h"
#include "game/foundation/utilities/FindIn.h"

namespace {

using Choices = std::vector<CrateWords::Choice>;

// This refers to the map's own list, so whoever wants to alter it takes a copy first, as `Flip`
// does.
const std::vector<std::string>& AllowedNow(AllowedList::Kind kind) {
    const MapRecords::World& map = MapDraft::instance->Expected();
    return kind == AllowedList::Kind::Weapons ? map.allowedWeapons : map.gameplayParameters.allowedUnits;
}

// Only what is on offer here gets a row or is counted. Units for god mode are offered while that
// is on, so the same map can have more choices then.
Choices ChoicesFor(AllowedList::Kind kind) {
    constexpr int Collector = 11;
    const AppSettings& settings = *AppSettings::instance;
    const auto name = [](const std::string& key) { return LocalizationManager::GetText(key); };
    Choices choices;
    if (kind == AllowedList::Kind::Weapons) {
        for (const WeaponsConfiguration::WeaponData& weapon : settings.weaponConfig.weapons)
            if (weapon.available && weapon.id != "Multi")
                choices.push_back({weapon.id, name(weapon.longName), weapon.icon});
        return choices;
    }
    for (const StructureData& unit : settings.structuresConfig.structures)
        if (unit.id != Collector && unit.id != StructureData::BeaconId && (!unit.godOnly || settings.GodMode))
            choices.push_back({unit.name, name(unit.name), "", unit.picture});
    return choices;
}

void Allow(AllowedList::Kind kind, const std::vector<std::string>& allowed) {
    MapDraft::instance->Change(
        kind == AllowedList::Kind::Weapons ? "allowedWeapons" : "gameplayParameters/allowedUnits", allowed);
}

}  // namespace

void AllowedList::Describe(ClassOf<AllowedList>& it) {
    it.Field("rows", &AllowedList::rows);
    it.Field("title", &AllowedList::title);
    it.Field("reset", &AllowedList::reset);
}

// Counts the choices on offer that are in the list, so a stored name that isn't offered adds
// nothing. An empty list counts 0 though it allows all; `IsLimited` tells that case.
std::string AllowedList::Count(Kind kind) {
    const std::vector<std::string>& allowed = AllowedNow(kind);
    const Choices all = ChoicesFor(kind);
    const auto count = std::ranges::count_if(
        all, [&](const CrateWords::Choice& one) { return Contains(allowed, one.detail); });
    return std::to_string(count) + " / " + std::to_string(all.size());
}

bool AllowedList::IsLimited(Kind kind) {
    return !AllowedNow(kind).empty();
}

void AllowedList::OnCreated() {
    rows->Pressed.Add(*this, &AllowedList::Flip);
    reset->Pressed.Add(*this, [this] { AllowAll(kind); });
    // Neither `Flip` nor `AllowAll` shows anything itself; the marks follow from here, whoever
    // changed the map.
    MapDraft::instance->Changed.Add(*this, [this](const std::string&) { Show(); });
}

void AllowedList::Open(Kind which) {
    kind = which;
    rows->Clear();
    Show();
}

void AllowedList::Show() {
    // The map also changes while this is hidden. `Open` therefore has to come after it was
    // switched on, or no rows are filled.
    if (!IsOn())
        return;
    choices = ChoicesFor(kind);
    const std::vector<std::string> allowed = AllowedNow(kind);
    title->SetText(LocalizationManager::GetText(kind == Kind::Weapons ? "Weapons" : "ThingsToBuild"));
    reset->SetUsable(!allowed.empty());
    // The list is captured by value, so the filling doesn't depend on this call's own variable.
    rows->Fill(choices, [allowed](SceneObject& row, const CrateWords::Choice& choice) {
        ShowChoice(row, choice);
        row.FindChild("Mark")->SetActive(allowed.empty() || Contains(allowed, choice.detail));
    });
}

// Without a limit all rows have marks, so the first press has to write out all names before it
// takes one away: of 15, 14 are then stored.
void AllowedList::Flip(int place) {
    std::vector<std::string> allowed = AllowedNow(kind);
    if (allowed.empty())
        for (const CrateWords::Choice& choice : choices)
            allowed.push_back(choice.detail);
    const std::string& name = choices.at(std::size_t(place)).detail;
    if (std::erase(allowed, name) == 0)
        allowed.push_back(name);
    // To allow none would allow all.
    if (allowed.empty())
        return SayNo("LastStays");
    // Compares by name and not by size, as the list may hold names that aren't on offer. When the
    // last mark is back, an empty list is stored, which lifts the limit.
    const bool hasAll = std::ranges::all_of(
        choices, [&](const CrateWords::Choice& choice) { return Contains(allowed, choice.detail); });
    Allow(kind, hasAll ? std::vector<std::string>() : allowed);
}

void AllowedList::AllowAll(Kind kind) {
    Allow(kind, {});
}
