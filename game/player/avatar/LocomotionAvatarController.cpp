#include "game/player/avatar/LocomotionAvatarController.h"

#include <cmath>

#include "game/player/avatar/AvatarModel.h"

namespace {

/// Degrees that a tracked head turns before the shoulders have to come along.
constexpr float FreeTurn = 50;
// Shares of what is left that are made up in a second, as rates.
constexpr float LazyTurnRate = 1.5f;
constexpr float FlatTurnRate = 14;
constexpr float LeanRate = 6;
/// Degrees for a metre a second, up to the speed of a run.
constexpr float LeanBySpeed = 2;
constexpr float RunningSpeed = 9;

float ShareAt(float rate, float seconds) {
    return 1 - std::exp(-rate * seconds);
}

/// Steady also for a head that looks straight up or down.
Quaternion HeadingOf(Quaternion rotation) {
    const Vector3 forward = rotation.Forward();
    return Quaternion::Look((forward - rotation.Up() * forward.y).Flat());
}

}  // namespace

void LocomotionAvatarController::Describe(ClassOf<LocomotionAvatarController>& it) {
    it.Field("torso", &LocomotionAvatarController::torso);
    it.Field("neck", &LocomotionAvatarController::neck);
    it.Field("neckLength", &LocomotionAvatarController::neckLength);
    it.Field("isFps", &LocomotionAvatarController::isFps);
    it.RunsAfter<AvatarModel>();
}

void LocomotionAvatarController::OnLateFrame() {
    const Transform& head = object.Get<AvatarModel>()->head->transform;
    const Vector3 place = head.PointToWorld(neck) - Vector3::Up * neckLength;
    const Quaternion wanted = HeadingOf(isBot ? transform.Rotation() : head.Rotation());
    if (!std::exchange(isSettled, true)) {
        heading = wanted;
        lastPlace = place;
        velocity = {};
    }
    Turn(wanted);
    Lean(place);
    const Vector3 axis = Cross(Vector3::Up, velocity);
    torso->transform.SetPlace(place, Quaternion::AngleAxis(axis.Length() * LeanBySpeed, axis) * heading);
}

void LocomotionAvatarController::Turn(Quaternion wanted) {
    heading = Slerp(heading, wanted, ShareAt(isFps ? FlatTurnRate : LazyTurnRate, FrameTime()));
    heading = TurnToward(wanted, heading, FreeTurn);
}

void LocomotionAvatarController::Lean(Vector3 place) {
    const Vector3 way = (place - std::exchange(lastPlace, place)).Flat();
    if (FrameTime() > 0)
        velocity =
            Blend(velocity, MoveToward({}, way / FrameTime(), RunningSpeed), ShareAt(LeanRate, FrameTime()));
}
