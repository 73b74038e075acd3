#include "engine/maths/Rocking.h"

#include <algorithm>

void Rocking::Go(Vector3 rest, float seconds, float stillness) {
    constexpr float Stiffness = 170, Damping = 9, SlowPerDegree = 20;
    if (IsAt(rest))
        return;
    // A slow frame must not let it swing ever wider.
    seconds = std::min(seconds, 1 / 30.0f);
    speed -= ((offset - rest) * Stiffness + speed * Damping) * seconds;
    offset += speed * seconds;
    if ((offset - rest).Length() < stillness && speed.Length() < stillness * SlowPerDegree)
        *this = {.offset = rest};
}
