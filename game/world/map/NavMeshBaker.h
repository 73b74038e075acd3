#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"
#include "engine/physics/Bounds.h"

class WalkArea;

/// Bakes the ways of a map, for each kind of walkers.
class NavMeshBaker : public Component {
public:
    static void Describe(ClassOf<NavMeshBaker>& it);

    std::vector<Ref<WalkArea>> surfaces;

    /// Lays them around this, at the heights that they have.
    void FitTo(const Bounds& bounds);
    /// A little in each frame.
    Routine Bake();
};
