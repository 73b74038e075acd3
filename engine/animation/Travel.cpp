/*
 * Splits a clip's motion into the path of one bone over the ground and what remains on the spot.
 */
#include "engine/animation/Travel.h"

BonePlace TravelledBy(const Clip& clip, int bone, float time) {
    const BonePlace& start = clip.first.at(static_cast<std::size_t>(bone));
    const BonePlace now = clip.PlaceOf(bone, time);
    const Quaternion turn = now.rotation * start.rotation.Inverse();
    // Keeping only y and w leaves the turn about the vertical; any tilt stays with the pose.
    const Quaternion yaw = Quaternion{0, turn.y, 0, turn.w}.Normalized();
    return {now.position.Flat() - yaw * start.position.Flat(), yaw};
}

BonePlace StepBetween(const BonePlace& from, const BonePlace& to) {
    const Quaternion back = from.rotation.Inverse();
    return {back * (to.position - from.position), back * to.rotation};
}

BonePlace OnTheSpot(const BonePlace& place, const BonePlace& travelled) {
    const Quaternion back = travelled.rotation.Inverse();
    return {back * (place.position - travelled.position), back * place.rotation, place.scale};
}
