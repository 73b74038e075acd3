// What the rig does when the player changes between the headset and the flat screen.

#include "engine/input/Input.h"
#include "engine/network/Network.h"
#include "engine/ragdolls/SolidGround.h"
#include "game/command_ui/menu/ContextualUIController.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/Saved.h"
#include "game/interaction/AskRig.h"
#include "game/interaction/VRInput.h"
#include "game/interaction/VRInteractableItem.h"
#include "game/multiplayer/replication/Properties.h"
#include "game/player/PersonalInventoryController.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/movement/JetPack.h"
#include "game/player/movement/RigTravel.h"

void ZelvorPlayerController::FitToGear() {
    isChangingGear = view.has_value();
    const Ref<VRInteractableItem> held = EmptyHands();
    ChangeMainHand();
    ActivateSeatedMode(true);
    SelectInventoryItem(held);
    network->Client().SetMyProperties({PlayerKeys::FPS.Is(AppSettings::instance->FPSMode)});
    if (inventoryController)
        inventoryController->FitToGear();
    // Its pages have other rows and buttons for each gear.
    if (contextualUIOpen && contextualUIController)
        contextualUIController->ShowPanel(contextualUIController->lastPanel);
    if (!AppSettings::instance->FPSMode)
        FallIfInTheAir();
}

// Of what both hands have, the new main hand gets a burden rather than a gun, which comes back by itself.
Ref<VRInteractableItem> ZelvorPlayerController::EmptyHands() {
    ReleaseSecondGrips();
    Ref<VRInteractableItem> kept;
    for (const Ref<VRInteractor>& hand : {RightHand, LeftHand}) {
        const Ref<VRInteractableItem> held = hand->heldItem;
        // Whoever is placing a building goes on with that.
        if (!held || (hand == MainHand() && HoldsMultitool()))
            continue;
        hand->Drop();
        // Handles stay where they are, and hands that have moved would swing them round.
        if (!held->canBeHeld)
            continue;
        const Ref<VRInteractableItem> other =
            kept && AskRig::IsWeapon(*held) ? held : std::exchange(kept, held);
        if (other && inventoryController)
            inventoryController->TryStoreItem(other);
    }
    return kept;
}

bool ZelvorPlayerController::FitGripToStraps() const {
    if (Saved::Has(AppSettings::gripTypePrefKey) || !MainHand()->vrInput->IsStrapped())
        return false;
    AppSettings::instance->gripType = AppSettings::GripType::Permanent;
    Saved::Write(AppSettings::gripTypePrefKey, AppSettings::instance->gripType);
    return true;
}

// Who has answered the first questions at a screen may put on any headset later, and its controllers are
// known only some time after it.
void ZelvorPlayerController::FitGripLater() {
    if (Saved::Has(AppSettings::hasSelectedDefaultSettings))
        FitGripToStraps();
}

// Keys fall by themselves.
void ZelvorPlayerController::FallIfInTheAir() const {
    constexpr float Knee = 0.5f, Deepest = 500;
    if (isJumping || isOnVehicle || climbingEnabled || IsDead())
        return;
    const Vector3 feet = RigTravel::Feet(*this);
    const auto ground = LocalAvatar->Get<SolidGround>()->Below(feet + Vector3::Up * Knee, Deepest);
    if (ground && feet.y - ground->point.y > Knee)
        object.Get<JetPack>()->Fall();
}

void ZelvorPlayerController::OnLateFrame() {
    if (isChangingGear)
        KeepView();
    else if (input->headset.wasRecentred && !AppSettings::instance->FPSMode) {
        // Where they stand in the room may be called otherwise now. That must not carry anybody into a wall.
        RigTravel::StandFacingAhead(*this,
                                    view ? transform.PointToWorld(view->feet) : RigTravel::Feet(*this));
        OnSnapTurnCompleted();
    }
    // A giant's head is far from where the body stands.
    if (climbingEnabled)
        view.reset();
    else
        view = {transform.PointToLocal(centerEyeAnchor->transform.Position()).Flat(),
                RigTravel::Heading(*this)};
}

// The room's middle is not where the player stands, and its front not where the battle is.
void ZelvorPlayerController::KeepView() {
    // A headset that has just come doesn't know yet where it is.
    if (!view || (!AppSettings::instance->FPSMode && !input->Pose(BodyPart::Head).isTracked))
        return;
    isChangingGear = false;
    RigTravel::StandFacing(*this, transform.PointToWorld(view->feet), transform.Rotation() * view->heading);
    OnSnapTurnCompleted();
}
