#pragma once

#include <string>

#include "engine/objects/SceneObject.h"

/// Tells the avatar's hand how hard the rig's hand on its object squeezes grip and trigger. What it holds
/// without asking for a pose, it closes around.
class HandController : public Component {
public:
    static void Describe(ClassOf<HandController>& it);

    /// Gives an empty hand that pose, for resting on what the other one holds. No name takes it off again.
    void Steady(const std::string& poseName);

private:
    void OnFrame() override;

    std::string steadying;
};
