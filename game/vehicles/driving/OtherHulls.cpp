/*
 * Works out, on level ground, how a vehicle's box gets out of the boxes of collectors or ground
 * vehicles. `WayOut` projects both boxes on the level side axes of each and keeps the shortest
 * push, or zero once one axis shows a gap. The two public functions sum those pushes over
 * everything `FindAll` returns, and for collectors `Slip` adds a sideways part. Nothing is moved
 * here: the caller gets a vector in world space.
 */
#include "game/vehicles/driving/OtherHulls.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "engine/objects/Find.h"
#include "engine/physics/BoxCollider.h"
#include "game/actors/minerals/CollectorAI.h"
#include "game/vehicles/driving/GroundDrive.h"

namespace {

struct Span {
    float low, high;
};

// The stretch the box covers on a world axis. Four corners at the height of its centre are enough,
// as the axes passed in are level.
Span Along(Vector3 axis, const BoxCollider& box) {
    const Vector3 half = box.Size() * 0.5f;
    std::array<float, 4> corners;
    std::ranges::transform(std::array{Vector3{half.x, 0, half.z}, Vector3{-half.x, 0, half.z},
                                      Vector3{half.x, 0, -half.z}, Vector3{-half.x, 0, -half.z}},
                           corners.begin(), [&](Vector3 corner) {
                               return Dot(axis, box.transform.PointToWorld(box.Centre() + corner));
                           });
    const auto [low, high] = std::ranges::minmax(corners);
    return {low, high};
}

/// The shortest way for one box out of another; zero when they are apart.
Vector3 WayOut(const BoxCollider& box, const BoxCollider& other) {
    // Half of both heights together: boxes 3 and 5 high count as on different floors once their
    // positions differ by more than 4.
    const float floors = (box.Size().y + other.Size().y) / 2;
    // That of a wreck is off.
    if (!other.IsOn() || std::abs(box.transform.Position().y - other.transform.Position().y) > floors)
        return {};
    Vector3 shortest = Vector3::One * 1e6f;
    for (const Transform* each : {&box.transform, &other.transform})
        for (const Vector3 side : {each->Right(), each->Forward()}) {
            // Flattened so that a box on a slope is still pushed level, and normalized so that the
            // spans come out in world units.
            const Vector3 axis = side.Flat().Normalized();
            const Span here = Along(axis, box), there = Along(axis, other);
            // The way past the far end, and the way back past the near one. With here 0 to 4 and
            // there 3 to 9, `ahead` is 9 and `back` is 1, so the box goes 1 against the axis.
            const float ahead = there.high - here.low, back = here.high - there.low;
            if (ahead <= 0 || back <= 0)
                return {};
            if (std::min(ahead, back) < shortest.Length())
                shortest = ahead < back ? axis * ahead : axis * -back;
        }
    return shortest;
}

/// Whoever is before its nose also slips off to the side, or would be pushed on and on.
Vector3 Slip(const Transform& collector, Vector3 way, Vector3 place) {
    constexpr float Ahead = 0.3f;
    // Within about 72 degrees of the nose counts as before it. A zero `way` also ends here, so
    // boxes that are apart cause no slip.
    if (Dot(way, collector.Forward()) <= way.Length() * Ahead)
        return {};
    return collector.Right() * (collector.PointToLocal(place).x < 0 ? -way.Length() : way.Length());
}

}  // namespace

Vector3 WayOutOfCollectors(const BoxCollider& vehicle) {
    Vector3 way;
    for (const Ref<CollectorAI>& collector : FindAll<CollectorAI>()) {
        // Each collector must have a `BoxCollider` on its object, as it is dereferenced unchecked.
        const Vector3 out = WayOut(vehicle, *collector->object.Get<BoxCollider>());
        way += out + Slip(collector->transform, out, vehicle.transform.Position());
    }
    return way;
}

Vector3 WayOutOfTanks(const BoxCollider& vehicle) {
    Vector3 way;
    for (const Ref<GroundDrive>& other : FindAll<GroundDrive>())
        if (other->halfWidth > 0 && &other->object != &vehicle.object)
            way += WayOut(vehicle, *other->object.Get<BoxCollider>());
    return way;
}
