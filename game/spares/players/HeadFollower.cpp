/*
 * Puts its object 0.4 straight above `Head` late in each frame, however the head is tilted.
 */
#include "game/spares/players/HeadFollower.h"

void HeadFollower::Describe(ClassOf<HeadFollower>& it) {
    it.Field("Head", &HeadFollower::Head);
}

void HeadFollower::OnLateFrame() {
    constexpr float Above = 0.4f;
    if (Head)
        transform.SetPosition(Head->transform.Position() + Vector3::Up * Above);
}
