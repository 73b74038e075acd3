#pragma once

#include "engine/objects/SceneObject.h"

/// A block that spins, and rises and sinks with a rest before each way.
class MoveBlock : public Component {
public:
    static void Describe(ClassOf<MoveBlock>& it);

    /// Below 0 it starts at the top.
    float moveYAmount = 20;
    float moveSpeed = 1, waitTime = 5, rotateSpeed = 10;

private:
    void OnFirstFrame() override;
    void OnFrame() override;

    /// The heights that it goes to now, and after that.
    float goal = 0, nextGoal = 0;
    float rest = 0;
};
