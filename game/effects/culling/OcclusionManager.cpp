/*
 * Tells whether the player is in a box and what scenery touches it. On its own, a volume collects
 * its meshes, then checks the rig's position again and again and switches them when the player
 * enters or leaves. With a `masterGroup` it starts none of this; the group asks it about the main
 * camera's position and, on a map, for the things it touches.
 */
#include "game/effects/culling/OcclusionManager.h"

#include <algorithm>
#include <cmath>

#include "engine/physics/Collider.h"
#include "engine/physics/Layers.h"
#include "engine/physics/Physics.h"
#include "engine/scenery/BuiltMesh.h"
#include "engine/scenery/Camera.h"
#include "game/effects/culling/OcclusionActorManager.h"
#include "game/effects/culling/OcclusionGroup.h"
#include "game/player/ZelvorPlayerController.h"

void OcclusionManager::Describe(ClassOf<OcclusionManager>& it) {
    it.Field("masterGroup", &OcclusionManager::masterGroup);
    it.Field("EnterVolumeHidesObjects", &OcclusionManager::EnterVolumeHidesObjects);
    it.Field("RunInitialization", &OcclusionManager::RunInitialization);
    it.Field("GameObjects", &OcclusionManager::GameObjects);
    it.Field("SetActiveGameObjects", &OcclusionManager::SetActiveGameObjects);
    it.Field("colliderTransform", &OcclusionManager::colliderTransform);
}

void OcclusionManager::OnFirstFrame() {
    if (masterGroup)
        return;
    Delay(1, &OcclusionManager::SetRenderersList);
    Repeat(2, 0.2f, &OcclusionManager::ColliderContainsPointInvoke);
}

void OcclusionManager::SetRenderersList() {
    renderers.Collect(GameObjects);
    // This is the state for a player outside: things that entering hides are shown now, and things
    // that entering shows are hidden. A player who starts inside is put right by the first check,
    // as `playerInVolume` begins as false.
    if (RunInitialization)
        ActivateRenderers(EnterVolumeHidesObjects);
}

void OcclusionManager::ActivateRenderers(bool activate) const {
    renderers.Show(activate);
    for (const Ref<SceneObject>& whole : SetActiveGameObjects)
        if (whole)
            whole->SetActive(activate);
}

// Without a rig the last state stays.
void OcclusionManager::ColliderContainsPointInvoke() {
    const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance;
    if (!rig || Contains(rig->transform.Position()) == playerInVolume)
        return;
    playerInVolume = !playerInVolume;
    // Inside, things are shown unless entering hides them; outside it is the other way round. For
    // a player inside with `EnterVolumeHidesObjects` on, true != true gives false, so they are
    // hidden.
    ActivateRenderers(playerInVolume != EnterVolumeHidesObjects);
}

bool OcclusionManager::IsPlayerInVolume() const {
    const Ref<Camera> eyes = Camera::Main();
    return eyes && Contains(eyes->transform.Position());
}

// In local space the cube reaches 0.5 from its centre along each axis, so the largest distance
// decides: (0.4, 0.1, -0.3) is inside, while (0.1, -0.5, 0) lies on a face and is not.
bool OcclusionManager::Contains(Vector3 point) const {
    const Vector3 within = (colliderTransform ? colliderTransform->transform : transform).PointToLocal(point);
    return std::max({std::abs(within.x), std::abs(within.y), std::abs(within.z)}) < 0.5f;
}

std::vector<Ref<SceneObject>> OcclusionManager::GetOverlappingObjects(
    const SceneObject& parentTransform) const {
    const Transform& box = object.Parent().Get() == &parentTransform ? parentTransform.transform : transform;
    const LayerMask scenery =
        LayersNamed({"Ground", "Minerals", "TeleportLadder", "TeleportPoints", "Default"});
    std::vector<Ref<SceneObject>> found;
    for (const Ref<Collider>& collider :
         physics->InBox(box.Position(), box.LocalScale() / 2, Quaternion::Identity, scenery)) {
        // A marker above the collider makes the whole marked thing count. Several of its colliders
        // may touch the box, so it is listed only once.
        const Ref<OcclusionActorManager> marker = collider->object.GetAbove<OcclusionActorManager>();
        const Ref<SceneObject> thing = marker ? marker->object : collider->object;
        // Things with a `BuiltMesh` of their own are left out, so the group does not switch them.
        if (!thing->Get<BuiltMesh>() && std::ranges::find(found, thing) == found.end())
            found.push_back(thing);
    }
    return found;
}
