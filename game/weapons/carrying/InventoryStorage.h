#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"

class VRInteractableItem;

/// Lets the `ItemSlot` beside it take further items of one kind, which it puts out of sight.
class InventoryStorage : public Component {
public:
    static void Describe(ClassOf<InventoryStorage>& it);

    /// The template of that kind.
    Ref<SceneObject> prefab;
    bool infinte = false;
    int storageCapacity = 0;
    int initialStoredItems = 0;

    int storedItems = 0;

    /// Puts a shared copy of the template into the slot, and stocks up.
    void InitSlot();
    bool TryAddItem(VRInteractableItem& item);

private:
    void OnFirstFrame() override;

    std::string acceptedItemId;
    std::vector<Ref<SceneObject>> putAway;
};
