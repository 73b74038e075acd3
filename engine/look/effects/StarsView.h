#pragma once

#include <memory>
#include <vector>

#include "engine/effects/StarField.h"
#include "engine/look/Owned.h"

/// One list of stars on the graphics card, as points in one draw.
class StarsView {
public:
    StarsView(filament::Engine& engine, filament::Scene& world, filament::Material& material,
              const std::vector<Star>& stars);
    ~StarsView() { Hide(); }

    /// Turned, bright and hazy as the field says.
    void Show(const StarField& field, int pictureHeight);
    void Hide();

private:
    filament::Scene& world;
    Owned<filament::MaterialInstance> paint;
    Owned<filament::VertexBuffer> points;
    Owned<filament::IndexBuffer> order;
    OwnedEntity thing;
};
