/*
 * Raises the map's number of extra nests at the start by one, if it covered all nests before the
 * newest was placed.
 */
#include "game/editor/script/NestCount.h"

#include <algorithm>

#include "engine/objects/Find.h"
#include "game/editor/draft/MapDraft.h"
#include "game/editor/things/EditorActor.h"

void CountInNewNest() {
    const auto isNest = [](const Ref<EditorActor>& thing) { return thing->Thing().actor.Type == "Spawner"; };
    const int nests = int(std::ranges::count_if(FindAll<EditorActor>(), isNest));
    // A match has one in any case.
    const int besides = MapDraft::instance->Map().gameplayParameters.extraInitialSpawners;
    // With 3 nests now, 1 extra meant both earlier ones, so it becomes 2. Any other number is left
    // alone.
    if (besides == nests - 2)
        MapDraft::instance->Change("gameplayParameters/extraInitialSpawners", nests - 1);
}
