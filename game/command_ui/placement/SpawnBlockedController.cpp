/*
 * Finds the forbidden zone at a place on the ground and switches the mark of a zone on and off.
 * Site asks At for its verdicts; Materializer asks it for the zone to light.
 */
#include "game/command_ui/placement/SpawnBlockedController.h"

#include "engine/objects/SceneObject.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"

void SpawnBlockedController::Describe(ClassOf<SpawnBlockedController>& it) {
    it.Field("decal", &SpawnBlockedController::decal);
}

Ref<SpawnBlockedController> SpawnBlockedController::At(Vector3 ground) {
    // A flat one lies a little above uneven ground, or below.
    constexpr float Uneven = 0.6f, Thin = 0.01f;
    // The upright capsule spans 0.6 m to either side of the ground. The collider may sit on a
    // child, since the zone is looked for upwards from it; where zones overlap, the first one
    // found counts.
    for (const Ref<Collider>& collider :
         physics->InCapsule(ground - Vector3::Up * Uneven, ground + Vector3::Up * Uneven, Thin,
                            LayersNamed({"SpawnBlocked"})))
        if (const auto zone = collider->object.GetAbove<SpawnBlockedController>())
            return zone;
    return nullptr;
}

void SpawnBlockedController::Hover() {
    if (decal)
        decal->SetActive(true);
}

void SpawnBlockedController::UnHover() {
    if (decal)
        decal->SetActive(false);
}
