#include "game/interaction/buttons/PushableControl.h"

#include <algorithm>
#include <cmath>

#include "engine/maths/Numbers.h"
#include "game/interaction/AskRig.h"

namespace {

/// From the middle of a hand to its skin.
constexpr float HandThickness = 0.05f;
/// A hand that is further behind the button than this has gone past it.
constexpr float DeepestPush = 0.15f;
constexpr float SecondsToSpringBack = 0.25f;

}  // namespace

void PushableControl::Describe(ClassOf<PushableControl>& it) {
    it.Inherits<PhysicalControl>();
    it.Field("cap", &PushableControl::cap);
    it.Field("travel", &PushableControl::travel);
    it.Field("radius", &PushableControl::radius);
}

void PushableControl::OnFrame() {
    float pushed = value - FrameTime() / SecondsToSpringBack;
    for (const Vector3 hand : AskRig::HandPlaces())
        pushed = std::max(pushed, PushedBy(hand));
    SetValue(Clamp01(pushed));
}

float PushableControl::PushedBy(Vector3 hand) const {
    const Vector3 seen = transform.DirectionToLocal(hand - transform.Position());
    const bool isOnIt = std::hypot(seen.x, seen.y) < radius && seen.z < travel + DeepestPush;
    return isOnIt ? (seen.z + HandThickness) / travel : 0;
}

void PushableControl::SetValue(float to) {
    if (std::exchange(value, to) == to)
        return;
    cap->transform.SetPosition(transform.Position() + transform.Forward() * (value * travel));
    ValueChanged.Raise(value);
    // A hand that rests on it trembles.
    if (value < 0.5f)
        isIn = false;
    if (value == 1 && !std::exchange(isIn, true))
        MaxLimitReached.Raise();
    else if (value == 0)
        MinLimitReached.Raise();
}
