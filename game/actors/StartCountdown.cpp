/*
 * Compares the match's clock with the length of the opening countdown, which only versus modes
 * have: a `gameStartCoolDown` of 10 makes it 13 seconds.
 */
#include "game/actors/StartCountdown.h"

#include "game/foundation/settings/AppSettings.h"
#include "game/match/GameControllerBase.h"

bool AreCountedDownToStart() {
    const Ref<GameControllerBase> match = GameControllerBase::instance;
    // The match is tested first, because `SecondsOfStart` reads its waves.
    return match && match->gameDuration < SecondsOfStart();
}

float SecondsOfStart() {
    // "3", "2" and "1", which the opening wave brings.
    constexpr float Counted = 3;
    return AppSettings::instance->IsPlayingInVersusMode()
               ? GameControllerBase::instance->waveManager->gameStartCoolDown + Counted
               : 0;
}
