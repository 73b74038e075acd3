/*
 * Solving takes two passes around one move of the hips: the first reads each foot in its animated
 * pose and looks up the ground under it, the second bends the legs to the places it noted. The
 * hips move in between because they carry the legs, so a foot measured later would count their
 * sinking twice.
 */
#include "engine/animation/FeetOnGround.h"

#include <algorithm>

#include "engine/animation/TrackedBody.h"
#include "engine/maths/Numbers.h"

namespace {

/// In metres a second.
constexpr float Pace = 2;

}  // namespace

void FeetOnGround::Describe(ClassOf<FeetOnGround>& it) {
    it.Inherits<Solver>();
    it.RunsAfter<TrackedBody>();
    it.Field("feet", &FeetOnGround::feet);
    it.Field("hips", &FeetOnGround::hips);
    it.Field("ground", &FeetOnGround::ground);
    it.Field("reach", &FeetOnGround::reach);
}

void FeetOnGround::Solve() {
    if (!ground)
        return;
    Skeleton& skeleton = Bones();
    const float floor = skeleton.transform.Position().y, most = Pace * FrameTime();
    std::vector<Limb> legs;
    std::vector<Vector3> places, normals;
    rises.resize(feet.size());
    float lowest = 0;
    for (std::size_t i = 0; i < feet.size(); i++) {
        legs.emplace_back(skeleton, feet[i]);
        const Vector3 foot = legs[i].End();
        // The search starts `reach` above the floor and goes twice as deep: with 0.5 it covers 0.5
        // m above to 0.5 m below.
        const auto found = ground->Below({foot.x, floor + reach, foot.z}, 2 * reach);
        rises[i] = MoveToward(rises[i], found ? found->point.y - floor : 0, most);
        places.push_back(foot + Vector3::Up * rises[i]);
        normals.push_back(found ? found->normal : Vector3::Up);
        lowest = std::min(lowest, rises[i]);
    }
    sinking = MoveToward(sinking, lowest, most);
    const int carrier = skeleton.Find(hips);
    skeleton.SetPosition(carrier, skeleton.Position(carrier) + Vector3::Up * sinking);
    for (std::size_t i = 0; i < feet.size(); i++) {
        const int foot = legs[i].EndBone();
        // Taken before the leg bends, which would turn the foot along with it.
        const Quaternion turn = foot < 0 ? Quaternion::Identity : skeleton.Rotation(foot);
        legs[i].Reach(places[i], legs[i].Bend());
        if (foot >= 0)
            skeleton.SetRotation(foot, Quaternion::FromTo(Vector3::Up, normals[i]) * turn);
    }
}
