/*
 * Moves items between the player's hands and the inventory. A choice by UID, by slot or by
 * prevItem ends in the SelectInventoryItem that takes a Ref. That one empties the hand, lets it
 * pick up the new item by its own hover and pickup, and stores what the main hand held before.
 * Rewards go through the same call unless they float or only refill a copy that is already
 * carried. Store tells the player when a weapon finds no room.
 */
#include "game/player/rig/RigItems.h"

#include "engine/time/Routine.h"
#include "game/command_ui/hud/PlayerHUDController.h"
#include "game/command_ui/multitool/VRRemoteInteractor.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/interaction/AskRig.h"
#include "game/interaction/VRInteractableItem.h"
#include "game/interaction/VRInteractor.h"
#include "game/player/PersonalInventoryController.h"
#include "game/weapons/ammunition/VisualAmmo.h"
#include "game/weapons/carrying/WeaponNetManager.h"
#include "game/weapons/explosives/VRGrenade.h"
#include "game/weapons/melee/EnergyBlade.h"

namespace {

/// Unless the player has chosen something else by then.
Routine DrawAfterThrow(RigItems& rig, Ref<VRInteractableItem> weapon) {
    constexpr float SecondsOfAThrow = 0.4f;
    co_await Seconds(SecondsOfAThrow);
    if (!rig.MainHand()->heldItem && !rig.isOnVehicle)
        rig.SelectInventoryItem(weapon);
}

}  // namespace

void RigItems::SelectInventoryItem(Ref<VRInteractableItem> newItem) {
    if (!newItem || MainHand()->heldItem == newItem)
        return;
    ReleaseSecondGrips();
    // Kept before the drop, since Store needs it at the end.
    const Ref<VRInteractableItem> old = MainHand()->heldItem;
    MainHand()->Drop();
    // Whoever holds the new item lets go of it first, such as the other hand.
    if (newItem->heldBy)
        newItem->heldBy->Drop();

    // At a flat screen only the right hand aims.
    const Ref<VRInteractor> hand =
        newItem->itemId == "PlasmaBow" && !AppSettings::instance->FPSMode ? SecondaryHand() : MainHand();
    hand->Drop();
    hand->Hover(newItem);
    // It is handed over, whatever the hand is busy with.
    const bool couldAlwaysGrab = std::exchange(hand->alwaysCanGrab, true);
    // What is on the body counts as near also for who draws it by a key, and sounds so.
    const bool isCarried =
        inventoryController && std::ranges::count(inventoryController->GetInventoryItems(), newItem) > 0;
    // Both this flag and alwaysCanGrab are changed only for the one TryPickup and then put back,
    // so a return in between would leave them wrong. An item that already had its flag set keeps
    // it.
    const bool wasAlwaysNear = std::exchange(newItem->overwriteInteractionDistance,
                                             newItem->overwriteInteractionDistance || isCarried);
    hand->TryPickup();
    newItem->overwriteInteractionDistance = wasAlwaysNear;
    hand->alwaysCanGrab = couldAlwaysGrab;
    FitMultitool();

    if (inventoryController)
        inventoryController->NoteDrawn(*newItem);
    Store(old);
}

void RigItems::SelectInventoryItem(const std::string& itemUID) {
    if (inventoryController)
        SelectInventoryItem(inventoryController->TryGetItem(itemUID));
}

void RigItems::SelectInventoryItem(SlotPositions slotPosition) {
    if (inventoryController)
        SelectInventoryItem(inventoryController->TryGetItem(slotPosition));
}

bool RigItems::CanRestorePrevItem() const {
    return prevItem && prevItem->item->IsActive() && prevItem->CanInteract();
}

void RigItems::RestorePrevItem() {
    if (CanRestorePrevItem())
        SelectInventoryItem(prevItem);
}

void RigItems::PutAwayHeldItem() const {
    ReleaseSecondGrips();
    const Ref<VRInteractableItem> held = MainHand()->heldItem;
    MainHand()->Drop();
    Store(held);
}

void RigItems::Store(Ref<VRInteractableItem> item) const {
    // TryStoreItem does the storing right in this condition, so what follows is only for an item
    // that wasn't taken.
    if (!item || !inventoryController || inventoryController->TryStoreItem(item))
        return;
    // A live grenade and an axe on its way don't go there either, but are replaced or come back.
    const bool hasRoom =
        inventoryController->GetWeaponItemSlot(item->itemUID) || inventoryController->GetEmptySlot();
    if (HUD && !hasRoom && AskRig::IsWeapon(*item))
        HUD->ShowNoRoomForWeapon();
}

void RigItems::ReleaseSecondGrips() const {
    for (const Ref<VRInteractor>& hand : {LeftHand, RightHand})
        if (hand->heldItem && hand->heldItem->IsSecondGrip())
            hand->Drop();
}

void RigItems::LoadWeapons() const {
    std::vector<Ref<VRInteractableItem>> items{LeftHand->heldItem, RightHand->heldItem};
    if (inventoryController)
        std::ranges::copy(inventoryController->GetInventoryItems(), std::back_inserter(items));
    // An empty hand gives a null item here, which is passed over like one without VisualAmmo.
    for (const Ref<VRInteractableItem>& item : items)
        if (const Ref<VisualAmmo> ammo = item ? item->object.Get<VisualAmmo>() : nullptr;
            ammo && !ammo->hasReloadCooldown)
            ammo->AutoReload(true);
}

bool RigItems::HoldsMultitool() const {
    return MainHand()->heldItem && MainHand()->heldItem->itemId == "Multi";
}

bool RigItems::IsPlacing() const {
    const Ref<VRRemoteInteractor> tool = VRRemoteInteractor::Of(MainHand()->heldItem);
    return tool && tool->mode == VRRemoteInteractor::Mode::Create;
}

// Any mode but Edit counts, so this is also true whenever IsPlacing is.
bool RigItems::IsCommanding() const {
    const Ref<VRRemoteInteractor> tool = VRRemoteInteractor::Of(MainHand()->heldItem);
    return tool && tool->mode != VRRemoteInteractor::Mode::Edit;
}

void RigItems::FitMultitool() const {
    if (HoldsMultitool())
        MainHand()->heldItem->item->transform.SetLocalScale(Vector3::One);
}

void RigItems::DrawAgainAfter(VRInteractableItem& grenade) {
    // The former item is captured now and not when the grenade leaves, so this has to be called
    // before the grenade takes the main hand. A hand that was empty gives null, which
    // SelectInventoryItem ignores.
    grenade.dropEvent.Add(*this, [this, former = MainHand()->heldItem] {
        if (object.IsActive())
            Start(DrawAfterThrow(*this, former));
    });
}

void RigItems::AddWeaponReward(Ref<VRInteractableItem> newItem) {
    const Ref<WeaponNetManager> manager = newItem->item->Get<WeaponNetManager>();
    // On a vehicle or without an inventory the weapon isn't handed over; FloatWeapon runs on its
    // manager instead.
    if (isOnVehicle || !inventoryController) {
        manager->Start(manager->FloatWeapon());
        return;
    }
    // An AK9 isn't added to one already stored: the player's own is drawn and reloaded, and the
    // new one destroyed. With none stored, the new one goes on like other weapons.
    if (const Ref<VRInteractableItem> own = newItem->itemId == "AK9" ? StoredCopyOf(*newItem) : nullptr) {
        SelectInventoryItem(own);
        own->object.Get<VisualAmmo>()->AutoReload(false);
        return manager->DestroyWeapon();
    }
    // It is not replaced when it is thrown, so the inventory doesn't learn of it.
    if (newItem->object.Get<VRGrenade>()) {
        if (!AppSettings::instance->FPSMode)
            return manager->FloatTo(MainHand()->transform.Position());
        // This comes before the draw, as it notes what the main hand holds now.
        DrawAgainAfter(*newItem);
        return SelectInventoryItem(newItem);
    }
    if (newItem->itemId == "AK8")
        newItem->item->transform.SetPosition(MainHand()->transform.Position());
    // Asked before the draw, which may put the former item into the last empty slot.
    if (inventoryController->GetEmptySlot())
        inventoryController->ReturnWhenDropped(*newItem);
    SelectInventoryItem(newItem);
    if (const Ref<EnergyBlade> blade = newItem->object.Get<EnergyBlade>())
        blade->Light(EnergyBlade::BladeState::Sword);
}

// Compares itemId and not itemUID. Of several copies the last in the inventory's order is taken,
// and without one the result is null.
Ref<VRInteractableItem> RigItems::StoredCopyOf(const VRInteractableItem& item) const {
    Ref<VRInteractableItem> last;
    for (const Ref<VRInteractableItem>& stored : inventoryController->GetInventoryItems())
        if (stored->itemId == item.itemId)
            last = stored;
    return last;
}
