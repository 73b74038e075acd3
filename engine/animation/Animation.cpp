#include "engine/animation/Animation.h"

#include "engine/animation/Animator.h"
#include "engine/animation/Skeleton.h"
#include "engine/objects/Contain.h"

void Animation::Animate() {
    const float seconds = Game::Current()->clock.FrameTime();
    if (seconds <= 0)
        return;
    // Events may create and destroy; what is new waits for the next frame. Whose files are missing has said
    // so.
    for (const Ref<Animator>& animator : std::vector(animators))
        if (animator && animator->IsOn() && animator->machine)
            Contain(*animator, "animating", [&] { animator->Advance(seconds); });
}

void Animation::SolveLimbs() {
    for (const Ref<Skeleton>& skeleton : std::vector(skeletons))
        if (skeleton && skeleton->IsOn() && skeleton->rig && !skeleton->solvers.empty())
            skeleton->Solve();
}
