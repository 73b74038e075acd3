#pragma once

#include "engine/classes/ClassOf.h"
#include "engine/objects/Component.h"
#include "engine/scenery/TextureAsset.h"

struct PlanetLook {
    float size = 14;  // degrees across
    Colour colour{0.9f, 0.88f, 0.88f};
    TextureAsset colourMap;  // all around it, twice as wide as high
    Colour air{0, 0, 0};     // shines around its lit edge
    /// From where it is lit, as its object sees it: [-1, 0, 0] is the left, [0, 0, -1] the viewer's side.
    Vector3 lightFrom{-1, 0.3f, -0.6f};
    /// How much of the sky lies before it: 0 in space, near 1 by day.
    float haze = 0;

    bool operator==(const PlanetLook&) const = default;
};

/// A planet or moon in the sky, in the direction that its object faces. The first one that is on is shown.
class Planet : public Component, public PlanetLook {
public:
    static void Describe(ClassOf<Planet>& it) {
        it.Field("size", &Planet::size);
        it.Field("colour", &Planet::colour);
        it.Field("colourMap", &Planet::colourMap);
        it.Field("air", &Planet::air);
        it.Field("lightFrom", &Planet::lightFrom);
        it.Field("haze", &Planet::haze);
    }
};
