#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"

/// Shows what only fast machines can afford. It looks whenever it is switched on, and never hides anything.
class FPSComponentEnabler : public Component {
public:
    static void Describe(ClassOf<FPSComponentEnabler>& it);

    std::vector<Ref<SceneObject>> toEnable;
    /// Frames a second.
    int enableOverFPS = 0;

private:
    void OnEnabled() override;
};
