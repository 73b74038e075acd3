/*
 * Listens to a lid and lets its value drive a text and the visibility of the contents, with log
 * lines at both ends of its range.
 */
#include "game/spares/doors/ChestController.h"

#include "engine/log/Log.h"
#include "engine/panels/Text.h"
#include "engine/text/NumberText.h"
#include "game/spares/doors/Lid.h"

void ChestController::Describe(ClassOf<ChestController>& it) {
    it.Field("controllable", &ChestController::controllable);
    it.Field("displayText", &ChestController::displayText);
    it.Field("contentsRoot", &ChestController::contentsRoot);
    it.Field("outputOnMax", &ChestController::outputOnMax);
    it.Field("outputOnMin", &ChestController::outputOnMin);
}

void ChestController::OnCreated() {
    if (!controllable)
        controllable = object.Get<Lid>();
    controllable->ValueChanged.Add(*this, &ChestController::ValueChanged);
    // Whether to log is settled here, once: a text that is empty at this point never gets a
    // listener.
    if (!outputOnMax.empty())
        controllable->MaxLimitReached.Add(*this, [this] { LogInfo(outputOnMax); });
    if (!outputOnMin.empty())
        controllable->MinLimitReached.Add(*this, [this] { LogInfo(outputOnMin); });
    // Brings text and contents to the closed state before the lid first reports a value.
    ValueChanged(0);
}

void ChestController::ValueChanged(float value) {
    if (displayText)
        displayText->SetText(Fixed(value, 1));
    // At 0.1 or less the contents stay hidden, so a lid that is barely ajar shows nothing.
    if (contentsRoot)
        contentsRoot->SetActive(value > 0.1f);
}
