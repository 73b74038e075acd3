#pragma once

#include <string>

#include "engine/objects/Component.h"

class VRInteractableItem;

/// The menu's first page. It shows what can be built, or why nothing can, and puts items into hands.
class ContextualUIInventory : public Component {
public:
    static void Describe(ClassOf<ContextualUIInventory>& it);

    enum class SelectedHand { Right, Left };

    // Set by the template.
    Ref<SceneObject> structuresEnabledPanel, structuresDisabledPanel;
    /// Asks the player to take the multitool.
    Ref<SceneObject> warningMultitool;

    /// Where the next item goes.
    SelectedHand hand = SelectedHand::Right;

    void OnPanelEnabled();
    /// Once the cards show, they stay until `DisableStructures`.
    void EnableMultitool(bool isEnabled);
    void DisableStructures();

    void SelectLeftHand() { hand = SelectedHand::Left; }
    void SelectRightHand() { hand = SelectedHand::Right; }
    /// Hands over the stored item of this unique id, or else the weapon, and closes the menu. With neither
    /// nothing happens.
    void SelectInventoryItem(const std::string& itemId, Ref<VRInteractableItem> weapon = nullptr);
    /// Puts the multitool into the main hand.
    void SelectMaterializer();

    void StartGame();
};
