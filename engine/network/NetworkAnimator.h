#pragma once

#include <vector>

#include "engine/network/Follower.h"
#include "engine/network/Timeline.h"

class Animator;

/// Gives an animator the parameters that it has for the owner, in step with a `NetworkTransform`. Floats
/// glide, and triggers get through though states are lost. A view must observe it.
class NetworkAnimator : public Follower {
public:
    static void Describe(ClassOf<NetworkAnimator>& it);

    /// Without one, the first on its object or below, as soon as there is any.
    Ref<Animator> animator;

private:
    /// One for each parameter; of a trigger, how often it was set.
    using Numbers = std::vector<float>;

    void Write(ValueList& state) override;
    void Read(StateReader& state, double now) override;
    void Show(double now) override;
    void Forget() override { timeline.Clear(); }

    bool FindAnimator();

    Timeline<Numbers> timeline;
    /// As last written or shown; the next owner counts its triggers on from here.
    Numbers known;
};
