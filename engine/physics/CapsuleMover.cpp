#include "engine/physics/CapsuleMover.h"

#include <btBulletCollisionCommon.h>

#include <algorithm>
#include <array>
#include <cmath>

#include "engine/maths/Numbers.h"
#include "engine/objects/SceneObject.h"
#include "engine/physics/Bullet.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Finite.h"
#include "engine/physics/Physics.h"
#include "engine/physics/RayCast.h"
#include "engine/physics/Simulation.h"

namespace {

/// It keeps this far from everything, so that no way starts inside of something.
constexpr float Skin = 0.01f;
/// A sweep doesn't see what it starts in: after a longer one in a slow frame, it could be so deep in what it
/// only touched before that the way out of that leads through the ground.
constexpr float LongestStep = 0.3f;
/// Ending nearer to where it was to go by less than this is no gain.
constexpr float SmallestGain = 0.001f;
/// What falls by less than this share of what it could is held.
constexpr float LeastSlip = 0.1f;
/// Corners have up to three sides.
constexpr int MostTurns = 4;

bool IsBelow(const SceneObject& top, const SceneObject& object) {
    for (Ref<SceneObject> at = object.Parent(); at; at = at->Parent())
        if (at.Get() == &top)
            return true;
    return &top == &object;
}

/// Finds the way out of everything that a shape touches.
class TouchResult : public btCollisionWorld::ContactResultCallback {
public:
    explicit TouchResult(const std::function<bool(const Collider&)>& meets) : meets(meets) {
        m_closestDistanceThreshold = Skin;
    }

    Vector3 out;
    /// The body that presses it down the furthest, and how far.
    const Collider* load = nullptr;
    float pressure = 2 * Skin;

private:
    static constexpr float FromAbove = -0.7f;

    bool needsCollision(btBroadphaseProxy* proxy) const override { return meets(ColliderOf(*proxy)); }

    btScalar addSingleResult(btManifoldPoint& point, const btCollisionObjectWrapper* a, int, int,
                             const btCollisionObjectWrapper* b, int, int) override {
        // Only colliders have a user; the capsule has none.
        const bool isFirst = a->getCollisionObject()->getUserPointer();
        const Vector3 normal = FromBullet(point.m_normalWorldOnB) * (isFirst ? -1 : 1);
        const Collider& other = ColliderOf(*(isFirst ? a : b)->getCollisionObject());
        if (const float down = normal.y * (point.getDistance() - Skin);
            normal.y < FromAbove && down > pressure && other.Body()) {
            pressure = down;
            load = &other;
        }
        const float missing = Skin - point.getDistance() - Dot(out, normal);
        if (missing > 0)
            out += normal * missing;
        return 0;
    }

    const std::function<bool(const Collider&)>& meets;
};

}  // namespace

void CapsuleMover::Describe(ClassOf<CapsuleMover>& it) {
    it.Field("radius", &CapsuleMover::radius);
    it.Field("height", &CapsuleMover::height);
    it.Field("centre", &CapsuleMover::centre);
    it.Field("stepHeight", &CapsuleMover::stepHeight);
    it.Field("steepest", &CapsuleMover::steepest);
    it.Field("collides", &CapsuleMover::collides);
}

void CapsuleMover::Move(Vector3 way) {
    Finite(*this, "way", way);
    if (!collides) {
        isGrounded = false;
        transform.SetPosition(transform.Position() + way);
        return;
    }
    physics->Sync();
    const int steps = std::max(1, static_cast<int>(std::ceil(way.Flat().Length() / LongestStep)));
    for (int step = 0; step < steps; ++step)
        Step(way / static_cast<float>(steps));
}

void CapsuleMover::Step(Vector3 way) {
    const Vector3 scale = transform.WorldScale();
    const float width = radius * std::max(std::abs(scale.x), std::abs(scale.z));
    btCapsuleShape shape(width, std::max(0.0f, height * std::abs(scale.y) - 2 * width));
    ignored = nullptr;
    const Vector3 before = transform.PointToWorld(centre), start = Free(shape, before);
    const bool isRising = way.y > 0;

    Vector3 at = Slide(shape, start, way.Flat());
    const auto miss = [goal = start + way.Flat()](Vector3 end) { return (goal - end).Flat().Length(); };
    if (isGrounded && !isRising && miss(at) > SmallestGain) {
        // What stopped it, or turned it aside, may be a step.
        Vector3 above =
            start + Vector3::Up * (stepHeight * Find(shape, start, Vector3::Up * stepHeight).share);
        above = Slide(shape, above, way.Flat());
        if (miss(above) + SmallestGain < miss(at) && Land(shape, above, stepHeight + Skin))
            at = above;
    }
    const float fall = std::max(0.0f, -way.y);
    if (isRising) {
        at = Slide(shape, at, {0, way.y, 0});
        isGrounded = false;
    } else {
        // Whoever walks stays on the ground where it drops by less than a step.
        Vector3 ground = at;
        const float reach = isGrounded ? std::max(fall, stepHeight) : fall;
        isGrounded = Land(shape, ground, reach + Skin);
        if (isGrounded) {
            at = ground;
        } else {
            at = Slide(shape, at, {0, -fall, 0});
            // Between steep sides it stands as well as on level ground.
            isGrounded = fall > Skin && before.y - at.y < fall * LeastSlip;
        }
    }
    transform.SetPosition(transform.Position() + at - before);
}

bool CapsuleMover::Meets(const Collider& other) const {
    const LayerMask unseen = physics->simulation->ignoredLayers[static_cast<std::size_t>(object.layer & 31)];
    return !other.IsTrigger() && !(unseen & LayerBit(other.object.layer)) && !IsBelow(object, other.object) &&
           &other.Owner() != ignored;
}

Vector3 CapsuleMover::Free(btCapsuleShape& shape, Vector3 at) {
    btCollisionObject capsule;
    capsule.setCollisionShape(&shape);
    for (int turn = 0; turn < MostTurns; ++turn) {
        capsule.setWorldTransform(ToBullet(at, Quaternion::Identity));
        const std::function<bool(const Collider&)> meets = [this](const Collider& other) {
            return Meets(other);
        };
        TouchResult result(meets);
        physics->simulation->World().contactTest(&capsule, result);
        if (result.load && HasGroundBelow(shape, at, result.pressure)) {
            at = GiveWay(shape, at, *result.load);
            continue;
        }
        // What presses from one side must not push it through what is on the other.
        if (result.out.LengthSquared() < 1e-10f || FindCore(shape, at, result.out).share < 1)
            break;
        at += result.out;
    }
    return at;
}

bool CapsuleMover::HasGroundBelow(const btCapsuleShape& shape, Vector3 at, float depth) const {
    // From above, since a sweep doesn't see what it starts in.
    return Find(shape, at + Vector3::Up * stepHeight, Vector3::Up * -(stepHeight + depth)).share < 1;
}

Vector3 CapsuleMover::GiveWay(const btCapsuleShape& shape, Vector3 at, const Collider& load) {
    const Bounds space = load.WorldBounds();
    const float girth = radius * transform.WorldScale().x + 2 * Skin;
    std::array<Vector3, 4> ways{{{space.low.x - girth - at.x, 0, 0},
                                 {space.high.x + girth - at.x, 0, 0},
                                 {0, 0, space.low.z - girth - at.z},
                                 {0, 0, space.high.z + girth - at.z}}};
    std::ranges::sort(ways, {}, &Vector3::LengthSquared);
    ignored = &load.Owner();
    for (const Vector3 way : ways)
        if (const Vector3 above = at + Vector3::Up * stepHeight; Find(shape, above, way).share >= 1) {
            ignored = nullptr;
            return above + way;
        }
    return at;
}

CapsuleMover::Stop CapsuleMover::Find(const btCapsuleShape& shape, Vector3 from, Vector3 way) const {
    const float length = way.Length();
    if (length <= 0)
        return {};
    const Vector3 reach = way * ((length + Skin) / length);
    const Simulation::Swept swept = physics->simulation->Sweep(
        shape, from, from + reach, [this](const Collider& other) { return Meets(other); });
    Stop stop{swept.share, swept.point, swept.normal};
    if (const Stop core = FindCore(shape, from, reach); core.share < stop.share)
        stop = core;
    if (stop.share < 1)
        stop.share = std::clamp((stop.share * (length + Skin) - Skin) / length, 0.0f, 1.0f);
    return stop;
}

CapsuleMover::Stop CapsuleMover::FindCore(const btCapsuleShape& shape, Vector3 from, Vector3 way) const {
    Stop stop;
    for (const float end : {-1.0f, 0.0f, 1.0f}) {
        const Vector3 start = from + Vector3::Up * (end * shape.getHalfHeight());
        for (const Met& met :
             CastRay(physics->simulation->World(), start, way, {AllLayers, Triggers::Skip}, Which::All))
            if (met.share < stop.share && Meets(*met.collider))
                stop = {met.share, start + way * met.share, met.normal};
    }
    return stop;
}

Vector3 CapsuleMover::Slide(const btCapsuleShape& shape, Vector3 from, Vector3 way) const {
    const Vector3 wanted = way;
    for (int turn = 0; turn < MostTurns && way.LengthSquared() > 1e-10f; ++turn) {
        const Stop stop = Find(shape, from, way);
        from += way * stop.share;
        if (stop.share >= 1)
            break;
        // On the flat, what is too steep to stand on is a wall.
        Vector3 normal = stop.normal;
        if (wanted.y == 0 && !CanStandOn(normal))
            normal = normal.Flat().Normalized();
        way = way * (1 - stop.share);
        way -= normal * Dot(way, normal);
        if (Dot(way, wanted) <= 0)
            break;
    }
    return from;
}

bool CapsuleMover::Land(const btCapsuleShape& shape, Vector3& at, float depth) const {
    const Stop stop = Find(shape, at, Vector3::Up * -depth);
    if (stop.share >= 1 || !CanStandAt(stop))
        return false;
    at.y -= depth * stop.share;
    // A skin above a slope is nearer than that to it: the way out of there would lead downhill in each frame.
    if (CanStandOn(stop.normal))
        at.y += Skin * (1 / stop.normal.y - 1);
    return true;
}

bool CapsuleMover::CanStandOn(Vector3 normal) const {
    return normal.y >= std::cos(steepest * ToRadians);
}

bool CapsuleMover::CanStandAt(const Stop& stop) const {
    if (CanStandOn(stop.normal) || stop.normal.y <= 0)
        return CanStandOn(stop.normal);
    const Vector3 inward = stop.normal.Flat().Normalized() * -Skin;
    const auto top = physics->Ray(stop.point + inward + Vector3::Up * (2 * Skin), -Vector3::Up, 4 * Skin,
                                  AllLayers, Triggers::Skip);
    return top && CanStandOn(top->normal);
}
