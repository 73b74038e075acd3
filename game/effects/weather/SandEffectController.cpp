/*
 * Lets particles and wind sound grow and fade together. ActivateWind and DeactivateWind set the
 * trend, OnFrame moves the rate accordingly, and Blow applies it to both.
 */
#include "game/effects/weather/SandEffectController.h"

#include <algorithm>
#include <utility>

void SandEffectController::Describe(ClassOf<SandEffectController>& it) {
    it.Field("rateMax", &SandEffectController::rateMax);
    it.Field("waitingTime", &SandEffectController::waitingTime);
    it.Method("ActivateWind", &SandEffectController::ActivateWind);
    it.Method("DeactivateWind", &SandEffectController::DeactivateWind);
}

void SandEffectController::OnCreated() {
    sandParticles = object.Get<Particles>();
    windAudio = object.Get<SoundSource>();
    if (windAudio)
        fullVolume = windAudio->volume;
}

void SandEffectController::ActivateWind() {
    if (sandParticles->IsEmitting())
        return;
    trend = Trend::Swelling;
    Blow(0);
    sandParticles->Play();
    if (windAudio)
        windAudio->Play();
}

void SandEffectController::DeactivateWind() {
    // A gust that still swells ignores the call and goes on to full strength.
    if (sandParticles->IsEmitting() && trend != Trend::Swelling)
        trend = Trend::Dying;
}

void SandEffectController::OnFrame() {
    if (trend == Trend::Steady)
        return;
    const float change = FrameTime() / std::max(waitingTime, 1e-4f);
    // With a waitingTime of 0.1 the rate changes by 10 a second, so a rateMax of 100 takes 10
    // seconds.
    const float rate = sandParticles->rate + (trend == Trend::Swelling ? change : -change);
    Blow(std::clamp(rate, 0.0f, float(rateMax)));
    if (trend == Trend::Swelling ? rate < rateMax : rate > 0)
        return;
    // At full strength the gust blows on steadily; only one that has died away goes on to be
    // stopped.
    if (std::exchange(trend, Trend::Steady) == Trend::Swelling)
        return;
    sandParticles->Stop();
    if (windAudio)
        windAudio->Stop();
}

void SandEffectController::Blow(float rate) {
    sandParticles->rate = rate;
    // Volume follows the rate: 25 of 100 is a quarter of the full volume. The lower bound of 1
    // keeps a rateMax of 0 from dividing by zero.
    if (windAudio)
        windAudio->volume = fullVolume * rate / std::max(rateMax, 1);
}
