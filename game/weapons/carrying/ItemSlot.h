#pragma once

#include <string>
#include <vector>

#include "engine/objects/Event.h"
#include "engine/objects/SceneObject.h"
#include "engine/sound/Sound.h"
#include "game/interaction/items/HoverLook.h"

class Collider;
class Text;
class VRInteractableItem;

/// A place on the body, or anywhere, that holds one item. It notices by itself when that is taken away. Only
/// its owner's copy works; others learn of weapons from `WeaponNetManager`.
class ItemSlot : public Component, public HoverLook {
public:
    static void Describe(ClassOf<ItemSlot>& it);

    /// How it holds some kinds of item.
    struct SlotPosition {
        /// Weapons of the catalogue go by their size, other items by their id.
        int acceptedWeaponSize = 0;
        std::vector<std::string> acceptedIds;
        /// The slot's own object unless set.
        Ref<SceneObject> parentTarget;
        Vector3 localPosition;
        Quaternion localRotation;
        /// How near an item has to be to count as over it, and a hand to take it out.
        float distance = 0.2f;
        std::vector<Ref<Collider>> triggerColliders;

        static void Describe(ClassOf<SlotPosition>& it);
    };

    // ---- Set by the template
    std::vector<SlotPosition> slotPositions;
    Sound addItemSound, removeItemSound, enterHover, exitHover;
    /// While it has room, it takes a weapon without a place of its own that is let go over it.
    bool autoStoreWeapons = false;
    /// Shown while a hand is near, with the sign and the name of what is in it.
    Ref<SceneObject> slotIndicator;
    Ref<Text> slotIndicatorUI;
    Event<> addItemEvent, removeItemEvent, enterHoverEvent, exitHoverEvent;

    /// None while it is empty.
    Ref<VRInteractableItem> currentItem() const;
    bool hasItem() const { return bool(currentItem()); }

    /// Nothing happens to an item that is held, sits on a gun or is not accepted. The caller sees to it that
    /// the slot is empty, unless an `InventoryStorage` stands beside it.
    void AddItemToSlot(Ref<VRInteractableItem> item);
    /// Only forgets it: the item stays where and as it is.
    void RemoveItemFromSlot();
    /// The first that accepts the item, or null.
    const SlotPosition* GetSlotPosition(const VRInteractableItem& item) const;
    bool WithinDistance(const VRInteractableItem& item) const;

private:
    void OnFirstFrame() override;
    void OnFrame() override;

    Ref<SceneObject> ParentFor(const SlotPosition& place) const;
    void OnDrop(const ValueList& values);
    void CheckHands();
    void SetHover(bool on);
    void ShowName() const;
    void Play(const Sound& sound) const;

    bool slotIsMine = false;
    bool isFilled = false;
    Ref<VRInteractableItem> stored;
    Ref<SceneObject> storedBelow;
    /// It is still in the hand when its drop is announced.
    Ref<VRInteractableItem> justDropped;
    bool hovering = false;
    float slotHoverCounter = 0;
};
