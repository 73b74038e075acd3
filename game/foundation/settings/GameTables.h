#pragma once

#include <string>
#include <vector>

#include "engine/content/Asset.h"
#include "game/actors/ArmoryUpgradesConfiguration.h"
#include "game/actors/StructuresConfiguration.h"
#include "game/menu/AchievementsConfiguration.h"
#include "game/menu/TechUpgradesConfiguration.h"
#include "game/player/AvatarsConfiguration.h"
#include "game/player/Loadout.h"
#include "game/weapons/WeaponsConfiguration.h"

/// The tables of what can be built, carried, researched and achieved, and which weapons the player has. A
/// part of `AppSettings`.
class GameTables {
public:
    static void Describe(ClassOf<GameTables>& it);

    TextAsset structuresConfigJson;
    TextAsset weaponsConfigJson;
    TextAsset armoryUpgradesJson;
    TextAsset techUpgradesJson;
    TextAsset avatarsConfigJson;
    TextAsset achievementsConfigJson;

    StructuresConfiguration structuresConfig;
    WeaponsConfiguration weaponConfig;
    ArmoryUpgradesConfiguration armoryUpgradesConfig;
    TechUpgradesConfiguration techUpgradesConfig;
    AvatarsConfiguration avatarsConfig;
    AchievementsConfiguration achievementsConfig;

    /// A null pointer when there is none.
    const ArmoryUpgradesConfiguration::UpgradesData* GetUpgradeById(int id) const;

    /// By id, in the order in which the player got them.
    std::vector<std::string> unlockedWeapons;
    /// What the player brings into a match.
    std::vector<InventoryMap> initialLoadout;

    /// The player has this weapon from now on.
    void UnlockWeapon(const std::string& id);
    /// Takes the lock off the catalogue's entries for all of `unlockedWeapons`.
    void MarkUnlockedWeapons();

protected:
    void LoadTables();
    void LoadUnlockedWeapons();
    void LoadWeapons(bool unlockAll);
    void LoadLoadout(const std::string& scene);

private:
    void LoadSlots();
};
