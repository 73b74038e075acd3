#include "game/command_ui/multitool/Pointing.h"

#include "engine/input/Input.h"
#include "engine/panels/Panels.h"
#include "engine/physics/Collider.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/command_ui/multitool/Selection.h"
#include "game/command_ui/placement/SpawnBlockedController.h"
#include "game/player/ZelvorPlayerController.h"

namespace Pointing {

namespace {

bool Stops(const Hit& hit) {
    const SceneObject& part = hit.collider->object;
    if (part.GetAbove<ZelvorPlayerController>())
        return false;
    if (const Ref<ZelvorActor> actor = Selection::ActorAt(hit)) {
        const Ref<ZelvorCharacter> self = ZelvorCharacter::Local();
        return !self || &self->object != &actor->object;
    }
    return !hit.collider->IsTrigger() || part.GetAbove<SpawnBlockedController>();
}

std::optional<Hit> First(const Camera::Ray& ray, float length, LayerMask layers) {
    for (const Hit& hit : physics->RayAll(ray.origin, ray.direction, length, layers))
        if (Stops(hit))
            return hit;
    return std::nullopt;
}

}  // namespace

Ref<Camera> View() {
    const std::vector<Ref<Camera>> cameras = Camera::AllFor(Camera::Output::Window);
    return cameras.empty() ? nullptr : cameras.front();
}

Camera::Ray MouseRay() {
    const bool isBound = input->cursor == Input::Cursor::Bound;
    return View()->RayThrough(isBound ? Panels::Current().window * 0.5f : input->mouse.place);
}

std::optional<Hit> AtAnything(const Camera::Ray& ray, float length) {
    return First(ray, length,
                 LayersForRays & ~LayersNamed({"Minerals", "Weapons", "OcclusionVolume", "TeleportPoints",
                                               "TeleportLadder", "SpawnBlocked"}));
}

std::optional<Hit> AtGround(const Camera::Ray& ray, float length) {
    return First(ray, length, LayersNamed({"Default", "Ground", "Minerals", "SpawnBlocked"}));
}

}  // namespace Pointing
