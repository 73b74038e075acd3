#pragma once

#include <memory>
#include <vector>

#include "engine/PerGame.h"
#include "engine/data/Image.h"
#include "engine/maths/Quaternion.h"

/// A flat picture in the player's room. The headset's own software draws it, so it keeps its place however
/// long the game takes for a frame.
struct StillPicture {
    std::shared_ptr<const Image> image;
    /// As seen from the middle of the player's floor. It is looked at along its forward axis, like a canvas.
    Vector3 position;
    Quaternion rotation;
    /// In metres.
    Vector2 size;
};

/// While there are any, a headset shows these instead of the scene, later ones over earlier ones. Every
/// headset takes 16.
inline PerGame<std::vector<StillPicture>> stillPictures;
