#include "game/vehicles/driving/AroundHull.h"

#include <algorithm>
#include <cmath>
#include <iterator>

#include "engine/network/NetworkBody.h"
#include "engine/objects/SceneObject.h"
#include "engine/paths/Agent.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"

namespace {

/// What is lower doesn't reach the cockpit.
constexpr float Sill = 1.1f;

/// Whether it is so thin that it may stand between the rays, and stays where it is.
bool IsPost(const Collider& thing) {
    constexpr float Thin = 1.7f;
    const Vector3 size = thing.WorldBounds().Size();
    const Ref<RigidBody> body = thing.Body();
    // A loose thing is kinematic too for all who don't own it.
    const bool stays = !body || (body->IsKinematic() && !body->object.Get<NetworkBody>());
    return stays && std::max(size.x, size.z) < Thin && !thing.object.GetAbove<Agent>();
}

}  // namespace

bool AroundHull::IsBlocked(Vector3 way) const {
    // What stands in its very middle was there before it, and must not hold it for ever.
    const auto isAtEnd = [&](const Ref<Collider>& post) {
        return Dot(post->WorldBounds().Centre() - hull.Position(), way) > halfLength / 2;
    };
    return WallBefore(way) || std::ranges::any_of(PostsBefore(way), isAtEnd);
}

Vector3 AroundHull::SlipPast(Vector3 way) const {
    const std::optional<Hit> wall = WallBefore(way);
    return halfWidth > 0 && (!wall || IsPost(*wall->collider)) ? OffSide(way) : Vector3::Zero;
}

Vector3 AroundHull::RoomToTurn() const {
    return OffSide(hull.Forward()) + OffSide(-hull.Forward());
}

Vector3 AroundHull::OffSide(Vector3 way) const {
    bool left = WallBefore(way, -halfWidth).has_value();
    bool right = WallBefore(way, halfWidth).has_value();
    for (const Ref<Collider>& post : PostsBefore(way))
        (hull.PointToLocal(post->WorldBounds().Centre()).x < 0 ? left : right) = true;
    return hull.Right() * float(left - right);
}

std::optional<Vector3> AroundHull::PushOfWalls() const {
    // More than a flat wall asks of a turn would be a leap.
    constexpr float Scratch = 0.05f, MostPush = 1;
    if (halfWidth == 0)
        return Vector3::Zero;
    std::vector<Vector3> pushes{Vector3::Zero};
    for (const Vector3 end : {hull.Forward(), -hull.Forward()})
        for (const float aside : {-halfWidth, halfWidth})
            if (const std::optional<Hit> wall = WallBefore(end, aside)) {
                const Vector3 off = wall->normal.Flat().Normalized();
                pushes.push_back(off * ((halfLength - wall->distance) * std::max(-Dot(end, off), 0.0f)));
            }
    const Vector3 push = *std::ranges::max_element(pushes, {}, &Vector3::Length);
    if (push.Length() > MostPush || std::ranges::any_of(pushes, [&](Vector3 other) {
            return Dot(other, push) < 0 && other.Length() > Scratch;
        }))
        return std::nullopt;
    return push;
}

std::optional<Hit> AroundHull::WallBefore(Vector3 way, float aside) const {
    // The land may be driven up where it is steep, but what stands on it would come into the cockpit.
    constexpr float SteepLand = 0.5f, SteepThing = 0.85f;
    const LayerMask land = LayersNamed({"Ground"});
    const Vector3 from = hull.PointToWorld({aside, 0, 0}) + Vector3::Up * Sill;
    for (const Hit& hit :
         physics->RayAll(from, way, halfLength, LayersNamed({"Default", "Ground", "Alive"}), Triggers::Skip))
        if (std::abs(hit.normal.y) < (LayerBit(hit.object->layer) & land ? SteepLand : SteepThing) &&
            !hit.object->GetAbove<Agent>())
            return hit;
    return std::nullopt;
}

std::vector<Ref<Collider>> AroundHull::Posts() const {
    std::vector<Ref<Collider>> posts = PostsBefore(hull.Forward());
    std::ranges::copy(PostsBefore(-hull.Forward()), std::back_inserter(posts));
    return posts;
}

std::vector<Ref<Collider>> AroundHull::PostsBefore(Vector3 way) const {
    // Its sides may scrape along them. Also a vehicle that has no corners has a cabin.
    constexpr float Scrape = 0.2f, Cabin = 1, Headroom = 1;
    const Vector3 half{std::max(halfWidth - Scrape, Cabin), Headroom / 2, halfLength / 2};
    const Vector3 middle = hull.Position() + way * half.z + Vector3::Up * (Sill + half.y);
    std::vector<Ref<Collider>> posts =
        physics->InBox(middle, half, Quaternion::Look(way), LayersNamed({"Default"}), Triggers::Skip);
    std::erase_if(posts, [](const Ref<Collider>& thing) { return !IsPost(*thing); });
    return posts;
}

bool AroundHull::HasMetPosts(const std::vector<Ref<Collider>>& known) const {
    return std::ranges::any_of(
        Posts(), [&](const Ref<Collider>& post) { return std::ranges::find(known, post) == known.end(); });
}
