/*
 * Turns the hinge's rotation since the start into a fraction of its range and raises events when
 * that fraction changes.
 */
#include "game/spares/doors/Lid.h"

#include <utility>

#include "engine/maths/Numbers.h"
#include "engine/physics/HingeJoint.h"

void Lid::Describe(ClassOf<Lid>& it) {
    it.Event("ValueChanged", &Lid::ValueChanged);
    it.Event("MaxLimitReached", &Lid::MaxLimitReached);
    it.Event("MinLimitReached", &Lid::MinLimitReached);
}

void Lid::OnFrame() {
    constexpr float Step = 0.02f;
    const HingeJoint& hinge = *object.Get<HingeJoint>();
    // With limits 0 and 90, a turn of 45 gives 0.5. The steps of 0.02 keep small tremors from
    // raising events.
    const float now =
        Clamp01(Snap(Angle(shut, transform.LocalRotation()) / (hinge.highest - hinge.lowest), Step));
    // The value starts at 0, so MinLimitReached comes only after the lid has moved away and
    // returned.
    if (std::exchange(value, now) == now)
        return;
    ValueChanged.Raise(value);
    if (value == 1)
        MaxLimitReached.Raise();
    if (value == 0)
        MinLimitReached.Raise();
}
