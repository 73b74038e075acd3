/*
 * On Easy, overwrites the wave manager's countdown from handlers of its starting and wave-cleared
 * events. Each handler asks for the difficulty when its event comes, so a choice made after the
 * first frame still counts; at other difficulties the countdown is left alone.
 */
#include "game/match/waves/EasyPace.h"

#include "game/foundation/settings/AppSettings.h"
#include "game/match/GameControllerBase.h"

namespace {

bool IsEasyMatch() {
    return AppSettings::instance->difficulty == AppSettings::Difficulty::Easy;
}

}  // namespace

void EasyPace::Describe(ClassOf<EasyPace>& it) {
    it.Field("start", &EasyPace::start);
    it.Field("pause", &EasyPace::pause);
}

void EasyPace::OnFirstFrame() {
    WaveManager& director = *GameControllerBase::instance->waveManager;
    director.GameStartingEvent.Add(*this, &EasyPace::BeforeTheFirst);
    director.WaveClearedEvent.Add(*this, &EasyPace::BetweenWaves);
}

void EasyPace::BeforeTheFirst() {
    if (IsEasyMatch())
        GameControllerBase::instance->waveManager->waveCountdown = start;
}

void EasyPace::BetweenWaves() {
    if (IsEasyMatch())
        GameControllerBase::instance->waveManager->waveCountdown = pause;
}
