#pragma once

#include <array>
#include <optional>
#include <string>

#include "engine/animation/Skeleton.h"

/// How a finger lies, in degrees. With all at 0 it runs straight along the hand, however the model was made.
struct FingerPose {
    /// Toward the palm, at its three joints from the root on.
    Vector3 curl;
    /// Toward the side of the thumb.
    float spread = 0;
    /// Of the way in which its outer joints curl: at 90 that is toward the little finger, as a thumb does.
    float twist = 0;

    bool operator==(const FingerPose&) const = default;
    static void Describe(ClassOf<FingerPose>& it);
};

/// Where the wrist is, as seen from the point that a hand follows. It is given for a right hand, and mirrored
/// for a left one. Unturned, the fingers point forward and the side of the thumb is up.
struct WristPlace {
    Vector3 position;
    /// Euler angles.
    Vector3 turn;

    // `sign` is -1 for a left hand and 1 for a right one.
    Vector3 Position(float sign) const { return position.Scaled({sign, 1, 1}); }
    Quaternion Rotation(float sign) const { return Quaternion::Euler(turn.Scaled({1, sign, sign})); }

    bool operator==(const WristPlace&) const = default;
    static void Describe(ClassOf<WristPlace>& it);
};

/// A shape of either hand.
struct HandPose {
    WristPlace wrist;
    FingerPose thumb, index, middle, ring, little;

    bool operator==(const HandPose&) const = default;
    static void Describe(ClassOf<HandPose>& it);
};

FingerPose Blend(const FingerPose& a, const FingerPose& b, float share);
HandPose Blend(const HandPose& a, const HandPose& b, float share);

/// Bends the fingers of one hand, whose bones are called "Hand.R", "Thumb1.R" to "Thumb3.R", and so on for
/// "Index", "Middle", "Ring" and "Little"; or the same with ".L".
class Fingers {
public:
    /// Throws when a bone is missing. `sign` is -1 for the left hand and 1 for the right one.
    Fingers(Skeleton& skeleton, float sign);

    /// How the hand was turned when the model was made; none for one without fingers.
    static std::optional<Quaternion> MadeHand(const Rig& rig, float sign);

    void Shape(Skeleton& skeleton, const HandPose& pose);

private:
    struct Joint {
        int bone = 0;
        // As it was made, seen from the bone of the hand.
        Vector3 along;
        Quaternion made;
        Quaternion local;
    };
    using Finger = std::array<Joint, 3>;

    void Bend(Finger& finger, const FingerPose& pose) const;

    float sign;
    /// From the hand to its bone.
    Quaternion inHandBone;
    std::array<Finger, 5> fingers;
    std::optional<HandPose> bent;
};
