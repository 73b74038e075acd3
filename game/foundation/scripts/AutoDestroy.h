#pragma once

#include "engine/objects/SceneObject.h"

/// Takes its object away after a while.
class AutoDestroy : public Component {
public:
    static void Describe(ClassOf<AutoDestroy>& it) {
        it.Field("SelfDestroyTime", &AutoDestroy::SelfDestroyTime);
        it.Method("SelfDestruct", &AutoDestroy::SelfDestruct);
    }

    /// In seconds, from its first frame.
    float SelfDestroyTime = 1;

    /// What the room shares is taken away by its owner, for all; the others wait for that.
    void SelfDestruct();

private:
    void OnFirstFrame() override { Delay(SelfDestroyTime, &AutoDestroy::SelfDestruct); }
};
