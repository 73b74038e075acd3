#pragma once

#include "engine/objects/SceneObject.h"

/// Marks the middle of a flat screen while the mouse aims: a crosshair, or on a panel a dot that doesn't
/// cover its words. At a mounted gun the dot alone says where the player looks.
class FPSHud : public Component {
public:
    static void Describe(ClassOf<FPSHud>& it);

    Ref<SceneObject> crosshair, dot;

private:
    void OnLateFrame() override;
};
