#pragma once

#include "engine/effects/Particles.h"
#include "engine/objects/SceneObject.h"

/// Plays its object's particles afresh each time that it comes out of a pool. Kept for bullets that fly.
class PlayParticleOnEnable : public Component {
public:
    static void Describe(ClassOf<PlayParticleOnEnable>&) {}

private:
    void OnEnabled() override {
        if (const Ref<Particles> particles = object.Get<Particles>()) {
            particles->Clear();
            particles->Play();
        }
    }
};
