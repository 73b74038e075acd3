#pragma once

#include <math/mat4.h>

#include <deque>
#include <memory>
#include <span>
#include <vector>

#include "engine/look/Store.h"

/// How a mesh is painted and lit.
struct Outfit {
    /// One for each part, or one for all.
    std::vector<std::shared_ptr<const LoadedPaint>> paints;
    bool castsShadows = false;
    bool receivesShadows = false;

    /// What is drawn later lies over what ignores depth. Light comes before all that may cover it, such as
    /// panels: one mesh may hold all halos of a level, so its distance tells nothing of theirs. Nor does that
    /// of a river or of the fence around a level: such a wide `Sheet` comes even earlier.
    /// What nothing can be seen through comes first of all: it spares the painting of land behind it.
    enum class Turn : std::uint8_t {
        Backdrop = 2,
        Sheet = Backdrop,
        Light,
        Solid = Light,
        Usual,
        Sky,
        Silhouette,
        Last
    };
    Turn turn = Turn::Usual;

    bool operator==(const Outfit&) const = default;
};

/// One mesh in the drawn world. It begins hidden. Land has a piece for each of its tiles.
class Figure {
public:
    /// Throws when there are too many.
    Figure(Store& store, std::shared_ptr<const LoadedMesh> mesh, Outfit outfit, bool hasBones = false);
    ~Figure();

    /// False, and nothing changes, when it has another number of paints.
    bool Wear(const Outfit& other);
    void SetPlace(const Matrix& place);
    void SetShown(bool shown);
    /// One that may cast shadows need not do so in every picture.
    void SetCasting(bool casts);
    /// Null points are those of the mesh.
    void SetForm(std::size_t level, filament::VertexBuffer* points);
    /// The box is around the posed mesh.
    void SetPose(std::span<const filament::math::mat4f> bones, const filament::Box& box);
    /// As many as it shows now.
    std::size_t Triangles() const;

private:
    void AddPiece(const filament::Box& box, bool hasBones, const LoadedMesh::Tile* tile = nullptr);
    LoadedMesh::Range RangeOf(std::size_t part) const;

    Store& store;
    std::shared_ptr<const LoadedMesh> mesh;
    Outfit outfit;
    Budget::Share share;
    std::deque<OwnedEntity> pieces;
    /// Null when they are the mesh's.
    filament::VertexBuffer* ownPoints = nullptr;
    std::size_t level = 0;
    bool isShown = false;
    bool isCasting = true;
};
