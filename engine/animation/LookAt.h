#pragma once

#include "engine/animation/Solver.h"

/// Turns bones so that the last of them looks at a target, or so that a muzzle points at it: a head and its
/// neck, a whole back with a gun in its hands.
class LookAt : public Solver {
public:
    static void Describe(ClassOf<LookAt>& it);

    /// From the lowest to the highest; each takes its share of the turn.
    std::vector<std::string> bones;
    /// Without one nothing is turned.
    Ref<SceneObject> target;
    /// Something below the last bone that is to point at the target with its forward axis.
    Ref<SceneObject> muzzle;
    /// The widest turn in degrees. The further a target lies behind, the less is tried.
    float limit = 80;
    /// In degrees a second; with 0 it follows its target at once.
    float speed = 0;

private:
    void OnEnabled() override { looked = Vector3::Zero; }
    void Solve() override;

    Vector3 looked;
};
