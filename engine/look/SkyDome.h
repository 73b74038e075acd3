#pragma once

#include <memory>
#include <optional>

#include "engine/look/Sky.h"

namespace filament {
class Engine;
class Scene;
}  // namespace filament

/// The sky around a drawn scene, and the light that comes from it.
class SkyDome {
public:
    SkyDome(filament::Engine& engine, filament::Scene& scene);
    ~SkyDome();

    /// Costs some milliseconds, or nothing when all is as it was.
    void Paint(const Sky& sky, float newStrength);

private:
    void TakeDown();
    void PaintTextures(const Sky& sky);

    class Filter;
    filament::Engine& engine;
    filament::Scene& scene;
    std::unique_ptr<Filter> filter;
    std::optional<Sky> painted;
    float strength = 0;
};
