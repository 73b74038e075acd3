/*
 * Decides what a crate holds, by a weighted draw or from a map's words, and turns that into the
 * list of values a reward is created with, and back. Weapon and unit are kept as row indexes into
 * the settings tables, so peers that exchange them need those tables in the same order. Reading
 * the list back checks its shape first and then whether the index leads to a template. The
 * template's name is looked up last, when the reward needs something to create.
 */
#include "game/actors/rewards/Loot.h"

#include <algorithm>
#include <sstream>

#include "engine/content/Content.h"
#include "game/actors/AskMatch.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/InventoryMap.h"
#include "game/foundation/tables/StructuresConfiguration.h"
#include "game/foundation/tables/WeaponsConfiguration.h"
#include "game/foundation/utilities/Dice.h"

namespace {

// The number of values in `Loot::Kind`, by which `Draw` wraps round: after Unit, 4, comes Health,
// 0. It has to grow with the enum.
constexpr int LootKinds = 5;
/// By their ids in the table of structures.
constexpr int DroppedUnits[] = {8, 10, 12, 15};

bool HasTemplate(const std::string& name) {
    return Game::Current()->content.Templates().contains(name);
}

/// The places of the rows that pass.
template <class Row, class Test>
std::vector<int> PlacesIn(const std::vector<Row>& rows, Test passes) {
    std::vector<int> places;
    for (int i = 0; i < std::ssize(rows); ++i)
        if (passes(rows[i]))
            places.push_back(i);
    return places;
}

std::vector<int> WeaponsToWin() {
    const AppSettings& settings = *AppSettings::instance;
    return PlacesIn(settings.weaponConfig.weapons, [&](const WeaponsConfiguration::WeaponData& weapon) {
        return weapon.reward && HasTemplate(weapon.prefab) && AskMatch::IsWeaponAllowed(weapon.id) &&
               std::ranges::count(settings.initialLoadout, weapon.id, &InventoryMap::itemId) == 0;
    });
}

std::vector<int> UnitsToWin() {
    return PlacesIn(AppSettings::instance->structuresConfig.structures, [](const auto& unit) {
        return std::ranges::count(DroppedUnits, unit.id) > 0 && HasTemplate(unit.prefab);
    });
}

// Each share is taken off the draw until it falls below zero. With the default odds 0.4 becomes
// 0.25, 0.10 and then -0.05, which is Minerals; 0.7 outlasts all four and is a power-up.
Loot::Kind DrawLootKind(const Loot::Odds& odds) {
    float draw = dice->Float();
    for (const auto& [share, kind] : {std::pair{odds.health, Loot::Kind::Health},
                                      {odds.weapon, Loot::Kind::Weapon},
                                      {odds.minerals, Loot::Kind::Minerals},
                                      {odds.unit, Loot::Kind::Unit}})
        if ((draw -= share) < 0)
            return kind;
    return Loot::Kind::PowerUp;
}

// `place` counts from 0. A text with too few words gives an empty string, and spaces around a word
// are kept.
std::string WordOf(const std::string& text, int place) {
    std::istringstream words(text);
    std::string word;
    for (int i = 0; i <= place; ++i)
        if (!std::getline(words, word, ','))
            return "";
    return word;
}

}  // namespace

Loot Loot::Draw(const Odds& odds, int kindBefore) {
    const std::vector<int> weapons = WeaponsToWin(), units = UnitsToWin();
    Loot loot{.kind = DrawLootKind(odds)};
    // Steps on to the next kind while the drawn one can't be had. This ends, because Health,
    // PowerUp and Minerals need no table and at most one of them was the kind before. Minerals
    // drawn twice with no units to win goes from 3 over 4 to 0, Health.
    while (static_cast<int>(loot.kind) == kindBefore || (loot.kind == Kind::Weapon && weapons.empty()) ||
           (loot.kind == Kind::Unit && units.empty()))
        loot.kind = static_cast<Kind>((static_cast<int>(loot.kind) + 1) % LootKinds);
    loot.weapon = weapons.empty() ? 0 : dice->Pick(weapons);
    loot.unit = units.empty() ? 0 : dice->Pick(units);
    loot.powerUp = dice->Float() <= odds.invisibility ? PowerUp::Invisibility : PowerUp::IncreasedDamage;
    return loot;
}

Loot Loot::FromText(const std::string& text) {
    const AppSettings& settings = *AppSettings::instance;
    const std::string first = WordOf(text, 0), second = WordOf(text, 1);
    const auto firstOf = [](const std::vector<int>& places) { return places.empty() ? 0 : places.front(); };
    // The kind is turned back into its name below, so that a word which names no kind ends as a
    // power-up.
    const Kind named = ValueOf<Kind>(first);
    return {
        .kind = NameOf(named) == first ? named : Kind::PowerUp,
        .weapon = firstOf(
            PlacesIn(settings.weaponConfig.weapons, [&](const auto& row) { return row.id == second; })),
        .unit = firstOf(PlacesIn(settings.structuresConfig.structures,
                                 [&](const auto& row) { return std::to_string(row.id) == second; })),
        .powerUp = ValueOf<PowerUp>(second),
    };
}

// The word stands second for kinds without a name, as in "Health,True", and third for the others.
bool Loot::Hangs(const std::string& text) {
    return WordOf(text, 1) == "True" || WordOf(text, 2) == "True";
}

// `FromData` reads these by position, so both must change together.
ValueList Loot::ToData() const {
    return {true, kind, weapon, unit, opener, powerUp};
}

std::optional<Loot> Loot::FromData(const ValueList& data) {
    const auto isNumber = [](const Value& value) { return std::holds_alternative<int>(value); };
    // The size is checked before any element is read, and the types before `std::get`, which would
    // throw on another type.
    const bool* isGiven = data.size() == 6 ? std::get_if<bool>(&data[0]) : nullptr;
    if (!isGiven || !*isGiven || !std::all_of(data.begin() + 1, data.end(), isNumber) ||
        Argument<Kind>::FitOf(data[1]) == Fit::No || Argument<PowerUp>::FitOf(data[5]) == Fit::No)
        return std::nullopt;
    const Loot loot{Argument<Kind>::From(data[1]), std::get<int>(data[2]), std::get<int>(data[3]),
                    std::get<int>(data[4]), Argument<PowerUp>::From(data[5])};
    // An index matters just for these two kinds; {true, 3, 999, 0, 0, 0} still passes as minerals.
    if ((loot.kind == Kind::Weapon || loot.kind == Kind::Unit) && loot.TemplateName().empty())
        return std::nullopt;
    return loot;
}

std::string Loot::TemplateName() const {
    const auto at = [](const auto& rows, int place) {
        return place >= 0 && place < std::ssize(rows) && HasTemplate(rows[place].prefab) ? rows[place].prefab
                                                                                         : "";
    };
    if (kind == Kind::Weapon)
        return at(AppSettings::instance->weaponConfig.weapons, weapon);
    return kind == Kind::Unit ? at(AppSettings::instance->structuresConfig.structures, unit) : "";
}
