#include "engine/look/LoadedMesh.h"

#include <filament/IndexBuffer.h>
#include <filament/VertexBuffer.h>

#include <algorithm>
#include <stdexcept>

#include "engine/look/CardNumbers.h"
#include "engine/look/Tiles.h"

using filament::IndexBuffer;
using filament::VertexAttribute;
using filament::VertexBuffer;
using filament::math::float3;

namespace {

/// Copies of larger meshes would cost more memory than drawing them together saves time.
constexpr std::size_t MostCornersToJoin = 3 * 1500;

/// Smaller ones cost less than more draws.
constexpr std::size_t FewestCornersInTiles = 3 * 2000;
/// To its side, in metres.
constexpr float SmallestLand = 25;

/// A level of detail, with one part at least.
struct Level {
    Level(std::span<const std::uint32_t> corners, const std::vector<Mesh::Part>& given)
        : corners(corners), parts(given) {
        if (parts.empty())
            parts.push_back({0, 0, std::uint32_t(corners.size())});
        for (const Mesh::Part& part : parts)
            if (part.count % 3 != 0 || std::size_t(part.first) + part.count > corners.size())
                throw std::runtime_error("Its mesh has triangles that are incomplete.");
    }

    std::vector<std::uint32_t> CornersOf(int paint) const {
        std::vector<std::uint32_t> found;
        for (const Mesh::Part& part : parts)
            if (part.paint == paint)
                found.insert(found.end(), corners.begin() + part.first,
                             corners.begin() + part.first + part.count);
        return found;
    }

    std::span<const std::uint32_t> corners;
    std::vector<Mesh::Part> parts;
};

std::vector<Level> LevelsOf(const Mesh& mesh) {
    std::vector<Level> levels{{mesh.corners, mesh.parts}};
    for (const Mesh::Level& level : mesh.coarser)
        levels.emplace_back(level.corners, level.parts);
    return levels;
}

struct Extent {
    float3 low{INFINITY}, high{-INFINITY};

    void Add(float3 place, float margin) {
        low = min(low, place - margin);
        high = max(high, place + margin);
    }
};

}  // namespace

LoadedMesh::LoadedMesh(filament::Engine& engine, Budget& budget, Textures& textures, const Mesh& mesh,
                       bool isPlain)
    : shapes(mesh.shapes), engine(engine), share(budget, 2 + mesh.textures.size()) {
    std::vector<std::uint32_t> numbers = SortTriangles(mesh);
    if (isPlain)
        AddTiles(numbers, mesh);
    std::vector<Corner> corners = CornersOf(mesh, numbers);
    Measure(corners, AddHolds(corners, mesh.holds));
    for (const int paint : paints)
        parts.push_back(PartOf(mesh, paint, textures));
    if (!shapes.empty())
        unshaped = corners;

    points = MakePoints(corners.size());
    points->setBufferAt(engine, 0, Upload<VertexBuffer::BufferDescriptor>(std::move(corners)));
    triangles = Own(engine, IndexBuffer::Builder()
                                .indexCount(std::uint32_t(numbers.size()))
                                .bufferType(IndexBuffer::IndexType::UINT)
                                .build(engine));
    triangles->setBuffer(engine, Upload<IndexBuffer::BufferDescriptor>(std::move(numbers)));
}

std::vector<std::uint32_t> LoadedMesh::SortTriangles(const Mesh& mesh) {
    const std::vector<Level> given = LevelsOf(mesh);
    for (const Level& level : given)
        for (const Mesh::Part& part : level.parts)
            if (std::ranges::find(paints, part.paint) == paints.end())
                paints.push_back(part.paint);

    std::vector<std::uint32_t> numbers;
    for (const Level& level : given) {
        std::vector<Range>& ranges = levels.emplace_back();
        for (const int paint : paints) {
            const std::vector<std::uint32_t> corners = level.CornersOf(paint);
            ranges.push_back({std::uint32_t(numbers.size()), std::uint32_t(corners.size())});
            for (std::size_t i = 0; i < corners.size(); i += 3)  // seen in a mirror they turn the other way
                numbers.insert(numbers.end(), {corners[i], corners[i + 2], corners[i + 1]});
        }
    }
    if (numbers.empty() || std::ranges::max(numbers) >= mesh.positions.size())
        throw std::runtime_error("Its mesh has no triangles, or one with a corner that does not exist.");
    return numbers;
}

void LoadedMesh::AddTiles(std::vector<std::uint32_t>& numbers, const Mesh& mesh) {
    if (levels.size() > 1 || paints.size() > 1 || numbers.size() < FewestCornersInTiles)
        return;
    const auto boxOf = [&](std::span<const std::uint32_t> some) {
        Extent extent;
        for (const std::uint32_t number : some)
            extent.Add(Floats(ToCard(mesh.positions[number])), 0);
        return filament::Box().set(extent.low, extent.high);
    };
    const float3 whole = boxOf(numbers).halfExtent;
    if (!(std::max(whole.x, whole.z) > SmallestLand))
        return;
    std::uint32_t first = 0;
    for (const std::uint32_t count : CutIntoTiles(numbers, mesh.positions)) {
        tiles.push_back({{first, count}, boxOf(std::span(numbers).subspan(first, count))});
        first += count;
    }
}

LoadedMesh::Part LoadedMesh::PartOf(const Mesh& mesh, int number, Textures& textures) {
    using Holds = Textures::Holds;
    using Look = Material::Look;
    const auto map = [&](int picture, Holds holds) -> TextureAsset {
        if (picture < 0)
            return {};
        auto& [asset, keeper] = maps[{picture, holds}];
        if (!keeper)
            asset = textures.Adopt(mesh.textures.at(std::size_t(picture)), holds, keeper);
        return asset;
    };
    const Paint paint = std::size_t(number) < mesh.paints.size() ? mesh.paints[std::size_t(number)] : Paint{};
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

void LoadedMesh::Measure(std::span<const Corner> corners, std::span<const int> usedBones) {
    std::vector<float> margins(corners.size());
    for (const BlendShape& shape : shapes)
        for (const BlendShape::Change& change : shape.changes)
            margins.at(change.place) += change.position.Length();

    Extent whole;
    std::vector<Extent> held(usedBones.size());
    for (std::size_t i = 0; i < corners.size(); i++) {
        whole.Add(corners[i].position, margins[i]);
        for (std::size_t j = 0; j < 4 && !held.empty(); j++)
            if (corners[i].shares[j] > 0)
                held[corners[i].bones[j]].Add(corners[i].position, margins[i]);
    }
    box.set(whole.low, whole.high);
    for (std::size_t i = 0; i < held.size(); i++) {
        const Extent& extent = held[i].low.x <= held[i].high.x ? held[i] : whole;
        const float3 centre = (extent.low + extent.high) / 2;
        bones.push_back({usedBones[i], ToCard({centre.x, centre.y, centre.z}), length(extent.high - centre)});
    }
}

Owned<VertexBuffer> LoadedMesh::MakePoints(std::size_t count) const {
    using Type = VertexBuffer::AttributeType;
    VertexBuffer::Builder builder;
    builder.vertexCount(std::uint32_t(count)).bufferCount(1);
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
    std::vector<Corner> corners = unshaped;
    for (std::size_t i = 0; i < shapes.size(); i++)
        if (weights[i] != 0)
            AddShape(corners, shapes[i], weights[i]);
    if (!own)
        own = MakePoints(corners.size());
    own->setBufferAt(engine, 0, Upload<VertexBuffer::BufferDescriptor>(std::move(corners)));
}

void LoadedMesh::KeepCoarsest(const Mesh& mesh) {
    const Level level = LevelsOf(mesh).back();
    if (level.corners.size() > MostCornersToJoin)
        return;
    Mesh kept;
    std::vector<int> numbers(mesh.positions.size(), -1);
    for (const int paint : paints) {
        const std::vector<std::uint32_t> corners = level.CornersOf(paint);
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
