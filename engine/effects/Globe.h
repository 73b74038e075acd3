#pragma once

#include "engine/classes/ClassOf.h"
#include "engine/objects/Component.h"
#include "engine/scenery/TextureAsset.h"

struct GlobeLook {
    /// All around it, twice as wide as high.
    TextureAsset colourMap;
    /// Red: clouds; green: what shines by night; blue: water.
    TextureAsset surfaceMap;
    /// How far the ground leans to the east and to the north.
    TextureAsset slopeMap;
    /// Of what shines by night; above 1 it spreads its light.
    Colour lights;
    float clouds = 0.9f;     // how much they hide
    float roughness = 0.3f;  // of the water
    Colour air{0, 0, 0};     // shines around its lit edge
    /// From where its sun shines, in the world.
    Vector3 lightFrom{-0.72f, 0.46f, -0.46f};

    static void Describe(ClassOf<GlobeLook>& it);
};

/// A small world in the room, one metre in radius times the object's scale. Only its own sun lights it.
class Globe : public Component, public GlobeLook {
public:
    static void Describe(ClassOf<Globe>& it) { it.Inherits<GlobeLook>(); }
};
