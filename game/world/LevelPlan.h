#pragma once

#include "engine/classes/ClassOf.h"
#include "engine/objects/Component.h"
#include "engine/panels/Panels.h"

/// What a level that was written by a script says of itself, on its "WorldOrigin".
class LevelPlan : public Component {
public:
    static void Describe(ClassOf<LevelPlan>& it) {
        it.Field("size", &LevelPlan::size);
        it.Field("minimap", &LevelPlan::minimap);
    }

    /// Metres along x and z, around the origin, within which it is played.
    Vector2 size;
    /// It is square, and as wide as the longer side.
    PictureAsset minimap;
};
