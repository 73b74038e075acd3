#pragma once

#include "engine/objects/SceneObject.h"

class TalvecAISystem;

/// Lifts a flyer while it passes anything that is tagged "Gate".
class InsectCollisionDetection : public Component {
public:
    static void Describe(ClassOf<InsectCollisionDetection>&) {}

private:
    void OnFirstFrame() override;

    void Probe();

    Ref<TalvecAISystem> talvecSystem;
    bool isAtGate = false;
};
