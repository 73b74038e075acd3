#pragma once

#include <string>

#include "engine/objects/Component.h"

/// Shows one hand and its forearm without a body, from the pair of arms in the `Model` and `Skeleton` on its
/// object: a giant's, or one that only points. The object is the hand's point, as a controller is.
class LooseHand : public Component {
public:
    static void Describe(ClassOf<LooseHand>& it);

    bool isLeft = false;
    std::string pose = "HandOpen";

    void SetPose(const std::string& poseName);

private:
    void OnCreated() override { SetPose(pose); }
};
