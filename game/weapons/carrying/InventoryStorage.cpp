#include "game/weapons/carrying/InventoryStorage.h"

#include "engine/log/Log.h"
#include "engine/network/Network.h"
#include "game/interaction/VRInteractableItem.h"
#include "game/weapons/carrying/ItemSlot.h"

void InventoryStorage::Describe(ClassOf<InventoryStorage>& it) {
    it.Field("prefab", &InventoryStorage::prefab);
    it.Field("infinte", &InventoryStorage::infinte);
    it.Field("storageCapacity", &InventoryStorage::storageCapacity);
    it.Field("initialStoredItems", &InventoryStorage::initialStoredItems);
    it.Method("InitSlot", &InventoryStorage::InitSlot);
}

void InventoryStorage::OnFirstFrame() {
    const Ref<ItemSlot> slot = object.Get<ItemSlot>();
    if (!slot)
        return LogError("Inventory Storage requires an item slot: " + object.Name());
    const Ref<VRInteractableItem> item = prefab ? prefab->GetBelow<VRInteractableItem>() : nullptr;
    if (!item)
        return LogError("No VRInteractbleItem on prefab object: " + object.Name());
    if (!slot->GetSlotPosition(*item))
        return LogError("Prefab in Inventory Storage doesn't have an inventory slot accepted id: " +
                        object.Name());
    acceptedItemId = item->itemId;
}

void InventoryStorage::InitSlot() {
    storedItems = initialStoredItems;
    if (!prefab)
        return;
    const Ref<SceneObject> copy = network->Create(prefab->Name(), Vector3::Zero, Quaternion::Identity);
    object.Get<ItemSlot>()->AddItemToSlot(copy->GetBelow<VRInteractableItem>());
}

bool InventoryStorage::TryAddItem(VRInteractableItem& item) {
    const bool isFull = !infinte && storedItems >= storageCapacity;
    if (item.itemId != acceptedItemId || isFull || std::ranges::count(putAway, item.item) > 0)
        return false;
    if (!infinte)
        ++storedItems;
    item.item->SetActive(false);
    putAway.push_back(item.item);
    return true;
}
