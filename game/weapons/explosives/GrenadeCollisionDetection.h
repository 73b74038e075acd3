#pragma once

#include "engine/objects/SceneObject.h"
#include "engine/physics/Contact.h"

/// The contact fuse of the live `VRGrenade` beside it. The thrower's own body and hands, and what those
/// carry, don't set it off.
class GrenadeCollisionDetection : public Component, public ContactListener {
public:
    static void Describe(ClassOf<GrenadeCollisionDetection>&) {}

private:
    void OnTouch(const Contact& contact) override { Meet(contact.other); }
    void OnTouching(const Contact& contact) override { Meet(contact.other); }
    void OnEnter(const Contact& contact) override { Meet(contact.other); }

    void Meet(Collider& other) const;
};
