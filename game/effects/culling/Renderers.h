#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"

/// Meshes and particles that are shown and hidden together. Those that are gone are skipped.
class Renderers {
public:
    /// Adds all that are at and below these objects now.
    void Collect(const std::vector<Ref<SceneObject>>& objects);
    void Show(bool shown) const;

private:
    std::vector<Ref<Component>> parts;
};
