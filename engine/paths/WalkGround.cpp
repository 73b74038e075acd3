/*
 * Sorts the triangles of a box into tiles, has the workers bake them, and keeps the shapes in a
 * compressed form with a checksum. Cut has to come first, since the other steps touch only tiles
 * that are in the map. Recall and TakeOver then fill in tiles whose measures and triangle sums
 * still match, and Bake does those that are left. Shapes from a file are checked in full before a
 * tile gets them.
 */
#include "engine/paths/WalkGround.h"

#include <zlib.h>

#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "engine/paths/ByteStream.h"
#include "engine/paths/Workers.h"
#include "engine/text/Md5.h"

namespace {

// Leads every saved ground. When the layout of the bytes changes this must change too, or old
// files would be misread instead of refused.
constexpr std::string_view Mark = "walk ground 2\n";
// Characters of the MD5 after the mark, one for each four of its 128 bits.
constexpr std::size_t SumLength = 32;

// Bounds the memory that the size named in a file can claim before anything is unpacked.
constexpr std::size_t MostBytes = 256 << 20;
/// Metres by which a tile may reach above and below the box, with the cliffs that stand in it.
constexpr float FarBeyond = 100;

// Each triangle has three corners in a row: number 2 has the entries 6, 7 and 8.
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

// Boxes that do not touch give one that is inside out, so callers ask Touches first.
WalkBox Meet(const WalkBox& a, const WalkBox& b) {
    return {{std::max(a.low.x, b.low.x), std::max(a.low.y, b.low.y), std::max(a.low.z, b.low.z)},
            {std::min(a.high.x, b.high.x), std::min(a.high.y, b.high.y), std::min(a.high.z, b.high.z)}};
}

// The order must be the same as in ReadShape, as nothing in the bytes names the fields.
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
    // Each polygon takes twelve numbers: six corners, then what lies behind six edges. With fewer
    // than 0xffff points, none has the number that marks an unused corner.
    Require(shape.points.size() % 3 == 0 && shape.polygons.size() == count * Most * 2 &&
            shape.detailTriangles.size() % 4 == 0 && pointCount < TileShape::NoPoint);
    Require(around.Contains(shape.low) && around.Contains(shape.high));
    for (std::size_t i = 0; i < count; ++i) {
        const std::uint16_t* corners = &shape.polygons[i * Most * 2];
        // A polygon with all six corners has no end mark; the search then stops at `corners +
        // Most` and gives 6.
        const auto cornerCount =
            static_cast<std::size_t>(std::find(corners, corners + Most, TileShape::NoPoint) - corners);
        Require(cornerCount >= 3);
        for (std::size_t j = 0; j < cornerCount; ++j) {
            // Without the high bit this is the number of another polygon on the tile, so it has to
            // be below their count.
            const std::uint16_t behind = corners[Most + j];
            Require(corners[j] < pointCount && (behind & 0x8000 || behind < count));
        }

        const TileShape::Detail& detail = shape.details[i];
        Require(detail.pointCount >= cornerCount && detail.pointCount < 256 && detail.triangleCount < 256);
        // Added in 64 bits, because 0xffffffff + 3 would wrap round to 2 in 32 and pass.
        Require(std::uint64_t{detail.firstPoint} + detail.pointCount <= shape.detailPoints.size());
        Require(std::uint64_t{detail.firstTriangle} + detail.triangleCount <=
                shape.detailTriangles.size() / 4);
        // The fourth byte of each triangle holds flags, so it leads nowhere and is left out.
        for (std::size_t j = 0; j < detail.triangleCount; ++j)
            for (std::size_t corner = 0; corner < 3; ++corner)
                Require(shape.detailTriangles[(detail.firstTriangle + j) * 4 + corner] < detail.pointCount);
    }
    // A coordinate that is no number fails here too, as every comparison with it is false.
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

/// To the centimetre, so that it is the same on all machines; in any order.
std::uint64_t SumOf(const WalkGround& ground, const WalkGround::Tile& tile) {
    std::uint64_t sum = 0;
    for (const std::uint32_t number : tile.triangles) {
        std::uint64_t own = ground.triangles.walkable[number];
        for (std::uint32_t i = 0; i < 3; ++i) {
            const Vector3 point = ground.triangles.points[ground.triangles.corners[number * 3 + i]];
            // 1.231 and 1.234 both become 123, so such a small shift does not cause a new bake.
            for (const float along : {point.x, point.y, point.z})
                own = (own ^ static_cast<std::uint64_t>(std::llrint(along * 100))) * 0x9e3779b97f4a7c15 +
                      (own >> 29);
        }
        // Adding makes the order of the triangles irrelevant; their numbers shift when a source
        // comes or goes elsewhere.
        sum += own;
    }
    return sum;
}

/// All that decides on the shapes, besides the triangles.
std::string MeasuresOf(const WalkGround& ground) {
    ByteWriter bytes;
    for (const float measure : {ground.kind.radius, ground.kind.height, ground.kind.step, ground.kind.slope})
        bytes.Put(measure);
    bytes.Put(ground.box);
    return bytes.Bytes();
}

std::string Squeezed(const std::string& whole) {
    // The most that zlib can need for this input; compress2 then puts the true length into `size`.
    uLongf size = compressBound(whole.size());
    std::string small(size, 0);
    compress2(reinterpret_cast<Bytef*>(small.data()), &size, reinterpret_cast<const Bytef*>(whole.data()),
              whole.size(), Z_BEST_COMPRESSION);
    ByteWriter bytes;
    // The plain length is stored as well, since Unsqueezed must make room before it unpacks.
    bytes.Put(static_cast<std::uint32_t>(whole.size()));
    bytes.PutList(small.substr(0, size));
    return bytes.Bytes();
}

std::string Unsqueezed(std::string_view squeezed) {
    ByteReader bytes(squeezed);
    std::uint32_t wanted = 0;
    std::string small;
    bytes.Take(wanted);
    bytes.TakeList(small);
    Require(bytes.IsAtEnd() && wanted <= MostBytes);
    std::string whole(wanted, 0);
    uLongf size = wanted;
    // Data that unpacks to more than `wanted` fails in zlib, and less is caught by the comparison
    // of sizes.
    Require(uncompress(reinterpret_cast<Bytef*>(whole.data()), &size,
                       reinterpret_cast<const Bytef*>(small.data()), small.size()) == Z_OK &&
            size == wanted);
    return whole;
}

}  // namespace

void WalkGround::Cut() {
    // Those around a tile decide on what happens at its edge.
    const TileGrid grid(kind);
    // No border in height, as tiles divide the ground only along x and z.
    const Vector3 border{grid.Border(), 0, grid.Border()};
    const auto count = static_cast<std::uint32_t>(triangles.corners.size() / 3);
    const TilePlace first = grid.PlaceOf(box.low), last = grid.PlaceOf(box.high);
    for (std::uint32_t number = 0; number < count; ++number) {
        WalkBox reach = BoxOf(triangles, number);
        if (!reach.Touches(box))
            continue;
        // Cut down to the box, so that a huge triangle does not make tiles outside it. With tiles
        // 10 wide and a border of 1, one from x 10.5 to 12 also counts for the tile that ends at
        // 10, as 10.5 - 1 is 9.5.
        reach = Meet(reach, box);
        const TilePlace from = grid.PlaceOf(reach.low - border), to = grid.PlaceOf(reach.high + border);
        for (int x = std::max(from.x, first.x); x <= std::min(to.x, last.x); ++x)
            for (int z = std::max(from.z, first.z); z <= std::min(to.z, last.z); ++z)
                tiles[{x, z}].triangles.push_back(number);
        if (tiles.size() > TileGrid::MostTiles)
            throw std::runtime_error(
                "the ground is too large for ones as small as these; give them a smaller box");
    }
}

bool WalkGround::Bake(Workers& workers, std::size_t most) {
    // Entries of a map stay where they are, so the pointers hold. Each piece writes to its own
    // tile and only reads the shared triangles.
    std::vector<std::pair<const TilePlace, Tile>*> due;
    for (auto& entry : tiles)
        if (!entry.second.isBaked)
            due.push_back(&entry);
    bakedHere += std::min(due.size(), most);
    workers.Share(static_cast<int>(std::min(due.size(), most)), [&](int piece, int) {
        auto& [place, tile] = *due[static_cast<std::size_t>(piece)];
        // Baked without blockers, so the shape holds for open ground and can be kept whatever
        // blocks it later.
        tile.shape = BakeTile(kind, place, {{PartOf(tile)}, {}});
        tile.isBaked = true;
    });
    // `due` was counted before this round: with 20 due and 16 allowed it returns false, and the
    // next call, with 4 left, true.
    return due.size() <= most;
}

// Needs all tiles baked: it writes every tile, and Recall marks what it takes in as baked. The
// order of the map makes the same ground give the same bytes.
std::string WalkGround::Save() const {
    ByteWriter bytes;
    bytes.PutList(MeasuresOf(*this));
    for (const auto& [place, tile] : tiles) {
        bytes.Put(place);
        bytes.Put(SumOf(*this, tile));
        Write(bytes, tile.shape);
    }
    const std::string squeezed = Squeezed(bytes.Bytes());
    return std::string(Mark) + Md5(squeezed) + squeezed;
}

void WalkGround::Recall(std::string_view file) {
    if (!file.starts_with(Mark))
        throw std::runtime_error("it is no baked ground of this version");
    file.remove_prefix(Mark.size());
    Require(file.size() > SumLength && Md5(file.substr(SumLength)) == file.substr(0, SumLength));

    const std::string whole = Unsqueezed(file.substr(SumLength));
    ByteReader bytes(whole);
    std::string measures;
    bytes.TakeList(measures);
    // Another kind or box is no error; the tiles simply stay due for Bake.
    if (measures != MeasuresOf(*this))
        return;

    const Vector3 margin = Vector3::One * (TileGrid(kind).TileSize() + FarBeyond);
    const WalkBox around{box.low - margin, box.high + margin};
    while (!bytes.IsAtEnd()) {
        TilePlace place;
        std::uint64_t sum = 0;
        bytes.Take(place);
        bytes.Take(sum);
        // Read even if the tile is not wanted, since only reading leads to the next entry. When
        // this throws, earlier tiles are already filled, so recall into a ground that is not in
        // use yet.
        TileShape shape = ReadShape(bytes, around);
        if (const auto found = tiles.find(place);
            found != tiles.end() && SumOf(*this, found->second) == sum) {
            found->second.shape = std::move(shape);
            found->second.isBaked = true;
        }
    }
}

void WalkGround::TakeOver(const WalkGround& before) {
    if (MeasuresOf(before) != MeasuresOf(*this))
        return;
    for (auto& [place, tile] : tiles)
        if (const auto found = before.tiles.find(place);
            found != before.tiles.end() && SumOf(before, found->second) == SumOf(*this, tile))
            tile = {std::move(tile.triangles), found->second.shape, found->second.isBaked};
}
