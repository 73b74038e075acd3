#include "engine/paths/TileBake.h"

#include <recastnavigation/Recast.h>

#include <algorithm>
#include <cmath>
#include <limits>
#include <memory>
#include <stdexcept>

namespace {

/// Parts of the ground smaller than this, in cells, are no place to walk on; others of this size are not
/// worth a region of their own.
constexpr int SmallestRegion = 8 * 8, SmallestOwnRegion = 20 * 20;
/// How far the outline of the mesh may stray from that of the ground, in cells.
constexpr float OutlineError = 1.3f;
constexpr int LongestEdge = 40;
/// How often heights are measured, and how far they may be off, in cells.
constexpr float HeightSampling = 6, HeightError = 1;
/// Things that reach further above or below the box of an area are cut off.
constexpr float HeightMargin = 100;
/// No ground is further away from the origin than this.
constexpr float Farthest = 1e6f;

/// Where several surfaces lie within a step of each other, the greater one counts.
constexpr unsigned char Walkable = 1, Forbidden = 2;

template <class T, void (*Free)(T*)>
struct Freeing {
    void operator()(T* thing) const { Free(thing); }
};
template <class T, void (*Free)(T*)>
using Owned = std::unique_ptr<T, Freeing<T, Free>>;

using Spans = Owned<rcHeightfield, rcFreeHeightField>;
using Floors = Owned<rcCompactHeightfield, rcFreeCompactHeightfield>;
using Outlines = Owned<rcContourSet, rcFreeContourSet>;
using Polygons = Owned<rcPolyMesh, rcFreePolyMesh>;
using Details = Owned<rcPolyMeshDetail, rcFreePolyMeshDetail>;

void Check(bool success) {
    if (!success)
        throw std::runtime_error("A part of the ground is too intricate to find ways on it");
}

rcConfig ConfigOf(const WalkKind& kind, const TileGrid& grid) {
    rcConfig config{};
    config.cs = grid.cell;
    config.ch = grid.cellHeight;
    config.walkableSlopeAngle = kind.slope;
    config.walkableHeight = static_cast<int>(std::ceil(kind.height / config.ch));
    config.walkableClimb = static_cast<int>(std::floor(kind.step / config.ch + 0.01f));
    // Walls take up each cell that they touch, which is half a cell too many on either side of a door.
    config.walkableRadius = grid.radius - 1;
    config.borderSize = grid.border;
    config.width = config.height = TileGrid::CellsAcross + config.borderSize * 2;
    return config;
}

void SetHeights(rcConfig& config, const TileGround& ground) {
    float low = std::numeric_limits<float>::max(), high = std::numeric_limits<float>::lowest();
    for (const TileGround::Part& part : ground.parts)
        for (const std::uint32_t number : part.numbers)
            for (int i = 0; i < 3; ++i) {
                const float y = part.triangles.points[part.triangles.corners[number * 3 + i]].y;
                low = std::min(low, std::max(y, part.box.low.y - HeightMargin));
                high = std::max(high, std::min(y, part.box.high.y + HeightMargin));
            }
    // Whole steps, so that neighbouring tiles measure alike.
    config.bmin[1] = (std::floor(low / config.ch) - 1) * config.ch;
    config.bmax[1] = high + config.ch;
}

/// Triangles as the library takes them.
struct Soup {
    std::vector<float> points;
    std::vector<unsigned char> areas;

    void AddTo(rcContext& context, const rcConfig& config, rcHeightfield& spans) const {
        Check(rcRasterizeTriangles(&context, points.data(), areas.data(), static_cast<int>(areas.size()),
                                   spans, config.walkableClimb));
    }
};

/// There is no room within a body: between a side that faces up and the one right below it that faces down.
/// The ground may well go on in there, as it does below a rock.
void Fill(rcContext& context, const rcConfig& config, Soup body, const std::vector<bool>& facesUp,
          rcHeightfield& spans) {
    constexpr unsigned char Up = 2, Down = 1;
    if (std::ranges::count(facesUp, true) == 0 || std::ranges::count(facesUp, false) == 0)
        return;
    std::ranges::transform(facesUp, body.areas.begin(), [](bool up) { return up ? Up : Down; });
    const Spans own(rcAllocHeightfield());
    Check(rcCreateHeightfield(&context, *own, spans.width, spans.height, spans.bmin, spans.bmax, spans.cs,
                              spans.ch));
    body.AddTo(context, config, *own);
    for (int i = 0; i < own->width * own->height; ++i)
        for (const rcSpan* span = own->spans[i]; span && span->next; span = span->next)
            if (span->area == Down && span->next->area == Up)
                rcAddSpan(&context, spans, i % own->width, i / own->width,
                          static_cast<unsigned short>(span->smax),
                          static_cast<unsigned short>(span->next->smin), RC_NULL_AREA, config.walkableClimb);
}

void AddGround(rcContext& context, const rcConfig& config, const TileGround& ground, rcHeightfield& spans) {
    const float steepest = std::cos(config.walkableSlopeAngle * RC_PI / 180);
    for (const TileGround::Part& part : ground.parts)
        for (std::size_t i = 0; i < part.numbers.size();) {
            const std::uint32_t body = part.triangles.bodies[part.numbers[i]];
            Soup soup;
            std::vector<bool> facesUp;
            for (; i < part.numbers.size() && part.triangles.bodies[part.numbers[i]] == body; ++i) {
                const std::uint32_t* corners = &part.triangles.corners[part.numbers[i] * 3];
                const Vector3 a = part.triangles.points[corners[0]], b = part.triangles.points[corners[1]],
                              c = part.triangles.points[corners[2]];
                const float rise = Cross(b - a, c - a).Normalized().y;
                const bool isFlat = rise > steepest;
                soup.points.insert(soup.points.end(), {a.x, a.y, a.z, b.x, b.y, b.z, c.x, c.y, c.z});
                soup.areas.push_back(!isFlat                                    ? RC_NULL_AREA
                                     : part.triangles.walkable[part.numbers[i]] ? Walkable
                                                                                : Forbidden);
                facesUp.push_back(rise > 0);
            }
            soup.AddTo(context, config, spans);
            Fill(context, config, std::move(soup), facesUp, spans);
        }
}

void Block(rcContext& context, const TileGround& ground, const rcConfig& config,
           rcCompactHeightfield& floors) {
    std::replace(floors.areas, floors.areas + floors.spanCount, Forbidden,
                 static_cast<unsigned char>(RC_NULL_AREA));
    for (const Blocker& blocker : ground.blockers) {
        float corners[12];
        for (std::size_t i = 0; i < blocker.footprint.size(); ++i) {
            corners[i * 3] = blocker.footprint[i].x;
            corners[i * 3 + 1] = 0;
            corners[i * 3 + 2] = blocker.footprint[i].z;
        }
        // The ground below it may be uneven.
        const float low = blocker.box.low.y - static_cast<float>(config.walkableClimb) * config.ch;
        rcMarkConvexPolyArea(&context, corners, 4, low, blocker.box.high.y, RC_NULL_AREA, floors);
    }
}

/// The mesh ends where the boxes do; a tile may lie on their border.
void CutToBoxes(const TileGround& ground, rcCompactHeightfield& floors) {
    const WalkBox whole{{floors.bmin[0], floors.bmin[1], floors.bmin[2]},
                        {floors.bmax[0], floors.bmax[1], floors.bmax[2]}};
    for (const TileGround::Part& part : ground.parts)
        if (part.box.Contains(whole.low) && part.box.Contains(whole.high))
            return;
    for (int z = 0; z < floors.height; ++z)
        for (int x = 0; x < floors.width; ++x) {
            const rcCompactCell& cell = floors.cells[x + z * floors.width];
            for (unsigned i = cell.index; i < cell.index + cell.count; ++i) {
                const Vector3 middle = whole.low + Vector3{(static_cast<float>(x) + 0.5f) * floors.cs,
                                                           static_cast<float>(floors.spans[i].y) * floors.ch,
                                                           (static_cast<float>(z) + 0.5f) * floors.cs};
                if (std::ranges::none_of(ground.parts,
                                         [&](const auto& part) { return part.box.Contains(middle); }))
                    floors.areas[i] = RC_NULL_AREA;
            }
        }
}

TileShape ShapeFrom(const rcPolyMesh& polygons, const rcPolyMeshDetail& details) {
    TileShape shape;
    // Cells reach up to the next whole step above the ground, and the details' points one step further.
    const float lift = polygons.ch;
    shape.low = {polygons.bmin[0], polygons.bmin[1] - lift, polygons.bmin[2]};
    shape.high = {polygons.bmax[0], polygons.bmax[1], polygons.bmax[2]};
    shape.points.assign(polygons.verts, polygons.verts + polygons.nverts * 3);
    shape.polygons.assign(polygons.polys, polygons.polys + polygons.npolys * 2 * polygons.nvp);
    for (int i = 0; i < details.nmeshes; ++i) {
        const unsigned* mesh = details.meshes + i * 4;
        shape.details.push_back({mesh[0], mesh[1], mesh[2], mesh[3]});
    }
    for (int i = 0; i < details.nverts; ++i) {
        const float* point = details.verts + i * 3;
        shape.detailPoints.push_back({point[0], point[1] - lift * 2, point[2]});
    }
    shape.detailTriangles.assign(details.tris, details.tris + details.ntris * 4);
    return shape;
}

}  // namespace

bool WalkBox::IsSound() const {
    const WalkBox world{Vector3::One * -Farthest, Vector3::One * Farthest};
    return world.Contains(low) && world.Contains(high) && Touches(*this);
}

// The radius is a whole number of cells, or walkers would not fit through the doors made for them. And a
// slope must not rise by a whole step from one cell to the next, or it would count as a ledge.
TileGrid::TileGrid(const WalkKind& kind)
    : radius(std::clamp(static_cast<int>(std::ceil(kind.radius / (kind.step * 0.4f))), 4, 24)),
      border(radius + 3),
      cell(kind.radius / static_cast<float>(radius)),
      cellHeight(kind.step / 8) {}

TilePlace TileGrid::PlaceOf(Vector3 point) const {
    const auto along = [this](float place) {
        return static_cast<int>(std::floor(std::clamp(place, -Farthest, Farthest) / TileSize()));
    };
    return {along(point.x), along(point.z)};
}

WalkBox TileGrid::ReachOf(TilePlace place) const {
    const float x = static_cast<float>(place.x) * TileSize(), z = static_cast<float>(place.z) * TileSize();
    constexpr float Any = std::numeric_limits<float>::max();
    return {{x - Border(), -Any, z - Border()}, {x + TileSize() + Border(), Any, z + TileSize() + Border()}};
}

TileShape BakeTile(const WalkKind& kind, TilePlace place, const TileGround& ground) {
    const TileGrid grid(kind);
    rcConfig config = ConfigOf(kind, grid);
    const WalkBox reach = grid.ReachOf(place);
    SetHeights(config, ground);
    config.bmin[0] = reach.low.x;
    config.bmin[2] = reach.low.z;
    config.bmax[0] = reach.high.x;
    config.bmax[2] = reach.high.z;

    rcContext context(false);
    const Spans spans(rcAllocHeightfield());
    Check(rcCreateHeightfield(&context, *spans, config.width, config.height, config.bmin, config.bmax,
                              config.cs, config.ch));
    AddGround(context, config, ground, *spans);
    rcFilterLowHangingWalkableObstacles(&context, config.walkableClimb, *spans);
    rcFilterLedgeSpans(&context, config.walkableHeight, config.walkableClimb, *spans);
    rcFilterWalkableLowHeightSpans(&context, config.walkableHeight, *spans);

    const Floors floors(rcAllocCompactHeightfield());
    Check(rcBuildCompactHeightfield(&context, config.walkableHeight, config.walkableClimb, *spans, *floors));
    Block(context, ground, config, *floors);
    Check(rcErodeWalkableArea(&context, config.walkableRadius, *floors));
    CutToBoxes(ground, *floors);
    Check(rcBuildDistanceField(&context, *floors) &&
          rcBuildRegions(&context, *floors, config.borderSize, SmallestRegion, SmallestOwnRegion));

    const Outlines outlines(rcAllocContourSet());
    Check(rcBuildContours(&context, *floors, OutlineError, LongestEdge, *outlines));
    if (outlines->nconts == 0)
        return {};
    const Polygons polygons(rcAllocPolyMesh());
    Check(rcBuildPolyMesh(&context, *outlines, TileShape::MostCorners, *polygons));
    if (polygons->npolys == 0)
        return {};
    const Details details(rcAllocPolyMeshDetail());
    Check(rcBuildPolyMeshDetail(&context, *polygons, *floors, HeightSampling * config.cs,
                                HeightError * config.ch, *details));
    return ShapeFrom(*polygons, *details);
}
