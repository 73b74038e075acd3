/*
 * Turns the loadout, a list of weapon ids and positions, into networked weapons in the slots on
 * the player's body, and brings them back there after a drop. Build makes them one by one through
 * ReFillItem, which writes the new weapon's itemUID into its loadout entry; GetWeaponItemSlot
 * later finds the way home by that id. A drop starts RestoreWeapon, or ReplaceGrenade for a live
 * grenade, and both lead to Store. Lending and resetting destroy the old weapons first and then
 * build, because DestroyWeapons recognises some of them only by the loadout still in force.
 */
#include "game/player/PersonalInventoryController.h"

#include "engine/network/Network.h"
#include "engine/objects/Find.h"
#include "engine/time/Routine.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/foundation/PlaceRules.h"
#include "game/foundation/platform/PlayerGear.h"
#include "game/foundation/settings/Saved.h"
#include "game/foundation/tables/WeaponsConfiguration.h"
#include "game/foundation/utilities/FindIn.h"
#include "game/interaction/VRInteractableItem.h"
#include "game/match/GameControllerBase.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/avatar/AvatarNetworkSync.h"
#include "game/weapons/ammunition/VisualAmmo.h"
#include "game/weapons/carrying/ItemSlot.h"
#include "game/weapons/carrying/WeaponNetManager.h"
#include "game/weapons/explosives/VRGrenade.h"
#include "game/weapons/melee/ThrowableAxe.h"

namespace {

/// So that no frame has to bear a whole loadout.
constexpr float SecondsBetweenWeapons = 0.1f;
/// In the preferences: the id of the weapon that the player drew last.
constexpr const char* LastDrawnKey = "lastDrawnWeapon";

// Gives a reference and no copy, so an itemUID written through it lands in whichever list is in
// force: the lent one, or the settings' own while nothing is lent.
std::vector<InventoryMap>& Loadout() {
    std::vector<InventoryMap>& lent = *PersonalInventoryController::lentLoadout;
    return lent.empty() ? AppSettings::instance->initialLoadout : lent;
}

// Where no match is running there is no controller to ask, and everything is allowed.
bool IsAllowedInMatch(const std::string& itemId) {
    return !GameControllerBase::instance || GameControllerBase::instance->IsWeaponAllowed(itemId);
}

bool IsLiveGrenade(const VRInteractableItem& item) {
    const Ref<VRGrenade> grenade = item.object.Get<VRGrenade>();
    return grenade && grenade->ringDetached;
}

}  // namespace

void PersonalInventoryController::SlotMap::Describe(ClassOf<SlotMap>& it) {
    it.Field("position", &SlotMap::position);
    it.Field("slot", &SlotMap::slot);
}

void PersonalInventoryController::Describe(ClassOf<PersonalInventoryController>& it) {
    it.RunsAfter<AvatarNetworkSync>();
    it.Field("inventorySlots", &PersonalInventoryController::inventorySlots);
    it.Field("magazineSlot", &PersonalInventoryController::magazineSlot);
    it.Method("RemoveLastInventoryItem", &PersonalInventoryController::RemoveLastInventoryItem);
}

void PersonalInventoryController::OnLateFrame() {
    const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance;
    // Characters other than the rig's own keep their slots where they are, and so does a giant's
    // body.
    if (!rig || rig->inventoryController.Get() != this || rig->IsGiant())
        return;
    // By the line of the ears, which stays level when the player looks down at its belt.
    const Transform& eyes = rig->centerEyeAnchor->transform;
    // The product with Up has no height of its own, so the slots turn about the vertical only.
    transform.SetPlace(eyes.Position(), Quaternion::Look(Cross(eyes.Right(), Vector3::Up)));
}

// ---- Filling

void PersonalInventoryController::InitInventory() {
    // A build that is still waiting between two weapons would otherwise go on beside the new one.
    building.Stop();
    building = Start(Build());
}

// Waits after each entry, also after a forbidden one. Four entries take 0.4 seconds, and the first
// weapon is drawn 0.2 seconds later.
Routine PersonalInventoryController::Build() {
    // The loadout may be edited meanwhile.
    for (const InventoryMap& entry : std::vector(Loadout())) {
        // The loop walks a copy, but ReFillItem writes the itemUID into the real loadout, which it
        // looks up again by position.
        if (IsAllowedInMatch(entry.itemId))
            ReFillItem(entry.itemId, entry.position);
        co_await Seconds(SecondsBetweenWeapons);
    }
    // Comes after the last weapon, since it reaches only guns that already exist.
    FitReloading();
    co_await Seconds(0.2f);
    DrawFirstWeapon();
}

// Does nothing for an unknown id, a position without a slot or a slot that is taken, so calling it
// twice makes no second weapon.
void PersonalInventoryController::ReFillItem(const std::string& itemId, SlotPositions position) {
    const WeaponsConfiguration::WeaponData* weapon = AppSettings::instance->weaponConfig.FindById(itemId);
    const Ref<ItemSlot> slot = GetSlot(position);
    if (!weapon || !slot || slot->hasItem())
        return;
    const Ref<SceneObject> made = network->Create(weapon->prefab, slot->transform.Position(), Quaternion());
    // The item may sit below the prefab's top object, and may be inactive there. Without one there
    // is nothing to store.
    const Ref<VRInteractableItem> item =
        made ? made->GetBelow<VRInteractableItem>(Inactive::Include) : nullptr;
    if (!item)
        return;
    // From here on the slot belongs to the new weapon. One that was made earlier for the same
    // entry is no longer found by GetWeaponItemSlot, even if it still lies about.
    for (InventoryMap& entry : Loadout())
        if (entry.position == position)
            entry.itemUID = item->itemUID;
    if (item->itemId == "Multi")
        multiToolRef = item;
    if (const Ref<WeaponNetManager> manager = made->Get<WeaponNetManager>())
        manager->initialInventory = true;
    ReturnWhenDropped(*item);
    Store(*item, *slot);
}

// Tries in turn the weapon just bought, the one drawn last, the one at the main hand's hip and,
// for those who cannot reach, whatever else is stored but the multitool. The first two are passed
// over while weapons are lent.
void PersonalInventoryController::DrawFirstWeapon() const {
    ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    const AppSettings& settings = *AppSettings::instance;
    const bool cannotReach = settings.FPSMode && PlaceRules::Here().hasMatch;
    if (PlaceRules::Here().handsAreFree || rig.MainHand()->heldItem || rig.isOnVehicle || rig.IsDead())
        return;
    if (!settings.preloadWeapon && !cannotReach)
        return;
    // The wish is taken out as it is read, so it decides one draw and no later one.
    if (cannotReach && lentLoadout->empty())
        if (const Ref<VRInteractableItem> bought = TryGetGun(std::exchange(*weaponToTry, "")))
            return rig.SelectInventoryItem(bought);
    // Read before the rig draws anything, so that it can be put back below whatever that draw has
    // noted.
    std::string lastDrawn;
    Saved::Read(LastDrawnKey, lastDrawn);
    Ref<VRInteractableItem> first = cannotReach && lentLoadout->empty() ? TryGetGun(lastDrawn) : nullptr;
    if (!first)
        first = TryGetItem(rig.MainHand() == rig.LeftHand ? SlotPositions::LeftBottom
                                                          : SlotPositions::RightBottom);
    // Keeps the first match in slot order, since a found item stops the test from passing again.
    for (const Ref<VRInteractableItem>& item : GetInventoryItems())
        if (!first && cannotReach && item != multiToolRef)
            first = item;
    rig.SelectInventoryItem(first);
    // Where that one is forbidden, another takes its place for this match only.
    if (!lastDrawn.empty())
        Saved::Write(LastDrawnKey, lastDrawn);
}

// Looks through the slots only; a gun in a hand isn't found.
Ref<VRInteractableItem> PersonalInventoryController::TryGetGun(const std::string& itemId) const {
    for (const Ref<VRInteractableItem>& item : GetInventoryItems())
        if (item->itemId == itemId && IsOwnGun(*item))
            return item;
    return {};
}

// False for everything while weapons are lent, so a lesson's gun doesn't replace the one that the
// player is remembered by.
bool PersonalInventoryController::IsOwnGun(const VRInteractableItem& item) const {
    return lentLoadout->empty() && &item != multiToolRef.Get() && !item.object.Get<VRGrenade>() &&
           GetWeaponItemSlot(item.itemUID);
}

// Saves the itemId and not the itemUID, because ReFillItem notes another itemUID for each weapon
// it makes, while the itemId still finds the same kind in a later match.
void PersonalInventoryController::NoteDrawn(const VRInteractableItem& item) const {
    if (IsOwnGun(item))
        Saved::Write(LastDrawnKey, item.itemId);
}

// ---- Slots

Ref<ItemSlot> PersonalInventoryController::GetSlot(SlotPositions position) const {
    // Null for a position that the template gives no slot, so callers have to test for it.
    const SlotMap* found = FindIn(inventorySlots, &SlotMap::position, position);
    return found ? found->slot : nullptr;
}

// Null when the id is in no entry of the loadout in force, and also when the entry's position has
// no slot.
Ref<ItemSlot> PersonalInventoryController::GetWeaponItemSlot(const std::string& weaponUID) const {
    const InventoryMap* entry = FindIn(Loadout(), &InventoryMap::itemUID, weaponUID);
    return entry ? GetSlot(entry->position) : nullptr;
}

// An entry reserves its slot even while its weapon is out. If the gun of RightBottom is in a hand,
// that slot has no item, yet it is passed over here.
SlotPositions PersonalInventoryController::GetEmptyPosition(const Slots& slotsToDiscard) const {
    for (const auto& [position, slot] : inventorySlots)
        if (!slot->hasItem() && !Contains(slotsToDiscard, slot) &&
            !FindIn(Loadout(), &InventoryMap::position, position))
            return position;
    return SlotPositions::Empty;
}

Ref<ItemSlot> PersonalInventoryController::GetEmptySlot(const Slots& slotsToDiscard) const {
    return GetSlot(GetEmptyPosition(slotsToDiscard));
}

// An item that is already stored counts as a success. Otherwise its own slot comes first; if that
// is taken or there is none, a free slot that no entry has is used.
bool PersonalInventoryController::TryStoreItem(Ref<VRInteractableItem> item) {
    if (!item)
        return false;
    if (Contains(GetInventoryItems(), item))
        return true;
    const Ref<ItemSlot> own = GetWeaponItemSlot(item->itemUID);
    const Ref<ItemSlot> slot = own && !own->hasItem() ? own : GetEmptySlot();
    return slot && Store(*item, *slot);
}

// Each reason to refuse is tested before the hand lets go, so a refused item stays in the hand.
bool PersonalInventoryController::Store(VRInteractableItem& item, ItemSlot& slot) {
    const Ref<ThrowableAxe> axe = item.object.Get<ThrowableAxe>();
    if (!slot.GetSlotPosition(item) || IsLiveGrenade(item) || (axe && axe->IsAway()))
        return false;
    // If this drop starts RestoreWeapon, that later finds the item in its slot, and TryStoreItem
    // leaves it there.
    if (item.heldBy)
        item.heldBy->Drop();
    slot.AddItemToSlot(item);
    // The slot may have declined, so what it holds now is read back before the item is changed any
    // further.
    if (slot.currentItem().Get() != &item)
        return false;
    // It may come from a giant's hand.
    item.item->transform.SetLocalScale(Vector3::One);
    // Things other than weapons may be stored too, and have no such manager.
    if (const Ref<WeaponNetManager> manager = item.item->Get<WeaponNetManager>())
        manager->SetWeaponStored(true);
    return true;
}

Ref<VRInteractableItem> PersonalInventoryController::TryGetItem(const std::string& itemUID) const {
    // Answers wherever the multitool is. A longer id that merely contains the word, such as
    // "Multi7", goes through the loop and finds the multitool only in a slot.
    if (itemUID == "Multi")
        return multiToolRef;
    for (const Ref<VRInteractableItem>& item : GetInventoryItems())
        if (item->itemUID == itemUID || (item == multiToolRef && itemUID.find("Multi") != std::string::npos))
            return item;
    return {};
}

Ref<VRInteractableItem> PersonalInventoryController::TryGetItem(SlotPositions position) const {
    const Ref<ItemSlot> slot = GetSlot(position);
    return slot ? slot->currentItem() : nullptr;
}

// In the order of inventorySlots. The list is a copy, so callers may empty slots while they walk
// through it.
std::vector<Ref<VRInteractableItem>> PersonalInventoryController::GetInventoryItems() const {
    std::vector<Ref<VRInteractableItem>> items;
    for (const SlotMap& place : inventorySlots)
        if (place.slot->hasItem())
            items.push_back(place.slot->currentItem());
    return items;
}

void PersonalInventoryController::ChangeWeaponVisiblity(bool showWeapons) {
    for (const Ref<VRInteractableItem>& item : GetInventoryItems())
        if (const Ref<WeaponNetManager> manager = item->item->Get<WeaponNetManager>())
            manager->SetWeaponVisbilityNetwork(showWeapons && !AppSettings::instance->FPSMode);
}

// ---- The gear

void PersonalInventoryController::FitToGear() {
    // Reloading and visibility are fitted in both directions; a weapon is put into the hand only
    // on the way to the flat screen.
    FitReloading();
    ChangeWeaponVisiblity(AppSettings::instance->GetShowInventoryWeapons());
    if (AppSettings::instance->FPSMode)
        DrawFirstWeapon();
}

void PersonalInventoryController::FitReloading() const {
    // The spare magazines show only if both hold: reloading is manual and the place allows
    // weapons.
    if (magazineSlot)
        magazineSlot->SetActive(playerGear->Uses(&AppSettings::preferredReloadMethod) ==
                                    AppSettings::PreferredReloadMethod::Manual &&
                                PlaceRules::Here().allowsWeapons);
    // Reaches each gun in the scene, inactive ones included, and not just those on this body.
    for (const Ref<VisualAmmo>& gun : FindAll<VisualAmmo>(Inactive::Include))
        gun->FitReloading();
}

// ---- Coming back

void PersonalInventoryController::ReturnWhenDropped(VRInteractableItem& weapon) {
    // The listener keeps a Ref, because it is called long after the reference passed in here has
    // ended. An inactive body starts no routine.
    weapon.dropEvent.Add(*this, [this, dropped = Ref<VRInteractableItem>(weapon)] {
        if (object.IsActive())
            Start(IsLiveGrenade(*dropped) ? ReplaceGrenade(dropped->itemId, dropped->itemUID)
                                          : RestoreWeapon(dropped));
    });
}

Routine PersonalInventoryController::RestoreWeapon(Ref<VRInteractableItem> weapon) {
    // The tests come after the wait, since the weapon may have been picked up again or have passed
    // to another player meanwhile. If two drops leave two waits running, the second finds it
    // stored and changes nothing.
    co_await Seconds(playerGear->Uses(&AppSettings::weaponRestoreTime));
    if (weapon && !weapon->heldBy && weapon->IsMine())
        TryStoreItem(weapon);
}

// The entry is still known by the thrown grenade's itemUID; ReFillItem then gives it the new
// one's. A grenade outside the loadout is replaced in a free slot, if there is one.
Routine PersonalInventoryController::ReplaceGrenade(std::string itemId, std::string itemUID) {
    const InventoryMap* entry = FindIn(Loadout(), &InventoryMap::itemUID, itemUID);
    const SlotPositions position = entry ? entry->position : GetEmptyPosition();
    ReFillItem(itemId, position);
    // Nobody at a flat screen wants to stand there empty-handed.
    co_await Seconds(0.4f);
    // By now the player may have drawn something else or have died, and is then left alone.
    if (ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
        AppSettings::instance->FPSMode && !rig.MainHand()->heldItem && !rig.IsDead())
        rig.SelectInventoryItem(position);
}

// ---- Emptying

void PersonalInventoryController::ResetInventory() {
    DestroyWeapons([](const VRInteractableItem&) { return true; });
    InitInventory();
}

void PersonalInventoryController::Lend(std::vector<InventoryMap> weapons) {
    // Has to come before the new list is set. Weapons that lie on their way back are recognised
    // through the loadout, and under the new one they would be left behind. An empty list returns
    // the player to the own loadout.
    DestroyWeapons([](const VRInteractableItem&) { return true; });
    *lentLoadout = std::move(weapons);
    InitInventory();
}

void PersonalInventoryController::RefreshInventory() {
    // Leaves the slots of what it destroys empty; nothing is built anew here.
    DestroyWeapons([](const VRInteractableItem& weapon) { return !IsAllowedInMatch(weapon.itemId); });
}

void PersonalInventoryController::DestroyWeapons(
    const std::function<bool(const VRInteractableItem&)>& isDoomed) {
    // Also those of the loadout that lie somewhere on their way back.
    for (const Ref<WeaponNetManager>& weapon : FindAll<WeaponNetManager>(Inactive::Include)) {
        // Destroying one weapon may take others in the list with it, and those of other players
        // aren't this body's to destroy.
        if (!weapon || !weapon->IsMine())
            continue;
        const Ref<VRInteractableItem> item = weapon->item;
        // Three ways to belong here: in the hand of a player's rig, in a slot, or named by the
        // loadout wherever it lies. Other weapons on the ground are spared.
        const bool isCarried = (item->heldBy && item->heldBy->object.GetAbove<ZelvorPlayerController>()) ||
                               Contains(GetInventoryItems(), item) || GetWeaponItemSlot(item->itemUID);
        if (isCarried && isDoomed(*item))
            weapon->DestroyWeapon();
    }
}

bool PersonalInventoryController::RemoveLastInventoryItem() {
    // Goes by the order of the slots and not by when a thing was stored. Weapons of the loadout
    // are passed over.
    for (const SlotMap& place : inventorySlots)
        if (place.slot->hasItem() && !GetWeaponItemSlot(place.slot->currentItem()->itemUID)) {
            place.slot->RemoveItemFromSlot();
            return true;
        }
    return false;
}
