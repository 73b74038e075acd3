#pragma once

#include "engine/objects/SceneObject.h"

/// Keeps the canvas on its object in view: over the window on a flat screen, before the eyes in a headset.
/// There it comes nearer where a wall does, so that nobody reads through that.
class HeadDisplay : public Component {
public:
    static void Describe(ClassOf<HeadDisplay>& it);

    /// The canvas's own size is that for headsets.
    Vector2 flatSize;
    /// In metres; up to `RoomAhead::Farthest`.
    float distance = 2;

private:
    void OnCreated() override;
    void OnLateFrame() override;

    Vector2 headsetSize;
    Vector3 scale;
    /// Where it hangs, as a share of its distance.
    float nearness = 1;
};
