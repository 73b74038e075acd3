/*
 * Gathers all decals into one mesh and draws it as a single entity. `Add` appends a decal's
 * corners and triangles to lists in memory, and `Show` hands these to the card and leaves them
 * empty for the next round. Triangles are drawn in the order of the calls, so what is added later
 * lies on top. The buffers on the card are kept between rounds and replaced when they are too
 * small.
 */
#include "engine/look/effects/DecalsView.h"

#include <filament/Box.h>
#include <filament/IndexBuffer.h>
#include <filament/Material.h>
#include <filament/RenderableManager.h>
#include <filament/Scene.h>
#include <filament/VertexBuffer.h>

#include <bit>
#include <cmath>
#include <utility>

#include "engine/look/Upload.h"
#include "engine/look/effects/PatchBuffer.h"

using filament::IndexBuffer;
using filament::RenderableManager;
using filament::VertexBuffer;

namespace {

/// Metres around the viewer in which the library keeps shadows ready for decals.
constexpr float ShadedReach = 50;

}  // namespace

DecalsView::DecalsView(filament::Engine& engine, filament::Scene& world, Owned<filament::Material> material)
    : engine(engine), world(world), material(std::move(material)), draw(engine) {}

// Members go in reverse order, so `draw` goes before the buffers and the material that it refers
// to.
DecalsView::~DecalsView() {
    world.remove(draw);
}

// All decals share this instance, so whatever differs between them has to be in their corners.
filament::MaterialInstance& DecalsView::Paint() const {
    return *material->getDefaultInstance();
}

void DecalsView::Add(const Decal& decal, int sheet) {
    const std::span<const Decal::Corner> shape = decal.Corners();
    // The corners form a square grid: 25 of them make a side of 5. A side needs at least 2, as
    // places on the picture are divided by `side - 1`.
    const int side = int(std::lround(std::sqrt(shape.size())));
    const EffectLook look = decal.LookNow();
    const Matrix place = decal.transform.World();
    const Quaternion turn = decal.transform.Rotation();
    const auto first = std::uint32_t(corners.size());
    // Many corners lie on the same flat piece of ground.
    Vector3 normal = Vector3::Zero;
    Quaternion frame;
    for (int row = 0; row < side; ++row)
        for (int column = 0; column < side; ++column) {
            const Decal::Corner& corner = shape[std::size_t(row * side + column)];
            corners.push_back({ToCard(place.Point(corner.position)),
                               Vector2{float(side - 1 - column), float(row)} / float(side - 1),
                               look.colour * Colour{1, 1, 1, corner.isOnSurface ? 1.0f : 0.0f}, float(sheet),
                               look.glow, look.covers, decal.roughness});
            // The zero normal matches no real one, so the first corner works out a frame, and
            // later ones reuse it until the normal changes.
            if (normal != corner.normal) {
                normal = corner.normal;
                frame = Quaternion::FromTo(Vector3::Forward, ToCard(turn * normal));
            }
            frames.push_back(frame);
        }
    for (int row = 0; row + 1 < side; ++row)
        for (int column = 0; column + 1 < side; ++column)
            if (decal.ShowsSquare(column, row)) {
                // With a side of 5 and `first` at 25, row 1 and column 2 give 32 and 37, so the
                // triangles are 32, 33, 38 and 32, 38, 37. Corners of hidden squares are stored
                // too, or this sum would be off.
                const std::uint32_t at = first + std::uint32_t(row * side + column), above = at + side;
                triangles.insert(triangles.end(), {at, at + 1, above + 1, at, above + 1, above});
            }
}

void DecalsView::Show(Vector3 viewer) {
    // Decals whose squares are all hidden still leave corners behind, which must not pile up.
    if (triangles.empty()) {
        corners.clear();
        frames.clear();
        return world.remove(draw);
    }
    // Has to come before `getInstance`, since building anew replaces the instance.
    MakeRoom();
    const Vector3 at = ToCard(viewer);
    RenderableManager& things = engine.getRenderableManager();
    const RenderableManager::Instance thing = things.getInstance(draw);
    // The buffers are often larger than what is in use, so the count is given: 600 indices may lie
    // in room for 1024.
    things.setGeometryAt(thing, 0, RenderableManager::PrimitiveType::TRIANGLES, cornersOnCard.get(),
                         trianglesOnCard.get(), 0, triangles.size());
    // Culling is off, so decals outside this box are drawn as well.
    things.setAxisAlignedBoundingBox(thing, {{at.x, at.y, at.z}, filament::math::float3(ShadedReach)});
    world.addEntity(draw);
    // The next ones will be about as many.
    const std::size_t cornerCount = corners.size(), triangleCount = triangles.size();
    cornersOnCard->setBufferAt(engine, 0, Upload<VertexBuffer::BufferDescriptor>(std::exchange(corners, {})));
    cornersOnCard->setBufferAt(engine, 1, Upload<VertexBuffer::BufferDescriptor>(std::exchange(frames, {})));
    trianglesOnCard->setBuffer(engine, Upload<IndexBuffer::BufferDescriptor>(std::exchange(triangles, {})));
    corners.reserve(cornerCount);
    frames.reserve(cornerCount);
    triangles.reserve(triangleCount);
}

// Room grows to the next power of two and never shrinks, so a few more decals seldom need new
// buffers. If either buffer is too small, both are replaced and the entity is built again around
// them.
void DecalsView::MakeRoom() {
    if (cornersOnCard && corners.size() <= cornersOnCard->getVertexCount() &&
        triangles.size() <= trianglesOnCard->getIndexCount())
        return;
    cornersOnCard = MakePatchCorners(engine, std::bit_ceil(corners.size()), true);
    trianglesOnCard = Own(engine, IndexBuffer::Builder()
                                      .indexCount(std::uint32_t(std::bit_ceil(triangles.size())))
                                      .bufferType(IndexBuffer::IndexType::UINT)
                                      .build(engine));
    // The box is a placeholder until `Show` sets the real one. Lower priorities are drawn first,
    // and the library's default is 4.
    RenderableManager::Builder(1)
        .geometry(0, RenderableManager::PrimitiveType::TRIANGLES, cornersOnCard.get(), trianglesOnCard.get())
        .material(0, &Paint())
        .boundingBox({{0, 0, 0}, {1, 1, 1}})
        .culling(false)
        .receiveShadows(true)
        .priority(1)
        .build(engine, draw);
}
