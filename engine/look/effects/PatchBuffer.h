#pragma once

#include <deque>
#include <span>
#include <vector>

#include "engine/look/Owned.h"
#include "engine/look/effects/Patch.h"
#include "engine/maths/Quaternion.h"

/// Patches on the graphics card, all of one material, that are replaced for each picture.
class PatchBuffer {
public:
    /// Those that lie on surfaces take shadows, and are drawn before all else that can be seen through.
    enum class Kind { Floating, Lying };

    PatchBuffer(filament::Engine& engine, filament::Scene& world, Owned<filament::Material> material,
                Kind kind);
    ~PatchBuffer() { Hide(); }

    filament::MaterialInstance& Paint() const;

    /// Takes the old ones out of sight. Those that lie have a rotation for each corner, whose z is its
    /// normal.
    void Load(std::vector<Patch> patches, std::vector<Quaternion> frames = {});
    /// Shows some in one draw, sorted among glass and panels as if they all were at one place.
    void Show(std::size_t first, std::size_t count, Vector3 place);

private:
    void Hide();
    void MakeRoom(std::size_t patches);

    filament::Engine& engine;
    filament::Scene& world;
    Kind kind;
    Owned<filament::Material> material;
    Owned<filament::VertexBuffer> corners;
    Owned<filament::IndexBuffer> triangles;
    std::size_t room = 0;
    std::deque<OwnedEntity> draws;
};
