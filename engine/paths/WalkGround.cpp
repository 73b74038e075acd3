#include "engine/paths/WalkGround.h"

#include <algorithm>
#include <stdexcept>

#include "engine/paths/ByteStream.h"
#include "engine/paths/Workers.h"
#include "engine/text/Md5.h"

namespace {

constexpr std::string_view Mark = "walk ground 1\n";
constexpr std::size_t SumLength = 32;

/// As many as one mesh holds.
constexpr std::size_t MostTiles = 8192;

WalkBox BoxOf(const WalkTriangles& triangles, std::uint32_t number) {
    const std::uint32_t* corners = &triangles.corners[number * 3];
    WalkBox box{triangles.points[corners[0]], triangles.points[corners[0]]};
    for (const Vector3 point : {triangles.points[corners[1]], triangles.points[corners[2]]}) {
        box.low = {std::min(box.low.x, point.x), std::min(box.low.y, point.y), std::min(box.low.z, point.z)};
        box.high = {std::max(box.high.x, point.x), std::max(box.high.y, point.y),
                    std::max(box.high.z, point.z)};
    }
    return box;
}

WalkBox Meet(const WalkBox& a, const WalkBox& b) {
    return {{std::max(a.low.x, b.low.x), std::max(a.low.y, b.low.y), std::max(a.low.z, b.low.z)},
            {std::min(a.high.x, b.high.x), std::min(a.high.y, b.high.y), std::min(a.high.z, b.high.z)}};
}

/// Gives each tile the triangles that can reach it; those around a tile decide on what happens at its edge.
void Sort(WalkGround& ground) {
    const TileGrid grid(ground.kind);
    const Vector3 border{grid.Border(), 0, grid.Border()};
    const auto count = static_cast<std::uint32_t>(ground.triangles.corners.size() / 3);
    const TilePlace first = grid.PlaceOf(ground.box.low), last = grid.PlaceOf(ground.box.high);
    for (std::uint32_t number = 0; number < count; ++number) {
        WalkBox reach = BoxOf(ground.triangles, number);
        if (!reach.Touches(ground.box))
            continue;
        reach = Meet(reach, ground.box);
        const TilePlace from = grid.PlaceOf(reach.low - border), to = grid.PlaceOf(reach.high + border);
        for (int x = std::max(from.x, first.x); x <= std::min(to.x, last.x); ++x)
            for (int z = std::max(from.z, first.z); z <= std::min(to.z, last.z); ++z)
                ground.tiles[{x, z}].triangles.push_back(number);
        if (ground.tiles.size() > MostTiles)
            throw std::runtime_error(
                "the ground is too large for ones as small as these; give them a smaller box");
    }
}

void Write(ByteWriter& bytes, const TileShape& shape) {
    bytes.Put(shape.low);
    bytes.Put(shape.high);
    bytes.PutList(shape.points);
    bytes.PutList(shape.polygons);
    bytes.PutList(shape.details);
    bytes.PutList(shape.detailPoints);
    bytes.PutList(shape.detailTriangles);
}

void Require(bool holds) {
    if (!holds)
        throw std::runtime_error("it is damaged");
}

/// All numbers that lead into lists must do so, as nobody looks at them again.
void Check(const TileShape& shape, const WalkBox& around) {
    constexpr std::size_t Most = TileShape::MostCorners;
    const std::size_t count = shape.details.size(), pointCount = shape.points.size() / 3;
    Require(shape.points.size() % 3 == 0 && shape.polygons.size() == count * Most * 2 &&
            shape.detailTriangles.size() % 4 == 0 && pointCount < TileShape::NoPoint);
    Require(around.Contains(shape.low) && around.Contains(shape.high));
    for (std::size_t i = 0; i < count; ++i) {
        const std::uint16_t* corners = &shape.polygons[i * Most * 2];
        const auto cornerCount =
            static_cast<std::size_t>(std::find(corners, corners + Most, TileShape::NoPoint) - corners);
        Require(cornerCount >= 3);
        for (std::size_t j = 0; j < cornerCount; ++j) {
            const std::uint16_t behind = corners[Most + j];
            Require(corners[j] < pointCount && (behind & 0x8000 || behind < count));
        }

        const TileShape::Detail& detail = shape.details[i];
        Require(detail.pointCount >= cornerCount && detail.pointCount < 256 && detail.triangleCount < 256);
        Require(std::uint64_t{detail.firstPoint} + detail.pointCount <= shape.detailPoints.size());
        Require(std::uint64_t{detail.firstTriangle} + detail.triangleCount <=
                shape.detailTriangles.size() / 4);
        for (std::size_t j = 0; j < detail.triangleCount; ++j)
            for (std::size_t corner = 0; corner < 3; ++corner)
                Require(shape.detailTriangles[(detail.firstTriangle + j) * 4 + corner] < detail.pointCount);
    }
    for (const Vector3 point : shape.detailPoints)
        Require(around.Contains(point));
}

TileShape ReadShape(ByteReader& bytes, const WalkBox& around) {
    TileShape shape;
    bytes.Take(shape.low);
    bytes.Take(shape.high);
    bytes.TakeList(shape.points);
    bytes.TakeList(shape.polygons);
    bytes.TakeList(shape.details);
    bytes.TakeList(shape.detailPoints);
    bytes.TakeList(shape.detailTriangles);
    Check(shape, around);
    return shape;
}

}  // namespace

std::shared_ptr<const WalkGround> WalkGround::Bake(const WalkKind& kind, const WalkBox& box, std::uint32_t layers,
                                                   WalkTriangles triangles, Workers& workers) {
    const auto ground = std::make_shared<WalkGround>(kind, box, layers, std::move(triangles));
    Sort(*ground);
    std::vector<std::pair<const TilePlace, Tile>*> all;
    for (auto& entry : ground->tiles)
        all.push_back(&entry);
    workers.Share(static_cast<int>(all.size()), [&](int piece, int) {
        auto& [place, tile] = *all[static_cast<std::size_t>(piece)];
        tile.shape = BakeTile(kind, place, {{ground->PartOf(tile)}, {}});
    });
    return ground;
}

std::string WalkGround::Save() const {
    ByteWriter bytes;
    bytes.PutList(kind.name);
    for (const float measure : {kind.radius, kind.height, kind.step, kind.slope})
        bytes.Put(measure);
    bytes.Put(box);
    bytes.Put(layers);
    bytes.PutList(triangles.points);
    bytes.PutList(triangles.corners);
    bytes.PutList(triangles.walkable);
    bytes.PutList(triangles.bodies);
    bytes.Put(static_cast<std::uint32_t>(tiles.size()));
    for (const auto& [place, tile] : tiles) {
        bytes.Put(place);
        Write(bytes, tile.shape);
    }
    return std::string(Mark) + Md5(bytes.Bytes()) + bytes.Bytes();
}

std::shared_ptr<const WalkGround> WalkGround::Read(std::string_view file) {
    if (!file.starts_with(Mark))
        throw std::runtime_error("it is no baked ground of this version");
    file.remove_prefix(Mark.size());
    Require(file.size() > SumLength && Md5(file.substr(SumLength)) == file.substr(0, SumLength));

    ByteReader bytes(file.substr(SumLength));
    const auto ground = std::make_shared<WalkGround>();
    WalkKind& kind = ground->kind;
    bytes.TakeList(kind.name);
    for (float* measure : {&kind.radius, &kind.height, &kind.step, &kind.slope})
        bytes.Take(*measure);
    bytes.Take(ground->box);
    bytes.Take(ground->layers);
    WalkTriangles& triangles = ground->triangles;
    bytes.TakeList(triangles.points);
    bytes.TakeList(triangles.corners);
    bytes.TakeList(triangles.walkable);
    bytes.TakeList(triangles.bodies);
    Require(kind.IsSound() && ground->box.IsSound() && triangles.IsSound() &&
            triangles.bodies.size() == triangles.walkable.size());
    Sort(*ground);

    const Vector3 margin = Vector3::One * TileGrid(kind).TileSize();
    const WalkBox around{ground->box.low - margin, ground->box.high + margin};
    std::uint32_t tileCount = 0;
    bytes.Take(tileCount);
    Require(tileCount == ground->tiles.size());
    for (auto& [place, tile] : ground->tiles) {
        TilePlace stored;
        bytes.Take(stored);
        Require(stored == place);
        tile.shape = ReadShape(bytes, around);
    }
    Require(bytes.IsAtEnd());
    return ground;
}
