#pragma once

#include "engine/maths/Colour.h"
#include "engine/objects/SceneObject.h"

/// In a level where snow lies, the particles and the trail of its object are of snow instead of sand.
class StirsSnow : public Component {
public:
    static void Describe(ClassOf<StirsSnow>& it);

    /// They keep their own cover.
    Colour colour{0.9f, 0.94f, 1};

private:
    void OnFrame() override;
};
