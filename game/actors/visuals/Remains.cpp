#include "game/actors/visuals/Remains.h"

#include <algorithm>

#include "engine/Game.h"
#include "engine/animation/Solver.h"
#include "engine/effects/Particles.h"
#include "engine/objects/Find.h"
#include "engine/physics/Collider.h"
#include "engine/scenery/Drawn.h"
#include "engine/sound/Sounds.h"
#include "engine/time/Tween.h"

void Remains::Describe(ClassOf<Remains>& it) {
    it.Field("seconds", &Remains::seconds);
    it.Field("hulk", &Remains::hulk);
    it.Field("smoke", &Remains::smoke);
}

void Remains::ClearAway(Vector3 site) {
    constexpr float Near = 2, Quickly = 0.3f;
    for (const Ref<Remains>& wreck : FindAll<Remains>()) {
        if (Distance(wreck->transform.Position(), site) > Near)
            continue;
        wreck->burnSeconds = Quickly;
        wreck->BurnAway();
    }
}

void Remains::Leave(SceneObject& body, const Sound& burning) {
    constexpr int MostCorpses = 12;
    constexpr float SecondsToLie = 4, BurnSeconds = 0.75f;
    std::vector<Ref<Remains>> corpses = FindAll<Remains>();
    std::erase_if(corpses, [](const Ref<Remains>& one) { return !one->isCorpse || one->isGoing; });
    if (std::ssize(corpses) >= MostCorpses)
        (*std::ranges::min_element(corpses, {}, &Remains::leftAt))->BurnAway();
    for (const Ref<Solver>& solver : body.GetAllBelow<Solver>())
        solver->SetEnabled(false);
    // Else it would catch shots, and the beam of who builds.
    for (const Ref<Collider>& part : body.GetAllBelow<Collider>())
        part->SetEnabled(false);
    body.SetParent({});
    const Ref<Remains> corpse = body.Add<Remains>();
    corpse->isCorpse = true;
    corpse->seconds = SecondsToLie;
    corpse->burnSeconds = BurnSeconds;
    corpse->burnSound = burning;
    corpse->leftAt = Game::Current()->clock.Now();
}

void Remains::OnFirstFrame() {
    constexpr float SecondsUntilSmoke = 0.6f;
    if (hulk)
        Delay(SecondsUntilCovered, &Remains::ShowHulk);
    if (smoke)
        Delay(SecondsUntilSmoke, &Remains::ShowSmoke);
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
    // Below the cries of those that still live.
    constexpr float Volume = 0.5f;
    if (!burnSound.IsNone())
        sounds->PlayAt(burnSound, transform.Position(), Volume, "Units");
    StartTween(*this, "Burn", burnSeconds, [parts = object.GetAllBelow<Drawn>()](float progress) {
        for (const Ref<Drawn>& part : parts)
            if (part)
                part->SetFloat("dissolve", progress);
    });
    object.DestroyAfter(isCorpse ? burnSeconds : SmokeSeconds);
}
