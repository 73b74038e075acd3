#include "game/command_ui/hud/RoomAhead.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <utility>

#include "engine/physics/Physics.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/player/ZelvorPlayerController.h"

namespace {

/// Between the words and what stands behind them.
constexpr float Gap = 0.1f;

/// Alive are buildings too, and whoever bites.
LayerMask Obstacles() {
    return LayersNamed({"Default", "Ground", "EditedTerrain", "EditedThings", "Alive"});
}

bool IsUnit(const SceneObject& object) {
    const Ref<ZelvorActor> actor = object.GetAbove<ZelvorActor>();
    return actor && actor->talvecRef;
}

/// Of the player: the rig, and the body that others see.
std::vector<Ref<SceneObject>> Own() {
    const ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    std::vector<Ref<SceneObject>> own{rig.object};
    if (rig.myCharacter)
        own.emplace_back(rig.myCharacter->object);
    return own;
}

/// To a place where lines are written, one metre ahead: they stand above the sight. Neighbours in the row lie
/// far apart, and a hundred of them leave no gap as wide as a rung at arm's length.
Vector3 WayToWords(int number) {
    constexpr float HalfWidth = 0.45f, Lowest = 0.03f, Highest = 0.26f;
    const auto part = [&](double step) { return float(std::fmod(number * step, 1)); };
    return {HalfWidth * (2 * part(0.7548777) - 1), Lowest + (Highest - Lowest) * part(0.5698403), 1};
}

}  // namespace

PerGame<RoomAhead> RoomAhead::instance;

float RoomAhead::Now() {
    constexpr float Stretch = 0.5f;
    // The frames of a cabin's windows stop no ray, and would stand before the words.
    if (ZelvorPlayerController::instance->isOnVehicle)
        return Nearest;
    const Clock& clock = Game::Current()->clock;
    if (std::exchange(frame, clock.Frame()) != clock.Frame()) {
        if (clock.HasReachedReal(stretchEnd)) {
            stretchEnd = clock.RealNow() + Stretch;
            earlier = std::exchange(latest, Farthest);
            drawn.Gather(ZelvorPlayerController::instance->centerEyeAnchor->transform.Position(), Obstacles(),
                         Own());
        }
        latest = std::min(latest, Look());
    }
    return std::max(std::min(latest, earlier), Nearest);
}

float RoomAhead::Look() {
    // Heads and claws reach out of what stops a ray.
    constexpr float Overhang = 0.8f;
    const Transform& eyes = ZelvorPlayerController::instance->centerEyeAnchor->transform;
    const float size = eyes.WorldScale().x;
    const LayerMask solid = Obstacles();
    const std::vector<Ref<SceneObject>> own = Own();
    float room = Farthest;
    std::array<Vector3, 10> ways;
    for (Vector3& way : ways) {
        const Vector3 ahead = WayToWords(++waysSeen);
        const float length = ahead.Length() * size;
        const Vector3 direction = eyes.DirectionToWorld(ahead.Normalized());
        way = direction * ((Farthest + Gap) * length);
        for (const Hit& hit : physics->RayAll(eyes.Position(), direction, (room + Gap + Overhang) * length,
                                              solid, Triggers::Skip))
            if (std::ranges::find(own, hit.object->Root()) == own.end())
                room = std::min(room, hit.distance / length - Gap - (IsUnit(*hit.object) ? Overhang : 0));
    }
    return std::min(room, drawn.Meet(eyes.Position(), ways) * (Farthest + Gap) - Gap);
}
