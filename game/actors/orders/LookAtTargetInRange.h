#pragma once

#include "engine/objects/SceneObject.h"

class Drawn;
class LookAt;
class TalvecAISystem;

/// Keeps a creature's head on what it fights. During a long attack the head sweeps from side to side.
class LookAtTargetInRange : public Component {
public:
    static void Describe(ClassOf<LookAtTargetInRange>& it);

    // Set by the template.
    Ref<LookAt> lookAtComponent;
    /// Without one it looks at `_target`.
    Ref<TalvecAISystem> talvecComponent;
    Ref<SceneObject> _target;
    /// The pivot of the sweep.
    Ref<SceneObject> targetFollower;
    /// The share of its way that the pivot turns in a second.
    float _speed = 0.5f;
    /// Degrees to each side, and sweeps a second.
    float amplitude = 100, speed = 5;
    /// Seconds into an attack.
    float timeToStartMovement = 0.7f;

private:
    void OnFirstFrame() override;
    void OnFrame() override;

    void Follow(TalvecAISystem& unit);

    Ref<SceneObject> targetObject;
    Ref<Drawn> model;
    float movementTimer = 0;
};
