#include "game/actors/orders/PlacesAround.h"

#include <algorithm>
#include <cmath>

#include "engine/paths/Agent.h"
#include "engine/paths/Paths.h"
#include "game/actors/orders/ControllableActor.h"

namespace {

struct Place {
    Vector3 point;
    /// Of those for whom it has room.
    float radius = 0;
};

float RadiusOf(const Ref<ControllableActor>& unit) {
    const Ref<Agent> agent = unit->object.Get<Agent>();
    return agent ? agent->radius : 0.5f;
}

/// As the seeds of a sunflower lie: close and even, however many there are, and of whatever sizes.
std::vector<Place> Seeds(Vector3 spot, const std::vector<Ref<ControllableActor>>& units) {
    constexpr float GoldenAngle = 137.508f, Gap = 0.9f, Closeness = 0.62f;
    constexpr std::size_t MostTries = 4;
    std::vector<Place> places;
    float area = 0;
    for (std::size_t seed = 0; places.size() < units.size(); ++seed) {
        const float radius = RadiusOf(units[places.size()]);
        const Vector3 point =
            spot + Quaternion::Euler(0, GoldenAngle * float(seed), 0) * Vector3::Forward * std::sqrt(area);
        const bool hasRoom = seed == 0 || !Paths::instance->Ray(spot, point);
        if (hasRoom || seed > MostTries * units.size())
            places.push_back({hasRoom ? point : spot, radius});
        const float side = (2 * radius + Gap) * Closeness;
        // The one in the middle has its neighbours all around.
        area += side * side * (seed == 0 ? 2 : 1);
    }
    return places;
}

}  // namespace

std::vector<std::pair<Ref<ControllableActor>, Vector3>> PlacesAround(
    Vector3 spot, std::vector<Ref<ControllableActor>> units) {
    std::ranges::stable_sort(units, std::greater(), RadiusOf);
    std::vector<Place> places = Seeds(spot, units);
    Vector3 middle;
    for (const Ref<ControllableActor>& unit : units)
        middle += unit->transform.Position() / float(units.size());
    // Who goes farthest comes from the front, and passes nobody who stands already.
    std::ranges::stable_sort(places, std::greater(),
                             [&](const Place& place) { return Distance(place.point, middle); });

    std::vector<std::pair<Ref<ControllableActor>, Vector3>> sent;
    for (const Place& place : places) {
        const auto nearest = std::ranges::min_element(units, {}, [&](const Ref<ControllableActor>& unit) {
            return std::pair(RadiusOf(unit) != place.radius,
                             Distance(unit->transform.Position(), place.point));
        });
        sent.emplace_back(*nearest, place.point);
        units.erase(nearest);
    }
    std::ranges::stable_sort(sent, std::greater(),
                             [&](const auto& one) { return Distance(one.second, spot); });
    return sent;
}
