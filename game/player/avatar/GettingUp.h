#pragma once

#include <array>
#include <vector>

#include "engine/animation/Skeleton.h"

struct LimbEnd;
class TrackedBody;

/// How a body that lies gets to its feet: it pushes itself up with its hands, draws its feet below it, and
/// rises out of its knees.
class GettingUp {
public:
    /// To be called while it still lies.
    void Begin(const TrackedBody& body, Skeleton& skeleton);
    /// Over the pose in which it will stand; the share of the way goes from 0 to 1.
    void Pose(const TrackedBody& body, Skeleton& skeleton, float share) const;
    /// How far from there its hips lay.
    float DistanceTo(Vector3 hips) const { return Distance(hipsPlace, hips); }

private:
    /// The knee is pulled that way meanwhile.
    void PutFoot(Skeleton& skeleton, std::size_t side, const LimbEnd& end, const BonePlace& standing,
                 float share, Vector3 knee) const;
    void PushWithHand(Skeleton& skeleton, const LimbEnd& end, float floor, float share) const;

    /// As it lay: its bones below their parents; in the world its hips, and both feet.
    std::vector<BonePlace> bones;
    Vector3 hipsPlace;
    Quaternion hipsTurn;
    std::array<BonePlace, 2> feet;
};
