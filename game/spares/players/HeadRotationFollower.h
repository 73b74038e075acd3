#pragma once

#include "engine/objects/SceneObject.h"

class Particles;

/// Turns its object as another one is turned, while an effect plays. Kept for effects around a head.
class HeadRotationFollower : public Component {
public:
    static void Describe(ClassOf<HeadRotationFollower>& it);

    Ref<SceneObject> referenceObject;
    Ref<Particles> part;

private:
    void OnLateFrame() override;
};
