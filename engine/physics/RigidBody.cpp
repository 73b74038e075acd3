/*
 * Keeps a Bullet body in step with the transform of its object. Bullet wants a body's origin at
 * its centre of mass and its axes along those of balance, so Weigh derives that frame from the
 * colliders, Place goes from transform to body, and MoveTransform goes back. The version of the
 * transform tells the body's own moves from those of others. Changes of mass or shape only queue
 * the body for weighing, and pushes sync physics before they touch the solid.
 */
#include "engine/physics/RigidBody.h"

#include <btBulletDynamicsCommon.h>

#include <algorithm>

#include "engine/log/Log.h"
#include "engine/objects/SceneObject.h"
#include "engine/physics/Bullet.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Finite.h"
#include "engine/physics/Physics.h"
#include "engine/physics/Simulation.h"

namespace {

/// Slower than this for a while, in metres and in radians a second, and a body falls asleep. What lies on a
/// mesh twitches by a millimetre whenever a contact moves to another triangle, which must not count.
constexpr float RestingSpeed = 0.12f, RestingTurn = 0.3f;
// Keeps the mass of a body that isn't kinematic above 0, which Bullet would take for an immovable
// one.
constexpr float LeastMass = 1e-4f;

// Shortens a velocity to the limit and keeps its direction: (6, 8, 0) has length 10, and at most 5
// it becomes (3, 4, 0).
void Limit(btVector3& velocity, float most) {
    const btScalar speed = velocity.length();
    if (speed > most)
        velocity *= most / speed;
}

}  // namespace

void RigidBody::Describe(ClassOf<RigidBody>& it) {
    it.Field("mass", &RigidBody::mass);
    it.Field("kinematic", &RigidBody::isKinematic);
    it.Field("drag", &RigidBody::drag);
    it.Field("turnDrag", &RigidBody::turnDrag);
    it.Field("useGravity", &RigidBody::useGravity);
    it.Field("maxSpeed", &RigidBody::maxSpeed);
    it.Field("maxTurnSpeed", &RigidBody::maxTurnSpeed);
    it.Field("moves", &RigidBody::moves);
    it.Field("turns", &RigidBody::turns);
    it.Method("SetKinematic", &RigidBody::SetKinematic);
}

RigidBody::RigidBody() {
    // Its colliders have shapes; the body itself is only mass.
    solid = std::make_unique<btRigidBody>(1, nullptr, nullptr, btVector3(1, 1, 1));
    // The simulation finds its way back from Bullet's body to this one by this pointer.
    solid->setUserPointer(this);
    solid->setSleepingThresholds(RestingSpeed, RestingTurn);
}

// Defined here, where btRigidBody is a complete type, as the unique_ptr needs to delete it.
RigidBody::~RigidBody() = default;

void RigidBody::OnEnabled() {
    physics->Add(*this);
    // Comes before Reweigh, which does nothing for a body without a watch.
    watch = std::make_unique<TransformWatch>(*this, physics->movedBodies);
    for (const Ref<Collider>& collider : object.GetAllBelow<Collider>())
        collider->Reshape();
    Reweigh();
    Wake();
}

void RigidBody::OnDisabled() {
    // The list is emptied before the loop, so nothing that Reshape does to it can disturb the
    // iteration. Each collider loses its body before it is shaped anew.
    for (Collider* collider : std::exchange(colliders, {})) {
        collider->body = nullptr;
        collider->Reshape();
    }
    watch.reset();
    physics->Remove(*this);
    solid->setLinearVelocity({0, 0, 0});
    solid->setAngularVelocity({0, 0, 0});
    solid->clearForces();
}

// Only stores the value; the solid gets it in Weigh, where anything below LeastMass is raised to
// that.
void RigidBody::SetMass(float kilograms) {
    mass = Finite(*this, "mass", kilograms);
    Reweigh();
}

void RigidBody::SetKinematic(bool on) {
    if (isKinematic == on)
        return;
    isKinematic = on;
    // Cleared both ways: a kinematic body has the speed at which it was last moved, and would fly
    // on with it once it is free.
    solid->setLinearVelocity({0, 0, 0});
    solid->setAngularVelocity({0, 0, 0});
    // Hollow shapes stay hollow only on bodies that no force moves.
    for (Collider* collider : colliders)
        collider->Reshape();
    Reweigh();
}

Vector3 RigidBody::Velocity() const {
    return FromBullet(solid->getLinearVelocity());
}

void RigidBody::SetVelocity(Vector3 velocity) {
    Finite(*this, "velocity", velocity);
    if (TakesPush())
        solid->setLinearVelocity(ToBullet(velocity));
}

Vector3 RigidBody::TurnVelocity() const {
    return FromBullet(solid->getAngularVelocity());
}

void RigidBody::SetTurnVelocity(Vector3 velocity) {
    Finite(*this, "turn velocity", velocity);
    if (TakesPush())
        solid->setAngularVelocity(ToBullet(velocity));
}

Vector3 RigidBody::CentreOfMass() const {
    // The centre is as old as the last Weigh, hence the sync before it is read.
    if (IsOn())
        physics->Sync();
    return transform.Position() + transform.Rotation() * centre;
}

void RigidBody::AddForce(Vector3 force, Push as) {
    const btVector3 push = ToBullet(Finite(*this, "force", force));
    if (!TakesPush())
        return;
    // Forces gather until the step and act over its length, impulses change the velocity at once.
    // Bullet divides both by the mass, so the two kinds that ignore mass are multiplied by it
    // first: an acceleration of 3 on 4 kg becomes a force of 12.
    switch (as) {
        case Push::Force:
            return solid->applyCentralForce(push);
        case Push::Acceleration:
            return solid->applyCentralForce(push * solid->getMass());
        case Push::Impulse:
            return solid->applyCentralImpulse(push);
        case Push::VelocityChange:
            return solid->applyCentralImpulse(push * solid->getMass());
    }
}

// Splits the push into one through the centre of mass and a torque, the arm crossed with the
// force. A push that ignores mass is turned into a real force here and passed on as Force or
// Impulse, so that AddTorque doesn't scale it again: an acceleration of 3 at right angles to an
// arm of 1 m, on 2 kg, gives a torque of 6.
void RigidBody::AddForceAt(Vector3 point, Vector3 force, Push as) {
    AddForce(force, as);
    if (isKinematic)
        return;
    const bool byMass = as == Push::Acceleration || as == Push::VelocityChange;
    const Vector3 torque =
        Cross(Finite(*this, "point", point) - CentreOfMass(), force) * (byMass ? solid->getMass() : 1);
    AddTorque(torque, as == Push::Force || as == Push::Acceleration ? Push::Force : Push::Impulse);
}

void RigidBody::AddTorque(Vector3 torque, Push as) {
    const btVector3 push = ToBullet(Finite(*this, "torque", torque));
    if (!TakesPush())
        return;
    switch (as) {
        case Push::Force:
            return solid->applyTorque(push);
        case Push::Acceleration:
            // The inertia takes the part that mass has in AddForce; Bullet keeps only its inverse,
            // which is turned back here.
            return solid->applyTorque(solid->getInvInertiaTensorWorld().inverse() * push);
        case Push::Impulse:
            return solid->applyTorqueImpulse(push);
        case Push::VelocityChange:
            return solid->setAngularVelocity(solid->getAngularVelocity() + push);
    }
}

void RigidBody::AddExplosion(float force, Vector3 blast, float radius, float lift, Push as) {
    Finite(*this, "centre of the explosion", blast);
    if (isKinematic || !IsOn())
        return;
    physics->Sync();
    // Begins as a point at the centre of mass, so a body without colliders is still struck there.
    Bounds whole{CentreOfMass(), CentreOfMass()};
    for (const Collider* collider : colliders)
        whole = whole.Joined(collider->WorldBounds());
    const Vector3 struck = whole.Nearest(blast);
    const float distance = Distance(struck, blast);
    if (radius > 0 && distance >= radius)
        return;
    const Vector3 from = blast - Vector3::Up * lift;
    // What lies around the blast itself is thrown by its middle.
    const Vector3 away = IsNear(struck, from) ? CentreOfMass() - from : struck - from;
    const Vector3 direction = IsNear(away, Vector3::Zero) ? Vector3::Up : away.Normalized();
    // Falls off evenly with the distance: 4 m away with a radius of 10, 0.6 of the force is left.
    // It acts on the nearest point of the bounds, not on the centre, and so turns the body as
    // well.
    AddForceAt(struck, direction * (force * (radius > 0 ? 1 - distance / radius : 1)), as);
}

bool RigidBody::IsAsleep() const {
    return !solid->isActive();
}

void RigidBody::Wake() {
    // True makes Bullet wake kinematic bodies too, which it would otherwise pass over.
    solid->activate(true);
}

// Each push asks this before it reads mass or inertia, because the sync may renew them. Kinematic
// bodies have no mass in Bullet and are turned away first.
bool RigidBody::TakesPush() {
    if (isKinematic)
        return false;
    if (IsOn())
        physics->Sync();
    Wake();
    return true;
}

// Queues the body once, however often it is called before the next Weigh: the first call clears
// isWeighed and later ones find it false. While the body is off the flag isn't touched, so that
// OnEnabled can still queue it.
void RigidBody::Reweigh() {
    if (watch && std::exchange(isWeighed, false))
        physics->unweighed.push_back(this);
}

void RigidBody::Weigh() {
    isWeighed = true;
    // Joints hold frames relative to the centre of mass, which is about to move.
    physics->ReleaseJoints(*this);
    const btTransform toLocal = ToBullet(transform.Position(), transform.Rotation()).inverse();
    btCompoundShape whole(false);
    std::vector<btScalar> masses;
    btScalar total = 0;
    thickness = 0;
    for (const Collider* collider : colliders) {
        btVector3 low, high;
        if (isKinematic || collider->isTrigger || collider->shape->getShapeType() == EMPTY_SHAPE_PROXYTYPE)
            continue;
        collider->shape->getAabb(btTransform::getIdentity(), low, high);
        const btVector3 size = high - low;
        whole.addChildShape(toLocal * collider->solid->getWorldTransform(), collider->shape.get());
        // Each collider weighs by the volume of its bounding box. The least value keeps flat
        // shapes from making the total 0, by which the shares are divided.
        total += masses.emplace_back(std::max(size.x() * size.y() * size.z(), btScalar(1e-12f)));
        thickness = std::max(thickness, size[size.minAxis()] / 2);
    }
    const btScalar weight = std::max(mass, LeastMass);
    btTransform balance = btTransform::getIdentity();
    btVector3 inertia = btVector3(1, 1, 1) * weight * 0.1f;  // as a ball of half a metre
    if (!masses.empty()) {
        // Volumes of 1 and 3 in a body of 8 kg become 2 and 6 kg.
        for (btScalar& share : masses)
            share *= weight / total;
        whole.calculatePrincipalAxisTransform(masses.data(), balance, inertia);
    }
    centre = FromBullet(balance.getOrigin());
    axes = FromBullet(balance.getRotation());
    // To Bullet, nothing about a kinematic body gives way: no mass means an endless one.
    solid->setMassProps(isKinematic ? 0 : weight, isKinematic ? btVector3(0, 0, 0) : inertia);
    // Has to follow setMassProps, which marks a body without mass as static; this replaces that
    // mark by the kinematic one.
    solid->setCollisionFlags(isKinematic ? btCollisionObject::CF_KINEMATIC_OBJECT : 0);
    Place();
    // Otherwise the shift of the centre would look like a move to saveKinematicState, and give a
    // kinematic body a speed.
    solid->setInterpolationWorldTransform(solid->getWorldTransform());
}

// With the centre at (0, 1, 0) and the unturned object at (5, 0, 0), the solid goes to (5, 1, 0).
// The inertia in world axes depends on the turn and is renewed with it. Noting the version marks
// this place as known to Follow.
void RigidBody::Place() {
    solid->setWorldTransform(ToBullet(transform.Position(), transform.Rotation()) * ToBullet(centre, axes));
    solid->updateInertiaTensor();
    knownVersion = transform.Version();
}

// Takes over a move that physics didn't make. The interpolation transform stays behind on purpose:
// from the gap, saveKinematicState finds the speed of a kinematic body.
void RigidBody::Follow() {
    watch->Reset();
    if (transform.Version() == knownVersion)
        return;
    Place();
    Wake();
}

void RigidBody::MoveTransform() {
    const btTransform place = solid->getWorldTransform() * ToBullet(centre, axes).inverse();
    const Vector3 position = FromBullet(place.getOrigin());
    const Quaternion rotation = FromBullet(place.getRotation());
    // The speeds are checked too, as a broken one would spoil the place in the next step. The
    // transform still holds the last good place, from which Place restores the solid.
    if (!position.IsFinite() || !Velocity().IsFinite() || !TurnVelocity().IsFinite() ||
        !std::isfinite(Dot(rotation, rotation))) {
        LogError(Path() + ": it was pushed beyond all numbers, and stops where it was");
        solid->setLinearVelocity({0, 0, 0});
        solid->setAngularVelocity({0, 0, 0});
        Place();
        solid->setInterpolationWorldTransform(solid->getWorldTransform());
        return;
    }
    transform.SetPlace(position, rotation);
    knownVersion = transform.Version();
}

// These fields are public and have no setters, so changes are found by comparing with the copy
// from the last call.
void RigidBody::NoticeFreedom() {
    const Freedom now{useGravity, moves, turns};
    if (std::exchange(knownFreedom, now) != now)
        Wake();
}

// A drag of 0.5 over 0.02 s leaves 0.99 of the speed. The floor of 0 keeps a great drag from
// turning the motion round: 60 would give -0.2. Held axes are cleared before the limits, so their
// speed doesn't use up any of these.
void RigidBody::Restrain(float step) {
    btVector3 velocity = solid->getLinearVelocity() * std::max(0.0f, 1 - drag * step) * ToBullet(moves);
    btVector3 turning = solid->getAngularVelocity() * std::max(0.0f, 1 - turnDrag * step) * ToBullet(turns);
    Limit(velocity, maxSpeed);
    Limit(turning, maxTurnSpeed);
    solid->setLinearVelocity(velocity);
    solid->setAngularVelocity(turning);
}

// Counts the parents; an object without one has 0.
int RigidBody::Depth() const {
    int depth = 0;
    for (Ref<SceneObject> above = object.Parent(); above; above = above->Parent())
        ++depth;
    return depth;
}
