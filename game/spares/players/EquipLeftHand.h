#pragma once

#include <string>

#include "engine/objects/SceneObject.h"
#include "game/interaction/AskRig.h"

/// Lets the trigger of its hand press what the right hand's pointer rests on. Kept for rigs whose left hand
/// has no pointer.
class EquipLeftHand : public Component {
public:
    static void Describe(ClassOf<EquipLeftHand>& it) {
        it.Method("InputReceived", &EquipLeftHand::InputReceived);
    }

    void InputReceived(const std::string& action) {
        if (action == "ACTION")
            AskRig::TellRightPointer(action);
    }
};
