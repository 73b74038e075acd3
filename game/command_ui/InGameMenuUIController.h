#pragma once

#include "engine/objects/SceneObject.h"

/// The menu that stands in a level until the match begins. Its forward axis points to where players gather.
class InGameMenuUIController : public Component {
public:
    static void Describe(ClassOf<InGameMenuUIController>&) {}
};
