#pragma once

#include <cstdint>
#include <vector>

#include "engine/effects/Decal.h"
#include "engine/look/Owned.h"
#include "engine/look/effects/Patch.h"
#include "engine/maths/Quaternion.h"

/// All decals in one draw, the older below the newer. It takes shadows, and comes before all else that can be
/// seen through.
class DecalsView {
public:
    DecalsView(filament::Engine& engine, filament::Scene& world, Owned<filament::Material> material);
    ~DecalsView();

    filament::MaterialInstance& Paint() const;

    /// To be called for each before `Show`, with the place of its picture among `EffectPictures`.
    void Add(const Decal& decal, int sheet);
    /// Shows those that were added since the last time.
    void Show(Vector3 viewer);

private:
    void MakeRoom();

    filament::Engine& engine;
    filament::Scene& world;
    Owned<filament::Material> material;
    Owned<filament::VertexBuffer> cornersOnCard;
    Owned<filament::IndexBuffer> trianglesOnCard;
    OwnedEntity draw;

    std::vector<PatchCorner> corners;
    /// For each corner; its z is the normal.
    std::vector<Quaternion> frames;
    std::vector<std::uint32_t> triangles;
};
