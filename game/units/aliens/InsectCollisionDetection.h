#pragma once

#include "engine/objects/SceneObject.h"

class TalvecAISystem;

/// Lifts a flyer while it passes anything that is tagged "Gate", and over what it would else fly into, such
/// as the lintel of an arch.
class InsectCollisionDetection : public Component {
public:
    static void Describe(ClassOf<InsectCollisionDetection>&) {}

private:
    void OnFirstFrame() override;

    void Probe();
    bool IsAtGate() const;
    bool IsFree(float height) const;

    Ref<TalvecAISystem> talvecSystem;
    float usualHeight = 0;
    /// What is added to its heights now.
    float lift = 0;
};
