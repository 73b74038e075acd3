#include "game/tutorials/TipGeneratorController.h"

#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/utilities/Dice.h"
#include "game/world/WorldEditor.h"

void TipGeneratorController::Describe(ClassOf<TipGeneratorController>& it) {
    it.Field("loadingText", &TipGeneratorController::loadingText);
    it.Field("tipText", &TipGeneratorController::tipText);
    it.Field("tips", &TipGeneratorController::tips);
}

void TipGeneratorController::GenerateTip() {
    const bool hasTip = LocalizationManager::instance && !WorldEditor::instance;
    tipText->object.SetActive(hasTip);
    loadingText->SetText(LocalizationManager::GetText("LOADING"));
    if (hasTip)
        tipText->SetText(LocalizationManager::GetText("Tip" + std::to_string(dice->Int(0, tips))));
}
