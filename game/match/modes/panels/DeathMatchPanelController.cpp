/*
 * Writes the match clock and the standing of both sides into texts. The clock pulls: once a frame
 * it asks the running match for its time. The standings are pushed: they change only when other
 * code calls SetStatus, with whole kills or with percentages.
 */
#include "game/match/modes/panels/DeathMatchPanelController.h"

#include <cmath>

#include "engine/panels/Text.h"
#include "game/foundation/language/Filled.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/match/GameControllerBase.h"

void DeathMatchTimerController::Describe(ClassOf<DeathMatchTimerController>& it) {
    it.Field("timer", &DeathMatchTimerController::timer);
}

void DeathMatchTimerController::OnLateFrame() {
    const Ref<GameControllerBase> hub = GameControllerBase::instance;
    // Until there is a match with a wave manager, the text keeps what it had.
    if (!hub || !hub->waveManager)
        return;
    const AppSettings& settings = *AppSettings::instance;
    const bool countsDown =
        settings.durationType == DurationType::FixedTime && settings.gameState != GameState::GameEnded;
    timer->SetText(countsDown ? hub->GetGameTimer() : hub->GetGameDuration());
}

void DeathMatchPanelController::Describe(ClassOf<DeathMatchPanelController>& it) {
    it.Inherits<DeathMatchTimerController>();
    it.Field("killsPlayerTeam", &DeathMatchPanelController::killsPlayerTeam);
    it.Field("killsRivalTeam", &DeathMatchPanelController::killsRivalTeam);
}

void DeathMatchPanelController::SetStatus(int allyKills, int rivalKills) const {
    killsPlayerTeam->SetText(std::to_string(allyKills));
    killsRivalTeam->SetText(std::to_string(rivalKills));
}

// Hides the int version of the base class and is not virtual, so the type through which it is
// called decides which one runs. Halves round away from zero: 49.5 is shown as 50.
void DestroyTheBaseController::SetStatus(float allyKills, float rivalKills) const {
    killsPlayerTeam->SetText(Filled("Percent", LocalizationManager::GetNumber(std::round(allyKills))));
    killsRivalTeam->SetText(Filled("Percent", LocalizationManager::GetNumber(std::round(rivalKills))));
}
