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
#include "engine/physics/RigidBody.h"
#include "engine/physics/Simulation.h"
#include "engine/physics/TriangleMesh.h"

namespace {

Collider& ColliderOf(const btBroadphaseProxy& proxy) {
    return *static_cast<Collider*>(static_cast<btCollisionObject*>(proxy.m_clientObject)->getUserPointer());
}

/// Whom a query finds.
struct Seen {
    LayerMask layers;
    Triggers triggers;

    bool operator()(const Collider& collider) const {
        return (LayerBit(collider.object.layer) & layers) && (triggers == Triggers::Include || !collider.IsTrigger());
    }
};

/// Nobody's order of memory or time: the same for all players.
auto OrderOf(const Collider& collider) {
    int shared = 0;
    for (Ref<SceneObject> at = collider.object; at && shared == 0; at = at->Parent())
        shared = at->sharedNumber;
    return std::tuple(shared == 0, shared, collider.object.Number());
}

struct Met {
    Collider* collider = nullptr;
    float share = 1;
    Vector3 normal;
    int triangle = -1;
};

/// Collects the first surface of each collider on a ray, or only the nearest of all.
class RayResult : public btCollisionWorld::RayResultCallback {
public:
    RayResult(Seen seen, bool all) : seen(seen), all(all) { m_flags = btTriangleRaycastCallback::kF_FilterBackfaces; }

    std::vector<Met> met;

private:
    bool needsCollision(btBroadphaseProxy* proxy) const override { return seen(ColliderOf(*proxy)); }

    btScalar addSingleResult(btCollisionWorld::LocalRayResult& result, bool isWorldNormal) override {
        Collider* const collider = static_cast<Collider*>(result.m_collisionObject->getUserPointer());
        const btVector3& normal = result.m_hitNormalLocal;
        const Met now{collider, result.m_hitFraction,
                      FromBullet(isWorldNormal ? normal : result.m_collisionObject->getWorldTransform().getBasis() * normal),
                      result.m_localShapeInfo ? result.m_localShapeInfo->m_triangleIndex : -1};
        if (met.empty() || (all && met.back().collider != collider))
            met.push_back(now);
        else if (now.share < met.back().share)
            met.back() = now;
        if (!all)
            m_closestHitFraction = result.m_hitFraction;
        m_collisionObject = result.m_collisionObject;
        return m_closestHitFraction;
    }

    const Seen seen;
    const bool all;
};

class OverlapResult : public btCollisionWorld::ContactResultCallback {
public:
    explicit OverlapResult(Seen seen) : seen(seen) {}

    std::vector<Collider*> found;

private:
    bool needsCollision(btBroadphaseProxy* proxy) const override { return seen(ColliderOf(*proxy)); }

    btScalar addSingleResult(btManifoldPoint& point, const btCollisionObjectWrapper* a, int, int,
                             const btCollisionObjectWrapper* b, int, int) override {
        // Only colliders have a user; the asking shape has none.
        void* const user = a->getCollisionObject()->getUserPointer();
        Collider* const collider = static_cast<Collider*>(user ? user : b->getCollisionObject()->getUserPointer());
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

Hit HitOn(Collider& collider, Vector3 point, Vector3 normal, float distance, int triangle) {
    return {point, normal, distance, collider, collider.Owner(), triangle, {}};
}

}  // namespace

Physics::Physics() : simulation(std::make_unique<Simulation>()), contacts(std::make_unique<Contacts>()) {}

Physics::~Physics() = default;

Vector3 Physics::Gravity() const { return simulation->gravity; }

void Physics::SetGravity(Vector3 gravity) {
    CheckFinite({gravity});
    simulation->gravity = gravity;
    for (RigidBody* body : bodies)
        body->Wake();
}

void Physics::IgnoreLayers(int one, int other, bool ignore) {
    const auto set = [&](int layer, int met) {
        LayerMask& ignored = simulation->ignoredLayers.at(static_cast<std::size_t>(layer));
        ignored = ignore ? ignored | LayerBit(met) : ignored & ~LayerBit(met);
    };
    set(one, other);
    set(other, one);
    for (RigidBody* body : bodies)
        body->Wake();
}

std::optional<Hit> Physics::Ray(Vector3 from, Vector3 direction, float length, LayerMask layers, Triggers triggers) {
    const std::vector<Hit> hits = Rays(from, direction, length, layers, triggers, false);
    return hits.empty() ? std::nullopt : std::optional(hits.front());
}

std::vector<Hit> Physics::RayAll(Vector3 from, Vector3 direction, float length, LayerMask layers, Triggers triggers) {
    return Rays(from, direction, length, layers, triggers, true);
}
