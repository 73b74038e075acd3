#pragma once

#include "engine/objects/SceneObject.h"
#include "game/foundation/settings/InventoryMap.h"

class Model;
class Text;
class VRInteractableItem;

/// One place of the weapon selector above it: a small model of a weapon, which a hand takes to get the real
/// one. A `VRInteractableItem` and a `HandApproach` stand beside it.
class UISlotItemSelectorController : public Component {
public:
    static void Describe(ClassOf<UISlotItemSelectorController>& it);

    /// The slot on the body that it stands for.
    SlotPositions position{};
    Ref<Model> icon;
    Ref<Text> textItem;
    /// Names the hand that holds the weapon.
    Ref<Text> equippedElement;
    Colour normalBackColor, equippedBackColor, emptyBackColor;

    /// None while it is empty.
    Ref<VRInteractableItem> weapon;

    void SetWeapon(Ref<VRInteractableItem> shown);

private:
    void OnCreated() override;

    void SelectWeapon();
};
