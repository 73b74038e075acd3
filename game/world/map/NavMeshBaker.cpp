/*
 * Fits the walk areas to the bounds of a map and bakes them one after the other.
 */
#include "game/world/map/NavMeshBaker.h"

#include "engine/paths/WalkArea.h"
#include "engine/time/Routine.h"
#include "game/world/WorldBuilder.h"

void NavMeshBaker::Describe(ClassOf<NavMeshBaker>& it) {
    it.Field("surfaces", &NavMeshBaker::surfaces);
}

void NavMeshBaker::FitTo(const Bounds& bounds) {
    // Added to the whole width, so 5 on either side: 100 becomes 110.
    constexpr float Margin = 10;
    for (const Ref<WalkArea>& surface : surfaces) {
        surface->centre = {bounds.Centre().x, surface->centre.y, bounds.Centre().z};
        surface->size = {bounds.Size().x + Margin, surface->size.y, bounds.Size().z + Margin};
    }
}

Routine NavMeshBaker::Bake() {
    constexpr float LongestMap = 736;
    const MapRecords::World& map = WorldBuilder::instance->currentWorld;
    for (const Ref<WalkArea> surface : surfaces) {
        // Replaces the depth that `FitTo` may have set before.
        if (map.terrain.size == 5 && !map.dungeonProcedural)
            surface->size.z = LongestMap;
        // Waits for one area before the next begins, so their work doesn't pile up in the same
        // frames.
        co_await surface->BakeInTurns();
    }
}
