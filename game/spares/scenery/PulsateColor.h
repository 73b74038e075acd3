#pragma once

#include <string>

#include "engine/objects/SceneObject.h"
#include "game/effects/animators/Swing.h"

/// Swings the cover of a colour that the mesh on its object wears. Kept for things that must be noticed.
class PulsateColor : public Swing {
public:
    static void Describe(ClassOf<PulsateColor>& it);
    PulsateColor() { amplitude = 0.5f; }

    /// The cover about which it swings.
    float offset = 0.5f;
    /// A field of `Material`.
    std::string ColorName = "colour";

private:
    void OnFirstFrame() override;
    void OnFrame() override;

    Colour tempColor;
};
