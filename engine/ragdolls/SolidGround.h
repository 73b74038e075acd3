#pragma once

#include <string>
#include <vector>

#include "engine/animation/Ground.h"
#include "engine/classes/ClassOf.h"
#include "engine/objects/Component.h"

/// Tells feet what they stand on: whatever is solid in its layers.
class SolidGround : public Component, public Ground {
public:
    static void Describe(ClassOf<SolidGround>& it) {
        it.Field("layers", &SolidGround::layers);
        it.Field("builtLayers", &SolidGround::builtLayers);
    }

    /// By name.
    std::vector<std::string> layers{"Ground"};
    /// Of these, only what has no body that could carry it off: buildings, but no beasts.
    std::vector<std::string> builtLayers;

    std::optional<Footing> Below(Vector3 point, float depth) override;
};
