#pragma once

#include <string>

#include "engine/objects/Component.h"

class Text;
class VRInteractableItem;
class VRInteractor;

/// The menu's first page. It shows what can be built, or why nothing can, and the weapons on the body.
class ContextualUIInventory : public Component {
public:
    static void Describe(ClassOf<ContextualUIInventory>& it);

    // Set by the template.
    Ref<SceneObject> structuresEnabledPanel, structuresDisabledPanel;
    /// Asks the player to take the multitool.
    Ref<SceneObject> warningMultitool;
    /// The row of weapons; absent from above, where the player has no hands.
    Ref<SceneObject> slots;
    /// Says which hand the next weapon goes to. A flat screen has but one.
    Ref<Text> handButton;

    void OnPanelEnabled();
    /// Once the cards show, they stay until `DisableStructures`.
    void EnableMultitool(bool isEnabled);
    void DisableStructures();

    /// Puts the multitool into the main hand.
    void SelectMaterializer();

    /// Weapons go to the main hand, until the player has them go to the other one.
    void ChangeHand();
    /// Into the chosen hand, and closes the menu. What the hand held goes back on the body. None changes
    /// nothing.
    void SelectInventoryItem(Ref<VRInteractableItem> weapon);
    /// Both are keys of texts, and stand where else the card under the pointer is described.
    void Explain(const std::string& name, const std::string& text);

    void StartGame();

private:
    Ref<VRInteractor> ChosenHand() const;
    void ShowHand() const;

    bool takesOtherHand = false;
};
