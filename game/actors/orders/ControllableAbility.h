#pragma once

#include <string>

#include "engine/objects/SceneObject.h"

/// The special ability of a unit, which the menu switches on and off.
class ControllableAbility : public Component {
public:
    static void Describe(ClassOf<ControllableAbility>& it) {
        it.Field("AbilityName", &ControllableAbility::AbilityName);
        it.Field("AbilityOn", &ControllableAbility::AbilityOn);
    }

    std::string AbilityName;
    bool AbilityOn = false;

    /// Called on one peer; an ability tells the others itself.
    virtual void UseAbility() {}
};
