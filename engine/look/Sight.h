#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "engine/maths/Matrix.h"
#include "engine/objects/SceneObject.h"
#include "engine/scenery/Lens.h"
#include "engine/scenery/Quality.h"

/// The picture that is about to be drawn.
struct Sight {
    /// A camera's picture; the place has no scale. Throws when lens or size make no sense.
    static Sight Through(const Lens& lens, const Matrix& place, int width, int height);

    /// Of the camera, or of one eye.
    Matrix place;
    /// Of a headset: between the eyes, and which of them this is. Nothing moves from one eye to the next.
    std::optional<Vector3> head;
    int eye = 0;
    int width = 0;
    int height = 0;
    /// One bit for each layer of scene objects that it shows.
    std::uint32_t layers = ~0u;
    /// Whether something will be drawn over it: it is what the window shows.
    bool isScreen = true;

    Lens lens;
    /// The edges of the picture, one metre ahead; left and bottom are below 0.
    float left = -1, right = 1, bottom = -1, top = 1;
    Quality quality;
    /// The way in which sunlight falls; zero while it throws no shadows.
    Vector3 sunlight;
    /// As `Camera` has them.
    std::vector<Ref<SceneObject>> held;
    float heldNearness = 1;

    bool Shows(int layer) const { return layers >> (layer & 31) & 1; }
    /// The share of the picture's height that a ball takes when it is straight ahead.
    float ShareOf(float radius, float distance) const;
    /// It belongs to what is held, and that is to be drawn nearer.
    bool DrawsNearer(SceneObject& object) const;
    Matrix Nearer(const Matrix& thing) const;
};
