/*
 * Answers questions about the world and runs the physics step. Changes to places, shapes and
 * weights wait in lists until Sync works them off, which happens before each query and twice in a
 * step, so that Bullet sees the present state. A step prepares the joints, moves the simulation
 * on, writes the results to the transforms and lets the contacts tell their listeners. Bodies,
 * joints and waiting colliders are held as plain pointers, so they must be taken out with Remove
 * before they go.
 */
#include "engine/physics/Physics.h"

#include <btBulletDynamicsCommon.h>

#include <algorithm>
#include <stdexcept>
#include <tuple>

#include "engine/objects/SceneObject.h"
#include "engine/physics/Bullet.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Contacts.h"
#include "engine/physics/Joint.h"
#include "engine/physics/RayCast.h"
#include "engine/physics/RigidBody.h"
#include "engine/physics/Simulation.h"
#include "engine/physics/TriangleMesh.h"

namespace {

/// The same for all players, whenever and wherever in memory each made its own.
auto OrderOf(const Collider& collider) {
    // Takes the shared number of the nearest object upwards that has one. As false sorts before
    // true, those come first: (false, 12, 40) is before (true, 0, 3). The object's own number
    // decides where the rest is equal.
    int shared = 0;
    for (Ref<SceneObject> at = collider.object; at && shared == 0; at = at->Parent())
        shared = at->sharedNumber;
    return std::tuple(shared == 0, shared, collider.object.Number());
}

// Gathers the colliders that a shape handed to contactTest overlaps.
class OverlapResult : public btCollisionWorld::ContactResultCallback {
public:
    explicit OverlapResult(Seen seen) : seen(seen) {}

    std::vector<Collider*> found;

private:
    // Takes the place of Bullet's own check of groups and masks, and spares the exact test for
    // whatever the caller doesn't want to see.
    bool needsCollision(btBroadphaseProxy* proxy) const override { return seen(ColliderOf(*proxy)); }

    btScalar addSingleResult(btManifoldPoint& point, const btCollisionObjectWrapper* a, int, int,
                             const btCollisionObjectWrapper* b, int, int) override {
        // Only colliders have a user; the asking shape has none.
        const bool isFirst = a->getCollisionObject()->getUserPointer();
        Collider* const collider = &ColliderOf(*(isFirst ? a : b)->getCollisionObject());
        // Bullet also reports points that are still a little apart. The points of one collider
        // come in a row, so comparing with the last one found is enough to avoid duplicates.
        if (point.getDistance() <= 0 && (found.empty() || found.back() != collider))
            found.push_back(collider);
        return 0;
    }

    const Seen seen;
};

void CheckFinite(std::initializer_list<Vector3> values) {
    for (const Vector3 value : values)
        if (!value.IsFinite())
            throw std::invalid_argument("physics was asked about a place that is not finite");
}

/// A straight way through the world, no longer than there is something to meet.
class Way {
public:
    Way(btCollisionWorld& world, Vector3 from, Vector3 direction, float wanted) : from(from) {
        CheckFinite({from, direction});
        // Infinity is welcome, as it is cut below, but NaN would come out of std::min unchanged.
        if (std::isnan(wanted))
            throw std::invalid_argument("physics was asked about a length that is no number");
        btVector3 low, high;
        world.getBroadphase()->getBroadphaseAabb(low, high);
        const btVector3 middle = (low + high) / 2;
        // The way to the middle of the world's bounds plus their whole diagonal leads past
        // everything. From 100 away, with a diagonal of 50, an endless length becomes 150.
        const btScalar reach = middle.distance(ToBullet(from)) + low.distance(high);
        length = std::min(wanted, reach);
        along = direction.Normalized();
    }

    /// False also for a length that is none.
    bool LeadsOn() const { return length > 0 && along != Vector3::Zero; }
    Vector3 At(float share) const { return from + along * (length * share); }

    const Vector3 from;
    Vector3 along;
    float length = 0;
};

Hit HitOn(Collider& collider, Vector3 point, Vector3 normal, float distance, int triangle) {
    Hit hit{point, normal, distance, collider, collider.Owner(), -1, {}};
    // Without a surface, as for a hull, the triangle stays -1 and the texture place keeps its
    // default.
    if (const TriangleMesh* mesh = collider.Surface()) {
        hit.triangle = triangle;
        // The mesh lies around the collider's centre, so that is taken off to get from the
        // object's space into the mesh's.
        hit.texturePlace =
            mesh->TexturePlace(triangle, collider.transform.PointToLocal(point) - collider.Centre());
    }
    return hit;
}

// A share counts from 0 to 1 along the way: 0.25 of a length of 8 is a distance of 2.
Hit HitOn(const Way& way, const Met& met) {
    return HitOn(*met.collider, way.At(met.share), met.normal, way.length * met.share, met.triangle);
}

}  // namespace

Physics::Physics() : simulation(std::make_unique<Simulation>()), contacts(std::make_unique<Contacts>()) {}

Physics::~Physics() = default;

Vector3 Physics::Gravity() const {
    return simulation->gravity;
}

void Physics::SetGravity(Vector3 gravity) {
    CheckFinite({gravity});
    simulation->gravity = gravity;
    // Sleeping bodies would otherwise stay where they are, whatever the new gravity.
    for (RigidBody* body : bodies)
        body->Wake();
}

// Noted for both layers, so the answer is the same whichever of the two is asked.
void Physics::IgnoreLayers(int one, int other, bool ignore) {
    const auto set = [&](int layer, int met) {
        // A layer that isn't there makes at() throw, and so does a negative one, which the cast
        // turns into a huge number.
        LayerMask& ignored = simulation->ignoredLayers.at(static_cast<std::size_t>(layer));
        ignored = ignore ? ignored | LayerBit(met) : ignored & ~LayerBit(met);
    };
    set(one, other);
    set(other, one);
}

std::optional<Hit> Physics::Ray(Vector3 from, Vector3 direction, float length, LayerMask layers,
                                Triggers triggers) {
    Sync();
    const Way way(simulation->World(), from, direction, length);
    if (!way.LeadsOn())
        return {};
    const std::vector<Met> met =
        CastRay(simulation->World(), way.from, way.along * way.length, {layers, triggers}, Which::Nearest);
    return met.empty() ? std::nullopt : std::optional(HitOn(way, met.front()));
}

std::vector<std::optional<SurfacePoint>> Physics::Rays(std::span<const Vector3> from, Vector3 direction,
                                                       float length, LayerMask layers, Triggers triggers) {
    Sync();
    // The length isn't cut to the world here as it is in Way, so an infinite one throws. It is
    // wrapped in a vector to share the check.
    CheckFinite({direction, {length}});
    for (const Vector3 start : from)
        CheckFinite({start});
    std::vector<std::optional<SurfacePoint>> points(from.size());
    const Vector3 way = direction.Normalized() * length;
    if (!(length > 0) || way == Vector3::Zero)
        return points;
    const std::vector<Met> met = CastRays(simulation->World(), from, way, {layers, triggers});
    // There is one entry for each start, in the same order, and one without a collider has met
    // nothing.
    for (std::size_t i = 0; i < from.size(); ++i)
        if (met[i].collider)
            points[i] = {from[i] + way * met[i].share, met[i].normal};
    return points;
}

std::vector<Hit> Physics::RayAll(Vector3 from, Vector3 direction, float length, LayerMask layers,
                                 Triggers triggers) {
    Sync();
    const Way way(simulation->World(), from, direction, length);
    if (!way.LeadsOn())
        return {};
    std::vector<Met> met =
        CastRay(simulation->World(), way.from, way.along * way.length, {layers, triggers}, Which::All);
    // Hits at the same distance go by OrderOf, so that all players get them in the same order.
    std::ranges::sort(met, [](const Met& a, const Met& b) {
        return a.share != b.share ? a.share < b.share : OrderOf(*a.collider) < OrderOf(*b.collider);
    });
    std::vector<Hit> hits;
    for (const Met& one : met)
        hits.push_back(HitOn(way, one));
    return hits;
}

std::optional<Hit> Physics::SphereCast(Vector3 from, float radius, Vector3 direction, float length,
                                       LayerMask layers, Triggers triggers) {
    Sync();
    CheckFinite({{radius}});
    const Way way(simulation->World(), from, direction, length);
    if (!way.LeadsOn())
        return {};
    // A negative radius counts as 0 here, whereas InSphere takes it without its sign.
    const Simulation::Swept swept =
        simulation->Sweep(btSphereShape(std::max(radius, 0.0f)), way.from, way.At(1), Seen{layers, triggers});
    if (!swept.collider)
        return {};
    return HitOn(*swept.collider, swept.point, swept.normal, way.length * swept.share, swept.triangle);
}

std::vector<Ref<Collider>> Physics::InSphere(Vector3 centre, float radius, LayerMask layers,
                                             Triggers triggers) {
    btSphereShape shape(std::abs(radius));
    return Overlapping(shape, centre, Quaternion::Identity, layers, triggers);
}

std::vector<Ref<Collider>> Physics::InBox(Vector3 centre, Vector3 halfSize, Quaternion rotation,
                                          LayerMask layers, Triggers triggers) {
    btBoxShape shape(ToBullet(halfSize).absolute());
    return Overlapping(shape, centre, rotation, layers, triggers);
}

std::vector<Ref<Collider>> Physics::InCapsule(Vector3 start, Vector3 end, float radius, LayerMask layers,
                                              Triggers triggers) {
    // Bullet's capsule stands along y, and its height runs between the centres of its round ends.
    // From (0, 1, 0) to (0, 3, 0) with a radius of 0.5 it has a height of 2 and reaches from 0.5
    // to 3.5.
    btCapsuleShape shape(std::abs(radius), Distance(start, end));
    return Overlapping(shape, (start + end) / 2, Quaternion::FromTo(Vector3::Up, end - start), layers,
                       triggers);
}

// The common end of InSphere, InBox and InCapsule, which differ just in the shape they bring.
std::vector<Ref<Collider>> Physics::Overlapping(btConvexShape& shape, Vector3 centre, Quaternion rotation,
                                                LayerMask layers, Triggers triggers) {
    Sync();
    btVector3 low, high;
    // A size that isn't finite shows in the shape's bounds, so one check serves all three shapes.
    shape.getAabb(btTransform::getIdentity(), low, high);
    CheckFinite({centre, FromBullet(low), FromBullet(high)});
    // It gets no user pointer, and by that OverlapResult tells it from the colliders.
    btCollisionObject asking;
    asking.setCollisionShape(&shape);
    asking.setWorldTransform(ToBullet(centre, rotation));
    OverlapResult result({layers, triggers});
    simulation->World().contactTest(&asking, result);
    // OrderOf is the same for colliders on one object, so their numbers decide among them.
    std::ranges::sort(result.found, {},
                      [](const Collider* one) { return std::tuple(OrderOf(*one), one->number); });
    return {result.found.begin(), result.found.end()};
}

void Physics::StepPhysics() {
    const float step = Game::Current()->clock.physicsStep;
    // Has to come before the joints, which link to the solids as they are now.
    Sync();
    for (Joint* joint : joints)
        joint->Prepare(step);
    simulation->Step(step);
    MoveTransforms();
    // Moved transforms can take others along, and these have to be up to date before listeners
    // hear of contacts and ask about the world.
    Sync();
    contacts->Update(*simulation);
}

void Physics::MoveTransforms() {
    std::vector<std::pair<int, RigidBody*>> moving;
    for (RigidBody* body : bodies)
        if (!body->isKinematic && !body->IsAsleep())
            moving.emplace_back(body->Depth(), body);
    // A body takes those below along, so these have the last word on their own places.
    std::ranges::stable_sort(moving, {}, &std::pair<int, RigidBody*>::first);
    for (const auto& [depth, body] : moving)
        body->MoveTransform();
}

void Physics::Add(RigidBody& body) {
    bodies.push_back(&body);
    simulation->Add(body);
}

void Physics::Remove(RigidBody& body) {
    // Comes first, because joints hold plain pointers to the body's solid and their constraints
    // must leave the world before it does.
    ReleaseJoints(body);
    simulation->Remove(body);
    std::erase(bodies, &body);
    // Left in the list, it would be weighed by the next Sync after it is gone.
    std::erase(unweighed, &body);
}

void Physics::Add(Joint& joint) {
    joints.push_back(&joint);
}

void Physics::Remove(Joint& joint) {
    std::erase(joints, &joint);
}

void Physics::ReleaseJoints(const RigidBody& body) {
    for (Joint* joint : joints)
        if (joint->Ties(body))
            joint->Release();
}

void Physics::Remove(Collider& collider) {
    // Done even without a solid, as the collider may still be waiting for its first one.
    std::erase(outdated, &collider);
    if (!collider.solid)
        return;
    simulation->Remove(collider);
    // The solid uses the shape, so it goes first.
    collider.solid.reset();
    collider.shape.reset();
    // Listeners hear of the end right here and may ask about the world, so the collider has to be
    // out of it by now.
    contacts->Part(collider);
}

// Weighing comes last, so that it finds the colliders already moved and rebuilt.
void Physics::Sync() {
    // The cast is unchecked and relies on this list holding nothing but the watches of bodies, as
    // the next one does for colliders.
    for (TransformWatch* watch : movedBodies)
        static_cast<RigidBody&>(watch->follower).Follow();
    movedBodies.clear();
    for (TransformWatch* watch : movedColliders)
        static_cast<Collider&>(watch->follower).Follow();
    movedColliders.clear();
    // Going by index also takes in whatever is appended on the way, where a growing vector would
    // break iterators.
    for (std::size_t i = 0; i < outdated.size(); ++i)
        outdated[i]->Rebuild();
    outdated.clear();
    for (std::size_t i = 0; i < unweighed.size(); ++i)
        unweighed[i]->Weigh();
    unweighed.clear();
}
