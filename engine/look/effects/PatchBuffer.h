#pragma once

#include <deque>
#include <vector>

#include "engine/look/Owned.h"
#include "engine/look/effects/Patch.h"

/// Room for corners on the card. Those that lie on surfaces have a rotation for each in a second buffer,
/// whose z is the normal.
Owned<filament::VertexBuffer> MakePatchCorners(filament::Engine& engine, std::size_t count, bool lie);

/// Patches on the graphics card, all of one material, that are replaced for each picture.
class PatchBuffer {
public:
    PatchBuffer(filament::Engine& engine, filament::Scene& world, Owned<filament::Material> material);
    ~PatchBuffer() { Hide(); }

    filament::MaterialInstance& Paint() const;

    /// Takes the old ones out of sight.
    void Load(std::vector<Patch> patches);
    /// Shows some in one draw, sorted among glass and panels as if they all were at one place.
    void Show(std::size_t first, std::size_t count, Vector3 place);

private:
    void Hide();
    void MakeRoom(std::size_t patches);

    filament::Engine& engine;
    filament::Scene& world;
    Owned<filament::Material> material;
    Owned<filament::VertexBuffer> corners;
    Owned<filament::IndexBuffer> triangles;
    std::size_t room = 0;
    std::deque<OwnedEntity> draws;
};
