#pragma once

#include "engine/objects/SceneObject.h"

/// Keeps its object just above a head. Kept for signs above who has no name plate.
class HeadFollower : public Component {
public:
    static void Describe(ClassOf<HeadFollower>& it);

    Ref<SceneObject> Head;

private:
    void OnLateFrame() override;
};
