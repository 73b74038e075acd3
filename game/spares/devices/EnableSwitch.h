#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"

/// Names objects that are switched together. Kept for scenes that come with scripts of their own.
class EnableSwitch : public Component {
public:
    static void Describe(ClassOf<EnableSwitch>& it);

    std::vector<Ref<SceneObject>> SwitchTargets;

    /// Shows those that are hidden, and hides the others.
    void Switch();
};
