#pragma once

#include <vector>

#include "engine/objects/Component.h"

class Solver;

/// Switches off limb solvers that a scene can do without, for good: on all but two bodies, and on those too
/// once frames are missed.
class IKEnabler : public Component {
public:
    static void Describe(ClassOf<IKEnabler>& it);

    std::vector<Ref<Solver>> iKs;
    /// Seconds until the frame rate is looked at again.
    float counter = 5;

private:
    void OnFirstFrame() override;
    void CheckFrameRate();
    void SwitchOff();
};
