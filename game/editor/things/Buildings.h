#pragma once

#include <vector>

#include "engine/classes/Ref.h"

class EditorActor;

/// A thing of the map, and the building in which it was when somebody last changed either. 0 is none yet.
struct BuildingPart {
    Ref<EditorActor> thing;
    int building = 0;
};

/// What keeps its places beside each other when the ground below changes: pieces that touch, with what stands
/// on or in them, and things of one group that touch. Each thing is in one building, many are alone in
/// theirs.
///
/// Parts stay in the building that they have. Only new ones join what they touch, and so join two buildings,
/// too: ground that moves one against another makes no house of them.
std::vector<std::vector<Ref<EditorActor>>> BuildingsOf(const std::vector<BuildingPart>& parts);
