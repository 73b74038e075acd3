#include "game/player/flat/FlatKeys.h"

#include "engine/input/GameWindow.h"
#include "engine/input/Input.h"
#include "engine/scenery/GameScreen.h"
#include "game/command_ui/hud/PlayerHUDController.h"
#include "game/command_ui/multitool/VRRemoteInteractor.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/sound/SoundManager.h"
#include "game/foundation/travel/CoreSceneLoader.h"
#include "game/foundation/utilities/CoreUtils.h"
#include "game/interaction/VRInteractableItem.h"
#include "game/match/GameControllerBase.h"
#include "game/menu/MainMenuController.h"
#include "game/player/PersonalInventoryController.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/flat/FPSController.h"
#include "game/player/movement/RigTravel.h"
#include "game/weapons/ammunition/VisualAmmo.h"

void FlatKeys::Describe(ClassOf<FlatKeys>& it) {
    it.RunsAfter<FPSController>();
}

void FlatKeys::OnCreated() {
    rig = object.GetAbove<ZelvorPlayerController>();
    home = rig->transform.Position();
    homeRotation = rig->transform.Rotation();
}

void FlatKeys::OnFrame() {
    // While a spectator has the window, the key is its dolly's.
    if (input->Get("Picture").wentDown && gameScreen->photographer &&
        !AppSettings::instance->SpectatorCameraEnabled)
        Start(TakePicture());
    // In the hangar, and at the gallery's start, there is nothing to do but point.
    if (!rig->myCharacter) {
        if (input->Get("Menu").wentDown)
            ComeBack();
        return;
    }
    Talk();
    MindOtherWindows();
    FPSController& controller = *object.Get<FPSController>();
    // Nothing opens over the end board.
    if (controller.hasUIinFront && AppSettings::instance->gameState == GameState::GameEnded)
        return;
    if (input->Get("Menu").wentDown)
        Escape();
    if (AppSettings::instance->isPaused)
        return;
    if (input->Get("View from above").wentDown)
        rig->SetEditorClimber(!controller.IsFromAbove());
    // From above, these keys give orders.
    if (controller.IsFromAbove())
        return;
    if (input->Get("Hand menu").wentDown)
        rig->ContextualButtonClicked();
    if (input->Get("Reload").wentDown)
        ReloadWeapon();
    ChooseWeapon();
}

Routine FlatKeys::TakePicture() {
    const int scale = gameScreen->hasGraphicsCard ? 4 : 1;
    co_await CoreUtils::HighResScreenShot(scale, scale);
    if (rig->HUD)
        rig->HUD->ShowPictureSaved();
}

void FlatKeys::Talk() const {
    const KeyState& key = input->Get("Talk");
    // With Control, makers of maps take a move back.
    const bool begins =
        key.wentDown && !input->Get(Key::LeftControl).isHeld && !input->Get(Key::RightControl).isHeld;
    // A quick tap has ended already.
    if (AppSettings::instance->pushToTalk && (begins || key.wentUp))
        rig->MutePushTalkMic(!begins || !key.isHeld);
}

void FlatKeys::ComeBack() const {
    if (MainMenuController::instance)
        return MainMenuController::instance->CallPlayer();
    if (GameControllerBase::instance) {
        // The body is on its way, and will be where the rig has been put. A guest who still has none when the
        // loading screen is gone may never get one, and needs the way out.
        if (CoreSceneLoader::IsFollower() && !RigTravel::IsBehindLoadingScreen())
            rig->MenuButtonClicked();
        return;
    }
    rig->transform.SetPlace(home, homeRotation);
    object.Get<FPSController>()->LookAhead();
}

void FlatKeys::Escape() const {
    const bool isFromAbove = object.Get<FPSController>()->IsFromAbove();
    if (rig->EndPause())
        return;
    if (isFromAbove && rig->IsPlacing())
        VRRemoteInteractor::InMainHand()->CancelPlacement();
    else if (isFromAbove && !object.Get<FPSController>()->hasChosen)
        rig->SetEditorClimber(false);
    else if (rig->IsPlacing())
        rig->ContextualButtonClicked();
    else if (!isFromAbove) {
        rig->MenuButtonClicked();
        if (rig->contextualUIOpen)
            rig->PauseIfAlone();
    }
}

void FlatKeys::MindOtherWindows() {
    const bool hasFocus = *gameWindow && (*gameWindow)->HasFocus();
    if (std::exchange(hadFocus, hasFocus) && !hasFocus && *pausesUnattended)
        rig->PauseIfAlone();
}

void FlatKeys::ChooseWeapon() const {
    for (const auto& [key, slot] : weaponKeys) {
        if (!input->Get(std::string("Slot ") + key).wentDown || !rig->inventoryController)
            continue;
        if (!rig->inventoryController->TryGetItem(slot)) {
            SoundManager::instance->PlayError();
            continue;
        }
        // Who draws a weapon wants to aim it.
        if (rig->contextualUIOpen && slot != SlotPositions::Special)
            rig->CloseContextualUI(false);
        rig->SelectInventoryItem(slot);
    }
}

void FlatKeys::ReloadWeapon() const {
    for (const Ref<VRInteractor>& hand : {rig->RightHand, rig->LeftHand})
        if (const Ref<VisualAmmo> ammo =
                hand->heldItem ? hand->heldItem->object.GetBelow<VisualAmmo>() : nullptr)
            ammo->Reload();
}
