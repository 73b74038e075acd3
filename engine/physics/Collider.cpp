/*
 * Keeps a collider's Bullet object in line with its settings, its transform and the body it
 * belongs to. Changes of shape only queue it through `Reshape`; `Rebuild` then finds the body,
 * makes the shape and puts it back into the simulation. A mere change of place takes the cheaper
 * way through `Follow`. Questions about the world call `Sync` first, so that they don't answer
 * from before a change.
 */
#include "engine/physics/Collider.h"

#include <btBulletCollisionCommon.h>

#include <algorithm>

#include "engine/objects/SceneObject.h"
#include "engine/physics/Bullet.h"
#include "engine/physics/Contacts.h"
#include "engine/physics/Finite.h"
#include "engine/physics/Physics.h"
#include "engine/physics/RigidBody.h"
#include "engine/physics/Simulation.h"

void Collider::Describe(ClassOf<Collider>& it) {
    it.RunsAfter<RigidBody>();
    it.Field("trigger", &Collider::isTrigger);
    it.Field("centre", &Collider::centre);
    it.Field("friction", &Collider::friction);
    it.Field("bounce", &Collider::bounce);
    it.Method("SetTrigger", &Collider::SetTrigger);
}

Collider::Collider() = default;

Collider::~Collider() = default;

void Collider::SetTrigger(bool on) {
    if (isTrigger == on)
        return;
    isTrigger = on;
    Reshape();
}

void Collider::SetCentre(Vector3 place) {
    centre = Finite(*this, "centre", place);
    Reshape();
}

void Collider::Ignore(Collider& other, bool ignore) {
    // Those that are gone go too: a gun's barrel ignores every shell that it ever threw out.
    std::erase_if(ignored, [&](const Ref<Collider>& one) { return !one || one.Get() == &other; });
    std::erase_if(other.ignored, [&](const Ref<Collider>& one) { return !one || one.Get() == this; });
    if (ignore) {
        ignored.push_back(other);
        // Both sides keep the entry, so either can be asked, and either can lift it.
        other.ignored.push_back(*this);
    }
}

Bounds Collider::WorldBounds() const {
    if (!IsOn())
        return {transform.PointToWorld(centre), transform.PointToWorld(centre)};
    physics->Sync();
    btVector3 low, high;
    shape->getAabb(solid->getWorldTransform(), low, high);
    return {FromBullet(low), FromBullet(high)};
}

Ref<RigidBody> Collider::Body() const {
    if (IsOn())
        physics->Sync();
    return body;
}

SceneObject& Collider::Owner() const {
    const Ref<RigidBody> found = Body();
    return found ? found->object : object;
}

void Collider::Reshape() {
    // The flag lets it into the queue only once, however many setters run. While it is off nothing
    // is queued, as `OnEnabled` does that.
    if (watch && !std::exchange(isOutdated, true))
        physics->outdated.push_back(this);
}

bool Collider::IsPushed() const {
    // `Rebuild` sets the body before it calls `MakeShape`, so a shape may ask this there.
    return body && !body->isKinematic;
}

void Collider::OnEnabled() {
    number = ++physics->colliderCount;
    watch = std::make_unique<TransformWatch>(*this, physics->movedColliders);
    Reshape();
}

void Collider::OnDisabled() {
    watch.reset();
    isOutdated = false;
    if (body) {
        std::erase(body->colliders, this);
        body->Reweigh();
        body = nullptr;
    }
    physics->Remove(*this);
}

RigidBody* Collider::FindBody() const {
    // The nearest one wins, its own object included. A body without a watch is passed over, and
    // the search goes on above it.
    for (Ref<SceneObject> at = object; at; at = at->Parent())
        if (const Ref<RigidBody> found = at->Get<RigidBody>(); found && found->watch)
            return found.Get();
    return nullptr;
}

void Collider::Rebuild() {
    isOutdated = false;
    if (solid)
        physics->simulation->Remove(*this);
    // The old body must let go before the new one is looked up, or it would keep the weight of a
    // collider that has moved elsewhere.
    if (body) {
        std::erase(body->colliders, this);
        body->Reweigh();
    }
    body = FindBody();
    if (body) {
        body->colliders.push_back(this);
        body->Reweigh();
    }
    scale = transform.WorldScale();
    std::unique_ptr<btCollisionShape> made = MakeShape(scale);
    if (!solid) {
        solid = std::make_unique<btCollisionObject>();
        solid->setUserPointer(this);
    }
    // Bullet keeps a bare pointer, so the new shape goes in before the next line frees the old
    // one.
    solid->setCollisionShape(made.get());
    shape = std::move(made);
    solid->setWorldTransform(ToBullet(transform.PointToWorld(centre), transform.Rotation()));
    physics->simulation->Add(*this);
}

void Collider::Follow() {
    watch->Reset();
    // The rebuild it waits for sets the place as well.
    if (isOutdated)
        return;
    // Scale is part of the made shape, and a new parent may mean another body: neither is mended
    // by moving.
    if (FindBody() != body || transform.WorldScale() != scale)
        return Reshape();
    solid->setWorldTransform(ToBullet(transform.PointToWorld(centre), transform.Rotation()));
    physics->simulation->Move(*this);
}

bool Collider::IsHeard(unsigned step) {
    Contacts& contacts = *physics->contacts;
    // Looks for listeners once a step, and answers from memory for further contacts in it.
    if (std::exchange(askedInStep, step) != step)
        isHeard = contacts.HasListener(object) ||
                  (body && &body->object != &object && contacts.HasListener(body->object));
    return isHeard;
}
