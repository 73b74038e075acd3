#pragma once

#include "engine/objects/SceneObject.h"

/// Switches the `Lamp` on its object off and on by chance, nine times a second on average. Kept for damaged
/// places.
class LightFlicker : public Component {
public:
    static void Describe(ClassOf<LightFlicker>&) {}

private:
    void OnFrame() override;
};
