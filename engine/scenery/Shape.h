#pragma once

#include "engine/scenery/Drawn.h"

/// Simple bodies, one metre long, wide and high around their middle. A plane faces up and throws no shadow;
/// a card faces against its forward axis, as panels do.
enum class Solid { Box, Sphere, Cylinder, Plane, Card };

struct ShapeLook {
    Solid solid = Solid::Box;
    Vector3 size = Vector3::One;  // on top of the scale of the object

    // What it is made of, unless it wears a material.
    Colour colour{0.8f, 0.8f, 0.8f};
    float metal = 0;
    float roughness = 0.6f;
    float glow = 0;  // how strongly it shines in its own colour

    bool operator==(const ShapeLook&) const = default;
};

/// Shows a plain body.
class Shape : public Drawn, public ShapeLook {
public:
    static void Describe(ClassOf<Shape>& it) {
        it.Inherits<Drawn>();
        it.Field("solid", &Shape::solid);
        it.Field("size", &Shape::size);
        it.Field("colour", &Shape::colour);
        it.Field("metal", &Shape::metal);
        it.Field("roughness", &Shape::roughness);
        it.Field("glow", &Shape::glow);
    }

    Material OwnMaterial() const override {
        return {.colour = colour, .roughness = roughness, .metal = metal, .glow = glow};
    }
};
