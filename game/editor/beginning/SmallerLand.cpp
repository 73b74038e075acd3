/*
 * Moves the things of a map inwards when its land shrinks. The constructor collects the gates and
 * the bounds of each group. PlaceOf then treats x and z separately: HomeOf picks the point that
 * decides, WayOf turns it into a shift, and Within catches what would still lie outside. The shift
 * comes from the bounds of the group, so it is the same for all its things.
 */
#include "game/editor/beginning/SmallerLand.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr float FromEdge = 2;

float Within(float place, float limit) {
    return std::abs(place) <= limit ? place : std::copysign(limit - FromEdge, place);
}

}  // namespace

SmallerLand::SmallerLand(const std::vector<MapThing>& things, Vector2 before, Vector2 now, Moves moves)
    : before(before), now(now), moves(moves) {
    for (const MapThing& thing : things) {
        const Vector3 place = thing.actor.Position;
        if (thing.list == MapThing::List::Targets)
            gates.push_back(place);
        if (const std::string& group = thing.actor.groupUID; !group.empty()) {
            Bounds& space = groups.try_emplace(group, Bounds{place, place}).first->second;
            space = space.Joined({place, place});
        }
    }
}

Vector3 SmallerLand::PlaceOf(const MapThing& thing) const {
    Vector3 place = thing.actor.Position;
    const auto group = groups.find(thing.actor.groupUID);
    const Bounds space = group != groups.end() ? group->second : Bounds{place, place};
    const Vector3 home = HomeOf(space.Centre());
    if (now.x < before.x)
        place.x = Within(place.x + WayOf(space.low.x, space.high.x, home.x, before.x, now.x), now.x);
    if (now.y < before.y)
        place.z = Within(place.z + WayOf(space.low.z, space.high.z, home.z, before.y, now.y), now.y);
    return place;
}

float SmallerLand::WayOf(float low, float high, float home, float before, float now) const {
    const float edge = now - FromEdge;
    float way = 0;
    if (moves == Moves::All)
        way = home * now / before - home;
    else if (std::abs(home) > now) {
        // Behind each other as before, in the outermost part of the land.
        constexpr float Part = 0.25f;
        // The share runs from 0 at the new limit to 1 at the old one, and the target from three
        // quarters of `edge` to all of it. From 100 to 50, a home at 75 has share 0.5 and goes to
        // 48 * 0.875 = 42.
        const float share = std::min((std::abs(home) - now) / (before - now), 1.0f);
        way = std::copysign(edge * (1 - Part * (1 - share)), home) - home;
    }
    // A group too wide to fit isn't pushed inside here; Within then brings in its things one by
    // one.
    if (high - low > 2 * edge)
        return way;
    return high + way > now ? edge - high : low + way < -now ? -edge - low : way;
}

Vector3 SmallerLand::HomeOf(Vector3 place) const {
    constexpr float Home = 25;
    const auto distance = [&](Vector3 gate) { return (gate - place).Flat().Length(); };
    const auto nearest = std::ranges::min_element(gates, {}, distance);
    return nearest != gates.end() && distance(*nearest) < Home ? *nearest : place;
}
