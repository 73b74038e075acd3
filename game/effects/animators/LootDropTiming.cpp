/*
 * Turns frame time into a share from 0 to 1 for the derived class, through `Run` until `FadeOut`
 * is called and through `Fade` from then on. Only `OnEnabled` ends a fade.
 */
#include "game/effects/animators/LootDropTiming.h"

#include "engine/maths/Numbers.h"

void LootDropTiming::Describe(ClassOf<LootDropTiming>& it) {
    it.Field("GraphTimeMultiplier", &LootDropTiming::GraphTimeMultiplier);
    it.Field("IsLoop", &LootDropTiming::IsLoop);
    it.Field("FadeOutTime", &LootDropTiming::FadeOutTime);
    it.Method("FadeOut", &LootDropTiming::FadeOut);
}

void LootDropTiming::OnEnabled() {
    seconds = 0;
    fadingSeconds.reset();
    Run(0);
}

void LootDropTiming::OnFrame() {
    if (fadingSeconds)
        return Fade(Clamp01((*fadingSeconds += FrameTime()) / FadeOutTime));
    if (seconds >= GraphTimeMultiplier && !IsLoop)
        return;
    // A loop starts over only after `Run` has been given the full 1.
    seconds = (seconds >= GraphTimeMultiplier ? 0 : seconds) + FrameTime();
    Run(Clamp01(seconds / GraphTimeMultiplier));
}
