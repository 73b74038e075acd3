/*
 * Runs a chain of delayed calls that begins three seconds after the first frame. Each call ends
 * the gust before and may start another, and activeEffect remembers which one to end next time.
 */
#include "game/effects/weather/EnvironmentEffectsController.h"

#include "game/effects/weather/SandEffectController.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/utilities/Dice.h"
#include "game/match/GameControllerBase.h"
#include "game/match/WaveManager.h"

void EnvironmentEffectsController::Describe(ClassOf<EnvironmentEffectsController>& it) {
    it.Field("sandGround", &EnvironmentEffectsController::sandGround);
    it.Field("maxRandom", &EnvironmentEffectsController::maxRandom);
    it.Field("startWithIndex", &EnvironmentEffectsController::startWithIndex);
}

void EnvironmentEffectsController::OnFirstFrame() {
    Delay(3, &EnvironmentEffectsController::ToggleEffects);
}

void EnvironmentEffectsController::ToggleEffects() {
    // Comes before the early return below, or the first calm would end the chain.
    Delay(dice->Float(10, 20), &EnvironmentEffectsController::ToggleEffects);
    // With 3 gusts and a maxRandom of 5, the numbers 3 and 4 bring a calm.
    const int index = startWithIndex >= 0 ? startWithIndex : dice->Int(0, maxRandom);
    if (activeEffect)
        activeEffect->DeactivateWind();
    if (!ShouldEffectRun() || index >= std::ssize(sandGround))
        return;
    activeEffect = sandGround[index];
    activeEffect->ActivateWind();
}

bool EnvironmentEffectsController::ShouldEffectRun() {
    const Ref<GameControllerBase> hub = GameControllerBase::instance;
    // Where there are no waves, or in the Steam store's build, gusts may blow at any time.
    if (!hub || !hub->waveManager || AppSettings::instance->currentStore == AppSettings::Store::Steam)
        return true;
    using enum WaveManager::Spawnstate;
    return hub->waveManager->state == WaitingToStart || hub->waveManager->state == CoolDown;
}
