/*
 * Finds where a carried thing belongs, from a ray or from a wanted place. StandAlong turns a ray
 * into a point in the table's own space, while the others take and return places in the world. A
 * join goes first: Joined asks SnapPointController under the rules of one piece or of a company,
 * and OnWalls tries the same join at the heights where the ray meets tops or eaves. Snapped falls
 * back on OnGrid only when there is no join. The options are read at each call, so a switch takes
 * effect in the middle of a carry.
 */
#include "game/editor/things/Snapping.h"

#include <cmath>
#include <functional>
#include <map>
#include <vector>

#include "engine/objects/Find.h"
#include "engine/physics/Physics.h"
#include "game/editor/MapTable.h"
#include "game/editor/WorldEditor.h"
#include "game/editor/things/EditorActor.h"
#include "game/editor/things/EditorOptions.h"
#include "game/editor/things/Foothold.h"
#include "game/editor/things/PieceKind.h"
#include "game/editor/things/SnapPointController.h"
#include "game/foundation/utilities/FindIn.h"

namespace {

/// Halfway between two, the even one counts.
Vector3 Rounded(Vector3 value, float step) {
    // With a step of 15, 22.5 is 1.5 steps and becomes 30, while 7.5 is half a step and becomes 0.
    return {std::nearbyint(value.x / step) * step, std::nearbyint(value.y / step) * step,
            std::nearbyint(value.z / step) * step};
}

// Tries `join` where the ray crosses the height of a top or an eave, the highest first, and
// returns the first that works. Only the position is replaced; rotation and scale stay as wanted.
std::optional<Company::Place> OnTops(
    const SceneObject& roof, const Camera::Ray& way, Company::Place wanted,
    const std::function<std::optional<Company::Place>(const Company::Place&)>& join) {
    // Those of one storey are hardly ever exactly as high, but one of them is enough.
    constexpr float Near = 0.1f, Storey = 0.01f;
    // A level ray would divide by zero in `at`, and a rising one would cross lower heights behind
    // its origin.
    if (way.direction.y >= 0 || !PieceKind::Of(roof.Get<EditorActor>()->Thing().actor).isRoof)
        return {};
    const std::vector<Ref<SnapPointController>> own = roof.GetAllBelow<SnapPointController>();
    const auto at = [&](float height) {
        return way.origin + way.direction * ((height - way.origin.y) / way.direction.y);
    };
    std::map<int, float, std::greater<>> heights;
    for (const Ref<SnapPointController>& point : FindAll<SnapPointController>()) {
        const Vector3 place = point->transform.Position();
        // Both points have the same height, so this measures only how far the ray passes beside
        // the point.
        if ((point->isTop || point->isEave) && !Contains(own, point) && place.y > wanted.position.y &&
            Distance(place, at(place.y)) < Near)
            heights.try_emplace(int(std::lround(place.y / Storey)), place.y);
    }
    for (const auto& [storey, height] : heights) {
        wanted.position = at(height);
        if (const std::optional<Company::Place> joined = join(wanted))
            return joined;
    }
    return {};
}

}  // namespace

// The first hit that doesn't count as passed decides. Ground has no EditorActor above it, so it
// stops the ray even where it is steep.
std::optional<Vector3> StandAlong(const SceneObject& thing, const Camera::Ray& way) {
    // Right before the side of a rock, not in it.
    constexpr float Level = 0.7f, Before = 0.0004f, Sight = 30;
    const PieceKind& kind = PieceKind::Of(thing.Get<EditorActor>()->Thing().actor);
    for (const Hit& hit : physics->RayAll(way.origin, way.direction, Sight,
                                          LayersNamed({"EditedTerrain", "EditedThings"}), Triggers::Skip)) {
        const Ref<EditorActor> other = hit.object->GetAbove<EditorActor>();
        // Passed are the thing itself, whatever is being carried, faces steeper than about 45
        // degrees for a piece, and other walls for a wall. Without the first two it would climb on
        // itself.
        const bool isPassed =
            other &&
            (&other->object == &thing || other->IsCarried() || (kind.isPiece && hit.normal.y < Level) ||
             (kind.isWall && PieceKind::Of(other->Thing().actor).isWall));
        if (!isPassed)
            return WorldEditor::instance->table->transform.PointToLocal(hit.point - way.direction * Before);
    }
    return {};
}

Company::Place OnGrid(Company::Place place) {
    const EditorOptions::Record& options = EditorOptions::instance->Now();
    const Vector3 middle = WorldEditor::instance->table->transform.Position();
    if (options.snapToGrid && options.gridSize > 0) {
        // Counted from the middle of the table: with a grid of 0.5, an offset of 0.7 is 1.4 steps
        // and becomes 0.5.
        const Vector3 crossing = middle + Rounded(place.position - middle, options.gridSize);
        // The ground says how high things lie that fall.
        place.position = {crossing.x, options.usesGravity ? place.position.y : crossing.y, crossing.z};
    }
    if (options.snapRotate && options.snapDegrees > 0)
        place.rotation = Quaternion::Euler(Rounded(place.rotation.ToEuler(), options.snapDegrees));
    return place;
}

std::optional<Company::Place> Joined(const SceneObject& piece, const Company::Place& wanted) {
    if (!EditorOptions::instance->Now().snapObjects)
        return {};
    const EditorActor& thing = *piece.Get<EditorActor>();
    // A thing that may not stand at the wanted place anyway is free to join anywhere; otherwise it
    // could not join at all there.
    const bool stands = MayStandThere(thing.ThingAt(wanted).actor);
    return SnapPointController::JoinFrom(piece, wanted, [&](const Company::Place& there) {
        return !stands || MayStandThere(thing.ThingAt(there).actor);
    });
}

std::optional<Company::Place> Joined(const Company& company, const Company::Place& wanted) {
    if (!EditorOptions::instance->Now().snapObjects)
        return {};
    return SnapPointController::JoinFrom(company.Leader()->object, wanted, [&](const Company::Place& there) {
        return company.MayBeDrawn(wanted, there);
    });
}

std::optional<Company::Place> OnWalls(const SceneObject& roof, const Camera::Ray& way,
                                      const Company::Place& wanted) {
    return OnTops(roof, way, wanted, [&](const Company::Place& there) { return Joined(roof, there); });
}

std::optional<Company::Place> OnWalls(const Company& company, const Camera::Ray& way,
                                      const Company::Place& wanted) {
    return OnTops(company.Leader()->object, way, wanted,
                  [&](const Company::Place& there) { return Joined(company, there); });
}

// A joined place isn't rounded afterwards, as the grid would pull it off the piece that it has
// met.
Company::Place Snapped(const Company& company, const Company::Place& wanted) {
    const std::optional<Company::Place> joined = Joined(company, wanted);
    return joined ? *joined : OnGrid(wanted);
}
