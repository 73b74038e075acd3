#pragma once

#include <map>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "engine/physics/Layers.h"
#include "engine/physics/TriangleTree.h"
#include "engine/scenery/Model.h"
#include "engine/time/SideTask.h"

/// The models around a place as they are drawn. What stops a ray is often simpler: a box in its middle stands
/// for a tower, and its legs and ladder for nothing.
class DrawnNearby {
public:
    /// Looks for them anew: for what is solid on these layers and not below one of those tops, and for
    /// scenery that stops nobody. What bones move is left out. Models that are new to it are read beside the
    /// game, and count a little later.
    void Gather(Vector3 place, LayerMask solid, std::span<const Ref<SceneObject>> without);

    /// The least share that any of these ways from a place goes before it meets something; 1 if none does.
    float Meet(Vector3 from, std::span<const Vector3> ways);

private:
    struct Surface {
        SideTask<TriangleTree> reading;
        std::optional<TriangleTree> tree;
    };
    /// Null while it is being read.
    const TriangleTree* TreeOf(const Model& model);

    std::vector<Ref<Model>> models;
    std::map<std::string, Surface> surfaces;
};
