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
    /// Below that, what rises above the player's horizon. Low over a far target, it would seem to lie on the
    /// ground or the walls in between; over one on a hill, it would hide behind the displays on top. May be
    /// none.
    Ref<SceneObject> panel;
    bool hasScaleClamp = false;
    float scaleClamp = 0;
    /// May be none.
    Ref<Text> distanceText;
    std::string distanceUnit = " m";

private:
    void OnLateFrame() override;

    Vector3 PlaceInSky() const;
};
