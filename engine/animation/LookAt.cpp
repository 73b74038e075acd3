/*
 * Points the last bone of a chain, or a muzzle below it, at a target by turning the bones in a few
 * rounds. Solve starts from the direction as animated, cuts the turn down to the limit and then to
 * what the speed allows, and spreads the rest over the bones. The direction it aimed for is kept
 * in looked, from which the next frame goes on.
 */
#include "engine/animation/LookAt.h"

#include "engine/animation/FeetOnGround.h"

namespace {

/// Turning moves the muzzle too, which takes a few rounds to make up for.
constexpr int Rounds = 4;
constexpr float Exact = 0.02f;  // degrees

/// How much of a turn is made. It has no jumps, so a target that passes behind does not throw the head
/// around.
float ShareWithin(float limit, float angle) {
    if (angle <= limit || limit >= 180)
        return 1;
    // With a limit of 80, a target at 130 degrees gets 80 * 50 / 100 = 40 degrees, a share of
    // about 0.31, and one at 180 gets none.
    return limit * (180 - angle) / (180 - limit) / angle;
}

}  // namespace

void LookAt::Describe(ClassOf<LookAt>& it) {
    it.Inherits<Solver>();
    it.RunsAfter<FeetOnGround>();
    it.Field("bones", &LookAt::bones);
    it.Field("target", &LookAt::target);
    it.Field("muzzle", &LookAt::muzzle);
    it.Field("limit", &LookAt::limit);
    it.Field("speed", &LookAt::speed);
}

void LookAt::Solve() {
    if (!target || bones.empty())
        return;
    Skeleton& skeleton = Bones();
    const Vector3 goal = target->transform.Position();
    const int last = skeleton.Find(bones.back());
    const Bone& looking = skeleton.Model().bones[static_cast<std::size_t>(last)];
    Vector3 from = muzzle ? muzzle->transform.Position() : skeleton.Position(last);
    Vector3 direction = muzzle
                            ? muzzle->transform.Forward()
                            : skeleton.Rotation(last) * looking.toBone.Vector(Vector3::Forward).Normalized();
    const Vector3 start = direction;
    const float share = ShareWithin(limit, Angle(start, goal - from));

    const Vector3 before = looked == Vector3::Zero ? start : looked;
    const auto wanted = [&] {
        const Vector3 there =
            Slerp(Quaternion::Identity, Quaternion::FromTo(start, goal - from), share) * start;
        // Without a speed both are 0, so the whole way is made at once.
        const float way = speed > 0 ? Angle(before, there) : 0, step = speed * FrameTime();
        if (way <= step)
            return there;
        return Slerp(Quaternion::Identity, Quaternion::FromTo(before, there), step / way) * before;
    };

    for (int round = 0; round < Rounds; round++) {
        looked = wanted();
        if (Angle(direction, looked) < Exact)
            return;
        for (std::size_t i = 0; i < bones.size(); i++) {
            const int bone = skeleton.Find(bones[i]);
            // Of three bones the first takes a third of what is left, the second half of the rest
            // and the last all of it. The aim is worked out anew for each, because the turn before
            // it has moved from.
            const Quaternion turn =
                Slerp(Quaternion::Identity, Quaternion::FromTo(direction, looked = wanted()),
                      1 / static_cast<float>(bones.size() - i));
            const Vector3 pivot = skeleton.Position(bone);
            skeleton.SetRotation(bone, turn * skeleton.Rotation(bone));
            from = pivot + turn * (from - pivot);
            direction = turn * direction;
        }
    }
}
