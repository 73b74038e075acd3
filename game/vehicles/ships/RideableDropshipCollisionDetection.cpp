/*
 * Tells by rays, and one box, where a ship has room to move, and keeps it out of the ground. All
 * rays go through Probe, which passes over the ship itself and players' rigs. Only KeepOffGround
 * changes anything: it lifts the ship and works its gear; the other methods just answer.
 */
#include "game/vehicles/ships/RideableDropshipCollisionDetection.h"

#include <algorithm>

#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/vehicles/ships/RideableDropshipVFXController.h"

namespace {

// In metres, from the middle of the hull.
constexpr float ClearAhead = 8, ClearAbove = 10;
/// The probe for the ground starts so far above the gear, and reaches so far.
constexpr float ClearBelow = 5, GroundSeenWithin = 25;
/// From where that starts.
constexpr float GearOutWithin = 15, GearInFrom = 18;

}  // namespace

void RideableDropshipCollisionDetection::Describe(ClassOf<RideableDropshipCollisionDetection>& it) {
    it.Field("centre", &RideableDropshipCollisionDetection::centre);
    it.Field("halfSpan", &RideableDropshipCollisionDetection::halfSpan);
}

std::optional<float> RideableDropshipCollisionDetection::Probe(Vector3 from, Vector3 direction,
                                                               float length) const {
    const LayerMask solid =
        LayersNamed({"UI", "Alive", "TeleportPoints", "Weapons", "Arrows", "Debris"}, true);
    // All hits are fetched, since the nearest may be the ship's own hull and would hide what lies
    // behind it.
    for (const Hit& hit : physics->RayAll(from, direction, length, solid, Triggers::Skip))
        if (hit.object->Root().Get() != &object && !hit.object->GetAbove<ZelvorPlayerController>())
            return hit.distance;
    return std::nullopt;
}

std::optional<float> RideableDropshipCollisionDetection::Height() const {
    // The ray starts 5 metres above the gear so that it still meets the ground when the gear has
    // sunk in. A hit at 12 metres means a height of 7, one at 4.8 means -0.2.
    const auto ground =
        Probe(transform.Position() + Vector3::Up * ClearBelow, -Vector3::Up, GroundSeenWithin);
    return ground ? std::optional(*ground - ClearBelow) : std::nullopt;
}

bool RideableDropshipCollisionDetection::CanMoveForward(float stoppingWay) const {
    // Three parallel rays, from the middle and both ends of the span, must all be free. With a
    // stopping way of 12 metres each looks 20 ahead.
    return std::ranges::none_of(std::array{0.0f, -halfSpan, halfSpan}, [&](float aside) {
        return Probe(transform.PointToWorld(centre + Vector3::Right * aside), transform.Forward(),
                     ClearAhead + stoppingWay)
            .has_value();
    });
}

bool RideableDropshipCollisionDetection::CanMoveUp() const {
    return !Probe(transform.PointToWorld(centre), Vector3::Up, ClearAbove);
}

bool RideableDropshipCollisionDetection::CanMoveDown() const {
    constexpr float Touching = 0.01f;
    // No ground in reach counts as far above it, so the ship may sink.
    return Height().value_or(GroundSeenWithin) > Touching;
}

// Needs ground somewhere below, however deep, and nobody else alive in the metre beneath the gear.
// What belongs to the ship's own root doesn't count.
bool RideableDropshipCollisionDetection::CanSettle() const {
    constexpr float Deepest = 1000, Clearance = 1;
    const Vector3 hull{2, Clearance / 2, 5.5f};
    const auto isOther = [this](const Ref<Collider>& part) { return part->object.Root().Get() != &object; };
    return CanMoveDown() && Probe(transform.Position() + Vector3::Up * ClearBelow, -Vector3::Up, Deepest) &&
           std::ranges::none_of(physics->InBox(transform.Position() - Vector3::Up * hull.y, hull,
                                               transform.Rotation(), LayersNamed({"Alive"})),
                                isOther);
}

void RideableDropshipCollisionDetection::KeepOffGround() const {
    // In metres a second. Over the edge of a rock it would leap.
    constexpr float Rise = 15;
    const float height = Height().value_or(GroundSeenWithin);
    // Sunk by 0.5 metres, with frames of 0.02 seconds, it rises 0.3 and then the last 0.2.
    if (height < 0)
        transform.SetPosition(transform.Position() + Vector3::Up * std::min(-height, Rise * FrameTime()));
    RideableDropshipVFXController& effects = *object.Get<RideableDropshipVFXController>();
    // The gear goes out at a height of 10 metres and in from 13. Between them it stays as it is,
    // or it would flap when the ship hovers near one limit.
    if (height + ClearBelow <= GearOutWithin)
        effects.OpenGear();
    else if (height + ClearBelow >= GearInFrom)
        effects.CloseGear();
}

bool RideableDropshipCollisionDetection::WouldStrike(Vector3 way) const {
    const Vector3 middle = transform.PointToWorld(centre);
    // The ray starts in the middle of the hull, so half the span is added to the way.
    return Probe(middle, way.Normalized(), way.Length() + halfSpan) ||
           Probe(middle, -Vector3::Up, centre.y / 2);
}
