#pragma once

#include <vector>

#include "engine/classes/Ref.h"
#include "engine/maths/Vector.h"

class Collider;
class SceneObject;

struct ContactPoint {
    Vector3 position;
    /// Away from the other one.
    Vector3 normal;
};

/// Two colliders that touch, as one side sees it.
struct Contact {
    Collider& own;
    Collider& other;
    /// What the other one is a part of: the object of its body, or its own when there is no body.
    Ref<SceneObject> object;
    /// Only of solid ones, and none any more when they part.
    std::vector<ContactPoint> points;
    /// What the other one gave to this side in the last physics step, in kilograms times metres a second.
    Vector3 impulse;
};

/// A component that hears of the contacts of its object's colliders, and of those that belong to its object's
/// body. Calls come after each physics step, and only while the component is on. At least one side must have
/// a body; any kind will do. What touches when one of both is destroyed or switched off parts at that moment.
class ContactListener {
public:
    ContactListener() { ++made; }
    virtual ~ContactListener() = default;
    ContactListener(const ContactListener&) = delete;

    /// Grows with each that comes into being, so that nobody has to look for them again meanwhile.
    static inline thread_local unsigned made = 0;

    // Solid ones.
    virtual void OnTouch(const Contact&) {}
    virtual void OnTouching(const Contact&) {}
    virtual void OnPart(const Contact&) {}

    // When either of both is a trigger.
    virtual void OnEnter(const Contact&) {}
    virtual void OnStay(const Contact&) {}
    virtual void OnLeave(const Contact&) {}
};
