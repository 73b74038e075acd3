/*
 * Puts a mesh into the card's buffers and turns its paints into materials, one part for each
 * paint. Things without blend shapes can share these buffers; for one with weights, Shape fills a
 * separate buffer of the same layout from a copy of the corners kept here. KeepCoarsest makes a
 * small mesh in ordinary memory, whose parts stand in the same order as those on the card, for
 * joining with others.
 */
#include "engine/look/LoadedMesh.h"

#include <filament/IndexBuffer.h>
#include <filament/VertexBuffer.h>

#include <algorithm>

#include "engine/look/CardNumbers.h"

using filament::IndexBuffer;
using filament::VertexAttribute;
using filament::VertexBuffer;

namespace {

/// Copies of larger meshes would cost more memory than drawing them together saves time.
constexpr std::size_t MostCornersToJoin = 3 * 1500;

}  // namespace

LoadedMesh::LoadedMesh(filament::Engine& engine, Budget& budget, Textures& textures, const Mesh& mesh,
                       CardMesh card)
    : levels(std::move(card.levels)),
      tiles(std::move(card.tiles)),
      box(card.box),
      bones(std::move(card.bones)),
      shapes(mesh.shapes),
      engine(engine),
      share(budget, 2 + mesh.textures.size()),
      paints(std::move(card.paints)) {
    for (const int paint : paints)
        parts.push_back(PartOf(mesh, paint, textures));
    // This copy has to be made before the corners are moved into the upload below, and it is made
    // only for meshes with shapes, as it doubles their memory.
    if (!shapes.empty())
        unshaped = card.corners;

    points = MakePoints(card.corners.size());
    points->setBufferAt(engine, 0, Upload<VertexBuffer::BufferDescriptor>(std::move(card.corners)));
    triangles = Own(engine, IndexBuffer::Builder()
                                .indexCount(std::uint32_t(card.triangles.size()))
                                .bufferType(IndexBuffer::IndexType::UINT)
                                .build(engine));
    triangles->setBuffer(engine, Upload<IndexBuffer::BufferDescriptor>(std::move(card.triangles)));
}

LoadedMesh::Part LoadedMesh::PartOf(const Mesh& mesh, int number, Textures& textures) {
    using Holds = Textures::Holds;
    using Look = Material::Look;
    const auto map = [&](int picture, Holds holds) -> TextureAsset {
        if (picture < 0)
            return {};
        // A picture is adopted once for each use: two paints with colour picture 3 share it, but
        // the same picture read as numbers gets an entry of its own. The keeper stays in the map,
        // and so lives as long as the mesh.
        auto& [asset, keeper] = maps[{picture, holds}];
        if (!keeper)
            asset = textures.Adopt(mesh.textures.at(std::size_t(picture)), holds, keeper);
        return asset;
    };
    // A number without a paint gets the default one, whereas a picture number beyond the list
    // throws.
    const Paint paint = std::size_t(number) < mesh.paints.size() ? mesh.paints[std::size_t(number)] : Paint{};
    // The strongest channel becomes the strength, and the colour is scaled to match: a glow of 2,
    // 1, 0 gives strength 2 and colour 1, 0.5, 0. Without glow this divides zero by zero, which is
    // why the colour is used only when the strength is above 0.
    const float glow = std::max({paint.glow.r, paint.glow.g, paint.glow.b});
    const Colour glowColour{paint.glow.r / glow, paint.glow.g / glow, paint.glow.b / glow};
    return {paint.name,
            {.look = paint.cover == Paint::Cover::Whole    ? Look::Solid
                     : paint.cover == Paint::Cover::Cutout ? Look::Cutout
                                                           : Look::Glass,
             .bothSides = paint.bothSides,
             .colour = paint.colour.ToGamma(),
             .colourMap = map(paint.colourTexture, Holds::Colours),
             .roughness = paint.roughness,
             .metal = paint.metal,
             .surfaceMap = map(paint.surfaceTexture, Holds::Numbers),
             .crevices = paint.hasCrevices ? 1.0f : 0.0f,
             .normalMap = map(paint.normalTexture, Holds::Numbers),
             .glow = glow,
             .glowColour = glow > 0 ? glowColour.ToGamma() : Material().glowColour,
             .glowMap = map(paint.glowTexture, Holds::Colours)}};
}

Owned<VertexBuffer> LoadedMesh::MakePoints(std::size_t count) const {
    using Type = VertexBuffer::AttributeType;
    VertexBuffer::Builder builder;
    builder.vertexCount(std::uint32_t(count)).bufferCount(1);
    // All attributes lie interleaved in one buffer, so each offset must match Corner. A share is
    // read as a fraction, so a colour byte of 255 becomes 1; bone numbers must stay whole.
    const auto add = [&](VertexAttribute what, Type type, std::uint32_t place, bool isShare) {
        builder.attribute(what, 0, type, place, sizeof(Corner)).normalized(what, isShare);
    };
    add(VertexAttribute::POSITION, Type::FLOAT3, offsetof(Corner, position), false);
    add(VertexAttribute::TANGENTS, Type::SHORT4, offsetof(Corner, turn), true);
    add(VertexAttribute::UV0, Type::FLOAT2, offsetof(Corner, texturePlace), false);
    add(VertexAttribute::COLOR, Type::UBYTE4, offsetof(Corner, colour), true);
    add(VertexAttribute::CUSTOM0, Type::BYTE4, offsetof(Corner, outward), true);
    add(VertexAttribute::BONE_INDICES, Type::UBYTE4, offsetof(Corner, bones), false);
    add(VertexAttribute::BONE_WEIGHTS, Type::USHORT4, offsetof(Corner, shares), true);
    return Own(engine, builder.build(engine));
}

void LoadedMesh::Shape(std::span<const float> weights, Owned<VertexBuffer>& own) const {
    // Starting from the unshaped corners each time keeps weights from adding up over calls. There
    // must be at least as many weights as shapes, since the index is not checked.
    std::vector<Corner> corners = unshaped;
    for (std::size_t i = 0; i < shapes.size(); i++)
        if (weights[i] != 0)
            AddShape(corners, shapes[i], weights[i]);
    if (!own)
        own = MakePoints(corners.size());
    own->setBufferAt(engine, 0, Upload<VertexBuffer::BufferDescriptor>(std::move(corners)));
}

void LoadedMesh::KeepCoarsest(const Mesh& mesh) {
    // The levels run from fine to coarse, so the last is the coarsest.
    const MeshLevel level = MeshLevel::AllOf(mesh).back();
    if (level.corners.size() > MostCornersToJoin)
        return;
    Mesh kept;
    // The new number of each old point, or -1 while it isn't taken over. Corners 7, 9, 7 become 0,
    // 1, 0, and a point that two paints use is stored once.
    std::vector<int> numbers(mesh.positions.size(), -1);
    for (const int paint : paints) {
        const std::vector<std::uint32_t> corners = level.CornersOf(paint);
        // The part is added before its corners, so that the present size is its start. A paint
        // without triangles at this level still gets an empty part, or the later ones would no
        // longer match.
        kept.parts.push_back({paint, std::uint32_t(kept.corners.size()), std::uint32_t(corners.size())});
        for (const std::uint32_t corner : corners) {
            if (numbers[corner] < 0) {
                numbers[corner] = int(kept.positions.size());
                kept.positions.push_back(mesh.positions[corner]);
                kept.normals.push_back(mesh.normals.at(corner));
                kept.texturePlaces.push_back(mesh.texturePlaces.at(corner));
                kept.colours.push_back(mesh.colours.empty() ? Colour{} : mesh.colours.at(corner));
            }
            kept.corners.push_back(std::uint32_t(numbers[corner]));
        }
    }
    coarsest = std::make_unique<const Mesh>(std::move(kept));
}
