#pragma once

#include <memory>
#include <vector>

#include "engine/effects/SpiralGalaxy.h"
#include "engine/look/Owned.h"

/// One list of stars on the graphics card, as points in one draw.
class StarsView {
public:
    /// Stars in the sky lie behind all that is seen through, a galaxy behind all but backdrops.
    enum class Turn : std::uint8_t { Sky = 0, Galaxy = 3 };
    StarsView(filament::Engine& engine, filament::Scene& world, filament::Material& material,
              const std::vector<Star>& stars, Turn turn);
    ~StarsView() { Hide(); }

    /// Turned, bright and hazy as the field says.
    void Show(const StarField& field, int pictureHeight);
    /// Where the stars are on their orbits now.
    void Show(const SpiralGalaxy& galaxy);
    void Hide();

private:
    filament::Scene& world;
    Owned<filament::MaterialInstance> paint;
    Owned<filament::VertexBuffer> points;
    Owned<filament::IndexBuffer> order;
    OwnedEntity thing;
};
