#pragma once

#include "engine/objects/SceneObject.h"

/// Keeps its object just above a head.
class HeadFollower : public Component {
public:
    static void Describe(ClassOf<HeadFollower>& it);

    Ref<SceneObject> Head;

private:
    void OnLateFrame() override;
};
