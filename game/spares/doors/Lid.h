#pragma once

#include "engine/objects/Event.h"
#include "engine/objects/SceneObject.h"

/// Tells how far the `HingeJoint` on its object has been turned, by a hand or anything else. Kept for what a
/// hand opens, as a `ChestController`.
class Lid : public Component {
public:
    static void Describe(ClassOf<Lid>& it);

    /// From 0, as it lay at first, to 1 at the far limit.
    Event<float> ValueChanged;
    Event<> MaxLimitReached, MinLimitReached;

private:
    void OnCreated() override { shut = transform.LocalRotation(); }
    void OnFrame() override;

    Quaternion shut;
    float value = 0;
};
