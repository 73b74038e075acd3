/*
 * Draws the escort's path anew at a fixed pace instead of listening for changes, so moved, added
 * and deleted things show up at the next turn. Draw hides the line on maps without an escort.
 * Otherwise it collects gates and way points stage by stage and strings them into one line.
 */
#include "game/editor/things/EscortPathVisualizerController.h"

#include <algorithm>

#include "engine/effects/WorldLine.h"
#include "engine/objects/Find.h"
#include "game/editor/draft/MapDraft.h"
#include "game/editor/things/EditorActor.h"

void EscortPathVisualizerController::Describe(ClassOf<EscortPathVisualizerController>& it) {
    it.Field("pathRenderer", &EscortPathVisualizerController::pathRenderer);
}

void EscortPathVisualizerController::OnCreated() {
    constexpr float Pause = 0.2f;
    instance = *this;
    Repeat(Pause, Pause, &EscortPathVisualizerController::Draw);
}

// Takes points out of its own copy until none is left. From a way that ends at 0, points at 5, 2
// and 3 are added as 2, 3, 5. The way must not be empty, as the first step is measured from its
// end.
void EscortPathVisualizerController::AppendNearest(std::vector<Vector3>& way, std::vector<Vector3> points) {
    while (!points.empty()) {
        const Vector3 last = way.back();
        const auto next =
            std::ranges::min_element(points, {}, [&](Vector3 point) { return Distance(last, point); });
        // Added before it is erased, since next points into the list.
        way.push_back(*next);
        points.erase(next);
    }
}

bool EscortPathVisualizerController::HasEscort(const MapRecords::World& map) {
    return map.mainGameMode == "Protect" && map.gameplayParameters.protectMode == "Escort";
}

void EscortPathVisualizerController::Draw() {
    const MapRecords::World& map = MapDraft::instance->Map();
    pathRenderer->SetEnabled(HasEscort(map));
    // The old points stay in the hidden line and are replaced once it is shown again.
    if (!pathRenderer->IsEnabled())
        return;
    const std::vector<Ref<EditorActor>> things = FindAll<EditorActor>();
    const auto placesOf = [&](MapThing::List list, int stage) {
        constexpr float AboveGround = 0.02f;
        std::vector<Vector3> places;
        for (const Ref<EditorActor>& thing : things)
            if (thing->Thing().list == list && thing->Thing().stage == stage)
                places.push_back(thing->transform.Position() + Vector3::Up * AboveGround);
        return places;
    };
    std::vector<Vector3>& way = pathRenderer->points;
    way.clear();
    for (int stage = 0; stage < std::ssize(map.stages); ++stage)
        for (const Vector3 gate : placesOf(MapThing::List::Targets, stage)) {
            // The gate goes in first, so AppendNearest has a place to start from. A stage without
            // a gate adds none of its way points.
            way.push_back(gate);
            AppendNearest(way, placesOf(MapThing::List::MinerWayPoints, stage));
        }
}
