/*
 * Fills the game's tables from JSON files and works out which weapons the player owns and carries.
 * `LoadWeapons` has to come before `LoadLoadout`, which unlocks what the loadout names and needs
 * the catalogue for that. Ownership lives in `unlockedWeapons`, is copied to the catalogue's
 * `locked` flags, and is saved under the weapon's id. The slots the player chose are read from
 * saved preferences and can replace the initial loadout.
 */
#include "game/foundation/tables/GameTables.h"

#include <algorithm>

#include "engine/Game.h"
#include "engine/content/Content.h"
#include "game/foundation/settings/PreferenceKeys.h"
#include "game/foundation/settings/Saved.h"
#include "game/foundation/tables/AchievementsConfiguration.h"
#include "game/foundation/tables/ArmoryUpgradesConfiguration.h"
#include "game/foundation/tables/AvatarsConfiguration.h"
#include "game/foundation/tables/StructuresConfiguration.h"
#include "game/foundation/tables/TechUpgradesConfiguration.h"
#include "game/foundation/tables/WeaponsConfiguration.h"
#include "game/foundation/utilities/FindIn.h"

namespace {

using Keys = PreferenceKeys;

/// One damaged table must not keep the player's settings and progress from being read.
template <class Table>
void LoadTable(Table& table, const TextAsset& file) {
    // Without a file the table keeps what it has.
    if (file.IsNone())
        return;
    try {
        // When reading throws, the assignment never happens, so the table keeps its former rows.
        table = Table::LoadFromJSON(Game::Current()->content.ReadText(file));
    } catch (const std::exception& error) {
        LogError(file.File() + ": " + error.what());
    }
}

}  // namespace

struct GameTables::Tables {
    StructuresConfiguration structuresConfig;
    WeaponsConfiguration weaponConfig;
    ArmoryUpgradesConfiguration armoryUpgradesConfig;
    TechUpgradesConfiguration techUpgradesConfig;
    AvatarsConfiguration avatarsConfig;
    AchievementsConfiguration achievementsConfig;
};

// The references lead into `*tables`, so `tables` has to stay declared before them: members are
// initialized in the order of declaration.
GameTables::GameTables()
    : tables(std::make_unique<Tables>()),
      structuresConfig(tables->structuresConfig),
      weaponConfig(tables->weaponConfig),
      armoryUpgradesConfig(tables->armoryUpgradesConfig),
      techUpgradesConfig(tables->techUpgradesConfig),
      avatarsConfig(tables->avatarsConfig),
      achievementsConfig(tables->achievementsConfig) {}

// Defined here because `unique_ptr` needs the complete `Tables` to delete it.
GameTables::~GameTables() = default;

void GameTables::Describe(ClassOf<GameTables>& it) {
    it.Field("structuresConfigJson", &GameTables::structuresConfigJson);
    it.Field("weaponsConfigJson", &GameTables::weaponsConfigJson);
    it.Field("armoryUpgradesJson", &GameTables::armoryUpgradesJson);
    it.Field("techUpgradesJson", &GameTables::techUpgradesJson);
    it.Field("avatarsConfigJson", &GameTables::avatarsConfigJson);
    it.Field("achievementsConfigJson", &GameTables::achievementsConfigJson);
    it.Field("initialLoadout", &GameTables::initialLoadout);
}

const ArmoryUpgradeData* GameTables::GetUpgradeById(int id) const {
    return FindIn(armoryUpgradesConfig.armoryUpgrades, &ArmoryUpgradeData::id, id);
}

void GameTables::UnlockWeapon(const std::string& id) {
    // Comes before the check, so a weapon that the catalogue doesn't offer is still owned, just
    // not saved.
    unlockedWeapons.push_back(id);
    // A backup may name anything, also the key of another preference.
    if (const auto* weapon = weaponConfig.FindById(id); weapon && weapon->available)
        Saved::Write(id, id);
    MarkUnlockedWeapons();
}

// Only opens locks and never closes one, so it can be repeated freely.
void GameTables::MarkUnlockedWeapons() {
    for (WeaponsConfiguration::WeaponData& weapon : weaponConfig.weapons)
        if (Contains(unlockedWeapons, weapon.id))
            weapon.locked = false;
}

void GameTables::LoadTables() {
    LoadTable(structuresConfig, structuresConfigJson);
    LoadTable(armoryUpgradesConfig, armoryUpgradesJson);
    LoadTable(techUpgradesConfig, techUpgradesJson);
    LoadTable(avatarsConfig, avatarsConfigJson);
    LoadTable(achievementsConfig, achievementsConfigJson);
}

void GameTables::LoadWeapons(bool unlockAll) {
    // The catalogue comes first because its ids are the keys to look for. Fresh rows bring their
    // own locks, so the owned weapons are marked again afterwards.
    LoadTable(weaponConfig, weaponsConfigJson);
    for (const WeaponsConfiguration::WeaponData& weapon : weaponConfig.weapons)
        if (weapon.available && Saved::Has(weapon.id))
            AddOnce(unlockedWeapons, weapon.id);
    MarkUnlockedWeapons();
    if (unlockAll)
        for (const WeaponsConfiguration::WeaponData& weapon : weaponConfig.weapons)
            UnlockWeapon(weapon.id);
}

void GameTables::LoadLoadout() {
    LoadSlots();
    const InventoryMap multitool{"Multi", SlotPositions::Special};
    // Goes through a copy, since the body erases from the loadout and adds to it.
    for (const InventoryMap& entry : std::vector(initialLoadout)) {
        if (!Contains(unlockedWeapons, entry.itemId))
            UnlockWeapon(entry.itemId);
        if (entry.itemId != multitool.itemId)
            continue;
        // A multitool listed under `Back`, for example, is taken out and put into `Special`.
        if (entry.position != multitool.position) {
            std::erase(initialLoadout, entry);
            AddOnce(initialLoadout, multitool);
        }
        // So that it stays when the player chooses weapons for the other slots.
        Saved::Write(Keys::slotSpecial, multitool.itemId);
    }
}

void GameTables::LoadSlots() {
    using enum SlotPositions;
    constexpr std::pair<const char*, SlotPositions> slots[] = {{Keys::slotLeftBottom, LeftBottom},
                                                               {Keys::slotLeftTop, LeftTop},
                                                               {Keys::slotRightBottom, RightBottom},
                                                               {Keys::slotRightTop, RightTop},
                                                               {Keys::slotBack1, Back},
                                                               {Keys::slotSpecial, Special}};

    std::vector<InventoryMap> chosen;
    // `Special` has to stay last in `slots`: `chosen.front()` is then the special slot only if no
    // other was saved.
    for (const auto& [key, position] : slots)
        if (Saved::Has(key))
            Saved::Read(key, chosen.emplace_back(InventoryMap{.position = position}).itemId);

    // The special slot is filled by the game, so it alone doesn't say that the player has chosen.
    if (!chosen.empty() && chosen.front().position != Special)
        initialLoadout.clear();
    // If only the special slot was saved, the initial loadout stays and gains that entry unless it
    // has it already. If `LeftTop` was saved too, just the two saved entries remain.
    for (const InventoryMap& entry : chosen)
        AddOnce(initialLoadout, entry);
}
