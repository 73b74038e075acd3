#include "game/actors/visuals/Remains.h"

#include "engine/effects/Particles.h"
#include "engine/objects/Find.h"
#include "engine/scenery/Drawn.h"
#include "engine/time/Tween.h"

void Remains::ClearAway(Vector3 site) {
    constexpr float Near = 2, Quickly = 0.3f;
    for (const Ref<Remains>& wreck : FindAll<Remains>()) {
        if (Distance(wreck->transform.Position(), site) > Near)
            continue;
        wreck->burnSeconds = Quickly;
        wreck->BurnAway();
    }
}

void Remains::OnFirstFrame() {
    if (seconds > 0)
        Delay(seconds, &Remains::BurnAway);
}

void Remains::BurnAway() {
    // Until the last of its smoke has thinned out.
    constexpr float SmokeSeconds = 7;
    if (std::exchange(isGoing, true))
        return;
    for (const Ref<Particles>& smoke : object.GetAllBelow<Particles>())
        smoke->Stop();
    StartTween(*this, "Burn", burnSeconds, [parts = object.GetAllBelow<Drawn>()](float progress) {
        for (const Ref<Drawn>& part : parts)
            if (part)
                part->SetFloat("dissolve", progress);
    });
    object.DestroyAfter(SmokeSeconds);
}
