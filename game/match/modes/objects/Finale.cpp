#include "game/match/modes/objects/Finale.h"

#include "engine/maths/Numbers.h"
#include "engine/objects/Find.h"
#include "engine/scenery/Surroundings.h"
#include "engine/scenery/Vignette.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/match/GameControllerBase.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/vehicles_ai/vehicles/ships/ExtractionShipController.h"

void Finale::Describe(ClassOf<Finale>& it) {
    it.Field("cues", &Finale::cues);
    it.Field("exposure", &Finale::exposure);
    it.Field("ship", &Finale::ship);
    it.Field("departure", &Finale::departure);
}

void Finale::Cue::Describe(ClassOf<Cue>& it) {
    it.Field("second", &Cue::second);
    it.Field("comes", &Cue::comes);
    it.Field("goes", &Cue::goes);
}

float Finale::SecondsToSee() {
    constexpr float UntilTheShipIsFarAway = 9.5f;
    return instance && instance->hasBegun ? instance->departure + UntilTheShipIsFarAway : 0;
}

void Finale::OnCreated() {
    instance = *this;
    // Before the director, who asks how long it takes.
    GameControllerBase::instance->GameEnded.Add(*this, &Finale::Begin);
}

void Finale::Begin() {
    hasBegun = GameControllerBase::instance->LastGameWon;
    if (!hasBegun)
        return;
    // What is left of the swarm falls to the light, and counts for nobody.
    GameControllerBase::instance->waveManager->aliveEnemies.clear();
    Start(Play());
    Start(GoHome());
}

Routine Finale::Play() {
    std::size_t next = 0;
    for (float now = 0; now < departure; now += FrameTime()) {
        for (; next < cues.size() && cues[next].second <= now; ++next) {
            for (const Ref<SceneObject>& thing : cues[next].goes)
                thing->SetActive(false);
            for (const Ref<SceneObject>& thing : cues[next].comes)
                thing->SetActive(true);
        }
        if (const Ref<Surroundings> air = FindFirst<Surroundings>())
            air->exposure = exposure.At(now);
        co_await NextFrame();
    }
}

Routine Finale::GoHome() {
    constexpr float FadeSeconds = 0.6f, LongestBoarding = 1.5f;
    co_await Seconds(departure);
    const ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    const Ref<Vignette> lids = rig.trackingSpaceRoot->GetBelow<Vignette>();
    const auto isAboard = [&rig] { return rig.myCharacter && rig.myCharacter->isInVehicle; };
    for (float time = 0; time < FadeSeconds; time += FrameTime()) {
        lids->darkness = time / FadeSeconds;
        co_await NextFrame();
    }
    lids->darkness = 1;
    ship->TakeOff();
    for (float time = 0; time < LongestBoarding && !isAboard(); time += FrameTime())
        co_await NextFrame();
    for (float time = 0; time < FadeSeconds; time += FrameTime()) {
        lids->darkness = 1 - time / FadeSeconds;
        co_await NextFrame();
    }
    lids->darkness = 0;
}
