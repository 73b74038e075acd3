#pragma once

#include "engine/animation/Limb.h"
#include "engine/animation/Solver.h"

/// Lets an arm or a leg reach for a target: a hand on a wheel, the second hand on a rifle.
class Reach : public Solver {
public:
    static void Describe(ClassOf<Reach>& it);

    LimbEnd end;
    /// Without one the limb stays as it was animated.
    Ref<SceneObject> target;
    /// How much the hand also turns as the target does. A target that isn't turned holds it as the model was
    /// made.
    float turnWeight = 0;
    /// Where the joint points, in the space of the model as it was made; zero takes it from the model's
    /// shape.
    Vector3 bend;

private:
    void Solve() override;
};
