#pragma once

#include <string>

#include "engine/objects/SceneObject.h"
#include "game/interaction/AskRig.h"

/// Opens the weapon selector when an action of its hand is let go.
class VRContextualMenu : public Component {
public:
    static void Describe(ClassOf<VRContextualMenu>& it) {
        it.Field("actionName", &VRContextualMenu::actionName);
        it.Method("InputReceived", &VRContextualMenu::InputReceived);
    }

    std::string actionName = "OPEN_MENU";

    void InputReceived(const std::string& action) {
        if (action == actionName + "Released")
            AskRig::OpenWeaponSelector(object);
    }
};
