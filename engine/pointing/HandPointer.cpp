/*
 * Steers a Pointer from the place and forward axis of a tracked hand, and shows its reach as a
 * beam. Each frame aims first, then presses and scrolls; losing track of the hand ends in the same
 * clean-up as being disabled, so no press or beam stays behind.
 */
#include "engine/pointing/HandPointer.h"

#include "engine/input/Input.h"
#include "engine/pointing/Feedback.h"

namespace {

/// Units of a panel in a second, with the stick pushed all the way.
constexpr float ScrollSpeed = 1200;
constexpr float PulseStrength = 0.4f;

}  // namespace

void HandPointer::Describe(ClassOf<HandPointer>& it) {
    it.Field("side", &HandPointer::side);
    it.Field("beam", &HandPointer::beam);
    it.Field("glove", &HandPointer::glove);
}

void HandPointer::OnCreated() {
    pointer.Felt.Add(*this, &HandPointer::Feel);
}

void HandPointer::OnFrame() {
    if (!input->Hand(side).isTracked) {
        OnDisabled();
        return;
    }
    if (glove)
        glove->SetActive(true);
    ShowBeam(pointer.Aim(transform.Position(), transform.Forward()));
    const KeyState& trigger = input->Get(KeyOn(side, Key::LeftTrigger));
    if (trigger.wentDown)
        pointer.SetPressed(true);
    if (!trigger.isHeld)
        pointer.SetPressed(false);
    // Scaled by the frame's time, so the speed doesn't depend on the frame rate: half a push for
    // 0.02 seconds scrolls by 12 units.
    if (const float push = input->Stick(side).y; push != 0)
        pointer.Scroll(-push * ScrollSpeed * Game::Current()->clock.RealFrameTime());
}

void HandPointer::OnDisabled() {
    pointer.Rest();
    ShowBeam({});
    if (glove)
        glove->SetActive(false);
}

void HandPointer::Feel(const Theme::Feedback& feedback) {
    Hear(feedback);
    if (feedback.pulse > 0)
        input->Vibrate(side, PulseStrength, feedback.pulse);
}

void HandPointer::ShowBeam(std::optional<float> length) {
    if (!beam)
        return;
    beam->SetActive(length.has_value());
    // The division cancels the scale that a beam below this object inherits: 3 metres at a scale
    // of 2 need 1.5.
    if (length)
        beam->transform.SetLocalScale({1, 1, *length / transform.WorldScale().z});
}
