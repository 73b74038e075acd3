/*
 * Casts single rays and bundles of parallel ones through Bullet's world. The broadphase hands
 * objects whose bounds lie on the way to `Walk::process`, `Seen` filters them by layer and
 * trigger, and `Ask` then looks for the exact meeting: in the triangle tree of a mesh, or by a
 * test for the shape. Distances are held as shares of the way, 0 at its start and 1 at its end, so
 * they stay the same in world and shape space. Normals are turned back into world space before
 * they are stored.
 */
#include "engine/physics/RayCast.h"

#include <btBulletCollisionCommon.h>

#include <optional>

#include "engine/objects/SceneObject.h"
#include "engine/physics/Bounds.h"
#include "engine/physics/Bullet.h"
#include "engine/physics/RayEntry.h"
#include "engine/physics/TriangleMesh.h"

namespace {

/// Where a hull is met, for which there is no exact test.
class HullResult : public btCollisionWorld::RayResultCallback {
public:
    btVector3 normal;

private:
    // Setting `m_collisionObject` is what makes `hasHit` true. The fraction is stored and returned
    // as the new limit, so that Bullet can pass over what lies farther. The normal may come in the
    // object's space and is then turned into the world's.
    btScalar addSingleResult(btCollisionWorld::LocalRayResult& result, bool isWorldNormal) override {
        m_collisionObject = result.m_collisionObject;
        normal = isWorldNormal ? result.m_hitNormalLocal
                               : m_collisionObject->getWorldTransform().getBasis() * result.m_hitNormalLocal;
        return m_closestHitFraction = result.m_hitFraction;
    }
};

Vector3 Divided(Vector3 vector, Vector3 by) {
    return {vector.x / by.x, vector.y / by.y, vector.z / by.z};
}

// Leaves the collider null; whoever called `Meet` or `MeetSolid` has to fill it in.
Met MetInWorld(const btTransform& place, Entry entry, int triangle = -1) {
    return {nullptr, entry.share, FromBullet(place.getBasis() * ToBullet(entry.normal)), triangle};
}

std::optional<Met> MeetHull(btCollisionObject& object, const btVector3& from, const btVector3& way) {
    HullResult result;
    btCollisionWorld::rayTestSingle(btTransform(btQuaternion::getIdentity(), from),
                                    btTransform(btQuaternion::getIdentity(), from + way), &object,
                                    object.getCollisionShape(), object.getWorldTransform(), result);
    if (!result.hasHit())
        return {};
    return Met{nullptr, result.m_closestHitFraction, FromBullet(result.normal), -1};
}

/// Where a way meets what has no triangles.
std::optional<Met> MeetSolid(btCollisionObject& object, const btVector3& from, const btVector3& way) {
    const btTransform& place = object.getWorldTransform();
    const btCollisionShape& shape = *object.getCollisionShape();
    // A vector times the basis is turned by its inverse, without the shift that a point needs.
    // Neither changes lengths, so a share found here holds in the world too.
    const Vector3 start = FromBullet(place.invXform(from)), along = FromBullet(way * place.getBasis());
    std::optional<Entry> entry;
    switch (shape.getShapeType()) {
        case BOX_SHAPE_PROXYTYPE: {
            const auto& box = static_cast<const btBoxShape&>(shape);
            // Bullet keeps a box shrunk by its margin; this gives the full half size.
            entry = EnterBox(start, along, FromBullet(box.getHalfExtentsWithMargin()));
            break;
        }
        case SPHERE_SHAPE_PROXYTYPE:
            entry = EnterSphere(start, along, static_cast<const btSphereShape&>(shape).getRadius());
            break;
        case CAPSULE_SHAPE_PROXYTYPE: {
            const auto& capsule = static_cast<const btCapsuleShape&>(shape);
            entry = EnterCapsule(start, along, capsule.getRadius(), capsule.getHalfHeight());
            break;
        }
        default:
            return MeetHull(object, from, way);
    }
    return entry ? std::optional(MetInWorld(place, *entry)) : std::nullopt;
}

/// Asks everything whose bounds lie on the way.
class Walk : public btBroadphaseRayCallback {
public:
    Walk(const btVector3& way, Seen seen) : way(way), seen(seen) {
        const btVector3 direction = way.normalized();
        for (int axis = 0; axis < 3; ++axis) {
            // A large number stands in for 1 / 0, as an infinity times 0 in the bounds test would
            // give NaN.
            m_rayDirectionInverse[axis] =
                direction[axis] == 0 ? btScalar(BT_LARGE_FLOAT) : 1 / direction[axis];
            m_signs[axis] = m_rayDirectionInverse[axis] < 0;
        }
        m_lambda_max = way.length();
    }

protected:
    virtual void Ask(Collider& collider, btCollisionObject& object) = 0;

    const btVector3 way;

private:
    bool process(const btBroadphaseProxy* proxy) override {
        auto& object = *static_cast<btCollisionObject*>(proxy->m_clientObject);
        if (Collider& collider = ColliderOf(object); seen(collider))
            Ask(collider, object);
        return true;
    }

    const Seen seen;
};

class SingleWalk : public Walk {
public:
    SingleWalk(const btVector3& from, const btVector3& way, Seen seen, Which which)
        : Walk(way, seen), from(from), which(which) {}

    std::vector<Met> met;

private:
    void Ask(Collider& collider, btCollisionObject& object) override {
        std::optional<Met> now = Meet(object, collider.Surface());
        // For the nearest, the limit is the share already found: after 0.6, a meeting at 0.4
        // replaces it and one at 0.5 is dropped. For all, the limit stays 1 and they gather in the
        // order of the broadphase, not by distance.
        if (!now || now->share > Limit())
            return;
        now->collider = &collider;
        if (which == Which::Nearest)
            met.clear();
        met.push_back(*now);
    }

    /// What lies behind this share of the way doesn't count.
    float Limit() const { return which == Which::All || met.empty() ? 1 : met.front().share; }

    std::optional<Met> Meet(btCollisionObject& object, const TriangleMesh* surface) const {
        if (!surface)
            return MeetSolid(object, from, way);
        const btTransform& place = object.getWorldTransform();
        const Vector3 size = FromBullet(object.getCollisionShape()->getLocalScaling());
        // The tree holds the mesh unscaled, so start and way are both divided by the scale. Shares
        // survive this: at scale 2, a hit at 3 of 10 becomes 1.5 of 5, still 0.3.
        const auto found = surface->Tree().Meet(Divided(FromBullet(place.invXform(from)), size),
                                                Divided(FromBullet(way * place.getBasis()), size), Limit());
        if (!found)
            return {};
        // Normals are divided by the scale as well, not multiplied: stretching a slope to twice
        // its height turns {1, 1, 0} towards {1, 0.5, 0}.
        const Vector3 normal = Divided(surface->Normal(found->triangle), size).Normalized();
        return MetInWorld(place, {found->share, normal}, found->triangle);
    }

    const btVector3 from;
    const Which which;
};

class ParallelWalk : public Walk {
public:
    ParallelWalk(std::span<const Vector3> from, const btVector3& way, Seen seen)
        : Walk(way, seen), met(from.size()), from(from) {}

    std::vector<Met> met;

private:
    void Ask(Collider& collider, btCollisionObject& object) override {
        if (const TriangleMesh* surface = collider.Surface())
            return AskSurface(collider, object, *surface);
        for (std::size_t i = 0; i < from.size(); ++i)
            if (std::optional<Met> now = MeetSolid(object, ToBullet(from[i]), way);
                now && now->share <= met[i].share) {
                now->collider = &collider;
                met[i] = *now;
            }
    }

    void AskSurface(Collider& collider, btCollisionObject& object, const TriangleMesh& surface) {
        const btTransform& place = object.getWorldTransform();
        const Vector3 size = FromBullet(object.getCollisionShape()->getLocalScaling());
        starts.clear();
        found.clear();
        for (std::size_t i = 0; i < from.size(); ++i) {
            starts.push_back(Divided(FromBullet(place.invXform(ToBullet(from[i]))), size));
            // Each ray enters the tree with its best share so far as the limit, and -1 as the sign
            // that this mesh has nothing nearer.
            found.push_back({met[i].share, -1});
        }
        surface.Tree().Meet(starts, Divided(FromBullet(way * place.getBasis()), size), found);
        // Neighbours mostly meet the same triangle.
        Met last;
        for (std::size_t i = 0; i < from.size(); ++i)
            if (const auto [share, triangle] = found[i]; triangle >= 0) {
                // The normal is worked out once for a run of the same triangle. `last` starts anew
                // for each surface, since triangle numbers of two meshes may be equal.
                if (triangle != last.triangle) {
                    const Vector3 normal = Divided(surface.Normal(triangle), size).Normalized();
                    last = MetInWorld(place, {share, normal}, triangle);
                    last.collider = &collider;
                }
                // Needs no comparison, as the tree was given the old share as its limit. The share
                // is the ray's own and replaces the one copied from `last`.
                met[i] = last;
                met[i].share = share;
            }
    }

    const std::span<const Vector3> from;
    std::vector<Vector3> starts;
    std::vector<TriangleTree::Met> found;
};

}  // namespace

bool Seen::operator()(const Collider& collider) const {
    return (LayerBit(collider.object.layer) & layers) &&
           (triggers == Triggers::Include || !collider.IsTrigger());
}

std::vector<Met> CastRay(btCollisionWorld& world, Vector3 from, Vector3 way, Seen seen, Which which) {
    SingleWalk walk(ToBullet(from), ToBullet(way), seen, which);
    world.getBroadphase()->rayTest(ToBullet(from), ToBullet(from + way), walk);
    // A member isn't moved on return by itself, so without `std::move` the list would be copied.
    return std::move(walk.met);
}

std::vector<Met> CastRays(btCollisionWorld& world, std::span<const Vector3> from, Vector3 way, Seen seen) {
    ParallelWalk walk(from, ToBullet(way), seen);
    // Must come before `front`, which an empty span doesn't have.
    if (from.empty())
        return {};
    Bounds starts{from.front(), from.front()};
    for (const Vector3 start : from)
        starts = starts.Joined({start, start});
    const Vector3 middle = starts.Centre(), spread = starts.Size() / 2;
    // Sweeps the box around all starts along the way from its middle, so that no ray's objects are
    // left out. Starts from -5.6 to 5.4 give a middle of -0.1 and a spread of 5.5. Single rays may
    // still miss what this finds.
    world.getBroadphase()->rayTest(ToBullet(middle), ToBullet(middle + way), walk, ToBullet(-spread),
                                   ToBullet(spread));
    return std::move(walk.met);
}
