#pragma once

#include "engine/animation/Ground.h"
#include "engine/animation/Limb.h"
#include "engine/animation/Solver.h"

/// Lets a creature that was animated on a floor stand and walk on slopes and steps: each foot is as high
/// above the ground as it was above the floor, and the hips sink until the lowest one reaches it.
class FeetOnGround : public Solver {
public:
    static void Describe(ClassOf<FeetOnGround>& it);

    std::vector<LimbEnd> feet;
    /// The bone that carries the legs.
    std::string hips;
    /// Without one the feet stay as they were animated.
    Ref<Ground> ground;
    /// How far up and down the feet find the ground, in metres.
    float reach = 0.5f;

private:
    void Solve() override;

    /// How much higher the ground is below each foot; they follow it at a pace that looks like stepping.
    std::vector<float> rises;
    float sinking = 0;
};
