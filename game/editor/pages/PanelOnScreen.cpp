/*
 * Weighs places for a panel by one cost: the gap to its subject, plus a fixed price for each other
 * thing that it would cover. The last middle is kept between calls while it still serves. Else a
 * coarse grid over the room is tried, and the cheapest place wins.
 */
#include "game/editor/pages/PanelOnScreen.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace {

Area Around(Vector2 middle, Vector2 size) {
    return {middle - size * 0.5f, middle + size * 0.5f};
}

/// From one to the other; 0 when they overlap.
float Between(const Area& one, const Area& other) {
    return Vector2{std::max({one.low.x - other.high.x, other.low.x - one.high.x, 0.0f}),
                   std::max({one.low.y - other.high.y, other.low.y - one.high.y, 0.0f})}
        .Length();
}

}  // namespace

Vector2 PanelOnScreen::Find(const Subject& subject, Vector2 size, const Area& room, bool isFresh) {
    // So far one would look for it to see one thing more.
    constexpr float WorthOfThing = 250, Step = 180, Far = 500;
    const Vector2 low = room.low + size * 0.5f, high = room.high - size * 0.5f;
    const auto within = [&](Vector2 place) {
        return Vector2{std::max(std::min(place.x, high.x), low.x),
                       std::max(std::min(place.y, high.y), low.y)};
    };
    const auto cost = [&](Vector2 place) {
        const Area panel = Around(place, size);
        const float way = Between(panel, subject.place);
        const auto hidden =
            std::ranges::count_if(subject.others, [&](Vector2 one) { return panel.Has(one); });
        // A gap of 100 with two things hidden costs 600, so a gap of 500 that hides none is
        // better. Touching the subject is worst of all.
        return way == 0 ? std::numeric_limits<float>::max() : way + WorthOfThing * float(hidden);
    };
    middle = within(middle);
    float least = cost(middle);
    const Vector2 now = subject.place.Middle();
    // `foundFor` is renewed only by a search, so small moves of the subject add up until they
    // reach `Far`.
    if (!isFresh && least < std::numeric_limits<float>::max() && (now - foundFor).Length() < Far)
        return middle;
    foundFor = now;
    // No other place is worth a move if it is hardly better.
    least -= WorthOfThing;
    // If the old place touched the subject, `least` is so large a float that taking 250 off
    // changes nothing, and a place with a gap still wins.
    for (float x = low.x; x <= high.x; x += Step)
        for (float y = low.y; y <= high.y; y += Step)
            if (const float there = cost({x, y}); there < least) {
                least = there;
                middle = {x, y};
            }
    return middle;
}
