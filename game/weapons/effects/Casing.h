#pragma once

#include "engine/objects/SceneObject.h"

/// A spent casing: it tumbles away, bounces and lies still. It has no body, so it never gets in the way of a
/// hand or a foot, and a single ray finds the floor under its way.
class Casing : public Component {
public:
    static void Describe(ClassOf<Casing>&) {}

    void Launch(Vector3 launchVelocity);

private:
    void OnFrame() override;

    Vector3 velocity, spin;
    float floorHeight = 0;
    bool isFlying = false;
};
