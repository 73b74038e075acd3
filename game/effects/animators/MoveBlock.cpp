/*
 * Spins a block in each frame and, once its rest has run out, moves it toward `goal`. On arrival
 * the two heights swap and a new rest begins.
 */
#include "game/effects/animators/MoveBlock.h"

#include "engine/maths/Vector.h"

void MoveBlock::Describe(ClassOf<MoveBlock>& it) {
    it.Field("moveYAmount", &MoveBlock::moveYAmount);
    it.Field("moveSpeed", &MoveBlock::moveSpeed);
    it.Field("waitTime", &MoveBlock::waitTime);
    it.Field("rotateSpeed", &MoveBlock::rotateSpeed);
}

void MoveBlock::OnFirstFrame() {
    // Starting at height 2 with the default 20, it goes to 22 first and then back to 2.
    nextGoal = transform.Position().y;
    goal = nextGoal + moveYAmount;
    rest = waitTime;
}

void MoveBlock::OnFrame() {
    transform.Turn({0, rotateSpeed * FrameTime(), 0});
    if ((rest -= FrameTime()) > 0)
        return;
    const Vector3 end = transform.Position().Flat() + Vector3::Up * goal;
    transform.SetPosition(MoveToward(transform.Position(), end, moveSpeed * FrameTime()));
    if (Distance(transform.Position(), end) > 1e-3f)
        return;
    std::swap(goal, nextGoal);
    rest = waitTime;
}
