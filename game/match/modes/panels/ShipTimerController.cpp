/*
 * Each frame in which Survival is being played and waits for extraction, joins the translated
 * label with the mode's formatted time. Otherwise the text stays as it was last written.
 */
#include "game/match/modes/panels/ShipTimerController.h"

#include "engine/panels/Text.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/match/modes/GameControllerSurvival.h"

void ShipTimerController::Describe(ClassOf<ShipTimerController>& it) {
    it.Field("timerTxt", &ShipTimerController::timerTxt);
}

void ShipTimerController::OnFrame() {
    if (const auto mode = MatchMode::Played<GameControllerSurvival>(); mode && mode->waitingForExtraction)
        timerTxt->SetText(LocalizationManager::GetText("Time to extraction: ") +
                          mode->GetExtractionTimerFormat());
}
