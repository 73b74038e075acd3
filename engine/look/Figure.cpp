/*
 * Puts a mesh into the drawn world as one or more entities, its pieces, and changes them later
 * without building them anew. The constructor takes a share of the budget, then builds one piece
 * for the whole mesh, or one for each tile if there are tiles and no bones. Outfit, place,
 * visibility and shadows go to all pieces, while SetForm and SetPose touch the first alone. The
 * flags and the level are remembered here because later calls depend on them.
 */
#include "engine/look/Figure.h"

#include <filament/RenderableManager.h>
#include <filament/Scene.h>
#include <filament/TransformManager.h>

#include <algorithm>

#include "engine/look/CardNumbers.h"

using filament::RenderableManager;

namespace {

constexpr RenderableManager::PrimitiveType AsTriangles = RenderableManager::PrimitiveType::TRIANGLES;

}  // namespace

// The share is counted from mesh and outfit, so these must stay declared before it. Pieces come
// after it: if it throws, no entity has been made. Three tiles with one paint ask for 3, two
// paints with bones also for 3.
Figure::Figure(Store& store, std::shared_ptr<const LoadedMesh> shown, Outfit worn, bool hasBones)
    : store(store),
      mesh(std::move(shown)),
      outfit(std::move(worn)),
      share(store.budget,
            hasBones ? outfit.paints.size() + 1 : std::max(outfit.paints.size(), mesh->tiles.size()),
            hasBones ? Budget::Use::Vital : Budget::Use::Scenery) {
    if (hasBones || mesh->tiles.empty())
        AddPiece(mesh->box, hasBones);
    else
        for (const LoadedMesh::Tile& tile : mesh->tiles)
            AddPiece(tile.box, hasBones, &tile);
}

Figure::~Figure() {
    // The world must let go of the entities before the pieces are destroyed with the other
    // members.
    SetShown(false);
}

void Figure::AddPiece(const filament::Box& box, bool hasBones, const LoadedMesh::Tile* tile) {
    RenderableManager::Builder builder(outfit.paints.size());
    for (std::size_t i = 0; i < outfit.paints.size(); i++) {
        const LoadedMesh::Range range = tile ? tile->range : RangeOf(i);
        builder.geometry(i, AsTriangles, mesh->points.get(), mesh->triangles.get(), range.first, range.count);
        builder.material(i, outfit.paints[i]->mix.get());
    }
    if (hasBones)
        builder.skinning(mesh->bones.size());
    // The library refuses a box without any size.
    builder.boundingBox({box.center, max(box.halfExtent, filament::math::float3(1e-4f))})
        .castShadows(outfit.castsShadows)
        .receiveShadows(outfit.receivesShadows)
        .priority(std::uint8_t(outfit.turn))
        .build(store.engine, pieces.emplace_back(store.engine));
}

bool Figure::Wear(const Outfit& other) {
    // A piece is built with a fixed number of primitives, one for each paint, so another number
    // needs another Figure.
    if (other.paints.size() != outfit.paints.size())
        return false;
    RenderableManager& things = store.engine.getRenderableManager();
    for (const OwnedEntity& piece : pieces) {
        const RenderableManager::Instance thing = things.getInstance(piece);
        for (std::size_t i = 0; i < other.paints.size(); i++)
            things.setMaterialInstanceAt(thing, i, other.paints[i]->mix.get());
        things.setCastShadows(thing, other.castsShadows && isCasting);
        things.setReceiveShadows(thing, other.receivesShadows);
        things.setPriority(thing, std::uint8_t(other.turn));
    }
    outfit = other;
    return true;
}

void Figure::SetPlace(const Matrix& place) {
    filament::TransformManager& places = store.engine.getTransformManager();
    for (const OwnedEntity& piece : pieces)
        places.setTransform(places.getInstance(piece), PlaceOnCard(place));
}

void Figure::SetShown(bool shown) {
    if (std::exchange(isShown, shown) == shown)
        return;
    for (const OwnedEntity& piece : pieces)
        if (shown)
            store.world.addEntity(piece);
        else
            store.world.remove(piece);
}

void Figure::SetCasting(bool casts) {
    // The wish is kept even when the outfit casts nothing, so that Wear can heed it once another
    // outfit does.
    if (std::exchange(isCasting, casts) == casts || !outfit.castsShadows)
        return;
    RenderableManager& things = store.engine.getRenderableManager();
    for (const OwnedEntity& piece : pieces)
        things.setCastShadows(things.getInstance(piece), casts);
}

void Figure::SetForm(std::size_t newLevel, filament::VertexBuffer* newPoints) {
    if (level == newLevel && ownPoints == newPoints)
        return;
    level = newLevel;
    // Not owned: whoever gives these points must keep them alive while they are in use here.
    ownPoints = newPoints;
    filament::VertexBuffer* const points = ownPoints ? ownPoints : mesh->points.get();
    RenderableManager& things = store.engine.getRenderableManager();
    for (std::size_t i = 0; i < outfit.paints.size(); i++) {
        const LoadedMesh::Range range = RangeOf(i);
        things.setGeometryAt(things.getInstance(pieces.front()), i, AsTriangles, points,
                             mesh->triangles.get(), range.first, range.count);
    }
}

void Figure::SetPose(std::span<const filament::math::mat4f> bones, const filament::Box& box) {
    RenderableManager& things = store.engine.getRenderableManager();
    const RenderableManager::Instance thing = things.getInstance(pieces.front());
    things.setBones(thing, bones.data(), bones.size());
    // With its old box the figure could be left out of the picture although the pose has carried
    // it into sight.
    things.setAxisAlignedBoundingBox(thing, box);
}

std::size_t Figure::Triangles() const {
    std::size_t corners = 0;
    for (const LoadedMesh::Range& range : mesh->levels[level])
        corners += range.count;
    return isShown ? corners / 3 : 0;
}

LoadedMesh::Range Figure::RangeOf(std::size_t part) const {
    const std::vector<LoadedMesh::Range>& ranges = mesh->levels[level];
    if (outfit.paints.size() > 1)
        return ranges[part];
    // One paint covers all parts in a single range: {0, 6} and {6, 12} become {0, 18}. So the
    // ranges of a level must follow each other without gaps, or what lies between would be drawn
    // too.
    return {ranges.front().first, ranges.back().first + ranges.back().count - ranges.front().first};
}
