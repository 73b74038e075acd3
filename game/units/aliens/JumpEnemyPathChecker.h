#pragma once

#include "engine/objects/SceneObject.h"

/// For an alien that may be put, or land, where no way leads out: it leaps toward its goal until it finds
/// one, and dies if it never does. Every peer keeps the time; the master acts.
class JumpEnemyPathChecker : public Component {
public:
    static void Describe(ClassOf<JumpEnemyPathChecker>& it);

    /// It leaps so many times further ahead than up.
    float noPathJumpDivider = 6;
    bool pathFounded = false;

    /// It has landed somewhere else. Who has not found a way yet gets no more time.
    void CheckAgain();

private:
    void OnFrame() override;

    float checkPathTimer = 0, autoDestructionTimer = 0;
};
