/*
 * Turns the keys of one controller into action messages for the `VRInput` on the same object. The
 * first frame decides whether it takes over that input or switches itself off. After that each
 * frame compares four keys with `held`, which also answers `ActionPressed`.
 */
#include "game/interaction/Pico_InputForwarder.h"

#include "engine/input/Input.h"
#include "engine/log/Log.h"
#include "game/foundation/settings/AppSettings.h"

void Pico_InputForwarder::OnFirstFrame() {
    vrInput = object.Get<VRInput>();
    const Ref<AppSettings> settings = AppSettings::instance;
    if (settings && settings->currentStore == AppSettings::Store::Pico && !settings->FPSMode)
        vrInput->ForwardFrom(*this);
    else
        SetEnabled(false);
}

void Pico_InputForwarder::OnFrame() {
    // Stays silent once the input listens to another forwarder.
    if (vrInput->fpsBridge.Get() != this)
        return;
    Follow(Key::LeftTrigger, "ACTION");
    Follow(Key::LeftGrip, "PICKUP_DROP");
    Follow(Key::LeftLower, vrInput->LeftHand() ? "OPEN_MENU" : "TACTICAL");
    Follow(Key::LeftUpper, vrInput->LeftHand() ? "PUSHTALK" : "TELEPORT");
}

void Pico_InputForwarder::Follow(Key leftKey, const std::string& action) {
    // Keys are named for the left hand, and `KeyOn` turns them to this controller's side.
    const KeyState& key = input->Get(KeyOn(vrInput->controllerHand, leftKey));
    // A press that began and ended within one frame still counts, and its release follows in the
    // next.
    const bool isDown = key.isHeld || key.wentDown;
    // Leaves when nothing changed. The set is updated before the message goes out, so receivers
    // already see the new state.
    if (isDown ? !held.insert(action).second : held.erase(action) == 0)
        return;
    const std::string message = isDown ? action : action + "Released";
    LogInfo(message + " pressed!");
    vrInput->SendMessageToInteractor(message);
}

Vector2 Pico_InputForwarder::PadPos(int hand) const {
    return input->Stick(hand == 0 ? Side::Left : Side::Right);
}

float Pico_InputForwarder::TriggerPressure() const {
    return input->Get(KeyOn(vrInput->controllerHand, Key::LeftTrigger)).value;
}

float Pico_InputForwarder::GripPressure() const {
    return input->Get(KeyOn(vrInput->controllerHand, Key::LeftGrip)).value;
}

bool Pico_InputForwarder::PadPressed() const {
    return input->Get(KeyOn(vrInput->controllerHand, Key::LeftStick)).isHeld;
}
