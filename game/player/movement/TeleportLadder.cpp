/*
 * Takes the player elsewhere on the frame in which their body first overlaps the trigger. Each
 * frame it spans a capsule from the feet to the head and compares the result with `wasInside`, so
 * one entry makes one trip.
 */
#include "game/player/movement/TeleportLadder.h"

#include <algorithm>

#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "game/foundation/sound/SoundManager.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/movement/RigTravel.h"

void TeleportLadder::Describe(ClassOf<TeleportLadder>& it) {
    it.Field("teleportPoint", &TeleportLadder::teleportPoint);
    it.Field("teleportArrivalEffectPrefab", &TeleportLadder::teleportArrivalEffectPrefab);
}

// It asks for the rig and waits for no contact, so it also works where the player has no character.
void TeleportLadder::OnFrame() {
    constexpr float BodyRadius = 0.25f;
    const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance;
    const Ref<Collider> trigger = object.Get<Collider>();
    // Returns before `wasInside` is updated, so whoever climbs into the trigger is taken once the
    // climbing ends.
    if (!rig || rig->climbingEnabled)
        return;
    const Vector3 feet = RigTravel::Feet(*rig), head = rig->centerEyeAnchor->transform.Position();
    // The bounds are a cheap test before the physics query: with the head 1.7 m above the feet,
    // nothing 1.95 m or more away can touch the capsule.
    const bool isInside =
        Distance(trigger->WorldBounds().Nearest(feet), feet) < Distance(feet, head) + BodyRadius &&
        std::ranges::count(physics->InCapsule(feet, head, BodyRadius, LayerBit(object.layer)), trigger) > 0;
    // The exchange stands first so that it also runs in flight. Who flies in is noted as inside
    // and must leave and return to be taken.
    if (std::exchange(wasInside, isInside) || !isInside || rig->isJumping)
        return;

    RigTravel::StandAt(*rig, teleportPoint->transform.Position());
    rig->OnTeleportCompleted();
    if (SoundManager::instance)
        SoundManager::instance->PlayTeleported();
    // Read after the move, so the effect appears at the new place, pointing down from the head.
    if (const Transform& eyes = rig->centerEyeAnchor->transform; teleportArrivalEffectPrefab)
        RigTravel::ShowEffect(*teleportArrivalEffectPrefab, eyes.Position(), Quaternion::Look(-eyes.Up()));
}
