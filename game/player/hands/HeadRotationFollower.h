#pragma once

#include "engine/objects/SceneObject.h"

class Particles;

/// Turns its object as another one is turned, while an effect plays.
class HeadRotationFollower : public Component {
public:
    static void Describe(ClassOf<HeadRotationFollower>& it);

    Ref<SceneObject> referenceObject;
    Ref<Particles> part;

private:
    void OnLateFrame() override;
};
