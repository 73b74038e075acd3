/*
 * Keeps an ItemSlot supplied from a stock. The slot's removeItemEvent leads, after a pause, to
 * ShowNext, which brings up an item that was put away earlier or creates a new one. In the other
 * direction, the slot calls TryAddItem when something is added while it is filled, and the item is
 * hidden in putAway. Stocking is left to the owning peer.
 */
#include "game/weapons/carrying/InventoryStorage.h"

#include "engine/log/Log.h"
#include "engine/network/Network.h"
#include "game/interaction/VRInteractableItem.h"
#include "game/interaction/VRInteractor.h"
#include "game/weapons/AskPlayer.h"
#include "game/weapons/carrying/ItemSlot.h"
#include "game/weapons/carrying/WeaponNetManager.h"

void InventoryStorage::Describe(ClassOf<InventoryStorage>& it) {
    it.Field("prefab", &InventoryStorage::prefab);
    it.Field("infinte", &InventoryStorage::infinte);
    it.Field("storageCapacity", &InventoryStorage::storageCapacity);
    it.Field("initialStoredItems", &InventoryStorage::initialStoredItems);
    it.Method("InitSlot", &InventoryStorage::InitSlot);
}

void InventoryStorage::OnFirstFrame() {
    const Ref<ItemSlot> slot = object.Get<ItemSlot>();
    // Each of these checks ends the setup with a log entry, so a stock with a wrong template puts
    // nothing into its slot.
    if (!slot)
        return LogError("Inventory Storage requires an item slot: " + object.Name());
    const Ref<VRInteractableItem> item = prefab ? prefab->GetBelow<VRInteractableItem>() : nullptr;
    if (!item)
        return LogError("No VRInteractbleItem on prefab object: " + object.Name());
    if (!slot->GetSlotPosition(*item))
        return LogError("Prefab in Inventory Storage doesn't have an inventory slot accepted id: " +
                        object.Name());
    // Set before the ownership check, so that the other peers know the accepted kind too.
    acceptedItemId = item->itemId;
    if (!IsMine())
        return;
    slot->removeItemEvent.Add(*this, [this] {
        // The hand that takes it is still in the way.
        constexpr float UntilTheNext = 0.6f;
        Delay(UntilTheNext, &InventoryStorage::ShowNext);
    });
    InitSlot();
}

void InventoryStorage::InitSlot() {
    // The item shown at first is not taken off the count: with initialStoredItems at 3, the slot
    // can give out four.
    storedItems = initialStoredItems;
    PutIntoSlot(network->Create(prefab->Name(), Vector3::Zero, Quaternion::Identity));
}

void InventoryStorage::ShowNext() {
    // Something else may have been put into the slot during the delay. Adding to a filled slot
    // would send the item back through TryAddItem.
    if (object.Get<ItemSlot>()->hasItem() || (!infinte && storedItems == 0))
        return;
    if (!infinte)
        --storedItems;
    // Items destroyed while they were put away leave null references, which must go before back()
    // is used.
    std::erase_if(putAway, [](const Ref<SceneObject>& thing) { return !thing; });
    if (putAway.empty())
        return PutIntoSlot(network->Create(prefab->Name(), Vector3::Zero, Quaternion::Identity));
    // The last one put away comes up first, and has to be made active again because TryAddItem hid
    // it.
    const Ref<SceneObject> last = putAway.back();
    putAway.pop_back();
    last->SetActive(true);
    PutIntoSlot(last);
}

void InventoryStorage::PutIntoSlot(Ref<SceneObject> thing) {
    object.Get<ItemSlot>()->AddItemToSlot(thing->GetBelow<VRInteractableItem>());
    const Ref<WeaponNetManager> weapon = thing->Get<WeaponNetManager>();
    if (!weapon)
        return;
    // Things without a WeaponNetManager are done at this point; the rest is about how weapons are
    // shown to others.
    weapon->SetWeaponStored(true);
    // Who wears no weapons hides those on the body, but not what stands about.
    const Ref<VRInteractor> hand = AskPlayer::Hand(false);
    if (!hand || hand->object.Root() != object.Root())
        weapon->SetWeaponVisbilityNetwork(true);
}

bool InventoryStorage::TryAddItem(VRInteractableItem& item) {
    // The item in the slot does not count toward the capacity: with room for 5 and storedItems at
    // 5, a sixth is already on show and the next is refused.
    const bool isFull = !infinte && storedItems >= storageCapacity;
    // Looking through putAway keeps the same object from being counted twice.
    if (item.itemId != acceptedItemId || isFull || std::ranges::count(putAway, item.item) > 0)
        return false;
    if (!infinte)
        ++storedItems;
    // Others still see it where the hand let go of it.
    if (const Ref<WeaponNetManager> weapon = item.item->Get<WeaponNetManager>())
        weapon->SetWeaponStored(true);
    item.item->SetActive(false);
    putAway.push_back(item.item);
    return true;
}
