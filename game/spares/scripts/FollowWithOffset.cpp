/*
 * Each frame takes over the target's rotation, place or both, as three switches say. They are
 * worked through in a fixed order, and a later one overwrites an earlier: `followYRotation`
 * replaces the rotation just copied, and `followPosition` replaces the place but leaves the
 * rotation.
 */
#include "game/spares/scripts/FollowWithOffset.h"

void FollowWithOffset::Describe(ClassOf<FollowWithOffset>& it) {
    it.Field("target", &FollowWithOffset::target);
    it.Field("followRotation", &FollowWithOffset::followRotation);
    it.Field("followYRotation", &FollowWithOffset::followYRotation);
    it.Field("followDistance", &FollowWithOffset::followDistance);
    it.Field("followPosition", &FollowWithOffset::followPosition);
    it.Field("offSet", &FollowWithOffset::offSet);
}

void FollowWithOffset::OnFrame() {
    if (!target)
        return;
    const Transform& goal = target->transform;
    if (followRotation)
        transform.SetRotation(goal.Rotation());
    if (followYRotation) {
        Vector3 place = goal.Position() + goal.Forward() * followDistance;
        // Here the offset lowers, while `followPosition` adds it: for a target at height 5 and an
        // offset of 3, that is 2 here and 8 there.
        place.y = goal.Position().y - offSet.y;
        transform.SetPosition(place);
        // Only after the move, since the direction is taken from the new place.
        transform.LookAt(goal.Position());
    }
    if (followPosition)
        transform.SetPosition(goal.Position() + offSet);
}
