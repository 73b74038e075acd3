#pragma once

#include "engine/objects/SceneObject.h"

class Box;

/// Keeps the canvas on its object in view: over the window on a flat screen, before the eyes in a headset.
class HeadDisplay : public Component {
public:
    static void Describe(ClassOf<HeadDisplay>& it);

    /// The canvas's own size is that for headsets.
    Vector2 flatSize;
    /// In metres.
    float distance = 2;
    /// Something at the bottom, where on a flat screen the gun is. There it is so far from the top instead.
    Ref<Box> lifted;
    float liftedTo = 0;

private:
    void OnCreated() override;
    void OnLateFrame() override;

    Vector2 headsetSize;
    float headsetMargin = 0;
};
