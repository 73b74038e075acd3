#pragma once

#include "engine/objects/SceneObject.h"
#include "game/player/ZelvorPlayerController.h"

/// Leads the action "TACTICAL" of its hand to the hand menu.
class UIWeaponSelectorTrigger : public Component {
public:
    static void Describe(ClassOf<UIWeaponSelectorTrigger>& it) {
        it.Method("InputReceived", &UIWeaponSelectorTrigger::InputReceived);
    }

    void InputReceived(const std::string& action) {
        // Without a character there is nothing to command.
        if (const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance;
            action == "TACTICAL" && rig->myCharacter)
            rig->RightThumbClicked();
    }
};
