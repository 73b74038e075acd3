#include "engine/animation/Steps.h"

#include <algorithm>

#include "engine/maths/Ease.h"
#include "engine/maths/Numbers.h"

namespace {

// For a body of 1.8 m.
constexpr float Stride = 0.22f;
constexpr float Lift = 0.09f;
/// Further away it did not walk but was taken.
constexpr float Teleport = 1.5f;
constexpr float Turn = 40;  // degrees
constexpr float StepTime = 0.28f;
constexpr float Attention = 10;  // a second

float Difference(float from, float to) {
    return Repeat(to - from + 180, 360) - 180;
}

}  // namespace

void Steps::Reset(const std::array<Vector3, 2>& restPlaces, float heading) {
    for (std::size_t i = 0; i < feet.size(); i++)
        feet[i] = {.place = restPlaces[i], .heading = heading};
    middle = (restPlaces[0] + restPlaces[1]) / 2;
    velocity = {};
    hasStood = true;
}

void Steps::Follow(const std::array<Vector3, 2>& restPlaces, float heading, float size, float seconds) {
    const Vector3 now = (restPlaces[0] + restPlaces[1]) / 2;
    if (!hasStood || Distance(now, middle) > Teleport * size)
        Reset(restPlaces, heading);
    // A head never holds quite still, so only what lasts counts.
    if (seconds > 0)
        velocity = Blend(velocity, (now - middle).Flat() / seconds, seconds * Attention);
    middle = now;
    // The foot comes down ahead of a walking body.
    const Vector3 ahead = MoveToward({}, velocity * StepTime, Stride * size);

    std::array<float, 2> strain{};
    for (std::size_t i = 0; i < feet.size(); i++)
        strain[i] = std::max(Distance(feet[i].place.Flat(), restPlaces[i].Flat()) / (Stride * size),
                             std::abs(Difference(feet[i].heading, heading)) / Turn);
    const std::size_t worse = strain[1] > strain[0] ? 1 : 0;
    if (strain[worse] > 1 && !feet[0].IsStepping() && !feet[1].IsStepping())
        feet[worse] = {feet[worse].place, feet[worse].heading, 0, feet[worse].place, feet[worse].heading, 0};

    for (std::size_t i = 0; i < feet.size(); i++) {
        Foot& foot = feet[i];
        if (!foot.IsStepping()) {
            foot.place.y = restPlaces[i].y;
            continue;
        }
        // The further the body gets away from either foot, the faster it steps.
        foot.progress = std::min(1.0f, foot.progress + seconds / StepTime * std::max(1.0f, strain[worse]));
        const float share = Eased(Ease::Smooth, foot.progress);
        foot.place = Blend(foot.from, restPlaces[i] + ahead, share);
        foot.heading = foot.fromHeading + Difference(foot.fromHeading, heading) * share;
        foot.height = std::sin(foot.progress * Pi) * Lift * size;
    }
}
