#pragma once

#include "engine/objects/SceneObject.h"

/// A spent casing: it tumbles away, bounces and lies still. It has no body, so it costs a ray a frame and
/// never gets in the way of a hand or a foot.
class Casing : public Component {
public:
    static void Describe(ClassOf<Casing>&) {}

    void Launch(Vector3 launchVelocity);

private:
    void OnFrame() override;

    Vector3 velocity, spin;
    bool isFlying = false;
};
