/*
 * Turns one hand's controller into named actions. Each frame `OnFrame` compares the buttons with
 * the states kept in `wasDown`; a change goes through `Tell`, which looks up the hand's table and
 * sends the actions found there to the object. Between frames, `ActionPressed` and the single
 * readings answer from the same input. A forwarder may stand in for the controller; while one
 * does, or for a bot, `OnFrame` sends nothing.
 */
#include "game/interaction/VRInput.h"

#include <algorithm>
#include <cmath>

#include "engine/input/Input.h"
#include "engine/objects/SceneObject.h"

namespace {

/// How far the middle of a pad reaches.
constexpr float PadCentre = 0.4f;
/// How far a stick has to lean to count, along and across the way that the hand points.
constexpr float StickAlong = 0.8f, StickAcross = 0.5f;

}  // namespace

void VRInput::Binding::Describe(ClassOf<Binding>& it) {
    it.Field("key", &Binding::key);
    it.Field("action", &Binding::action);
}

void VRInput::Describe(ClassOf<VRInput>& it) {
    it.Field("controllerHand", &VRInput::controllerHand);
    it.Field("VRActions", &VRInput::VRActions);
    it.Field("botMode", &VRInput::botMode);
}

// The flag is kept apart from the reference: should the forwarder go away later, the hand reads 0
// and false instead of falling back to its controller.
void VRInput::ForwardFrom(Ref<IInputForwarder> forwarder) {
    fpsBridge = forwarder;
    fpsMode = bool(forwarder);
}

bool VRInput::ActionPressed(const std::string& action) const {
    if (fpsMode)
        return fpsBridge && fpsBridge->ActionPressed(action);
    if (botMode)
        return true;
    // A key holds both kind and button: GRIP_OCULUS is 17, so 17 / 10 = 1 means OCULUS and 17 % 10
    // = 7 means GRIP. Rows of the other kind are passed over, and one held row is enough.
    return std::ranges::any_of(VRActions, [&](const Binding& row) {
        return row.action == action && int(row.key) / KeysOfAKind == int(hmdType()) &&
               IsHeld(Keys(int(row.key) % KeysOfAKind));
    });
}

void VRInput::SendMessageToInteractor(const std::string& action) {
    if (!action.empty())
        object.Send("InputReceived", action);
}

std::vector<std::string> VRInput::GetAllActionsForButton(Keys key, bool released) const {
    std::vector<std::string> actions;
    for (const Binding& row : VRActions)
        if (row.key == key)
            actions.push_back(released ? row.action + "Released" : row.action);
    return actions;
}

VRInput::HMDType VRInput::hmdType() const {
    const std::string& make = input->headset.controllers[std::size_t(controllerHand)];
    // Controllers not named here count as OCULUS, and so does a hand in `fpsMode`.
    const bool lacksThumbButtons = make == "htc/vive_controller" || make == "khr/simple_controller";
    return lacksThumbButtons && !fpsMode ? HMDType::VIVE : HMDType::OCULUS;
}

bool VRInput::IsStrapped() const {
    return ReadsController() &&
           input->headset.controllers[std::size_t(controllerHand)] == "valve/index_controller";
}

float VRInput::TriggerPressure() const {
    if (Forwarder())
        return fpsBridge->TriggerPressure();
    return ReadsController() ? input->Get(KeyOn(controllerHand, Key::LeftTrigger)).value : 0;
}

float VRInput::GripPressure() const {
    if (Forwarder())
        return fpsBridge->GripPressure();
    return ReadsController() ? input->Get(KeyOn(controllerHand, Key::LeftGrip)).value : 0;
}

bool VRInput::MenuPressed() const {
    return ReadsController() && input->Get(KeyOn(controllerHand, Key::LeftUpper)).isHeld;
}

bool VRInput::AXPressed() const {
    return ReadsController() && input->Get(KeyOn(controllerHand, Key::LeftLower)).isHeld;
}

Vector2 VRInput::PadPosition() const {
    if (Forwarder())
        return fpsBridge->PadPos(LeftHand() ? 0 : 1);
    return ReadsController() ? input->Stick(controllerHand) : Vector2();
}

bool VRInput::PadPressed() const {
    if (Forwarder())
        return fpsBridge->PadPressed();
    return ReadsController() && input->Get(KeyOn(controllerHand, Key::LeftStick)).isHeld;
}

// Not every stick feels the thumb, but one that leans has it.
bool VRInput::PadTouched() const {
    return PadPosition() != Vector2() ||
           (ReadsController() && input->Get(KeyOn(controllerHand, Key::LeftStickTouch)).isHeld);
}

bool VRInput::PadTopPressed() const {
    return Leans({0, 1}, StickAlong);
}

bool VRInput::PadLeftPressed() const {
    return Leans({-1, 0}, StickAcross);
}

bool VRInput::PadRightPressed() const {
    return Leans({1, 0}, StickAcross);
}

bool VRInput::PadBottomPressed() const {
    return Leans({0, -1}, StickAlong);
}

bool VRInput::PadCentrePressed() const {
    const Vector2 place = PadPosition();
    return PadPressed() && std::abs(place.x) <= PadCentre && std::abs(place.y) <= PadCentre;
}

bool VRInput::Leans(Vector2 axis, float stickReach) const {
    const Vector2 place = PadPosition();
    const float along = place.x * axis.x + place.y * axis.y;
    const float across = std::abs(place.x * axis.y - place.y * axis.x);
    // The part along the axis must beat the part across it, so at most one direction holds and an
    // exact diagonal gives none. A stick at (0.6, 0.3) has 0.6 along right and 0.3 across, and 0.6
    // > 0.5 makes it right. A pad needs a press and more than 0.4 instead.
    return along > across &&
           (hmdType() == HMDType::VIVE ? PadPressed() && along > PadCentre : along > stickReach);
}

bool VRInput::IsHeld(Keys key) const {
    // clang-format off
    switch (key) {
        case Keys::TRIGGER: return TriggerPressed();
        case Keys::PAD_TOP: return PadTopPressed();
        case Keys::PAD_LEFT: return PadLeftPressed();
        case Keys::PAD_RIGHT: return PadRightPressed();
        case Keys::PAD_BOTTOM: return PadBottomPressed();
        case Keys::PAD_CENTRE: return PadCentrePressed();
        case Keys::PAD_TOUCH: return PadTouched();
        case Keys::GRIP: return GripPressed();
        case Keys::MENU: return MenuPressed();
        case Keys::AX: return AXPressed();
        default: return false;
    }
    // clang-format on
}

void VRInput::OnFrame() {
    if (!ReadsController())
        return;
    // These calls fix the order of actions when several buttons change in one frame: trigger
    // first, and the upper button before the lower.
    FollowButton(Keys::TRIGGER, Key::LeftTrigger);
    FollowPad();
    FollowButton(Keys::PAD_TOUCH, Key::LeftStickTouch);
    if (hmdType() == HMDType::OCULUS)
        FollowStick();
    FollowButton(Keys::GRIP, Key::LeftGrip);
    FollowButton(Keys::MENU, Key::LeftUpper);
    FollowButton(Keys::AX, Key::LeftLower);
}

bool VRInput::Changes(Keys key, bool isDown) {
    // Stores the new state while comparing, so ask once per key and frame: a second call with the
    // same value says false.
    return std::exchange(wasDown[std::size_t(key)], isDown) != isDown;
}

void VRInput::Tell(Keys key, bool released) {
    const Keys ofThisKind = Keys(int(key) + int(hmdType()) * KeysOfAKind);
    // The list is a copy, so a listener may change `VRActions` while the actions are being sent.
    for (const std::string& action : GetAllActionsForButton(ofThisKind, released))
        SendMessageToInteractor(action);
}

void VRInput::FollowButton(Keys key, Key source) {
    // A tap that is over within the frame counts too; its release follows in the next one.
    const KeyState& state = input->Get(KeyOn(controllerHand, source));
    const bool isDown = IsHeld(key) || (state.wentDown && state.wentUp);
    if (Changes(key, isDown))
        Tell(key, !isDown);
}

void VRInput::FollowPad() {
    const bool isDown = PadPressed();
    // The slot of PAD_CENTRE stands for a press anywhere on the pad.
    if (!Changes(Keys::PAD_CENTRE, isDown))
        return;
    if (isDown) {
        // A press that matches no direction goes to the centre, even from outside it, such as the
        // diagonal (0.6, 0.6). A stick that is pushed in stays with the centre too, as its leaning
        // is told by `FollowStick`.
        pressedZone = Keys::PAD_CENTRE;
        for (const Keys zone : {Keys::PAD_TOP, Keys::PAD_LEFT, Keys::PAD_RIGHT, Keys::PAD_BOTTOM})
            if (hmdType() == HMDType::VIVE && IsHeld(zone))
                pressedZone = zone;
    }
    Tell(pressedZone, !isDown);
}

// Directions are flicks: they have no release.
void VRInput::FollowStick() {
    // `Changes` has to run before `leans` is looked at, so that a stick coming back is noted and
    // its next flick counts.
    for (const Keys direction : {Keys::PAD_LEFT, Keys::PAD_RIGHT, Keys::PAD_BOTTOM, Keys::PAD_TOP})
        if (const bool leans = IsHeld(direction); Changes(direction, leans) && leans)
            Tell(direction, false);
}
