/*
 * Works out afresh, whenever the page opens, which of three things stands on it: the build cards,
 * the reason why there are none, or the call to take the multitool. `OnPanelEnabled` makes that
 * decision, and the methods that may change its grounds, such as taking the tool or starting the
 * match, run it again afterwards. Weapons take a separate path: `ChosenHand` is asked at the
 * moment of use, so the label on the button and the hand that gets the weapon agree.
 */
#include "game/command_ui/menu/ContextualUIInventory.h"

#include "engine/panels/Text.h"
#include "game/command_ui/menu/ContextualUISpawn.h"
#include "game/command_ui/multitool/VRRemoteInteractor.h"
#include "game/command_ui/strategy/RTSViewController.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/language/LocalizationUIText.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/interaction/VRInteractableItem.h"
#include "game/interaction/VRInteractor.h"
#include "game/match/GameControllerBase.h"
#include "game/player/PersonalInventoryController.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/weapons/selector/UIWeaponSelectorController.h"

void ContextualUIInventory::Describe(ClassOf<ContextualUIInventory>& it) {
    it.Field("structuresEnabledPanel", &ContextualUIInventory::structuresEnabledPanel);
    it.Field("structuresDisabledPanel", &ContextualUIInventory::structuresDisabledPanel);
    it.Field("warningMultitool", &ContextualUIInventory::warningMultitool);
    it.Field("slots", &ContextualUIInventory::slots);
    it.Field("handButton", &ContextualUIInventory::handButton);
    it.Method("ChangeHand", &ContextualUIInventory::ChangeHand);
    it.Method("SelectMaterializer", &ContextualUIInventory::SelectMaterializer);
    it.Method("StartGame", &ContextualUIInventory::StartGame);
}

// `EnableMultitool` comes first and `DisableStructures` last, so a reason not to build outweighs
// the tool in the hand. In the other order, the cards could come back although nothing may be
// built.
void ContextualUIInventory::OnPanelEnabled() {
    const ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    const AppSettings& settings = *AppSettings::instance;
    EnableMultitool(bool(VRRemoteInteractor::InMainHand()));
    const bool hasMinerals = GameControllerBase::instance && GameControllerBase::instance->waveManager;
    // Before the start, cards are withheld only while the rig's materializer is off; once the
    // state has moved on from `WaitingToStart`, that flag no longer counts here.
    if (!hasMinerals || !settings.contextualBasicStructuresEnabled ||
        (!rig.materializerEnabled && settings.gameState == GameState::WaitingToStart))
        DisableStructures();

    slots->SetActive(rig.inventoryController && !rig.climbingEnabled && !RTSViewController::instance);
    handButton->object.SetActive(!settings.FPSMode);
    ShowHand();
}

// When the cards already show, even `false` changes nothing, so putting the tool away does not
// take them from the page. After `DisableStructures` the cards' panel is inactive, and the next
// call decides anew.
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
    // Lessons switch it off until they come to it.
    LocalizationUIText& reason = *structuresDisabledPanel->Get<LocalizationUIText>();
    // With the setting on, the cause was a match without a wave manager or one yet to start; with
    // it off, building as such is held back, and the text says so.
    reason.key = AppSettings::instance->contextualBasicStructuresEnabled ? "NoBuildingTip" : "BuildLaterTip";
    reason.TranslateText();
    warningMultitool->SetActive(false);
}

void ContextualUIInventory::SelectMaterializer() {
    VRRemoteInteractor::TakeInHand();
    OnPanelEnabled();
}

// The page is checked again because the start may lift the condition on `WaitingToStart`.
void ContextualUIInventory::StartGame() {
    if (GameControllerBase::instance)
        GameControllerBase::instance->StartGameBase();
    OnPanelEnabled();
}

// ---- Weapons

Ref<VRInteractor> ContextualUIInventory::ChosenHand() const {
    // `takesOtherHand` is ignored on a flat screen but not cleared, so the choice counts again
    // once the headset is in use.
    const ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    return takesOtherHand && !AppSettings::instance->FPSMode ? rig.SecondaryHand() : rig.MainHand();
}

void ContextualUIInventory::ChangeHand() {
    takesOtherHand = !takesOtherHand;
    ShowHand();
}

void ContextualUIInventory::ShowHand() const {
    // Compares with the right hand itself, not with the main one. If the main hand is the left,
    // the button says "Left" at first and "Right" after one press.
    const bool isRight = ChosenHand() == ZelvorPlayerController::instance->RightHand;
    handButton->SetText(LocalizationManager::GetText(isRight ? "Right" : "Left"));
}

void ContextualUIInventory::SelectInventoryItem(Ref<VRInteractableItem> weapon) {
    ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    if (!weapon || rig.IsDead())
        return;
    const Ref<VRInteractor> chosen = ChosenHand();
    if (chosen->heldItem != weapon) {
        // Noted before the drop, since afterwards the hand can't be asked what it held. The hand
        // has to be empty before the new weapon comes to it.
        const Ref<VRInteractableItem> former = chosen->heldItem;
        chosen->Drop();
        rig.inventoryController->TryStoreItem(former);
        rig.weaponSelector->SelectInventoryItem(*chosen, *weapon);
    }
    // Also reached when the hand already holds this weapon: then nothing is swapped and the menu
    // just closes.
    rig.CloseContextualUI(false);
}

void ContextualUIInventory::Explain(const std::string& name, const std::string& text) {
    structuresEnabledPanel->Get<ContextualUISpawn>()->Explain(name, text);
}
