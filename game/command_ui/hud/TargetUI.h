#pragma once

#include <string>

#include "engine/objects/SceneObject.h"

class Text;

/// A marker in the world that faces the player and looks equally large from everywhere.
class TargetUI : public Component {
public:
    static void Describe(ClassOf<TargetUI>& it);

    /// Its scale becomes twice its distance, or `scaleClamp` at most.
    Ref<SceneObject> uiRoot;
    bool hasScaleClamp = false;
    float scaleClamp = 0;
    /// May be none.
    Ref<Text> distanceText;
    std::string distanceUnit = " m";

private:
    void OnLateFrame() override;
};
