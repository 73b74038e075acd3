/*
 * Answers what the player owns, can pay and carries, all from AppSettings, and changes it through
 * Buy, Assign and Clear. The carried weapons are the entries of initialLoadout, each tying an
 * item's id to a slot. Assign and Clear edit that list and then call SaveAndWear, which saves the
 * slots and resets the inventory on the body. Buy puts nothing into a slot; that takes an Assign
 * afterwards.
 */
#include "game/menu/loadout/Loadout.h"

#include <algorithm>
#include <utility>

#include "engine/Game.h"
#include "engine/content/Templates.h"
#include "engine/data/Preferences.h"
#include "engine/objects/Find.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/PreferenceKeys.h"
#include "game/foundation/settings/Saved.h"
#include "game/player/PersonalInventoryController.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/weapons/AskPlayer.h"
#include "game/weapons/ammunition/VisualAmmo.h"

namespace Loadout {
namespace {

std::vector<InventoryMap>& Entries() {
    return AppSettings::instance->initialLoadout;
}

void SaveAndWear() {
    using enum SlotPositions;
    using Keys = PreferenceKeys;
    constexpr std::pair<SlotPositions, const char*> Slots[] = {
        {LeftTop, Keys::slotLeftTop},   {LeftBottom, Keys::slotLeftBottom},
        {RightTop, Keys::slotRightTop}, {RightBottom, Keys::slotRightBottom},
        {Back, Keys::slotBack1},        {Special, Keys::slotSpecial}};
    // An empty slot's key is deleted, or the weapon last saved there would remain. At also gives
    // null for an id that the catalogue doesn't know, so such a slot is saved as empty.
    for (const auto& [slot, key] : Slots)
        if (const Weapon* weapon = At(slot))
            Saved::Write(key, weapon->id);
        else
            Game::Current()->preferences.Delete(key);
    // Without a player's rig or its inventory, the slots are only saved.
    if (const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance;
        rig && rig->inventoryController)
        rig->inventoryController->ResetInventory();
}

std::vector<const Weapon*> Affordable() {
    std::vector<const Weapon*> weapons = Offered();
    std::erase_if(weapons, [](const Weapon* weapon) {
        // Leaves what is still locked and costs no more than the player has; a price equal to the
        // minerals can be paid.
        return !IsLocked(*weapon) || weapon->cost > AppSettings::instance->totalMinerals;
    });
    return weapons;
}

void TakeOut(SlotPositions slot) {
    std::erase_if(Entries(), [&](const InventoryMap& entry) { return entry.position == slot; });
}

}  // namespace

// The pointers lead into the catalogue's own vector, so they hold only until weapons are added to
// it or removed. GodMode lists unavailable weapons too, but not the two ids that are left out by
// name.
std::vector<const Weapon*> Offered() {
    const AppSettings& settings = *AppSettings::instance;
    std::vector<const Weapon*> offered;
    for (const Weapon& weapon : settings.weaponConfig.weapons)
        if (weapon.id != "Multi" && weapon.id != "MK2Team" && (weapon.available || settings.GodMode))
            offered.push_back(&weapon);
    return offered;
}

bool IsLocked(const Weapon& weapon) {
    return weapon.locked && !AppSettings::instance->UnlockAllWeapons;
}

const Weapon* At(SlotPositions slot) {
    const auto entry = std::ranges::find(Entries(), slot, &InventoryMap::position);
    return entry == Entries().end() ? nullptr : AppSettings::instance->weaponConfig.FindById(entry->itemId);
}

bool HasMultitool() {
    return std::ranges::count(Entries(), "Multi", &InventoryMap::itemId) > 0;
}

int DamageOfResearch(const Weapon& weapon) {
    int percent = 100;
    const Ref<SceneObject> original = Template(weapon.prefab);
    if (const Ref<VisualAmmo> gun = original ? original->GetBelow<VisualAmmo>(Inactive::Include) : nullptr)
        for (const VisualAmmo::Upgrade& upgrade : gun->upgrades)
            if (AskPlayer::HasResearched(upgrade.tech))
                percent = percent * upgrade.damagePercent / 100;
    return percent - 100;
}

int DamageASecond(const Weapon& weapon) {
    // Multiplied before dividing, to lose only the last fraction: 157 with 30 percent more is
    // 20410 / 100, so 204.
    return weapon.damageASecond * (100 + DamageOfResearch(weapon)) / 100;
}

const Weapon* BestAffordable() {
    const std::vector<const Weapon*> weapons = Affordable();
    const auto dearest = std::ranges::max_element(weapons, {}, &Weapon::cost);
    return dearest == weapons.end() ? nullptr : *dearest;
}

// Owned guns set the mark that a new one must pass. If the best of them does 157, guns of 212 and
// 230 stay and 230 wins. Once that is owned, 212 drops out and only weapons with a damage of 0 are
// left, among which the higher cost decides.
const Weapon* WorthBuying() {
    int strongest = 0;
    for (const Weapon* weapon : Offered())
        if (!IsLocked(*weapon) && weapon->type != "Melee")
            strongest = std::max(strongest, DamageASecond(*weapon));
    std::vector<const Weapon*> weapons = Affordable();
    // Grenades, rockets and tools do what no gun does; a blade is strong, but only against what is small.
    std::erase_if(weapons, [&](const Weapon* weapon) {
        const int damage = DamageASecond(*weapon);
        return weapon->type == "Melee" || (damage > 0 && damage <= strongest);
    });
    const auto best = std::ranges::max_element(
        weapons, {}, [](const Weapon* weapon) { return std::pair(DamageASecond(*weapon), weapon->cost); });
    return best == weapons.end() ? nullptr : *best;
}

bool Buy(const Weapon& weapon) {
    AppSettings& settings = *AppSettings::instance;
    if (!IsLocked(weapon) || settings.totalMinerals < weapon.cost)
        return false;
    settings.UnlockWeapon(weapon.id);
    *PersonalInventoryController::weaponToTry = weapon.id;
    // Charged before the total is saved and the event raised, so that listeners read what is left.
    settings.totalMinerals -= weapon.cost;
    Saved::Write(AppSettings::totalMineralsPrefKey, settings.totalMinerals);
    settings.OnMineralsUpdate.Raise();
    return true;
}

void Assign(SlotPositions slot, const Weapon& weapon) {
    if (IsLocked(weapon) || At(slot) == &weapon)
        return;
    // Emptying the slot first keeps it to one entry. Other slots aren't touched, so the same
    // weapon can be carried in two of them.
    TakeOut(slot);
    Entries().push_back({weapon.id, slot});
    SaveAndWear();
}

void Clear(SlotPositions slot) {
    TakeOut(slot);
    SaveAndWear();
}

}  // namespace Loadout
