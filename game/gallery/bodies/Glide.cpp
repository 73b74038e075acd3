/*
 * Each physics step advances a clock that wraps after one trip there and back, and works out the
 * place from that clock and `home` alone, so no drift builds up.
 */
#include "game/gallery/bodies/Glide.h"

#include <algorithm>
#include <cmath>

#include "engine/maths/Ease.h"

void Glide::Describe(ClassOf<Glide>& it) {
    it.Field("way", &Glide::way);
    it.Field("seconds", &Glide::seconds);
    it.Field("restSeconds", &Glide::restSeconds);
}

void Glide::OnPhysicsStep() {
    const float half = restSeconds + seconds;
    time = std::fmod(time + FrameTime(), 2 * half);
    // With 1 second of rest and 2 of travel, it is half way at 2 seconds; at 3 it starts its rest
    // at the far end, and at 5 it is half way back.
    const float share = Eased(Ease::Smooth, std::max(0.0f, std::fmod(time, half) - restSeconds) / seconds);
    transform.SetLocalPosition(home + way * (time < half ? share : 1 - share));
}
