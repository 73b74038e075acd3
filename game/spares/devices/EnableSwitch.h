#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"

/// Names objects for others to switch. Kept for scenes that come with scripts of their own.
class EnableSwitch : public Component {
public:
    static void Describe(ClassOf<EnableSwitch>& it);

    std::vector<Ref<SceneObject>> SwitchTargets;
};
