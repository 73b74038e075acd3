#pragma once

#include "engine/objects/Component.h"

/// The menu's first page. It shows what can be built, or why nothing can.
class ContextualUIInventory : public Component {
public:
    static void Describe(ClassOf<ContextualUIInventory>& it);

    // Set by the template.
    Ref<SceneObject> structuresEnabledPanel, structuresDisabledPanel;
    /// Asks the player to take the multitool.
    Ref<SceneObject> warningMultitool;

    void OnPanelEnabled();
    /// Once the cards show, they stay until `DisableStructures`.
    void EnableMultitool(bool isEnabled);
    void DisableStructures();

    /// Puts the multitool into the main hand.
    void SelectMaterializer();

    void StartGame();
};
