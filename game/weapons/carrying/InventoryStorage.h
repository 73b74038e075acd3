#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"

class VRInteractableItem;

/// A stock of one kind of item for the `ItemSlot` beside it. Further ones go out of sight, and when the one
/// in the slot is taken, the next comes up. Kept for levels with stocks to take from.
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

    void ShowNext();
    void PutIntoSlot(Ref<SceneObject> thing);

    std::string acceptedItemId;
    std::vector<Ref<SceneObject>> putAway;
};
