#include "game/editor/things/WayBeside.h"

#include <algorithm>
#include <cmath>

#include "game/editor/MapTable.h"
#include "game/editor/WorldEditor.h"
#include "game/editor/things/EditorActor.h"
#include "game/editor/things/EditorOptions.h"

namespace {

/// Small things are hardly seen on the table, but one sees something happen at this distance.
constexpr float NearestCopy = 3, FarthestCopy = 10;

Bounds BoundsOfAll(const ThingGroup& things) {
    Bounds whole = (*things.begin())->Reach();
    for (const Ref<EditorActor>& one : things)
        whole = whole.Joined(one->Reach());
    return whole;
}

/// In whole steps, if things stay on the grid.
float StepBeside(float width, float grid) {
    constexpr float Gap = 0.5f;
    const float wanted = std::clamp(width + Gap, NearestCopy, FarthestCopy);
    return grid > 0
               ? std::max(std::min(std::ceil(wanted / grid), std::floor(FarthestCopy / grid)), 1.0f) * grid
               : wanted;
}

}  // namespace

Vector3 WayBeside(const EditorActor& thing) {
    const MapTable& table = *WorldEditor::instance->table;
    const EditorOptions::Record& options = EditorOptions::instance->Now();
    const ThingGroup all = thing.Group();
    const float scale = table.transform.WorldScale().x,
                grid = options.snapToGrid ? options.gridSize / scale : 0;
    const Vector3 size = BoundsOfAll(all).Size() * (1 / scale), place = thing.Thing().actor.Position;
    for (const Vector3 side : {Vector3::Right, -Vector3::Right, Vector3::Forward, -Vector3::Forward}) {
        const Vector3 way = side * StepBeside(std::abs(Dot(size, side)), grid);
        if (!std::ranges::all_of(all, [&](const Ref<EditorActor>& one) {
                return table.IsOnLand(one->Thing().actor.Position + way);
            }))
            continue;
        const std::optional<Vector3> from = table.GroundAt(place), to = table.GroundAt(place + way);
        return options.usesGravity && from && to ? way + Vector3::Up * (to->y - from->y) : way;
    }
    return {};
}
