/*
 * Turns presses of the thumb, menu and map buttons into opening or closing the hand menu and the
 * weapon selector, and looks after the main hand meanwhile. Opening by hand stores the held item
 * in prevItem before the multitool takes its place, and closing reads prevItem to decide what the
 * hand gets back. contextualUIOpen steers nearly every button, and fireWeaponsEnabled is off while
 * the menu is open. A pause makes opening and closing return early, so a caller that needs the
 * result has to look at contextualUIOpen afterwards.
 */
#include "game/player/rig/RigMenu.h"

#include "engine/network/Network.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/command_ui/hud/PlayerHUDController.h"
#include "game/command_ui/menu/ContextualUIController.h"
#include "game/command_ui/menu/ContextualUIGame.h"
#include "game/command_ui/multitool/VRRemoteInteractor.h"
#include "game/editor/things/EditorOptions.h"
#include "game/foundation/PlaceRules.h"
#include "game/foundation/platform/PlayerGear.h"
#include "game/foundation/sound/SoundManager.h"
#include "game/interaction/AskRig.h"
#include "game/interaction/VRInteractableItem.h"
#include "game/interaction/VRInteractor.h"
#include "game/match/GameControllerBase.h"
#include "game/menu/MainMenuController.h"
#include "game/multiplayer/voice/PlayerVoiceManager.h"
#include "game/player/PersonalInventoryController.h"
#include "game/player/flat/FPSController.h"
#include "game/weapons/guns/VRGunHandler.h"
#include "game/weapons/selector/UIWeaponSelectorController.h"

// The strings do not follow when a method is renamed.
void RigMenu::Describe(ClassOf<RigMenu>& it) {
    it.Inherits<RigTacticalView>();
    it.Method("CloseContextualUI", &RigMenu::CloseContextualUI);
    it.Method("ContextualButtonClicked", &RigMenu::ContextualButtonClicked);
    it.Method("WeaponSelectorClicked", &RigMenu::WeaponSelectorClicked);
}

void RigMenu::OpenContextualUI(bool manual, bool saveWeapons) {
    // After a match the end board has the last word, and the ways out.
    if (AppSettings::instance->isPaused || AppSettings::instance->gameState == GameState::GameEnded)
        return;
    if (weaponSelector)
        weaponSelector->CloseUI(false);
    // Has to come before the multitool is selected, or the multitool itself would be remembered.
    if (manual && saveWeapons)
        RememberHeldItem();
    if (manual && AppSettings::instance->MultitoolWithMenu)
        SelectInventoryItem("Multi");
    contextualUIOpen = true;
    fireWeaponsEnabled = false;
    if (const Ref<ContextualUIController> menu = contextualUIController) {
        // Read before a panel is shown. The two edit panels are never reopened this way, and the
        // inventory stands in for them, as it does when there is no last panel.
        const Ref<SceneObject> last = menu->lastPanel;
        const bool showsLast = AppSettings::instance->contextualShowsLastTab && last &&
                               last != menu->editActorPanel && last != menu->editStructurePanel;
        menu->FollowObject(InterCom);
        menu->OpenUI(manual);
        menu->ShowPanel(showsLast ? last : menu->inventoryPanel);
    }
    SoundManager::instance->PlayOpenMenu();
}

// With a gun in hand, the gun is remembered. With something that is held only by gripping, nothing
// is. While a building is being placed, a full hand leaves the earlier memory alone. With an empty
// hand, the memory lasts only if the inventory still has that very item under its id.
void RigMenu::RememberHeldItem() {
    ReleaseSecondGrips();
    const Ref<VRInteractableItem> held = MainHand()->heldItem;
    // What a hand only has as long as it grips stays where the multitool took its place.
    if (held && !IsPlacing())
        prevItem = AskRig::IsWeapon(*held) || held->getToggleToPickup() ? held : nullptr;
    // From the body it comes to an empty hand too, but not from wherever it was put down.
    if (!held && prevItem && inventoryController &&
        inventoryController->TryGetItem(prevItem->itemUID) != prevItem)
        prevItem = nullptr;
}

void RigMenu::CloseContextualUI(bool restoreWeapon) {
    if (AppSettings::instance->isPaused)
        return;
    if (restoreWeapon)
        GiveBackHeldItem();
    contextualUIOpen = false;
    // The menu can close after the player's death, and the dead must not get their fire back by
    // it.
    fireWeaponsEnabled = !IsDead();
    if (contextualUIController) {
        contextualUIController->UnFollowObject();
        contextualUIController->CloseUI();
    }
    SoundManager::instance->PlayCloseMenu();
}

void RigMenu::GiveBackHeldItem() {
    // What has come into the hand since stays there, such as the gun of a body that was late.
    const Ref<VRInteractableItem> held = MainHand()->heldItem;
    // Goes on in two cases: the hand has the multitool and that is not the remembered item, or
    // both hand and memory are empty. A gun picked up in the meantime therefore stays, and so does
    // a multitool that was held before the menu opened.
    if ((prevItem || held) && (!HoldsMultitool() || prevItem == held))
        return;
    if (!CanRestorePrevItem())
        return PutAwayHeldItem();
    // A gun in the other hand that needs both hands, or climbing, claims the main hand, so its
    // item is put away instead of restored.
    const Ref<VRInteractableItem> other = SecondaryHand()->heldItem;
    const Ref<VRGunHandler> gun = other ? other->object.Get<VRGunHandler>() : nullptr;
    if (climbingEnabled || (gun && gun->bothHandsRequired))
        PutAwayHeldItem();
    else
        RestorePrevItem();
}

void RigMenu::ToggleContextualUI() {
    if (contextualUIOpen)
        CloseContextualUI(true);
    else
        OpenContextualUI(true, true);
}

// With the setting on, this button opens the selector and the left one the menu; with it off, the
// reverse. During a placement the right button always reaches ContextualButtonClicked, which
// cancels it.
void RigMenu::RightThumbClicked() {
    // A building that waits for its place is given up by the hand that holds it.
    if (playerGear->Uses(&AppSettings::ContextualRight) && !IsPlacing())
        WeaponSelectorClicked();
    else
        ContextualButtonClicked();
}

void RigMenu::LeftThumbClicked() {
    if (playerGear->Uses(&AppSettings::ContextualRight))
        ContextualButtonClicked();
    else
        WeaponSelectorClicked();
}

void RigMenu::ContextualButtonClicked() {
    if (!AppSettings::instance->contextualMenuEnabled)
        return;
    // The hand is chosen before the menu opens, so that a pinned menu appears on the right side at
    // once.
    SetContextualHand();
    if (!IsPlacing())
        return ToggleContextualUI();
    VRRemoteInteractor::InMainHand()->CancelPlacement();
    CloseContextualUI(true);
}

void RigMenu::LayDownCommands() {
    const Ref<FPSController> flat = *FPSController::active;
    const bool isFromAbove = climbingEnabled || (flat && flat->IsFromAbove());
    // Asked before the cancelling, since the answer is still needed below to decide whether the
    // menu has to close.
    const bool wasPlacing = IsPlacing();
    if (wasPlacing)
        VRRemoteInteractor::InMainHand()->CancelPlacement();
    if ((wasPlacing || contextualUIOpen) && !isFromAbove)
        CloseContextualUI(true);
    if (weaponSelector)
        weaponSelector->CloseUI(false);
}

void RigMenu::SetContextualHand() const {
    if (contextualUIController && contextualUIController->pinnedToHand)
        contextualUIController->PinToSecondaryHand();
}

void RigMenu::WeaponSelectorClicked() {
    if (!AppSettings::instance->weaponsMenuEnabled)
        return;
    if (!PlaceRules::Here().allowsWeapons) {
        // At a screen the mouse is precise enough.
        if (EditorOptions::instance && EditorOptions::instance->Now().advancedMode &&
            !AppSettings::instance->FPSMode)
            SetEditorClimber(!climbingEnabled);
        return;
    }
    if (weaponSelector && weaponSelector->IsOpen()) {
        weaponSelector->CloseUI(false);
    } else if (weaponSelector) {
        // The main hand gets its item back before the selector opens. OpenContextualUI closes the
        // selector in turn, so the two do not compete for the hand.
        if (contextualUIOpen)
            CloseContextualUI(true);
        weaponSelector->OpenUI();
    }
}

void RigMenu::MenuButtonClicked() {
    // Comes before all other meanings of the button, so a press that ends a pause does nothing
    // else.
    if (EndPause())
        return;
    // Before the menu's panels there is nothing to pause, and they have the ways out. Who has strolled past
    // them comes back.
    if (MainMenuController::instance && !contextualUIOpen)
        return MainMenuController::instance->CallPlayer();
    if (PlaceRules::Here().handsAreFree)
        return;
    // A menu that lacks the page leaves the button to whatever else listens to it.
    if (!contextualUIOpen && !(contextualUIController && contextualUIController->gamePanel))
        return;
    ToggleContextualUI();
    // Toggling may have closed the menu or been refused, so the page is shown only if the menu is
    // open now. It replaces the panel that OpenContextualUI chose.
    if (contextualUIOpen && contextualUIController)
        contextualUIController->ShowPanel(contextualUIController->gamePanel);
}

bool RigMenu::EndPause() {
    const Ref<GameControllerBase> hub = GameControllerBase::instance;
    // Only the room's master can end a pause. For anyone else this is false, and the press keeps
    // its usual meaning.
    if (!hub || !hub->IsPaused() || !network->Room().IsMaster())
        return false;
    contextualUIController->gamePanel->Get<ContextualUIGame>()->Continue();
    return true;
}

void RigMenu::PauseIfAlone() const {
    const Ref<GameControllerBase> hub = GameControllerBase::instance;
    // IsRunning is asked first, because hub is used without a check later in the condition. A
    // match that already stands is not paused again.
    if (GameControllerBase::IsRunning() && PlaceRules::Here().hasMatch && !hub->IsPaused() &&
        network->Room().Players().size() == 1)
        contextualUIController->gamePanel->Get<ContextualUIGame>()->PauseGame();
}

void RigMenu::PushMap(bool show) {
    if (!AppSettings::instance->contextualMenuEnabled || PlaceRules::Here().handsAreFree)
        return;
    // On a table the map shows whatever the player has chosen. Otherwise only the press counts:
    // the release is ignored, and so is a press during a jump.
    if (!playerGear->Uses(&AppSettings::minmapShowsTacticalView) || PlaceRules::Here().isOnTable)
        ShowMap(show);
    else if (show && !isJumping)
        ToggleGiant();
}

void RigMenu::ShowMap(bool show) {
    const Ref<ContextualUIController> menu = contextualUIController;
    if (!menu)
        return;
    // Kept across the whole call and written back below, so that the map never becomes the tab
    // that the menu reopens with.
    const Ref<SceneObject> last = menu->lastPanel;
    // A menu that is already open with the multitool in hand is used as it is. Releasing the
    // button closes it all the same.
    if (show && !(contextualUIOpen && HoldsMultitool()))
        OpenContextualUI(true, true);
    menu->ShowPanel(show ? menu->mapPanel : last);
    menu->lastPanel = last;
    menu->ShowTabs(!show);
    menu->ShowQuickScorePanel(show && AppSettings::instance->IsPlayingInVersusMode());
    if (!show)
        CloseContextualUI(true);
}

void RigMenu::ToggleGiant() {
    // Clears the menu or the placement first, so that the new view does not inherit either.
    if (contextualUIOpen || IsPlacing())
        ContextualButtonClicked();
    const Ref<FPSController> flat = *FPSController::active;
    // At a screen the flat controller knows whether the view is from above; without one,
    // climbingEnabled tells.
    SetEditorClimber(flat ? !flat->IsFromAbove() : !climbingEnabled);
    // Read after the switch, so the menu opens on becoming a giant and not on coming back.
    if (climbingEnabled)
        OpenContextualUI(true, true);
}

void RigMenu::MutePushTalkMic(bool muted) {
    if (const Ref<PlayerVoiceManager> voice = myCharacter ? myCharacter->voiceManager : nullptr) {
        if (muted)
            voice->Mute();
        else
            voice->UnMute();
    }
    // The sign follows the button even when there is no character whose voice could be muted.
    if (HUD)
        HUD->ShowMic(!muted);
}
