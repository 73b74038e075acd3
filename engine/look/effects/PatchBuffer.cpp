#include "engine/look/effects/PatchBuffer.h"

#include <filament/Box.h>
#include <filament/IndexBuffer.h>
#include <filament/Material.h>
#include <filament/RenderableManager.h>
#include <filament/Scene.h>
#include <filament/VertexBuffer.h>

#include <bit>

#include "engine/look/Upload.h"

using filament::IndexBuffer;
using filament::VertexAttribute;
using filament::VertexBuffer;

Owned<VertexBuffer> MakePatchCorners(filament::Engine& engine, std::size_t count, bool lie) {
    using Type = VertexBuffer::AttributeType;
    constexpr std::size_t Stride = sizeof(PatchCorner);
    VertexBuffer::Builder builder;
    builder.vertexCount(std::uint32_t(count))
        .bufferCount(lie ? 2 : 1)
        .attribute(VertexAttribute::POSITION, 0, Type::FLOAT3, offsetof(PatchCorner, position), Stride)
        .attribute(VertexAttribute::UV0, 0, Type::FLOAT2, offsetof(PatchCorner, place), Stride)
        .attribute(VertexAttribute::COLOR, 0, Type::FLOAT4, offsetof(PatchCorner, colour), Stride)
        .attribute(VertexAttribute::CUSTOM0, 0, Type::FLOAT4, offsetof(PatchCorner, sheet), Stride);
    if (lie)
        builder.attribute(VertexAttribute::TANGENTS, 1, Type::FLOAT4);
    return Own(engine, builder.build(engine));
}

PatchBuffer::PatchBuffer(filament::Engine& engine, filament::Scene& world, Owned<filament::Material> material)
    : engine(engine), world(world), material(std::move(material)) {}

filament::MaterialInstance& PatchBuffer::Paint() const {
    return *material->getDefaultInstance();
}

void PatchBuffer::Load(std::vector<Patch> patches) {
    Hide();
    if (patches.empty())
        return;
    if (patches.size() > room)
        MakeRoom(std::bit_ceil(patches.size()));
    corners->setBufferAt(engine, 0, Upload<VertexBuffer::BufferDescriptor>(std::move(patches)));
}

void PatchBuffer::Show(std::size_t first, std::size_t count, Vector3 place) {
    const Vector3 at = ToCard(place);
    filament::RenderableManager::Builder(1)
        .geometry(0, filament::RenderableManager::PrimitiveType::TRIANGLES, corners.get(), triangles.get(),
                  first * 6, count * 6)
        .material(0, &Paint())
        .boundingBox({{at.x, at.y, at.z}, filament::math::float3(0.1f)})
        .culling(false)
        .receiveShadows(false)
        .priority(4)
        .build(engine, draws.emplace_back(engine));
    world.addEntity(draws.back());
}

void PatchBuffer::Hide() {
    for (const OwnedEntity& draw : draws)
        world.remove(draw);
    draws.clear();
}

void PatchBuffer::MakeRoom(std::size_t patches) {
    room = patches;
    corners = MakePatchCorners(engine, room * 4, false);
    std::vector<std::uint32_t> indices;
    for (std::uint32_t first = 0; first < room * 4; first += 4)
        indices.insert(indices.end(), {first, first + 1, first + 2, first, first + 2, first + 3});
    triangles = Own(engine, IndexBuffer::Builder()
                                .indexCount(std::uint32_t(indices.size()))
                                .bufferType(IndexBuffer::IndexType::UINT)
                                .build(engine));
    triangles->setBuffer(engine, Upload<IndexBuffer::BufferDescriptor>(std::move(indices)));
}
