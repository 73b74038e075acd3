#include "game/editor/things/Snapping.h"

#include <cmath>

#include "game/editor/MapTable.h"
#include "game/editor/WorldEditor.h"
#include "game/editor/things/EditorOptions.h"
#include "game/editor/things/SnapPointController.h"

namespace {

/// Halfway between two, the even one counts.
Vector3 Rounded(Vector3 value, float step) {
    return {std::nearbyint(value.x / step) * step, std::nearbyint(value.y / step) * step,
            std::nearbyint(value.z / step) * step};
}

}  // namespace

Company::Place OnGrid(Company::Place place) {
    const EditorOptions::Record& options = EditorOptions::instance->Now();
    const Vector3 middle = WorldEditor::instance->table->transform.Position();
    if (options.snapToGrid && options.gridSize > 0) {
        const Vector3 crossing = middle + Rounded(place.position - middle, options.gridSize);
        // The ground says how high things lie that fall.
        place.position = {crossing.x, options.usesGravity ? place.position.y : crossing.y, crossing.z};
    }
    if (options.snapRotate && options.snapDegrees > 0)
        place.rotation = Quaternion::Euler(Rounded(place.rotation.ToEuler(), options.snapDegrees));
    return place;
}

std::optional<Company::Place> Joined(const SceneObject& thing, const Company::Place& wanted) {
    return EditorOptions::instance->Now().snapObjects ? SnapPointController::JoinFrom(thing, wanted)
                                                      : std::nullopt;
}

Company::Place Snapped(const SceneObject& thing, const Company::Place& wanted) {
    const std::optional<Company::Place> joined = Joined(thing, wanted);
    return joined ? *joined : OnGrid(wanted);
}
