#include "game/editor/SmallerLand.h"

#include <algorithm>

SmallerLand::SmallerLand(const std::vector<MapThing>& things, Vector2 before, Vector2 now)
    : share{std::min(now.x / before.x, 1.0f), std::min(now.y / before.y, 1.0f)}, limits(now) {
    std::map<std::string, int> counts;
    for (const MapThing& thing : things) {
        const Vector3 place = thing.actor.Position;
        if (thing.list == MapThing::List::Targets)
            gates.push_back(place);
        if (const std::string& group = thing.actor.groupUID; !group.empty()) {
            Vector3& middle = groups.try_emplace(group, Vector3{}).first->second;
            middle += (place - middle) * (1.0f / float(++counts[group]));
        }
    }
}

Vector3 SmallerLand::PlaceOf(const MapThing& thing) const {
    constexpr float FromEdge = 2;
    const Vector3 anchor = AnchorOf(thing);
    Vector3 place = thing.actor.Position - Vector3{anchor.x * (1 - share.x), 0, anchor.z * (1 - share.y)};
    if (share.x < 1)
        place.x = std::clamp(place.x, FromEdge - limits.x, limits.x - FromEdge);
    if (share.y < 1)
        place.z = std::clamp(place.z, FromEdge - limits.y, limits.y - FromEdge);
    return place;
}

Vector3 SmallerLand::AnchorOf(const MapThing& thing) const {
    constexpr float Home = 25;
    const Vector3 place = thing.actor.Position;
    if (const auto group = groups.find(thing.actor.groupUID); group != groups.end())
        return group->second;
    const auto distance = [&](Vector3 gate) { return (gate - place).Flat().Length(); };
    const auto nearest = std::ranges::min_element(gates, {}, distance);
    return nearest != gates.end() && distance(*nearest) < Home ? *nearest : place;
}
