#pragma once

#include "engine/objects/SceneObject.h"

/// Whoever steps into the `OcclusionManager` beside it is back in the hangar, also in the midst of a lesson.
class HallExit : public Component {
public:
    static void Describe(ClassOf<HallExit>&) {}

private:
    void OnFrame() override;

    bool isLeaving = false;
};
