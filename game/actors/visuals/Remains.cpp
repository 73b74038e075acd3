#include "game/actors/visuals/Remains.h"

#include "engine/effects/Particles.h"
#include "engine/scenery/Drawn.h"
#include "engine/time/Tween.h"

void Remains::OnFirstFrame() {
    if (seconds > 0)
        Start(Smoulder());
}

Routine Remains::Smoulder() {
    constexpr float BurnSeconds = 1.5f;
    /// Until the last of its smoke has thinned out.
    constexpr float SmokeSeconds = 7;
    co_await Seconds(seconds);
    for (const Ref<Particles>& smoke : object.GetAllBelow<Particles>())
        smoke->Stop();
    StartTween(*this, "Burn", BurnSeconds, [parts = object.GetAllBelow<Drawn>()](float progress) {
        for (const Ref<Drawn>& part : parts)
            if (part)
                part->SetFloat("dissolve", progress);
    });
    object.DestroyAfter(SmokeSeconds);
}
