/*
 * Keeps two bodies, or a body and the world, tied in Bullet while both ends are there. Prepare
 * runs before each step and decides whether to let go, take hold or link. TakeHold settles once
 * where the ends lie, Link builds the constraint from that, and Release undoes the link but keeps
 * the places, so a body switched off and on again is tied as before.
 */
#include "engine/physics/Joint.h"

#include <btBulletDynamicsCommon.h>

#include "engine/objects/SceneObject.h"
#include "engine/physics/Bullet.h"
#include "engine/physics/Physics.h"
#include "engine/physics/RigidBody.h"
#include "engine/physics/Simulation.h"

void Joint::Describe(ClassOf<Joint>& it) {
    it.RunsAfter<RigidBody>();
    it.Field("other", &Joint::other);
    it.Field("anchor", &Joint::anchor);
    it.Field("hasOtherAnchor", &Joint::hasOtherAnchor);
    it.Field("otherAnchor", &Joint::otherAnchor);
}

Joint::Joint() = default;

Joint::~Joint() = default;

void Joint::OnEnabled() {
    physics->Add(*this);
}

void Joint::OnDisabled() {
    Release();
    // Enabling it again takes hold anew, from wherever things are then.
    holds = false;
    physics->Remove(*this);
}

void Joint::Prepare(float step) {
    const Ref<RigidBody> own = object.Get<RigidBody>();
    if (holds && other != held) {
        Release();
        holds = false;
    }
    // A destroyed body leaves other empty, which by itself would mean the world; holdsBody tells
    // the two apart.
    const bool hasLostOther = holds && holdsBody && !other;
    if (!own || !own->IsOn() || hasLostOther || (other && !other->IsOn()))
        return Release();
    if (!holds)
        TakeHold(*own);
    if (!ownSolid)
        Link(*own);
    Pull(*ownSolid, InBody(ownFrame, *own), *farSolid, FarFrame(), step);
}

void Joint::TakeHold(const RigidBody& own) {
    holds = true;
    held = other;
    holdsBody = bool(other);
    const Vector3 place = own.transform.PointToWorld(anchor);
    const Quaternion turn = own.transform.Rotation() * Axes();
    ownFrame = {anchor, Axes()};
    // This is right for the world. For another body, the lines below bring it into that body's
    // space, except for an otherAnchor, which is there already.
    farFrame = {hasOtherAnchor ? otherAnchor : place, turn};
    if (!other)
        return;
    if (!hasOtherAnchor)
        farFrame.position = other->transform.PointToLocal(place);
    farFrame.rotation = other->transform.Rotation().Inverse() * turn;
}

// Bullet counts from the body's centre and along its axes, not from the object's origin. The
// object's scale is kept: at a scale of 2, an anchor at x = 1 lies 2 from the origin.
btTransform Joint::InBody(const Frame& frame, const RigidBody& body) {
    const Transform& place = body.transform;
    const Vector3 fromObject = place.DirectionToLocal(place.VectorToWorld(frame.position));
    return ToBullet(body.centre, body.axes).inverse() * ToBullet(fromObject, frame.rotation);
}

btTransform Joint::FarFrame() const {
    return other ? InBody(farFrame, *other) : ToBullet(farFrame.position, farFrame.rotation);
}

void Joint::Link(RigidBody& own) {
    ownSolid = own.solid.get();
    farSolid = other ? other->solid.get() : &physics->simulation->Ground();
    constraint = Make(*ownSolid, InBody(ownFrame, own), *farSolid, FarFrame());
    if (constraint)
        physics->simulation->Add(*constraint);
    if (other) {
        ownSolid->setIgnoreCollisionCheck(farSolid, true);
        farSolid->setIgnoreCollisionCheck(ownSolid, true);
        other->Wake();
    }
    own.Wake();
}

void Joint::Release() {
    // ownSolid stands for the link, so releasing twice does nothing.
    if (!ownSolid)
        return;
    if (constraint)
        physics->simulation->Remove(*constraint);
    constraint.reset();
    ownSolid->setIgnoreCollisionCheck(farSolid, false);
    farSolid->setIgnoreCollisionCheck(ownSolid, false);
    // A sleeping body wouldn't notice by itself that its hold is gone.
    ownSolid->activate();
    farSolid->activate();
    ownSolid = farSolid = nullptr;
}

bool Joint::Ties(const RigidBody& body) const {
    return ownSolid == body.solid.get() || farSolid == body.solid.get();
}
