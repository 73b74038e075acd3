#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/content/Asset.h"
#include "game/foundation/settings/InventoryMap.h"

struct AchievementsConfiguration;
struct ArmoryUpgradeData;
struct ArmoryUpgradesConfiguration;
struct AvatarsConfiguration;
struct StructuresConfiguration;
struct TechUpgradesConfiguration;
struct WeaponsConfiguration;

/// The tables of what can be built, carried, researched and achieved, and which weapons the player has. A
/// part of `AppSettings`.
class GameTables {
    // Nearly every file includes this one, so only those who read a table include its header.
    struct Tables;
    std::unique_ptr<Tables> tables;

public:
    static void Describe(ClassOf<GameTables>& it);

    GameTables();
    ~GameTables();

    TextAsset structuresConfigJson;
    TextAsset weaponsConfigJson;
    TextAsset armoryUpgradesJson;
    TextAsset techUpgradesJson;
    TextAsset avatarsConfigJson;
    TextAsset achievementsConfigJson;

    StructuresConfiguration& structuresConfig;
    WeaponsConfiguration& weaponConfig;
    ArmoryUpgradesConfiguration& armoryUpgradesConfig;
    TechUpgradesConfiguration& techUpgradesConfig;
    AvatarsConfiguration& avatarsConfig;
    AchievementsConfiguration& achievementsConfig;

    /// A null pointer when there is none.
    const ArmoryUpgradeData* GetUpgradeById(int id) const;

    /// By id, in the order in which the player got them.
    std::vector<std::string> unlockedWeapons;
    /// What the player brings into a match.
    std::vector<InventoryMap> initialLoadout;

    /// The player has this weapon from now on. It is kept under its id, if the catalogue offers it.
    void UnlockWeapon(const std::string& id);
    /// Takes the lock off the catalogue's entries for all of `unlockedWeapons`.
    void MarkUnlockedWeapons();

protected:
    void LoadTables();
    void LoadWeapons(bool unlockAll);
    void LoadLoadout();

private:
    void LoadSlots();
};
