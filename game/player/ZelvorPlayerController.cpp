/*
 * Runs the local player's rig: it dresses the body, gives the hands their roles, takes over a
 * character and pauses a lone player. The first frame sets up the avatar and then the main hand,
 * as the wrist display needs a body to hang on. TakeControl comes later, when there is a
 * character, and starts the inventory, the placing and the colours after delays of their own. Each
 * frame then decides whether weapons may fire and looks for the menu button, lost focus and a
 * headset taken off. Changes of hand or body can be applied again at any time through the same
 * methods.
 */
#include "game/player/ZelvorPlayerController.h"

#include "engine/input/Input.h"
#include "engine/network/Network.h"
#include "engine/objects/Create.h"
#include "engine/objects/Find.h"
#include "engine/objects/Scene.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/command_ui/hud/InterComManager.h"
#include "game/command_ui/hud/PlayerHUDController.h"
#include "game/command_ui/menu/ContextualUIController.h"
#include "game/command_ui/multitool/VRRemoteInteractor.h"
#include "game/command_ui/pointer/VRPointer.h"
#include "game/foundation/PlaceRules.h"
#include "game/foundation/platform/EnableOnHMD.h"
#include "game/foundation/platform/PlayerGear.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/travel/CoreSceneLoader.h"
#include "game/interaction/VRInteractor.h"
#include "game/multiplayer/avatars/VS_PlayerManager.h"
#include "game/player/PersonalInventoryController.h"
#include "game/player/avatar/AvatarModel.h"
#include "game/player/avatar/AvatarSkinController.h"
#include "game/player/avatar/AvatarVisualStatus.h"
#include "game/player/calibration/AvatarCalibration.h"
#include "game/player/movement/VRSmooth.h"
#include "game/world/WorldBuilder.h"

namespace {

// Searches depth first: all that is below one child comes before the next child. The top object
// itself isn't compared, and null means that no name fits.
Ref<SceneObject> FirstNamedBelow(const SceneObject& top, const std::string& name) {
    for (const Ref<SceneObject>& child : top.Children())
        if (const Ref<SceneObject> found = child->Name() == name ? child : FirstNamedBelow(*child, name))
            return found;
    return {};
}

// Any mode other than Snap and Smooth turns the stick's turning off.
VRSmooth::TurnSetup TurnSetupFor(AppSettings::TurnMode mode) {
    using enum AppSettings::TurnMode;
    return mode == Snap     ? VRSmooth::TurnSetup::SNAP
           : mode == Smooth ? VRSmooth::TurnSetup::CONTINUOUS
                            : VRSmooth::TurnSetup::DISABLED;
}

}  // namespace

void ZelvorPlayerController::Describe(ClassOf<ZelvorPlayerController>& it) {
    it.Inherits<RigMenu>();
    it.RunsAfter<EnableOnHMD>();
    it.Field("instantiateLocalAvatar", &ZelvorPlayerController::instantiateLocalAvatar);
    it.Field("autoInitInventory", &ZelvorPlayerController::autoInitInventory);
    it.Event("CharacterMountedEvent", &ZelvorPlayerController::CharacterMountedEvent);
    it.Event("teleportCompleted", &ZelvorPlayerController::teleportCompleted);
    it.Event("ShieldCreated", &ZelvorPlayerController::ShieldCreated);
    it.Method("CalibrateAvatar", &ZelvorPlayerController::CalibrateAvatar);
}

// ---- Setting up

void ZelvorPlayerController::OnCreated() {
    // A second rig in the same scene removes itself. One in another scene takes over instead, even
    // if the earlier rig still exists.
    if (instance && instance->object.GetScene() == object.GetScene())
        return object.Destroy();
    instance = *this;
}

void ZelvorPlayerController::OnFirstFrame() {
    const AppSettings& settings = *AppSettings::instance;
    if (HUD)
        HUD->playerController = *this;
    if (contextualUI)
        contextualUIController = contextualUI->Get<ContextualUIController>();
    // A place can only take this away; a rig whose template has it switched off doesn't gain it.
    distanceGrabEnabled = distanceGrabEnabled && !PlaceRules::Here().isOnTable;
    jetPackDisabled = GetJetPackDisabled(false);
    LoadHapticsConfiguration();
    // Comes before ChangeMainHand, which ends in SetInterCom and there searches the avatar for its
    // socket.
    AvatarSetup(settings.AvatarPrefabName);
    ChangeMainHand();
    AdjustGameVolume();
    ListenToMatch();
    playerGear->Changed.Add(*this, &ZelvorPlayerController::FitToGear);

    // A player alone in the room gets no such second attempt.
    if (network->Room().Players().size() > 1)
        Delay(3, &ZelvorPlayerController::InitCharacterFailSafe);
    // The first frames of a scene are slow, and say nothing of the machine.
    Delay(10, &ZelvorPlayerController::StartCountingFPS);
    Repeat(1, 1, &ZelvorPlayerController::FitGripLater);
}

void ZelvorPlayerController::StartCountingFPS() {
    AppSettings::instance->countFps = true;
}

void ZelvorPlayerController::LoadHapticsConfiguration() {
    LeftHand->triggerHapticPulse = RightHand->triggerHapticPulse = AppSettings::instance->VibrationActive;
}

void ZelvorPlayerController::ActivateSeatedMode(bool) {
    // At a flat screen nobody stands on a real floor.
    const AppSettings& settings = *AppSettings::instance;
    // What is left of a step is taken off in either case. With an offset of 0.4 and 0.1 left the
    // height is 0.3; at a flat screen it is -0.1.
    trackingSpaceRoot->transform.SetLocalPosition(
        {0, (settings.FPSMode ? 0 : settings.playerOffset) - stepLeft, 0});
}

void ZelvorPlayerController::ChangeMainHand() {
    const AppSettings& settings = *AppSettings::instance;
    // Both hands are gone through, so that the pointer of the former main hand is switched off
    // too.
    for (const Ref<VRInteractor>& hand : {SecondaryHand(), MainHand()})
        if (const Ref<VRPointer> pointer = hand->object.Get<VRPointer>())
            pointer->SetEnabled(hand == MainHand());
    if (contextualUIController && contextualUIController->pinnedToHand)
        contextualUIController->PinToSecondaryHand();

    // One stick turns and the other moves. Both hands are set each time, since either may have had
    // the other role before.
    const bool leftTurns = LeftStickTurns();
    const Ref<VRSmooth> turning = (leftTurns ? LeftHand : RightHand)->object.Get<VRSmooth>();
    turning->moveSetup = VRSmooth::MoveSetup::TURN;
    turning->turnSetup = TurnSetupFor(settings.turnMode);
    turning->turnSpeed = settings.turnRate;
    (leftTurns ? RightHand : LeftHand)->object.Get<VRSmooth>()->moveSetup = VRSmooth::MoveSetup::MOVE;
    // Only the main hand can build and command.
    if (const Ref<VRRemoteInteractor> tool = VRRemoteInteractor::Of(SecondaryHand()->heldItem))
        SelectInventoryItem(tool->item);
    // The socket depends on which hand is the main one, so the display has to change arms with it.
    SetInterCom();
}

// ---- The body

void ZelvorPlayerController::AvatarSetup(const std::string& avatarName) {
    LogInfo("PlayerController - Avatar Setup");
    // The giant's state is ended and both hands are emptied before the body is exchanged.
    if (IsGiant())
        SetEditorClimber(false);
    RightHand->Drop();
    LeftHand->Drop();
    ActivateSeatedMode(false);

    // A name that was saved by another version leaves the body that there is.
    if (const Ref<SceneObject> chosen =
            instantiateLocalAvatar ? AvatarModel::FindTemplate(avatarName) : nullptr) {
        // SetInterCom hangs the display inside the avatar, so it has to be taken out first or it
        // would be destroyed with the old body.
        if (InterCom)
            InterCom->SetParent(object);
        if (LocalAvatar)
            LocalAvatar->Destroy();
        LocalAvatar = Create(*chosen, {.parent = object});
        LocalAvatar->SetName("LocalAvatar");
        LocalAvatar->transform.SetLocalPlace({}, {}, Vector3::One);
    }
    // Without a chosen template the body that is already there is used, so the rig must have one
    // by now.
    LocalAvatar->Get<AvatarModel>()->AssignIKTargets(centerEyeAnchor, LeftHand->ikTarget,
                                                     RightHand->ikTarget);
    LocalAvatar->Get<AvatarModel>()->WearOwnArms();
    WearChosenSkins();
    SetInterCom();
    if (myCharacter)
        myCharacter->object.Get<VisualStatus>()->AssignCharacterAvatar();
    // A new body has lost the paint of the old one. Before the character has a colour this does
    // nothing, and TakeControl asks again.
    ChangeIntercomColor();
}

void ZelvorPlayerController::WearChosenSkins() const {
    if (const Ref<AvatarSkinController> skins = LocalAvatar->Get<AvatarSkinController>()) {
        skins->SetHeadSkin(AppSettings::instance->AvatarHeadSkinName);
        skins->SetBodyMaterialSkin(AppSettings::instance->AvatarBodySkinName);
    }
    // Done last, after a skin may have been put on the head, and also for bodies that have no
    // skins.
    Looks()->HideHead();
}

void ZelvorPlayerController::CalibrateAvatar() {
    if (const Ref<AvatarCalibration> calibration = LocalAvatar->Get<AvatarCalibration>())
        calibration->Calibrate();
}

void ZelvorPlayerController::SetInterCom() {
    // A body without the socket leaves the display where it hangs, and neither shows nor hides it.
    const Ref<SceneObject> socket =
        FirstNamedBelow(*LocalAvatar, MainHand() == RightHand ? "InterComTransform" : "InterComTransformR");
    if (!InterCom || !socket)
        return;
    // Nobody can raise a wrist to a flat screen, whose HUD shows its numbers all the time.
    InterCom->SetActive(!AppSettings::instance->FPSMode);
    InterCom->SetParent(socket);
    // Position and rotation are reset to the socket's; the scale is passed back in so that it
    // stays.
    InterCom->transform.SetLocalPlace({}, {}, InterCom->transform.LocalScale());
    InterCom->Get<InterComManager>()->SetPosition();
}

void ZelvorPlayerController::ChangeIntercomColor() {
    // Empty both without a character and with one that has no colour yet.
    const std::optional<Colour> colour = myCharacter ? myCharacter->AssignedColour() : std::nullopt;
    if (!colour)
        return;
    LocalAvatar->Get<AvatarModel>()->Paint(*colour);
    if (InterCom)
        InterCom->Get<InterComManager>()->SetPlayerColor({colour->r, colour->g, colour->b});
}

// ---- The character

void ZelvorPlayerController::TakeControl(ZelvorCharacter& newCharacter) {
    newCharacter.myPlayerController = *this;
    myCharacter = newCharacter;
    newCharacter.DamageEvent.Add(*this, &ZelvorPlayerController::CharacterDamaged);
    newCharacter.DeathEvent.Add(*this, &ZelvorPlayerController::CharacterDied);
    // Set before the event is raised, so that its listeners already find the character and its
    // inventory.
    inventoryController = newCharacter.object.GetBelow<PersonalInventoryController>();
    if (const Ref<VisualStatus> status = newCharacter.object.Get<VisualStatus>())
        status->AssignCharacterAvatar();
    CharacterMountedEvent.Raise();

    // Three delays run side by side: the inventory after 0.2 seconds, the place after 0.5 and the
    // colour after 1. The place is skipped in the menu scene and wherever there is a WorldBuilder.
    Delay(0.2f, &ZelvorPlayerController::InitializeInventory);
    Delay(1, &ZelvorPlayerController::ChangeIntercomColor);
    if (!WorldBuilder::instance && object.GetScene()->Name() != CoreSceneLoader::MenuScene)
        Delay(0.5f, &ZelvorPlayerController::MovePlayerToPositionDelayed);
}

void ZelvorPlayerController::InitializeInventory() {
    if (autoInitInventory && inventoryController)
        inventoryController->InitInventory();
}

void ZelvorPlayerController::InitCharacterFailSafe() {
    const Ref<VS_PlayerManager> manager = FindFirst<VS_PlayerManager>();
    // The usual way may have brought a character within the three seconds, and a second one must
    // not be made.
    if (myCharacter || !manager)
        return;
    LogInfo("InitCharacterFailSafe");
    // Passes on how many characters there are already: with two in the scene, 2.
    manager->CreateNewPlayer(int(FindAll<ZelvorCharacter>().size()));
}

// ---- Each frame

void ZelvorPlayerController::OnFrame() {
    // Worked out anew each frame, so nothing has to switch firing on again once a menu closes or
    // the player is revived.
    fireWeaponsEnabled = !positioningObjects && !hoveringUI && !IsDead();
    CatchFallOutOfWorld();
    FollowStep();
    if (!AppSettings::instance->FPSMode && input->Get(Key::LeftMenu).wentDown)
        MenuButtonClicked();
    // Comes before the test of the headset, which leaves a game alone that is already paused. If
    // both are lost in one frame, the pause that ends with the focus is the one that counts.
    PauseWithoutFocus();
    PauseWithoutHeadset();
}

void ZelvorPlayerController::PauseWithoutFocus() const {
    AppSettings& settings = *AppSettings::instance;
    const bool storeAsksForIt = settings.currentStore == AppSettings::Store::Oculus ||
                                settings.currentStore == AppSettings::Store::SideQuest;
    const bool isAlone =
        settings.GameMode == AppSettings::GameNetWorkModeTypes::SinglePlayer || settings.isSinglePlayer;
    // All four must hold: a store that asks for it, a lone player, a headset in use and no focus.
    const bool pauses = storeAsksForIt && isAlone && !settings.FPSMode && !input->headset.hasFocus;
    // The player's own pause is the player's to end.
    if (pauses == settings.pausedByFocus || (pauses && settings.isPaused))
        return;
    // Reached only when the state changes. Both flags are set together, which is how a pause made
    // here is told from the player's own when the focus returns.
    settings.isPaused = settings.pausedByFocus = pauses;
    Game::Current()->clock.scale = pauses ? 0 : 1;
}

void ZelvorPlayerController::PauseWithoutHeadset() {
    const bool isShowing = input->headset.isShowing;
    // Remembers the state for the next frame and gives back that of the last, so the test below
    // passes only in the frame of the change. For showing, showing, not showing, it is the third.
    // At a flat screen the memory is false, and nothing is paused.
    const bool wasInHeadset = std::exchange(isInHeadset, isShowing && !AppSettings::instance->FPSMode);
    // A pause that ends by itself is enough.
    if (wasInHeadset && !isShowing && !AppSettings::instance->isPaused)
        PauseIfAlone();
}
