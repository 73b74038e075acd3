/*
 * Switches the rig between ordinary play and a view over the field, and back again.
 * SetEditorClimber is the way in: it turns some requests away, passes flat screens on to
 * FPSController and otherwise runs Enter or Leave, with climberRightController as the mark that
 * the view is on. On a table the avatar is hidden and the hands get finer grab points; elsewhere
 * Grow leaves the avatar in the world and enlarges the rig, and Shrink takes that back. Enter
 * saves state in fields that Leave reads, so the two have to run in pairs.
 */
#include "game/player/rig/RigTacticalView.h"

#include "engine/content/Templates.h"
#include "engine/objects/Create.h"
#include "engine/objects/Scene.h"
#include "engine/paths/Agent.h"
#include "engine/paths/Paths.h"
#include "engine/physics/Physics.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/command_ui/hud/PlayerHUDController.h"
#include "game/command_ui/menu/ContextualUIController.h"
#include "game/command_ui/placement/TacticalSpawnLimitController.h"
#include "game/foundation/PlaceRules.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/interaction/VRInteractableItem.h"
#include "game/interaction/VRInteractor.h"
#include "game/match/GameControllerBase.h"
#include "game/player/PersonalInventoryController.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/avatar/AvatarModel.h"
#include "game/player/avatar/AvatarVisualStatus.h"
#include "game/player/flat/FPSController.h"
#include "game/player/hands/PrecisionGrab.h"
#include "game/player/movement/Climber.h"
#include "game/player/movement/RigTravel.h"
#include "game/weapons/carrying/WeaponNetManager.h"

namespace {

constexpr float GiantScale = 20;
/// In metres, so that the giant sees its own body.
constexpr float GiantStepsBack = 10;
/// Of the giant's floor, where no match remembers one.
constexpr float UsualGiantOffset = -0.4f;

Ref<SceneObject> FinePointOf(const SceneObject& controller) {
    return controller.GetBelow<PrecisionGrab>(Inactive::Include)->object;
}

}  // namespace

void RigTacticalView::Describe(ClassOf<RigTacticalView>& it) {
    it.Inherits<RigState>();
    it.Field("tacticalRaycast", &RigTacticalView::tacticalRaycast);
    it.Method("SetEditorClimber", &RigTacticalView::SetEditorClimber);
}

// Enter and Leave each ask this anew, so the answer has to stay the same from one to the other.
bool RigTacticalView::IsPrecisionMode() const {
    return PlaceRules::Here().isOnTable;
}

void RigTacticalView::SetEditorClimber(bool activate) {
    if (activate && !PlaceRules::Here().hasViewFromAbove)
        return;
    if (myCharacter && myCharacter->isInVehicle) {
        if (contextualUIController && activate)
            contextualUIController->ShowBanner(LocalizationManager::GetText("VehicleTacticalWarning"), true);
        return;
    }
    if (gameController && activate)
        gameController->Stats.UsedTacticalView = true;
    if (const Ref<FPSController> flat = *FPSController::active; flat && !climberRightController)
        return flat->ShowFromAbove(activate);
    if (IsPrecisionMode() && HUD)
        HUD->ShowPrecisionModeState(activate);
    // A repeated request must not run Enter again: it would save the jetpack ban of the view
    // itself over the state of ordinary play.
    if (activate && !climberRightController)
        Enter();
    else if (!activate && climberRightController)
        Leave();
    climbingEnabled = activate;
    // Also for a giant whose body has fallen meanwhile.
    movementEnabled = movementEnabled || activate;
}

void RigTacticalView::Enter() {
    // First, since a burden gives back what its carrier may do.
    SecondaryHand()->Drop();
    // Fine work takes empty hands; the giant commands.
    if (IsPrecisionMode()) {
        LayAsideForPrecision();
    } else if (MainHand()->heldItem && !HoldsMultitool()) {
        prevItem = MainHand()->heldItem;
        PutAwayHeldItem();
    }
    // A ban from before outlasts the view: true is saved here, and Leave puts true back.
    wasJetPackDisabled = std::exchange(jetPackDisabled, true);
    teleportEnabled = false;

    // From here on IsGiant and SetEditorClimber can tell that the view is on. The models must
    // exist before SetPrecisionMode, which takes the fine points from them.
    climberRightController = GiveController(*RightHand, "RightController");
    climberLeftController = GiveController(*LeftHand, "LeftController");
    if (const Ref<Agent> agent = object.Get<Agent>())
        agent->SetEnabled(false);

    if (IsPrecisionMode())
        SetPrecisionMode(true);
    else
        Grow();
}

void RigTacticalView::Leave() {
    // Taken before the scale is reset, since that moves the head, and StandBelow needs the spot
    // the player looked from.
    const Vector3 head = centerEyeAnchor->transform.Position();
    climbingEnabled = false;
    movementEnabled = movementEnabled && !IsDead();
    jetPackDisabled = wasJetPackDisabled;
    teleportEnabled = energyShieldEnabled = true;
    ToggleMovementLimitGrid(false);
    if (gameController)
        gameController->HideSpawnLimits.Raise();

    // Before Shrink, whose GetPlayerDeltaPosition has to measure the head's offset at ordinary
    // size.
    transform.SetLocalScale(Vector3::One);
    if (myCharacter)
        myCharacter->PlayerScaled(Vector3::One);
    if (const Ref<Agent> agent = object.Get<Agent>())
        agent->SetEnabled(true);
    if (IsPrecisionMode()) {
        SetPrecisionMode(false);
        StandBelow(head);
    } else {
        Shrink();
    }
    // Not earlier: until SetPrecisionMode(false) has run, the hands' anchors are points inside
    // these models.
    climberRightController->Destroy();
    climberLeftController->Destroy();
    for (const Ref<VRInteractor>& hand : {LeftHand, RightHand})
        hand->object.Get<Climber>()->currentState = Climber::CurrentState::Climber;

    if (IsPrecisionMode())
        TakeUpAfterPrecision();
    else if (!contextualUIOpen)
        Delay(0.2f, &RigTacticalView::RestorePrevItem);
}

Ref<SceneObject> RigTacticalView::GiveController(VRInteractor& hand, const std::string& model) {
    const Ref<SceneObject> controller = Create(*Template(model), {.parent = hand.object});
    SetControllerOffset(controller->transform);
    FinePointOf(*controller)->SetActive(IsPrecisionMode());
    hand.controllerModel = controller;
    hand.ToggleControllers(!hand.heldItem);
    const Ref<Climber> climber = hand.object.Get<Climber>();
    climber->currentState = Climber::CurrentState::Editor;
    climber->controller = controller;
    return controller;
}

void RigTacticalView::SetControllerOffset(Transform& controller) {
    const bool isSteam = AppSettings::instance->currentStore == AppSettings::Store::Steam;
    controller.SetLocalPlace({0, 0, isSteam ? -0.03f : 0}, Quaternion::Euler(isSteam ? 35 : 0, 0, 0),
                             Vector3::One);
}

// ---- The giant

void RigTacticalView::Grow() {
    if (inventoryController)
        inventoryController->ChangeWeaponVisiblity(false);
    // The point under the head at the height of the rig. With the rig at x = 3 and the head at x =
    // 5 the delta is -2, so the feet are at 3 + 2 = 5.
    const Vector3 feet = transform.Position() - GetPlayerDeltaPosition();
    LocalAvatar->Get<AvatarModel>()->Hold(true);
    // Taken off the rig before it is scaled and moved, or the body would go along with it.
    LocalAvatar->SetParent(nullptr);
    Looks()->ShowHead();
    // Has to be read before the rig moves. Shrink adds it to the body's position to find where the
    // player stood.
    bodyOffset = feet - transform.Position();

    originalYPos = feet.y;
    const float offset = gameController ? gameController->tacticalVerticalOffset : UsualGiantOffset;
    transform.SetLocalScale(Vector3::One * GiantScale);
    // The delta is asked for again because scaling has carried the head away from the rig's
    // origin: 0.5 m to the side has become 10 m. This brings it back above the feet.
    transform.SetPosition(feet + GetPlayerDeltaPosition() + Vector3::Up * offset);
    // Before the step back, while the head is still above the feet whose roof is tested.
    if (tacticalRaycast)
        DuckUnderRoof(feet);
    StepBehindBody();
    FitMultitool();

    if (myCharacter) {
        myCharacter->SetClientAvatarPrecisionMode(true, false);
        myCharacter->PlayerScaled(transform.LocalScale());
        if (const auto ring = myCharacter->object.GetBelow<TacticalSpawnLimitController>();
            ring && gameController) {
            ring->type = TacticalSpawnLimitController::Type::LocalPlayer;
            ring->SetSize();
        }
    }
    ShowHeldItemToOthers(false);
    if (!tacticalViewMovementLimits)
        tacticalViewMovementLimits = Create(*Template("MovementLimits"));
    tacticalViewMovementLimits->transform.SetLocalPlace(feet, {},
                                                        Vector3::One * (2 * RigTravel::TacticalViewLimit()));
    ToggleMovementLimitGrid(false);
}

void RigTacticalView::Shrink() {
    // Read before PlaceAt moves the rig. A rig that stood at height 2 and is now at 1.5 leaves
    // -0.5, which the next Grow uses as its offset; a duck under a roof is part of it.
    if (gameController)
        gameController->tacticalVerticalOffset = transform.Position().y - originalYPos;
    // Body plus bodyOffset is where the player stood, and the delta puts the head above that
    // point, wherever in the room the player has walked meanwhile.
    PlaceAt(LocalAvatar->transform.Position() + bodyOffset + GetPlayerDeltaPosition());
    LocalAvatar->SetParent(object);
    LocalAvatar->transform.SetLocalPlace({}, {}, LocalAvatar->transform.LocalScale());
    LocalAvatar->Get<AvatarModel>()->Hold(false);
    Looks()->HideHead();
    FitMultitool();

    // First, since nothing shows on the body of a giant.
    if (myCharacter)
        myCharacter->SetClientAvatarPrecisionMode(false, false);
    if (inventoryController)
        inventoryController->ChangeWeaponVisiblity(AppSettings::instance->GetShowInventoryWeapons());
    ShowHeldItemToOthers(!IsDead());
}

void RigTacticalView::ShowHeldItemToOthers(bool show) const {
    if (const Ref<VRInteractableItem> held = MainHand()->heldItem)
        if (const Ref<WeaponNetManager> manager = held->item->Get<WeaponNetManager>())
            manager->SetWeaponsVisibilityOnClients(show);
}

void RigTacticalView::DuckUnderRoof(Vector3 feet) {
    constexpr float AboveBody = 2, HighestRoof = 60, Margin = 5;
    const Vector3 head = feet + Vector3::Up * AboveBody;
    const auto roof = physics->Ray(head, Vector3::Up, HighestRoof, LayersForRays, Triggers::Skip);
    // A cave has only the inner side of its roof, which is not seen from above.
    if (!roof || !physics->Ray(head + Vector3::Up * HighestRoof, -Vector3::Up, HighestRoof, LayersForRays,
                               Triggers::Skip))
        return;
    // With the head at 34 and the roof at 12, above is 22 and the rig sinks by 27, which leaves
    // the head at 7, five below the roof. A head already below the roof stays where it is.
    if (const float above = centerEyeAnchor->transform.Position().y - roof->point.y; above > 0)
        transform.SetPosition(transform.Position() - Vector3::Up * (above + Margin));
}

void RigTacticalView::StepBehindBody() {
    // Made from the right of the head, because its forward direction has no level part left when
    // the player looks straight down at the body.
    const Vector3 ahead = Cross(centerEyeAnchor->transform.Right(), Vector3::Up).Normalized();
    transform.SetPosition(transform.Position() - ahead * GiantStepsBack);
}

// Only for a giant, since Grow makes the limits that are moved here. Without ground below, the
// position is used as given.
void RigTacticalView::MoveGiantsBody(Vector3 position, Quaternion rotation) {
    constexpr float AnyDepth = 10000;
    // From a little higher up: rays don't see what they start in.
    if (const auto ground = physics->Ray(position + Vector3::Up * 0.5f, -Vector3::Up, AnyDepth, LayersForRays,
                                         Triggers::Skip))
        position = ground->point;
    LocalAvatar->transform.SetPlace(position, rotation);
    myCharacter->transform.SetPosition(position);
    // The player now belongs exactly where the body is, so Shrink returns to this place and not to
    // the old one.
    bodyOffset = {};
    tacticalViewMovementLimits->transform.SetPosition(position);
    transform.SetPosition(position.Flat() + GetPlayerDeltaPosition() + Vector3::Up * transform.Position().y);
    StepBehindBody();
}

Vector3 RigTacticalView::GetPlayerDeltaPosition() const {
    return (transform.Position() - centerEyeAnchor->transform.Position()).Flat();
}

void RigTacticalView::ToggleMovementLimitGrid(bool active) {
    if (tacticalViewMovementLimits)
        tacticalViewMovementLimits->SetActive(active);
}

// ---- On a table

// Its hands have pulled and scaled the rig, perhaps far off the floor.
void RigTacticalView::StandBelow(Vector3 head) {
    constexpr float AnyDistance = 200;
    // With no such point in reach the rig stays where the hands have left it.
    if (const std::optional<Vector3> ground = Paths::instance->NearestPoint(head, AnyDistance))
        RigTravel::StandAt(*ZelvorPlayerController::instance, *ground);
}

void RigTacticalView::LayAsideForPrecision() {
    // The menu has brought the tool that is held beside it, and would take it away again.
    const Ref<VRInteractableItem> own = HoldsMultitool() ? MainHand()->heldItem : nullptr;
    laidAside = contextualUIOpen ? prevItem : own;
    // Emptied once laidAside has been set, so that TakeUpAfterPrecision can tell whether another
    // item was noted in the meantime.
    prevItem = nullptr;
    PutAwayHeldItem();
}

void RigTacticalView::TakeUpAfterPrecision() {
    const Ref<VRInteractableItem> own = std::exchange(laidAside, nullptr);
    // An item noted during precision mode goes before the one laid aside.
    if (!prevItem)
        prevItem = own;
    if (MainHand()->heldItem)
        return;
    if (contextualUIOpen && AppSettings::instance->MultitoolWithMenu)
        SelectInventoryItem("Multi");
    else
        RestorePrevItem();
}

void RigTacticalView::SetPrecisionMode(bool on) {
    LocalAvatar->SetActive(!on);
    if (myCharacter)
        myCharacter->SetClientAvatarPrecisionMode(on, true);
    // Without a body the multitool would hang over the land.
    if (inventoryController)
        inventoryController->ChangeWeaponVisiblity(!on && AppSettings::instance->GetShowInventoryWeapons());
    if (on) {
        // The hands' own points are saved as the fine ones go in. Switching on twice in a row
        // would save the fine points as their own.
        leftAnchorOffset =
            std::exchange(LeftHand->controllerAnchorOffset, FinePointOf(*climberLeftController));
        rightAnchorOffset =
            std::exchange(RightHand->controllerAnchorOffset, FinePointOf(*climberRightController));
    } else {
        LeftHand->controllerAnchorOffset = leftAnchorOffset;
        RightHand->controllerAnchorOffset = rightAnchorOffset;
    }
}
