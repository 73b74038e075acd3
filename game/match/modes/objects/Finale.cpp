/*
 * Plays a victory as two routines on the same clock. Show runs the cues and the exposure until the
 * departure, while GoHome, started by it, sleeps until then and takes over with the ship. GoHome
 * hides the boarding behind darkened lids.
 */
#include "game/match/modes/objects/Finale.h"

#include "engine/maths/Numbers.h"
#include "engine/objects/Find.h"
#include "engine/scenery/Surroundings.h"
#include "engine/scenery/Vignette.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/match/waves/WaveEnemy.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/vehicles/ships/ExtractionShipController.h"

void Finale::Describe(ClassOf<Finale>& it) {
    it.Inherits<VictorySight>();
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

// With a departure at 12 this gives 21.5 seconds.
float Finale::SecondsToSee() const {
    constexpr float UntilTheShipIsFarAway = 9.5f;
    return departure + UntilTheShipIsFarAway;
}

Routine Finale::Show() {
    // The director would take away what is left of the swarm, before anything could fell it.
    for (const Ref<WaveEnemy>& enemy : FindAll<WaveEnemy>())
        enemy->Destroy();
    Start(GoHome());
    std::size_t next = 0;
    for (float now = 0; now < departure; now += FrameTime()) {
        // The cues must be sorted by second, as one that is not yet due holds up those behind it.
        // A long frame catches up on several, and a cue at or after the departure is not played.
        for (; next < cues.size() && cues[next].second <= now; ++next) {
            // What goes is switched first, so a thing in both lists ends up shown.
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
    // The loop stops short of full darkness, so it is set here before the ship moves.
    lids->darkness = 1;
    ship->TakeOff();
    // Stays dark until the player is aboard, but for 1.5 seconds at most, so that a player who
    // never boards gets their sight back.
    for (float time = 0; time < LongestBoarding && !isAboard(); time += FrameTime())
        co_await NextFrame();
    for (float time = 0; time < FadeSeconds; time += FrameTime()) {
        lids->darkness = 1 - time / FadeSeconds;
        co_await NextFrame();
    }
    lids->darkness = 0;
}
