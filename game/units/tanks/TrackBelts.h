#pragma once

#include <string>
#include <vector>

#include "engine/animation/Skeleton.h"

/// Has the belts of a tracked model run as it drives. The plates of each side of a belt are a bone, which
/// slides along by one plate and starts again.
class TrackBelts : public Component {
public:
    static void Describe(ClassOf<TrackBelts>& it);

    struct Belt {
        std::string bone;
        /// From one plate to the next, the way that they run when it drives ahead; in metres of the model.
        Vector3 plate;

        static void Describe(ClassOf<Belt>& it);
    };

    // Set by the template.
    Ref<Skeleton> skeleton;
    /// The first is the one on the ground.
    std::vector<Belt> belts;

private:
    void OnFirstFrame() override;
    void OnLateFrame() override;

    struct Run {
        int bone = 0;
        BonePlace rest;
        Vector3 plate;
    };
    std::vector<Run> runs;
    Vector3 lastPosition;
    /// Of a plate.
    float share = 0;
};
