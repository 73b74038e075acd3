#include "game/command_ui/menu/ContextualUIInventory.h"

#include "game/command_ui/multitool/VRRemoteInteractor.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/interaction/VRInteractableItem.h"
#include "game/interaction/VRInteractor.h"
#include "game/match/GameControllerBase.h"
#include "game/player/PersonalInventoryController.h"
#include "game/player/ZelvorPlayerController.h"

namespace {

void EmptyHand(VRInteractor& hand) {
    const Ref<VRInteractableItem> held = hand.heldItem;
    if (!held)
        return;
    hand.Drop();
    const Ref<PersonalInventoryController> inventory = ZelvorPlayerController::instance->inventoryController;
    if (held && inventory && held->object.Tag() != "NeverStore")
        inventory->TryStoreItem(held);
}

}  // namespace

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

void ContextualUIInventory::SelectInventoryItem(const std::string& itemId, Ref<VRInteractableItem> weapon) {
    ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    const Ref<VRInteractableItem> stored =
        rig.inventoryController ? rig.inventoryController->TryGetItem(itemId) : nullptr;
    const Ref<VRInteractableItem> item = stored ? stored : weapon;
    if (!item)
        return;
    VRInteractor& taker = *(hand == SelectedHand::Right ? rig.RightHand : rig.LeftHand);
    VRInteractor& other = *(hand == SelectedHand::Right ? rig.LeftHand : rig.RightHand);
    if (taker.heldItem != item) {
        EmptyHand(taker);
        // A bow needs both hands.
        if (other.heldItem && (other.heldItem == item || other.heldItem->itemId == "PlasmaBow"))
            EmptyHand(other);
        taker.Hover(item);
        taker.TryPickup();
    }
    rig.CloseContextualUI(false);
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
