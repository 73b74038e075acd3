/*
 * Listens to two of the director's events from the first frame on, and overwrites its
 * waveCountdown with the times of this level when the match starts and when a wave has been
 * cleared.
 */
#include "game/match/waves/WavePace.h"

#include "game/foundation/settings/AppSettings.h"
#include "game/match/GameControllerBase.h"

void WavePace::Describe(ClassOf<WavePace>& it) {
    it.Field("start", &WavePace::start);
    it.Field("pause", &WavePace::pause);
}

void WavePace::OnFirstFrame() {
    WaveManager& director = *GameControllerBase::instance->waveManager;
    director.GameStartingEvent.Add(*this, &WavePace::BeforeTheFirst);
    director.WaveClearedEvent.Add(*this, &WavePace::BetweenWaves);
}

void WavePace::BeforeTheFirst() {
    // On the other difficulties nothing is written, so the director's own countdown stands.
    if (AppSettings::instance->difficulty == AppSettings::Difficulty::Easy)
        GameControllerBase::instance->waveManager->waveCountdown = start;
}

void WavePace::BetweenWaves() {
    const AppSettings::Difficulty difficulty = AppSettings::instance->difficulty;
    if (difficulty == AppSettings::Difficulty::Easy || difficulty == AppSettings::Difficulty::Normal)
        GameControllerBase::instance->waveManager->waveCountdown = pause;
}
