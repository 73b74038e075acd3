/*
 * Works out where things go when a land shrinks. The constructor gathers the gates and the middle
 * of each group once; PlaceOf then finds a thing's anchor and shifts the thing by as much as its
 * anchor moves, side by side for x and z. The y of a Vector2 is the z of a place.
 */
#include "game/editor/SmallerLand.h"

#include <algorithm>
#include <cmath>

SmallerLand::SmallerLand(const std::vector<MapThing>& things, Vector2 before, Vector2 now, Moves moves)
    : before(before), now(now), moves(moves) {
    std::map<std::string, int> counts;
    for (const MapThing& thing : things) {
        const Vector3 place = thing.actor.Position;
        if (thing.list == MapThing::List::Targets)
            gates.push_back(place);
        if (const std::string& group = thing.actor.groupUID; !group.empty()) {
            Vector3& middle = groups.try_emplace(group, Vector3{}).first->second;
            // A running mean: x at 2, 4 and 9 gives 2, then 3, then 5.
            middle += (place - middle) * (1.0f / float(++counts[group]));
        }
    }
}

Vector3 SmallerLand::PlaceOf(const MapThing& thing) const {
    const Vector3 anchor = AnchorOf(thing);
    Vector3 place = thing.actor.Position;
    if (now.x < before.x)
        place.x = Closer(place.x, anchor.x, before.x, now.x);
    if (now.y < before.y)
        place.z = Closer(place.z, anchor.z, before.y, now.y);
    return place;
}

float SmallerLand::Closer(float place, float anchor, float before, float now) const {
    constexpr float FromEdge = 2;
    const float edge = now - FromEdge;
    if (moves == Moves::All)
        place += anchor * now / before - anchor;
    else if (std::abs(anchor) > now) {
        // Behind each other as before, in the outermost part of the land.
        constexpr float Part = 0.25f;
        // From 100 to 50 an anchor at 75 has share 0.5 and lands at 48 * 0.875 = 42. PlaceOf calls
        // this with now below before, so nothing is divided by zero.
        const float share = std::min((std::abs(anchor) - now) / (before - now), 1.0f);
        place += std::copysign(edge * (1 - Part * (1 - share)), anchor) - anchor;
    }
    return std::abs(place) <= now ? place : std::copysign(edge, place);
}

Vector3 SmallerLand::AnchorOf(const MapThing& thing) const {
    constexpr float Home = 25;
    const Vector3 place = thing.actor.Position;
    // A group goes before a gate, or its members could follow different gates.
    if (const auto group = groups.find(thing.actor.groupUID); group != groups.end())
        return group->second;
    const auto distance = [&](Vector3 gate) { return (gate - place).Flat().Length(); };
    const auto nearest = std::ranges::min_element(gates, {}, distance);
    return nearest != gates.end() && distance(*nearest) < Home ? *nearest : place;
}
