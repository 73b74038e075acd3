/*
 * Runs a hand, from reaching for an item to letting it go. At each fifth frame an empty hand may
 * look for an item to hover over. Actions of the input go to the held item or else the hovered
 * one, and `TryPickup` moves an item from `hoverItem` to `heldItem`, where it stays until `Drop`.
 * Both frame methods keep the held item and the visible hand in place; the late one then draws the
 * hover line and measures the motion that `Velocity` and `AngularVelocity` report for untracked
 * hands.
 */
#include "game/interaction/VRInteractor.h"

#include "engine/effects/WorldLine.h"
#include "engine/input/Input.h"
#include "engine/input/TrackedPart.h"
#include "engine/log/Log.h"
#include "engine/maths/Numbers.h"
#include "engine/objects/Create.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/interaction/AskRig.h"
#include "game/interaction/DontHide.h"
#include "game/interaction/ForceGrabToggle.h"
#include "game/interaction/HoverSearch.h"
#include "game/interaction/VREvent.h"
#include "game/interaction/VRInteractableItem.h"
#include "game/interaction/VRUtils.h"
#include "game/interaction/items/RigidbodyMarker.h"

namespace {

constexpr int FramesBetweenSearches = 5;
/// For so many seconds after a drop, a button that is still held grabs nothing.
constexpr double RegrabPause = 0.5;
/// A trigger that is pulled this far over a panel is meant for the panel.
constexpr float PressureOnPanel = 0.08f;
// `TriggerHapticPulse` here only asks whether this is above zero; an override may use the number
// itself.
constexpr int HoverPulse = 500;

}  // namespace

void VRInteractor::Describe(ClassOf<VRInteractor>& it) {
    it.RunsAfter<VRInput>();
    it.Field("controllerAnchor", &VRInteractor::controllerAnchor);
    it.Field("controllerAnchorOffset", &VRInteractor::controllerAnchorOffset);
    it.Field("ikTarget", &VRInteractor::ikTarget);
    it.Field("controllerModel", &VRInteractor::controllerModel);
    it.Field("hideControllersWhileHolding", &VRInteractor::hideControllersWhileHolding);
    it.Field("hoverLine", &VRInteractor::hoverLine);
    it.Field("useHoverLine", &VRInteractor::useHoverLine);
    it.Field("objectReference", &VRInteractor::objectReference);
    it.Field("objectReferenceIsPrefab", &VRInteractor::objectReferenceIsPrefab);
    it.Field("forceGrabDirection", &VRInteractor::forceGrabDirection);
    it.Field("forceGrabDistance", &VRInteractor::forceGrabDistance);
    it.Field("triggerHapticPulse", &VRInteractor::triggerHapticPulse);
    it.Field("alwaysCanGrab", &VRInteractor::alwaysCanGrab);
    it.Field("disableCheckHover", &VRInteractor::disableCheckHover);
    it.Method("InputReceived", &VRInteractor::InputReceived);
    it.Method("Drop", &VRInteractor::Drop);
}

void VRInteractor::OnCreated() {
    vrInput = object.Get<VRInput>();
    ResetIkTargets();
}

void VRInteractor::OnFirstFrame() {
    Game::Current()->clock.physicsStep = PhysicsStep;
    // The input may have been added to the object after `OnCreated` looked for it.
    if (!vrInput)
        vrInput = object.Get<VRInput>();
    if (!vrInput)
        LogError(Path() + ": VRInteractor needs an input component");
    if (objectReference)
        Delay(0.5f, &VRInteractor::LockObjectToController);
    // Without this start value the first `MeasureMotion` would take the way from the origin to
    // here as one frame's movement.
    lastPlace = {transform.LocalPosition(), transform.LocalRotation()};
}

void VRInteractor::OnFrame() {
    // A bot's hand belongs to no rig, and must not drop its gun for the player's key.
    if (input->Get(Key::I).wentDown && AskRig::Above(object))
        ResetHandIk();
    // The count goes from 1 to 5, so four frames pass without a search. It comes before `KeepUp`,
    // so an item that is in the hand by then is placed in this same frame.
    if (++checkHover >= FramesBetweenSearches) {
        checkHover = 0;
        CheckHover();
    }
    if (heldItem)
        heldItem->KeepUp();
    PlaceIkTarget();
}

// Places the item and the visible hand once more, so that they don't lag behind what has moved
// since `OnFrame`.
void VRInteractor::OnLateFrame() {
    if (heldItem)
        heldItem->KeepUp();
    PlaceIkTarget();
    PositionHoverLine();
    MeasureMotion();
}

void VRInteractor::LockObjectToController() {
    const Ref<SceneObject> thing = objectReferenceIsPrefab ? Create(objectReference) : objectReference;
    const Ref<VRInteractableItem> found = thing ? thing->GetBelow<VRInteractableItem>() : nullptr;
    if (!found)
        return LogWarning(Path() + ": Couldn't find VRInteractableItem on object reference");
    // `TryPickup` takes only what is in `hoverItem`, so the item has to be hovered first.
    Hover(found);
    found->item->transform.SetPosition(transform.Position());
    TryPickup();
}

// ---- Hovering

void VRInteractor::CheckHover() {
    if (heldItem || disableCheckHover || !vrInput)
        return;
    const HoverCandidate found = FindHoverCandidate(*this);
    // With nothing found this clears the highlight; with the same item it changes nothing. So a
    // button that is held down grabs only an item that the hand has newly come upon, not one it
    // already hovers over.
    if (!found.item || found.item == hoverItem)
        return Hover(found.item);

    // The button that reaches for a shared item doesn't take it too.
    const Ref<ForceGrabToggle> toggle = object.Get<ForceGrabToggle>();
    const bool onlyReaches = found.isDistanceGrab && toggle && vrInput->ActionPressed(toggle->actionName);
    const std::string action = HeldGrabAction();
    // After a drop at 10.0 seconds, a held button only highlights new items up to and including
    // 10.5, so a dropped item doesn't jump straight back into the hand.
    if (action.empty() || onlyReaches || Game::Current()->clock.Now() <= lastDropped + RegrabPause)
        return Hover(found.item);
    // Ends the old highlight, then sets the new item directly, without pulse or highlight, because
    // the action sent next is meant to take it at once. `InputReceived` needs it in `hoverItem` to
    // pass that action on.
    Hover(nullptr);
    hoverItem = found.item;
    vrInput->SendMessageToInteractor(action);
}

std::string VRInteractor::HeldGrabAction() const {
    if (vrInput->ActionPressed("ACTION"))
        return "ACTION";
    // On a strapped hand only "ACTION" grabs; the two pickup actions are ignored.
    if (vrInput->IsStrapped())
        return {};
    for (const char* action : {"PICKUP_DROP", "PICKUP"})
        if (vrInput->ActionPressed(action))
            return action;
    return {};
}

void VRInteractor::Hover(Ref<VRInteractableItem> item) {
    if (item == hoverItem)
        return;
    if (hoverItem)
        hoverItem->DisableHover(*this);
    hoverItem = item;
    if (!item)
        return;
    TriggerHapticPulse(HoverPulse);
    item->EnableHover(*this);
}

void VRInteractor::PositionHoverLine() {
    if (!hoverLine)
        return;
    hoverLine->SetEnabled(useHoverLine && hoverItem && !heldItem);
    if (hoverLine->IsEnabled())
        hoverLine->points = {getControllerAnchorOffset()->transform.Position(),
                             hoverItem->GetWorldHeldPosition(*this)};
}

// ---- Holding

void VRInteractor::InputReceived(const std::string& action) {
    const Ref<VRInteractableItem> target = heldItem ? heldItem : hoverItem;
    if (target && target->CanAcceptMethod(action))
        target->object.Send(action, Ref<VRInteractor>(*this));
}

bool VRInteractor::CanGrabObjects() const {
    // Over a panel, a trigger at 0.1 stops the hand from grabbing, while one at 0.05 does not.
    // `alwaysCanGrab` overrules this and `manipulating`.
    const bool pressesPanel = overUI && vrInput && vrInput->TriggerPressure() >= PressureOnPanel;
    return alwaysCanGrab || (!pressesPanel && !manipulating);
}

bool VRInteractor::TryPickup() {
    const Ref<VRInteractableItem> item = hoverItem;
    // An item that is already held can be taken only if it hangs on a spring joint; with other
    // hold types it must be let go first.
    if (heldItem || !item || (item->heldBy && item->getHoldType() != HoldSettings::HoldType::SPRING_JOINT))
        return false;
    // Set before `Pickup`, so that whatever runs inside it already finds the item in this hand. A
    // refusal empties the hand again.
    heldItem = item;
    item->DisableHover(*this);
    if (!item->Pickup(*this)) {
        heldItem = nullptr;
        return false;
    }
    hoverItem = nullptr;
    // A listener of the pickup may have taken it out of the hand again.
    if (!item || heldItem != item)
        return true;
    if (!item->IsSecondGrip())
        AskRig::TellWeaponTaken(*item, *this);
    if (hideControllersWhileHolding)
        ToggleControllers(false);
    VREvent::Send("Pickup", {item});
    return true;
}

void VRInteractor::Drop() {
    const Ref<VRInteractableItem> item = heldItem;
    // The flag is tested last, so a call that ends for want of an item doesn't set it. Once set,
    // it turns away a `Drop` that is called from within this one.
    if (!item || object.IsDying() || std::exchange(isDropping, true))
        return;
    VREvent::Send("Drop", {item});
    Hover(nullptr);
    lastDropped = Game::Current()->clock.Now();
    // Listeners of the event have run since the first test, so the item may be gone by now.
    if (item)
        Contain(*item, "being dropped", [&] { item->Drop(true, *this); });
    isDropping = false;
    // Something that ran during the drop may have put another item in the hand, and that one must
    // stay.
    if (heldItem == item)
        heldItem = nullptr;
    if (hideControllersWhileHolding)
        ToggleControllers(true);
}

void VRInteractor::ToggleControllers(bool enable) {
    if (!controllerModel)
        return;
    for (const Ref<Drawn>& part : controllerModel->GetAllBelow<Drawn>(Inactive::Include))
        if (!part->object.Get<DontHide>())
            part->SetEnabled(enable);
}

// ---- Where it is

Ref<VRInteractor> VRInteractor::GetOtherController() {
    // The search runs until it finds another hand with an input, and the result is kept. Without
    // one, the answer is null.
    if (!otherHand)
        for (const Ref<VRInteractor>& hand : GetVRRigRoot()->GetAllBelow<VRInteractor>())
            if (hand.Get() != this && hand->vrInput)
                return otherHand = hand;
    return otherHand;
}

Ref<SceneObject> VRInteractor::GetVRRigRoot() {
    const Ref<SceneObject> rig = AskRig::Above(object);
    return rig ? rig : object.Root();
}

Ref<SceneObject> VRInteractor::getControllerAnchor() {
    return controllerAnchor ? controllerAnchor : Ref<SceneObject>(object);
}

Ref<SceneObject> VRInteractor::getControllerAnchorOffset() {
    if (!controllerAnchorOffset) {
        controllerAnchorOffset = CreateEmpty("ControllerAnchorOffset");
        controllerAnchorOffset->SetParent(getControllerAnchor(), SceneObject::Keep::Local);
    }
    return controllerAnchorOffset;
}

Vector3 VRInteractor::ForceGrabAxis() {
    // With the default direction the left hand reaches along its own +x and the right one along
    // -x. A hand without input counts as a right one.
    const Vector3 own = forceGrabDirection.Scaled({IsLeftHand() ? 1.0f : -1.0f, 1, 1});
    return getControllerAnchorOffset()->transform.DirectionToWorld(own.Normalized());
}

bool VRInteractor::IsTracked() const {
    const Ref<TrackedPart> part = object.Get<TrackedPart>();
    return vrInput && part && part->IsOn() && input->Pose(part->part).isTracked;
}

void VRInteractor::MeasureMotion() {
    const Place now{transform.LocalPosition(), transform.LocalRotation()};
    // A frame of no length would divide by zero, so the last measurement stays. Otherwise a move
    // of 0.02 in 0.02 seconds gives a speed of 1.
    if (FrameTime() > 0) {
        measuredVelocity = (now.position - lastPlace.position) / FrameTime();
        measuredSpin = VRUtils::TurnOf(now.rotation * lastPlace.rotation.Inverse()) / FrameTime();
    }
    lastPlace = now;
}

Vector3 VRInteractor::Velocity() {
    // Both sources are taken as relative to the hand's parent, hence the turn into the world's
    // axes below.
    const Vector3 own = IsTracked() ? input->Hand(vrInput->controllerHand).velocity : measuredVelocity;
    return object.Parent() ? object.Parent()->transform.DirectionToWorld(own) : own;
}

Vector3 VRInteractor::AngularVelocity() {
    // Both sources are in degrees a second: 90 becomes about 1.57.
    const Vector3 own = (IsTracked() ? input->Hand(vrInput->controllerHand).spin : measuredSpin) * ToRadians;
    return object.Parent() ? object.Parent()->transform.DirectionToWorld(own) : own;
}

void VRInteractor::TriggerHapticPulse(int frames) {
    constexpr float TapSeconds = 0.02f;
    if (frames <= 0)
        return;
    if (!AppSettings::instance || AppSettings::instance->deviceType == AppSettings::DeviceType::PC)
        Feel(1, TapSeconds);
    else
        Feel(0.7f, 0.1f);
}

void VRInteractor::Feel(float strength, float seconds) const {
    if (triggerHapticPulse && vrInput && !vrInput->botMode)
        input->Vibrate(vrInput->controllerHand, strength, seconds);
}

// ---- The visible hand

void VRInteractor::ResetIkTargets() {
    // While the target rests on an anchor, its place is the anchor's and must not be saved as its
    // own.
    if (ikTarget && !ikAnchor)
        ikRest = {ikTarget->transform.LocalPosition(), ikTarget->transform.LocalRotation()};
    ikTargetInitialized = true;
}

void VRInteractor::SetIKTarget(Ref<SceneObject> anchor) {
    if (!ikTarget)
        return;
    ikAnchor = anchor;
    // The target goes home first; `PlaceIkTarget` then moves it only if there is an anchor, so
    // null leaves it at its rest place.
    ikTarget->transform.SetLocalPosition(ikRest.position);
    ikTarget->transform.SetLocalRotation(ikRest.rotation);
    PlaceIkTarget();
    if (anchor)
        Delay(1, &VRInteractor::CheckHandStuck);
}

void VRInteractor::PlaceIkTarget() {
    // As a child of the hand, the target would move along with it, so its world place is set anew
    // in each frame.
    if (ikTarget && ikAnchor)
        ikTarget->transform.SetPlace(ikAnchor->transform.Position(), ikAnchor->transform.Rotation());
}

// Runs a second after an anchor was set and looks at the anchor of that moment, which may be a
// later one. One with a `RigidbodyMarker` above it, even an inactive one, makes the hand let go.
void VRInteractor::CheckHandStuck() {
    if (!ikAnchor || !ikAnchor->GetAbove<RigidbodyMarker>(Inactive::Include))
        return;
    LogInfo("--- Resetting Stuck Hand ---");
    ResetHandIk();
}

void VRInteractor::ResetHandIk() {
    Drop();
    SetIKTarget(nullptr);
    GetVRRigRoot()->Broadcast("ClearPose", IsLeftHand());
}
