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
    /// How much air lies before it: 0 in space, near 1 by day. It never shows clouds or stars behind it.
    float haze = 0;
    /// Rings around its middle; their alpha is how much they cover. They rise to the right by so many
    /// degrees.
    Colour rings{0, 0, 0, 0};
    float ringTilt = 20;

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
        it.Field("rings", &Planet::rings);
        it.Field("ringTilt", &Planet::ringTilt);
    }
};
