#pragma once

#include "engine/classes/ClassOf.h"
#include "engine/scenery/Surface.h"
#include "engine/scenery/Visible.h"

struct ShapeLook : Surface {
    Solid solid = Solid::Box;
    Vector3 size = Vector3::One;  // on top of the scale of the object

    bool operator==(const ShapeLook&) const = default;
};

/// Shows a plain body.
class Shape : public Visible, public ShapeLook {
public:
    static void Describe(ClassOf<Shape>& it) {
        it.Field("solid", &Shape::solid);
        it.Field("size", &Shape::size);
        it.Field("colour", &Shape::colour);
        it.Field("metal", &Shape::metal);
        it.Field("roughness", &Shape::roughness);
        it.Field("glow", &Shape::glow);
    }
};
