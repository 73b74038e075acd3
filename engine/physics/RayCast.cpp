#include "engine/physics/RayCast.h"

#include <btBulletCollisionCommon.h>

#include <optional>

#include "engine/objects/SceneObject.h"
#include "engine/physics/Bullet.h"
#include "engine/physics/RayEntry.h"
#include "engine/physics/TriangleMesh.h"

namespace {

/// Where a hull is met, for which there is no exact test.
class HullResult : public btCollisionWorld::RayResultCallback {
public:
    btVector3 normal;

private:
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

/// Asks everything whose bounds lie on the way.
class Walk : public btBroadphaseRayCallback {
public:
    Walk(const btVector3& from, const btVector3& way, Seen seen, Which which)
        : from(from), way(way), seen(seen), which(which) {
        const btVector3 direction = way.normalized();
        for (int axis = 0; axis < 3; ++axis) {
            m_rayDirectionInverse[axis] =
                direction[axis] == 0 ? btScalar(BT_LARGE_FLOAT) : 1 / direction[axis];
            m_signs[axis] = m_rayDirectionInverse[axis] < 0;
        }
        m_lambda_max = way.length();
    }

    std::vector<Met> met;

private:
    bool process(const btBroadphaseProxy* proxy) override {
        auto& object = *static_cast<btCollisionObject*>(proxy->m_clientObject);
        Collider& collider = ColliderOf(object);
        if (!seen(collider))
            return true;
        std::optional<Met> now = Meet(object, collider.Surface());
        if (!now || now->share > Limit())
            return true;
        now->collider = &collider;
        if (which == Which::Nearest)
            met.clear();
        met.push_back(*now);
        return true;
    }

    /// What lies behind this share of the way doesn't count.
    float Limit() const { return which == Which::All || met.empty() ? 1 : met.front().share; }

    std::optional<Met> Meet(btCollisionObject& object, const TriangleMesh* surface) const {
        const btTransform& place = object.getWorldTransform();
        const btCollisionShape& shape = *object.getCollisionShape();
        const Vector3 start = FromBullet(place.invXform(from)), along = FromBullet(way * place.getBasis());
        std::optional<Entry> entry;
        int triangle = -1;
        if (surface) {
            const Vector3 size = FromBullet(shape.getLocalScaling());
            if (const auto found =
                    surface->Tree().Meet(Divided(start, size), Divided(along, size), Limit())) {
                triangle = found->triangle;
                entry = {found->share, Divided(surface->Normal(triangle), size).Normalized()};
            }
        } else {
            switch (shape.getShapeType()) {
                case BOX_SHAPE_PROXYTYPE: {
                    const auto& box = static_cast<const btBoxShape&>(shape);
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
                    return MeetHull(object);
            }
        }
        if (!entry)
            return {};
        return Met{nullptr, entry->share, FromBullet(place.getBasis() * ToBullet(entry->normal)), triangle};
    }

    std::optional<Met> MeetHull(btCollisionObject& object) const {
        HullResult result;
        btCollisionWorld::rayTestSingle(btTransform(btQuaternion::getIdentity(), from),
                                        btTransform(btQuaternion::getIdentity(), from + way), &object,
                                        object.getCollisionShape(), object.getWorldTransform(), result);
        if (!result.hasHit())
            return {};
        return Met{nullptr, result.m_closestHitFraction, FromBullet(result.normal), -1};
    }

    const btVector3 from, way;
    const Seen seen;
    const Which which;
};

}  // namespace

bool Seen::operator()(const Collider& collider) const {
    return (LayerBit(collider.object.layer) & layers) &&
           (triggers == Triggers::Include || !collider.IsTrigger());
}

std::vector<Met> CastRay(btCollisionWorld& world, Vector3 from, Vector3 way, Seen seen, Which which) {
    Walk walk(ToBullet(from), ToBullet(way), seen, which);
    world.getBroadphase()->rayTest(ToBullet(from), ToBullet(from + way), walk);
    return std::move(walk.met);
}
