/*
 * Builds the editor's grid as one mesh of narrow bands that follow the ground. Changes of the
 * options or the ground only set a flag, and OnFrame answers it with a full redraw once enough
 * time has passed since the last. Draw starts from an empty mesh and lays lines in both directions
 * across the limits of the map.
 */
#include "game/editor/things/EditorGridManager.h"

#include <algorithm>
#include <cmath>

#include "engine/scenery/BuiltMesh.h"
#include "game/editor/draft/MapDraft.h"
#include "game/editor/ground/GroundDraft.h"
#include "game/editor/things/EditorOptions.h"

namespace {

/// A band over the ground, in metres of the played world.
void AddGridLine(Mesh& mesh, Vector3 from, Vector3 to) {
    constexpr float Width = 0.14f, Above = 0.12f;
    const GroundDraft& ground = *GroundDraft::instance;
    // Half the width, at a right angle to the line: for a way of {0, 0, 10} it is {0.07, 0, 0}.
    const Vector3 way = to - from, aside = Vector3{way.z, 0, -way.x} * (Width / 2 / way.Length());
    // The ground is straight from point to point.
    const int steps = std::max(1, int(std::lround(way.Length() / ground.Width() * GroundSheet::Cells)));
    // There is one more pair of points than there are pieces, so the last pair starts no new
    // triangles; their corners would lie past the end.
    for (int step = 0; step <= steps; ++step) {
        Vector3 place = from + way * (float(step) / float(steps));
        place.y = ground.ToWorld(ground.ToSheet(place)).y + Above;
        const auto first = std::uint32_t(mesh.positions.size());
        mesh.positions.insert(mesh.positions.end(), {place - aside, place + aside});
        if (step < steps)
            mesh.corners.insert(mesh.corners.end(),
                                {first, first + 2, first + 1, first + 1, first + 2, first + 3});
    }
}

}  // namespace

void EditorGridManager::OnFirstFrame() {
    const auto noteChange = [this] { isOld = true; };
    EditorOptions::instance->Changed.Add(*this, noteChange);
    GroundDraft::instance->Changed.Add(*this, noteChange);
}

void EditorGridManager::OnFrame() {
    // Brushes change the ground many times a second.
    constexpr float Pause = 0.2f;
    // Age also grows while nothing changes, so the first change after a rest is drawn at once.
    age += FrameTime();
    if (!isOld || age < Pause)
        return;
    isOld = false;
    age = 0;
    Draw();
}

void EditorGridManager::Draw() const {
    // Finer lines could not be told apart.
    constexpr float Finest = 0.025f;
    const EditorOptions::Record& options = EditorOptions::instance->Now();
    Mesh& mesh = object.Get<BuiltMesh>()->Edit();
    // Emptied before the return below, which is how a grid that was switched off disappears.
    mesh = {};
    if (!options.gridVisible || !MapDraft::instance->IsOpen())
        return;
    // From metres on the table to those of the map: 0.1 at a scale of 0.01 gives 10.
    const float step = std::max(options.gridSize, Finest) / transform.WorldScale().x;
    const Vector2 limits = MapDraft::instance->Map().terrain.Limits();
    // The cast cuts towards zero, so lines start inside the limit and one runs through the middle.
    // A limit of 25 and a step of 10 give -20 to 20.
    for (int line = -int(limits.x / step); float(line) * step <= limits.x; ++line)
        AddGridLine(mesh, {float(line) * step, 0, -limits.y}, {float(line) * step, 0, limits.y});
    for (int line = -int(limits.y / step); float(line) * step <= limits.y; ++line)
        AddGridLine(mesh, {-limits.x, 0, float(line) * step}, {limits.x, 0, float(line) * step});
}
