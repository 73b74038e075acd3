#pragma once

#include "engine/network/NetworkTransform.h"

class RigidBody;

/// For an object with a `RigidBody`, in place of a `NetworkTransform`. Only the owner's physics moves it: for
/// the others it is kinematic, and whoever gets it next has it as the last owner had, flying on if it flew.
class NetworkBody : public NetworkTransform {
public:
    static void Describe(ClassOf<NetworkBody>& it);

private:
    struct Motion {
        bool isKinematic = false;
        Vector3 velocity, turnVelocity;
    };

    void Write(ValueList& state) override;
    void Read(StateReader& state, double now) override;
    void OnFollowingChanged(bool isFollowing) override;

    Motion MotionHere() const;

    Motion ofOwner;
};
