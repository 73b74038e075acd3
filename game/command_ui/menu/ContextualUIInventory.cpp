#include "game/command_ui/menu/ContextualUIInventory.h"

#include "game/command_ui/multitool/VRRemoteInteractor.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/match/GameControllerBase.h"
#include "game/player/ZelvorPlayerController.h"

void ContextualUIInventory::Describe(ClassOf<ContextualUIInventory>& it) {
    it.Field("structuresEnabledPanel", &ContextualUIInventory::structuresEnabledPanel);
    it.Field("structuresDisabledPanel", &ContextualUIInventory::structuresDisabledPanel);
    it.Field("warningMultitool", &ContextualUIInventory::warningMultitool);
    it.Method("SelectMaterializer", &ContextualUIInventory::SelectMaterializer);
    it.Method("StartGame", &ContextualUIInventory::StartGame);
}

void ContextualUIInventory::OnPanelEnabled() {
    const ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    const AppSettings& settings = *AppSettings::instance;
    EnableMultitool(bool(VRRemoteInteractor::InMainHand()));
    const bool hasMinerals = GameControllerBase::instance && GameControllerBase::instance->waveManager;
    if (!hasMinerals || !settings.contextualBasicStructuresEnabled ||
        (!rig.materializerEnabled && settings.gameState == GameState::WaitingToStart))
        DisableStructures();
}

void ContextualUIInventory::EnableMultitool(bool isEnabled) {
    if (structuresEnabledPanel->IsActiveSelf())
        return;
    structuresEnabledPanel->SetActive(isEnabled);
    structuresDisabledPanel->SetActive(false);
    warningMultitool->SetActive(!isEnabled);
}

void ContextualUIInventory::DisableStructures() {
    structuresEnabledPanel->SetActive(false);
    structuresDisabledPanel->SetActive(true);
    warningMultitool->SetActive(false);
}

void ContextualUIInventory::SelectMaterializer() {
    VRRemoteInteractor::TakeInHand();
    OnPanelEnabled();
}

void ContextualUIInventory::StartGame() {
    if (GameControllerBase::instance)
        GameControllerBase::instance->StartGameBase();
    OnPanelEnabled();
}
