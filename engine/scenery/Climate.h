#pragma once

#include "engine/PerGame.h"
#include "engine/maths/Vector.h"

/// Wind and snow, for all materials that stand `outdoors`. As it is here it is calm, and nothing lies.
struct Climate {
    struct Sway {
        /// Metres by which a plant bends, one metre above its foot; a tree, five.
        float amplitude = 0;
        /// Radians a second, and radians by which a gust lags behind with each metre.
        float speed = 4, scale = 0.5f;
        /// At 0 it leans as a whole; at 1 only its top gives way.
        float stiffness = 0.5f;
    };
    struct Snow {
        float intensity = 0;
        /// At 1 it lies on slopes of up to 60 degrees; at 1.5 on walls too.
        float offset = 1;
        /// How sharp its edge is.
        float contrast = 1;
        /// 1 when it has come from above, -1 from below.
        float from = 1;
    };
    struct Foliage {
        /// How dark plants are at their feet.
        float occlusion = 1;
        /// How much sun comes through them, and up to how many metres from the eye.
        float translucency = 1, translucencyDistance = 200;
        /// How much neighbours differ in colour, and how often that changes in 20 metres.
        float tint = 1, tintTile = 1;
    };

    /// Where it blows to.
    Vector3 wind = Vector3::Right;
    Sway grassSway, treeSway;
    Snow grassSnow, treeSnow, propSnow;
    Foliage foliage;
};

inline PerGame<Climate> climate;
