/*
 * Compares the vehicle's place with that of a quarter second ago and, if it went far enough under
 * a driver of this peer, damages small enemies at its hull. Press narrows them down by a wide
 * search, and Touches then measures along the hull's own axes.
 */
#include "game/vehicles/driving/CrushingTracks.h"

#include <cmath>

#include "engine/physics/BoxCollider.h"
#include "game/actors/LivingActors.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/units/TalvecAISystem.h"
#include "game/vehicles/VehicleSeats.h"

namespace {

constexpr float BetweenTouches = 0.25f;

}  // namespace

void CrushingTracks::OnFirstFrame() {
    lastPosition = transform.Position();
    Repeat(BetweenTouches, BetweenTouches, &CrushingTracks::Press);
}

void CrushingTracks::Press() {
    constexpr float LeastPace = 2, Reach = 6, ImpactForce = 50;
    const Vector3 here = transform.Position();
    // Exchanged before any check, so that the way never spans more than one interval, even when a
    // driver has just boarded.
    const float way = Distance(std::exchange(lastPosition, here), here);
    const Ref<ZelvorCharacter> driver = object.Get<VehicleSeats>()->Driver();
    // The least way is 2 * 0.25 = 0.5 metres between two touches.
    if (!driver || !driver->IsMine() || way < LeastPace * BetweenTouches)
        return;
    for (const Ref<ZelvorActor>& other : livingActors->OthersWithin(driver->teamId, here, Reach)) {
        const Ref<TalvecAISystem> unit = other->talvecRef;
        if (unit && !unit->flyingRoot && other->actorSize == ZelvorActor::ActorSize::Small &&
            Touches(other->object))
            other->TakeDamage(damage, DamageType::Melee, ImpactForce, driver->object, object);
    }
}

bool CrushingTracks::Touches(const SceneObject& other) const {
    // From the hull to the middle of who bites it.
    constexpr float Girth = 1.2f;
    const Vector3 place = transform.PointToLocal(other.transform.Position());
    const Vector3 hull = object.Get<BoxCollider>()->Size() / 2 + Vector3::One * Girth;
    return std::abs(place.x) < hull.x && std::abs(place.y) < hull.y && std::abs(place.z) < hull.z;
}
