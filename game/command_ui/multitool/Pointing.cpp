/*
 * Turns the view or the mouse into a ray and finds what it meets. Each query has its own layers
 * and its own rule for what a ray passes through, and takes the first hit that counts, which
 * relies on RayAll giving them from near to far. AtActor builds on AtAnything and adds some leeway
 * for near misses.
 */
#include "game/command_ui/multitool/Pointing.h"

#include <algorithm>

#include "engine/input/Input.h"
#include "engine/panels/Panels.h"
#include "engine/physics/Collider.h"
#include "game/actors/LivingActors.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/actors/ZelvorStructure.h"
#include "game/actors/structures/PermanentShield.h"
#include "game/command_ui/multitool/Selection.h"
#include "game/player/ZelvorPlayerController.h"

namespace Pointing {

namespace {

// The player's own rig and character let the ray pass. Other actors stop it even with a trigger,
// anything else only with a solid collider.
bool Stops(const Hit& hit) {
    const SceneObject& part = hit.collider->object;
    if (part.GetAbove<ZelvorPlayerController>())
        return false;
    if (const Ref<ZelvorActor> actor = Selection::ActorAt(hit)) {
        const Ref<ZelvorCharacter> self = ZelvorCharacter::Local();
        return !self || &self->object != &actor->object;
    }
    return !hit.collider->IsTrigger();
}

std::optional<Hit> First(const Camera::Ray& ray, float length, LayerMask layers) {
    for (const Hit& hit : physics->RayAll(ray.origin, ray.direction, length, layers))
        if (Stops(hit))
            return hit;
    return std::nullopt;
}

LayerMask Ground() {
    return LayersNamed({"Default", "Ground", "Minerals"});
}

/// Units get out of the way, and one sees through a shield.
bool IsOpaqueBuilding(const Hit& hit) {
    const Ref<ZelvorActor> actor = Selection::ActorAt(hit);
    return actor && !hit.collider->IsTrigger() && actor->object.Get<ZelvorStructure>() &&
           !actor->object.Get<PermanentShield>();
}

}  // namespace

Ref<Camera> View() {
    const std::vector<Ref<Camera>> cameras = Camera::AllFor(Camera::Output::Window);
    return cameras.empty() ? nullptr : cameras.front();
}

Camera::Ray MouseRay() {
    // A bound cursor has no place of its own, so the middle of the window stands in: 960, 540 at
    // 1920 by 1080. There has to be a window camera, since View may return none.
    const bool isBound = input->cursor == Input::Cursor::Bound;
    return View()->RayThrough(isBound ? Panels::Current().window * 0.5f : input->mouse.place);
}

std::optional<Hit> AtAnything(const Camera::Ray& ray, float length) {
    return First(ray, length,
                 LayersForRays & ~LayersNamed({"Minerals", "Weapons", "OcclusionVolume", "TeleportPoints",
                                               "TeleportLadder"}));
}

// A direct hit on an actor wins. Otherwise the living actor that the ray misses by least, in
// proportion to its leeway, is taken; failing that, whatever was hit, if anything.
std::optional<Hit> AtActor(const Camera::Ray& ray, float length) {
    constexpr float LeastLeeway = 0.5f, LeewayAMetre = 0.035f, BehindGround = 1;
    std::optional<Hit> best = AtAnything(ray, length);
    if (best && Selection::ActorAt(*best))
        return best;
    // A ray that meets the ground at 20 metres still finds actors up to 21 along it, but none far
    // behind a wall.
    const float reach = best ? best->distance + BehindGround : length;
    float leastMiss = 1;
    for (const Ref<ZelvorActor>& actor : livingActors->All()) {
        const Vector3 way = actor->GetPreferredTargetPoint() - ray.origin;
        const float along = Dot(way, ray.direction.Normalized());
        if (along <= 0 || along > reach)
            continue;
        // The leeway is half a metre up to about 14 metres, then grows: at 40 it is 1.4, so
        // passing 0.7 beside the target gives 0.5. From 1 on it is a miss.
        const float miss =
            (way - ray.direction.Normalized() * along).Length() / std::max(LeastLeeway, LeewayAMetre * along);
        // Searched only for a better candidate. An actor without a collider is passed over, as
        // Stops needs one.
        const Ref<Collider> body = miss < leastMiss ? actor->object.GetBelow<Collider>() : nullptr;
        Hit hit;
        // This hit is made up: its point is the actor's target point, which lies beside the ray,
        // while its distance is measured along the ray.
        hit.point = ray.origin + way;
        hit.normal = Vector3::Up;
        hit.distance = along;
        hit.collider = body;
        hit.object = actor->object;
        if (body && Stops(hit)) {
            best = hit;
            leastMiss = miss;
        }
    }
    return best;
}

std::optional<Hit> AtGround(const Camera::Ray& ray, float length) {
    return First(ray, length, Ground());
}

std::optional<Hit> AtSite(const Camera::Ray& ray, float length) {
    for (const Hit& hit :
         physics->RayAll(ray.origin, ray.direction, length, Ground() | LayersNamed({"Alive"})))
        if ((LayerBit(hit.collider->object.layer) & Ground()) ? Stops(hit) : IsOpaqueBuilding(hit))
            return hit;
    return std::nullopt;
}

}  // namespace Pointing
