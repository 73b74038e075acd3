#pragma once

#include "engine/objects/SceneObject.h"

/// A part of a controller's model that is still seen while the hand holds something. Kept for signs on
/// controllers.
class DontHide : public Component {
public:
    static void Describe(ClassOf<DontHide>&) {}
};
