#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"
#include "engine/scenery/Drawn.h"

/// Meshes that are shown and hidden together. Those that are gone are skipped.
class Renderers {
public:
    /// Adds all that are active at and below these objects now.
    void Collect(const std::vector<Ref<SceneObject>>& objects);
    void Show(bool shown) const;

private:
    std::vector<Ref<Drawn>> meshes;
};
