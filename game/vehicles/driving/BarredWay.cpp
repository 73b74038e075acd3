/*
 * Measures how long a driver pushes while the hull stays within half a metre of one spot, and
 * speaks up once when that has lasted a second. OwnBuildingAt then looks for a building of the
 * local team just beyond the nose, whose name goes into the message; otherwise a general one is
 * shown.
 */
#include "game/vehicles/driving/BarredWay.h"

#include "engine/objects/SceneObject.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "game/actors/ZelvorStructure.h"
#include "game/foundation/language/Filled.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/movement/RigTravel.h"

namespace {

Ref<ZelvorStructure> OwnBuildingAt(Vector3 point) {
    constexpr float Width = 2.2f;
    for (const Ref<Collider>& part : physics->InSphere(point, Width))
        if (const auto building = part->object.GetAbove<ZelvorStructure>();
            building && building->IsOnLocalTeam())
            return building;
    return nullptr;
}

}  // namespace

void BarredWay::Follow(const Transform& hull, Vector3 way, float reach) {
    constexpr float Stir = 0.5f, Long = 1, Waist = 1;
    const Vector3 place = hull.Position();
    if (Distance(place, pushedAt) > Stir) {
        pushedAt = place;
        isTold = false;
        seconds = 0;
    }
    // Letting go of the stick restarts the count but leaves isTold as it is, so a new push at the
    // same spot stays silent.
    seconds = way == Vector3::Zero ? 0 : seconds + Game::Current()->clock.FrameTime();
    if (isTold || seconds < Long)
        return;
    isTold = true;
    const auto building = OwnBuildingAt(place + way * reach + Vector3::Up * Waist);
    // Who backs up needs no such advice.
    if (!building && Dot(way, hull.Forward()) < 0)
        return;
    RigTravel::TellPlayer(*ZelvorPlayerController::instance,
                          building ? Filled("InTheWay", LocalizationManager::GetText(building->actorName))
                                   : LocalizationManager::GetText("NoWayThrough"));
}
