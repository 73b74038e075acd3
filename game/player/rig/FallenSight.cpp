/*
 * Hides units that stand over the eyes of a dead player and shows them again later. Each late
 * frame collects the units near the eyes, gives hidden models back their own Dress where the
 * reason has gone, and then replaces the Dress of new ones. The list unseen holds one entry for
 * each hidden model, with the Dress to restore.
 */
#include "game/player/rig/FallenSight.h"

#include <algorithm>

#include "engine/animation/Skeleton.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "game/actors/LivingActors.h"
#include "game/actors/ZelvorActor.h"
#include "game/actors/visuals/Floating.h"
#include "game/player/ZelvorPlayerController.h"

namespace {

bool IsUnit(const ZelvorActor& actor) {
    return actor.actorType == ZelvorActor::ActorType::Alien || actor.actorType == ZelvorActor::ActorType::Bot;
}

/// Claws and jaws reach far beyond the trunk, which is all that shots meet.
bool HasLimbWithin(float reach, const ZelvorActor& unit, Vector3 eyes) {
    for (const Ref<Skeleton>& skeleton : unit.object.GetAllBelow<Skeleton>())
        for (int bone = 0; bone < std::ssize(skeleton->Model().bones); ++bone)
            if (Distance(skeleton->Position(bone), eyes) < reach)
                return true;
    return false;
}

}  // namespace

// Empty without a viewer or while the player lives, which makes OnLateFrame dress all hidden
// models again.
std::vector<Ref<ZelvorActor>> FallenSight::UnitsWithin(float reach) const {
    constexpr float LongestLimb = 8;
    const Ref<SceneObject> viewer = Viewer();
    if (!viewer || !object.Get<ZelvorPlayerController>()->IsDead())
        return {};
    const Vector3 eyes = viewer->transform.Position();
    const std::vector<Ref<Collider>> trunks = physics->InSphere(eyes, reach, LayersNamed({"Alive"}));
    // Only units from this list can count. Of these, one stays if a trunk of its own lies in the
    // sphere or a bone is near enough.
    std::vector<Ref<ZelvorActor>> units = livingActors->Within(eyes, LongestLimb);
    std::erase_if(units, [&](const Ref<ZelvorActor>& unit) {
        const auto isItsOwn = [&](const Ref<Collider>& trunk) {
            return trunk->object.GetAbove<ZelvorActor>() == unit;
        };
        return !IsUnit(*unit) ||
               !(std::ranges::any_of(trunks, isItsOwn) || HasLimbWithin(reach, *unit, eyes));
    });
    return units;
}

void FallenSight::OnLateFrame() {
    // Between the two a unit stays as it is, so that it doesn't flicker.
    constexpr float GoneWithin = 1.4f, BackBeyond = 1.9f;
    const std::vector<Ref<ZelvorActor>> near = UnitsWithin(GoneWithin);
    // A unit at 1.6 m stays hidden if it was, and visible if it wasn't.
    const std::vector<Ref<ZelvorActor>> around = unseen.empty() ? near : UnitsWithin(BackBeyond);
    std::erase_if(unseen, [&](const Unseen& one) {
        if (one.part && std::ranges::count(around, one.unit))
            return false;
        if (one.part)
            static_cast<Dress&>(*one.part) = one.own;
        return true;
    });
    for (const Ref<ZelvorActor>& unit : near)
        if (!std::ranges::count(unseen, unit, &Unseen::unit))
            for (const Ref<Model>& part : unit->object.GetAllBelow<Model>()) {
                // The copy has to be taken before the next line overwrites the Dress, or there
                // would be nothing to give back.
                unseen.push_back({unit, part, *part});
                static_cast<Dress&>(*part) = {.material = {"only-shadow"},
                                              .castsShadows = part->castsShadows};
            }
}
