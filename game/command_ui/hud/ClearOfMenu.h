#pragma once

#include "engine/objects/SceneObject.h"

class Box;
class Canvas;

/// On words before the eyes of a headset's player: lifts them over the hand menu, which would hide them just
/// when they say what to do with it.
class ClearOfMenu : public Component {
public:
    static void Describe(ClassOf<ClearOfMenu>& it);

    /// What has its place above these words, and goes up with them.
    Ref<Box> above;

private:
    void OnLateFrame() override;
    /// In units of the canvas, from their usual place.
    float LiftWanted(const Canvas& view) const;

    float lift = 0;
};
