/*
 * Works out how signs face the player's eyes: TurnToEyes gives the rotation for a spot, and
 * PlaceBesideHand sets a sign next to a hand but keeps it in view. The latter reckons in the space
 * of the eyes, and the rig's scale enlarges sign and gaps alike.
 */
#include "game/player/hands/HandSign.h"

#include <algorithm>

#include "game/interaction/VRInteractor.h"
#include "game/player/ZelvorPlayerController.h"

Quaternion TurnToEyes(Vector3 place) {
    const Transform& eyes = ZelvorPlayerController::instance->centerEyeAnchor->transform;
    const Vector3 way = place - eyes.Position();
    // The right axis is flattened first, so a head tilted sideways doesn't tilt the result.
    return Quaternion::Look(way, Cross(way, eyes.Right().Flat()));
}

void PlaceBesideHand(Transform& sign, const VRInteractor& hand, float units) {
    constexpr float Gap = 0.06f, Above = 0.05f, ForUnit = 0.00022f, InSight = 0.65f;
    const ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    const Transform& eyes = rig.centerEyeAnchor->transform;
    const float size = rig.transform.LocalScale().x, half = units / 2 * ForUnit * size;
    const Vector3 seen = eyes.Rotation().Inverse() * (hand.transform.Position() - eyes.Position());
    // For a hand close to the eyes or behind them the difference is negative; zero keeps the
    // bounds of std::clamp in order.
    const float beside = half + Gap * size, most = std::max(InSight * seen.z - half, 0.0f);
    const float wanted = seen.x + (hand.IsLeftHand() ? -beside : beside);
    // With 400 units at scale 1, half is 0.044 and beside 0.104. A right hand at x 0.25 and z 0.5
    // wants 0.354, but most is 0.281, so the sign moves inwards to that.
    const Vector3 place{std::clamp(wanted, -most, most), seen.y + Above * size, seen.z};
    sign.SetLocalScale(Vector3::One * (ForUnit * size));
    sign.SetPlace(eyes.Position() + eyes.Rotation() * place, eyes.Rotation());
}
