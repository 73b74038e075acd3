#pragma once

#include "engine/objects/Component.h"
#include "engine/scenery/TextureAsset.h"

/// An opening into a place that isn't there: one looks along its forward axis into a picture of that place,
/// which has ground and depth as eyes move. The object stands upright on the ground, in the middle of the
/// opening.
class Vista : public Component {
public:
    static void Describe(ClassOf<Vista>& it);

    /// Square, and 90 degrees wide.
    TextureAsset picture;
    /// How far before the opening it was taken, and how high above the ground.
    float distance = 2, height = 1.7f;
    /// How wide, high and deep the room is behind the opening, which is in the middle of its front.
    Vector3 room{40, 12, 14};
    /// Of the opening.
    Vector2 size{3, 3};
    float brightness = 1;
};
