#pragma once

#include "engine/maths/Colour.h"
#include "game/actors/visuals/FloatingSign.h"

/// The mark above an actor that is stunned or has changed sides.
class CorruptedVisualization : public FloatingSign {
public:
    static void Describe(ClassOf<CorruptedVisualization>& it) { it.Inherits<FloatingSign>(); }

    static constexpr Colour Stunned{1, 0.702f, 0};

    /// Makes one from a template; it goes along with `parent`.
    static Ref<SceneObject> Put(const SceneObject& original, SceneObject& parent, Vector3 place,
                                Colour colour);
    void SetColor(Colour colour);
};
