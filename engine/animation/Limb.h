#pragma once

#include <string>

#include "engine/animation/Skeleton.h"

/// Where a limb ends.
struct LimbEnd {
    /// The hand or foot.
    std::string bone;
    /// For limbs without such a bone: this one is the lower half then, and the limb ends here in its space.
    Vector3 tip;

    static void Describe(ClassOf<LimbEnd>& it);
};

/// An arm or a leg: two bones with a joint that bends one way only.
class Limb {
public:
    /// The joint points to `bend`, in the space of the model as it was made. Zero takes that from its shape,
    /// and forward where the limb was made straight.
    Limb(Skeleton& skeleton, const LimbEnd& end, Vector3 bend = {});

    /// Where the limb ends now.
    Vector3 End() const;
    float Length() const;
    int Upper() const { return upper; }
    int Lower() const { return lower; }
    /// The bone of the hand or foot; -1 when there is none.
    int EndBone() const { return end; }

    /// Where the joint should point while the body is as it is now.
    Vector3 Bend() const;
    /// Bends the limb until it ends at a place, or as near to it as it gets.
    void Reach(Vector3 goal, Vector3 bend);

private:
    const Bone& Made(int bone) const { return skeleton.Model().bones[static_cast<std::size_t>(bone)]; }
    Quaternion Turned(int bone, Vector3 alongInBone, Vector3 along, Vector3 hinge) const;

    Skeleton& skeleton;
    int upper, lower, end;
    Vector3 tip;    // in the space of the lower bone
    Vector3 bend;   // in the space of the model as it was made
    Vector3 hinge;  // the axis of the joint, there too
};
