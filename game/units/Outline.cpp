#include "game/units/Outline.h"

#include <algorithm>

#include "engine/paths/Agent.h"
#include "engine/paths/Obstacle.h"
#include "engine/physics/Collider.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/units/TalvecAISystem.h"

namespace {

constexpr float PlayerRadius = 0.3f;

}  // namespace

Outline::Outline(SceneObject& target) : middle(target), hitPoint(target) {
    if (const Ref<TalvecAISystem> unit = target.Get<TalvecAISystem>()) {
        radius = unit->m_NavMeshAgent->radius;
        hitPoint = unit->HitPointTransform;
        hasLegs = !unit->flyingRoot;
    } else if (target.GetAbove<ZelvorCharacter>()) {
        radius = PlayerRadius;
    } else {
        walls = target.GetBelow<Obstacle>();
        hull = target.GetBelow<Collider>();
    }
}

Vector3 Outline::NearestTo(Vector3 point) const {
    if (walls) {
        const Transform& place = walls->transform;
        const Bounds box{walls->centre - walls->size / 2, walls->centre + walls->size / 2};
        return place.PointToWorld(box.Nearest(place.PointToLocal(point)));
    }
    if (hull)
        return hull->WorldBounds().Nearest(point);
    if (!middle || !hitPoint)
        return point;
    const Vector3 edge = MoveToward(middle->transform.Position().Flat(), point.Flat(), radius);
    const float height = hitPoint->transform.Position().y;
    return edge + Vector3::Up * (hasLegs ? std::min(height, std::max(point.y, middle->transform.Position().y))
                                         : height);
}

Vector3 Outline::PlaceBeside(Vector3 point) const {
    // Far enough out that the nearest ground is not the roof, or the yard within the walls.
    constexpr float Clearance = 0.8f;
    if (!walls && !hull && middle) {
        // Not its middle: agents that share a goal gather around it, and the outer ones would never get
        // there.
        const Vector3 place = middle->transform.Position();
        return place + (point - place).Flat().Normalized() * radius;
    }
    const Vector3 nearest = NearestTo(point);
    return nearest + (point - nearest).Flat().Normalized() * Clearance;
}
