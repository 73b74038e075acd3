#pragma once

#include <string>
#include <string_view>

#include "engine/animation/Fingers.h"

/// A row of `content/texts/tables/hand_poses.json`.
struct NamedHandPose : HandPose {
    std::string name;
    /// The index finger when it has pulled the trigger of a gun.
    FingerPose pulled;

    /// One serves both hands, so a name may begin with "LeftHand_" or "RightHand_" or leave that out. A null
    /// pointer when there is none.
    static const NamedHandPose* Find(std::string_view name);
    static const NamedHandPose& Open() { return *Find("HandOpen"); }
    static const NamedHandPose& Closed() { return *Find("HandClosed"); }

    static void Describe(ClassOf<NamedHandPose>& it);
};
