/*
 * Keeps one Detour mesh per kind of agents up to date and answers searches on it. `Replace` bakes
 * the tiles of a ground at once on the workers, while `Touch` merely marks tiles, which `Update`
 * bakes in small batches on another thread. Either way a place becomes an `Order`, is baked, and
 * goes through `SetTile` on the calling thread. `Changed` has to follow such a group of `SetTile`
 * calls: it raises the version and renumbers the islands that `AreConnected` and `FindWay` read.
 * Searches share all this state, so none may run while tiles are exchanged.
 */
#include "engine/paths/WalkMesh.h"

#include <recastnavigation/DetourCommon.h>
#include <recastnavigation/DetourNavMesh.h>
#include <recastnavigation/DetourNavMeshBuilder.h>
#include <recastnavigation/DetourNavMeshQuery.h>

#include <algorithm>
#include <bit>
#include <functional>
#include <limits>
#include <numeric>

#include "engine/log/Log.h"
#include "engine/paths/Workers.h"

namespace {

// 512 polygons take nine bits of a polygon's 32-bit number; the rest is left for the tile and its
// salt, so a greater limit costs tiles.
constexpr int MostPolygons = 1 << 9;
/// Tiles that are made anew beside a frame.
constexpr std::size_t BatchSize = 2;

/// Looks for the polygon nearest to a point among those of one island.
class IslandSearch : public dtPolyQuery {
public:
    IslandSearch(const dtNavMeshQuery& query, Vector3 point, std::function<bool(dtPolyRef)> suits)
        : query(query), point(point), suits(std::move(suits)) {}

    MeshPoint found;

    // The query hands over its polygons in groups and may call this several times, so `found` and
    // `leastDistance` last from one call to the next.
    void process(const dtMeshTile*, dtPoly**, dtPolyRef* polygons, int count) override {
        for (int i = 0; i < count; ++i) {
            if (!suits(polygons[i]))
                continue;
            Vector3 nearest;
            query.closestPointOnPoly(polygons[i], &point.x, &nearest.x, nullptr);
            if (const float distance = Distance(point, nearest); distance < leastDistance) {
                leastDistance = distance;
                found = {polygons[i], nearest};
            }
        }
    }

private:
    const dtNavMeshQuery& query;
    const Vector3 point;
    const std::function<bool(dtPolyRef)> suits;
    float leastDistance = std::numeric_limits<float>::max();
};

}  // namespace

// By default the filter lets through polygons with at least one flag set, which is why `AddTile`
// gives each polygon the flag 1.
const dtQueryFilter WalkMesh::everywhere;

WalkMesh::WalkMesh(const WalkKind& kind, const std::vector<Blocker>& blockers, Workers& workers)
    : kind(kind), grid(kind), blockers(&blockers), workers(workers), mesh(std::make_unique<dtNavMesh>()) {
    dtNavMeshParams params{};
    params.tileWidth = params.tileHeight = grid.TileSize();
    params.maxTiles = TileGrid::MostTiles;
    params.maxPolys = MostPolygons;
    mesh->init(&params);
    // One query for each worker, as a query keeps the nodes of its search in itself and can't
    // serve two threads at once.
    for (int worker = 0; worker < workers.Count(); ++worker)
        queries.push_back(std::make_unique<dtNavMeshQuery>());
    // Needs the queries above: `searchRoom` is still 0, so this first call initialises them all.
    Changed();
}

// Stands here because the library's types are incomplete in the header. A batch that still runs is
// waited for, as the future of `std::async` does so when it is destroyed.
WalkMesh::~WalkMesh() = default;

// The constructor has already raised the version to at least 1, so the sum exceeds that of the
// other mesh: 3 here and 40 there give 43.
void WalkMesh::Succeed(const WalkMesh* other, const std::vector<Blocker>& those) {
    blockers = &those;
    // Agents know by the number that there is something new.
    version += other ? other->version : 0;
}

void WalkMesh::Replace(const std::shared_ptr<const WalkGround>& old, std::shared_ptr<const WalkGround> next) {
    // Places of both grounds: one that only the old ground covered must be emptied or baked from
    // what else lies there.
    std::set<TilePlace> places;
    for (const auto& ground : {old, next})
        if (ground)
            for (const auto& [place, tile] : ground->tiles)
                places.insert(place);
    // `OrderFor` reads `grounds`, so the exchange has to be complete before `Renew`.
    std::erase(grounds, old);
    if (next)
        grounds.push_back(std::move(next));
    Renew({places.begin(), places.end()});
}

// The box is widened by the border because a tile is also shaped by what lies a little outside it.
// Places without any ground are not marked, as there is nothing to bake.
void WalkMesh::Touch(const WalkBox& box) {
    const Vector3 border{grid.Border(), 0, grid.Border()};
    const TilePlace first = grid.PlaceOf(box.low - border), last = grid.PlaceOf(box.high + border);
    for (const auto& ground : grounds)
        for (const auto& [place, tile] : ground->tiles)
            if (place.x >= first.x && place.x <= last.x && place.z >= first.z && place.z <= last.z)
                outdated.insert(place);
}

void WalkMesh::Update(bool mayWait) {
    if (std::exchange(leavesGroundOut, false))
        LogError("There is too much ground for agents of kind \"" + kind.name + "\"; some of it is left out");
    // An unfinished batch is left alone, and what is outdated waits in the set meanwhile.
    if (!mayWait && batch.valid() && batch.wait_for(std::chrono::seconds(0)) != std::future_status::ready)
        return;
    FinishBatch();
    if (outdated.empty())
        return;
    std::vector<Order> orders;
    // A place leaves the set as its order is made. If `Touch` marks it again while the batch runs,
    // it is baked once more afterwards with the newer blockers.
    while (!outdated.empty() && orders.size() < BatchSize)
        orders.push_back(OrderFor(outdated.extract(outdated.begin()).value()));
    // The thread gets its own copy of the kind and the orders, which hold copies of the blockers
    // and share the grounds. It touches no member, so the mesh can be searched and its blockers
    // changed meanwhile.
    batch = std::async(std::launch::async, [kind = kind, orders = std::move(orders)] {
        std::vector<Baked> baked;
        for (const Order& order : orders)
            baked.push_back({order.place, order.Bake(kind)});
        return baked;
    });
}

void WalkMesh::FinishBatch() {
    if (!batch.valid())
        return;
    // `get` waits if need be and leaves the future invalid, so the same batch can't be brought in
    // twice.
    for (const Baked& baked : batch.get())
        SetTile(baked.place, baked.shape);
    Changed();
}

void WalkMesh::Renew(const std::vector<TilePlace>& places) {
    // It may hold older versions of the same tiles.
    FinishBatch();
    std::vector<TileShape> shapes(places.size());
    // Each piece writes to its own element of `shapes`. The mesh itself is changed only
    // afterwards, by one thread, since `SetTile` touches neighbouring tiles too.
    workers.Share(static_cast<int>(places.size()), [&](int piece, int) {
        const auto i = static_cast<std::size_t>(piece);
        shapes[i] = OrderFor(places[i]).Bake(kind);
    });
    for (std::size_t i = 0; i < places.size(); ++i) {
        SetTile(places[i], shapes[i]);
        // These were just baked with the present blockers, so an earlier mark is settled.
        outdated.erase(places[i]);
    }
    Changed();
}

WalkMesh::Order WalkMesh::OrderFor(TilePlace place) const {
    Order order{place, {}, {}};
    for (const auto& ground : grounds)
        if (ground->tiles.contains(place))
            order.grounds.push_back(ground);
    const WalkBox reach = grid.ReachOf(place);
    // A blocker without a kind counts for all kinds. Its layer must be among those of at least one
    // ground here: with layers 5 (binary 101), layer 2 gives 5 >> 2 & 1 = 1 and counts, layer 1
    // gives 0 and doesn't.
    const auto concernsThem = [&](const Blocker& blocker) {
        return (blocker.kind.empty() || blocker.kind == kind.name) &&
               std::ranges::any_of(order.grounds,
                                   [&](const auto& ground) { return ground->layers >> blocker.layer & 1; });
    };
    for (const Blocker& blocker : *blockers)
        if (blocker.box.Touches(reach) && concernsThem(blocker))
            order.blockers.push_back(blocker);
    return order;
}

TileShape WalkMesh::Order::Bake(const WalkKind& kind) const {
    // The empty shape makes `SetTile` remove the tile without putting another in its place.
    if (grounds.empty())
        return {};
    // A lone ground already carries the finished shape of its tile. Only several grounds or a
    // blocker make it necessary to bake from the triangles' parts again.
    if (grounds.size() == 1 && blockers.empty())
        return grounds[0]->tiles.at(place).shape;
    TileGround all{{}, blockers};
    for (const auto& ground : grounds)
        all.parts.push_back(ground->PartOf(ground->tiles.at(place)));
    return BakeTile(kind, place, all);
}

void WalkMesh::SetTile(TilePlace place, const TileShape& shape) {
    // The exits of those around lead here.
    const auto noteAround = [&] {
        for (int x = place.x - 1; x <= place.x + 1; ++x)
            for (int z = place.z - 1; z <= place.z + 1; ++z)
                if (const dtTileRef tile = mesh->getTileRefAt(x, z, 0))
                    changedTiles.insert(static_cast<int>(mesh->decodePolyIdTile(tile)));
    };
    // Must come before the removal: afterwards the old tile's number could no longer be looked up
    // by its place, and its parts would stay behind.
    noteAround();
    if (const dtTileRef old = mesh->getTileRefAt(place.x, place.z, 0))
        mesh->removeTile(old, nullptr, nullptr);
    if (!shape.IsEmpty()) {
        AddTile(place, shape);
        // The new tile may have got another number, so the surroundings are noted again.
        noteAround();
    }
}

// Needs a shape with at least one polygon and one detail point, as the first elements are
// addressed directly. The library copies everything into `data`, so the local vectors may end with
// this call.
void WalkMesh::AddTile(TilePlace place, const TileShape& shape) {
    const std::vector<unsigned short> flags(shape.details.size(), 1);
    const std::vector<unsigned char> areas(shape.details.size(), 0);
    dtNavMeshCreateParams params{};
    params.verts = shape.points.data();
    params.vertCount = static_cast<int>(shape.points.size() / 3);
    params.polys = shape.polygons.data();
    params.polyFlags = flags.data();
    params.polyAreas = areas.data();
    params.polyCount = static_cast<int>(shape.details.size());
    params.nvp = TileShape::MostCorners;
    static_assert(sizeof(TileShape::Detail) == 4 * sizeof(unsigned));
    // The library reads four unsigned numbers for each polygon here, hence the check of the size
    // above.
    params.detailMeshes = &shape.details[0].firstPoint;
    params.detailVerts = &shape.detailPoints[0].x;
    params.detailVertsCount = static_cast<int>(shape.detailPoints.size());
    params.detailTris = shape.detailTriangles.data();
    params.detailTriCount = static_cast<int>(shape.detailTriangles.size() / 4);
    params.tileX = place.x;
    params.tileY = place.z;
    dtVcopy(params.bmin, &shape.low.x);
    dtVcopy(params.bmax, &shape.high.x);
    params.walkableHeight = kind.height;
    params.walkableRadius = kind.radius;
    params.walkableClimb = kind.step;
    params.cs = grid.cell;
    params.ch = grid.cellHeight;
    params.buildBvTree = true;

    unsigned char* data = nullptr;
    int size = 0;
    // Once `addTile` succeeds, the mesh owns `data` and frees it with the tile; until then it has
    // to be freed here. On failure the place stays empty, and the next `Update` logs it.
    if (params.polyCount > MostPolygons || !dtCreateNavMeshData(&params, &data, &size) ||
        dtStatusFailed(mesh->addTile(data, size, DT_TILE_FREE_DATA, 0, nullptr))) {
        dtFree(data);
        leavesGroundOut = true;
    }
}

void WalkMesh::Changed() {
    ++version;
    NumberIslands();
    unsigned polygons = 0;
    for (const TileParts& tile : parts)
        polygons += static_cast<unsigned>(tile.partOf.size());
    // A search must be able to look at every polygon, or it would miss ways that exist; with room to spare it
    // is quicker.
    constexpr unsigned Least = 4096, Most = 65535;
    // For 3000 polygons, `bit_ceil` gives 4096 and twice that is 8192; 1000 would give 2048 and is
    // raised to 4096.
    const unsigned needed = std::clamp(2 * std::bit_ceil(polygons), Least, Most);
    // The room never shrinks, so the queries are set up anew only when the mesh has outgrown them.
    if (needed <= searchRoom)
        return;
    searchRoom = needed;
    for (const auto& query : queries)
        query->init(mesh.get(), static_cast<int>(searchRoom));
}

// Floods the tile from each polygon that has no part yet, following links inside the tile. Links
// into other tiles become exits, which `NumberIslands` uses to join parts. An empty tile keeps no
// parts.
void WalkMesh::FindParts(int number) {
    TileParts& found = parts[static_cast<std::size_t>(number)];
    found = {};
    const dtNavMesh& tiles = *mesh;
    const dtMeshTile& tile = *tiles.getTile(number);
    if (!tile.header)
        return;
    constexpr int None = -1;
    found.partOf.assign(static_cast<std::size_t>(tile.header->polyCount), None);
    std::vector<unsigned> open;
    for (unsigned first = 0; first < found.partOf.size(); ++first) {
        if (found.partOf[first] != None)
            continue;
        const int part = found.partOf[first] = found.count++;
        open.push_back(first);
        while (!open.empty()) {
            const dtPoly& polygon = tile.polys[open.back()];
            open.pop_back();
            for (unsigned link = polygon.firstLink; link != DT_NULL_LINK; link = tile.links[link].next) {
                const dtPolyRef next = tile.links[link].ref;
                if (static_cast<int>(tiles.decodePolyIdTile(next)) != number) {
                    found.exits.push_back({part, next});
                } else if (int& other = found.partOf[tiles.decodePolyIdPoly(next)]; other == None) {
                    other = part;
                    open.push_back(tiles.decodePolyIdPoly(next));
                }
            }
        }
    }
}

void WalkMesh::NumberIslands() {
    // Indexed by the tile's number in the mesh, so that a polygon's number leads straight to its
    // entry.
    parts.resize(static_cast<std::size_t>(mesh->getMaxTiles()));
    for (const int tile : std::exchange(changedTiles, {}))
        FindParts(tile);
    int count = 0;
    // Gives every part a number in the whole mesh: tiles with 2 and 3 parts start at 0 and 2, and
    // part 1 of the second is number 3.
    for (TileParts& tile : parts)
        tile.first = std::exchange(count, count + tile.count);
    islands.resize(static_cast<std::size_t>(count));
    std::iota(islands.begin(), islands.end(), 0);

    // Each part points to one with a lower number on the same island, and in the end to the lowest.
    const auto lowest = [this](int part) {
        // Shortens the chain on the way by pointing each visited part at the one after next, so
        // later walks take fewer steps.
        while (islands[static_cast<std::size_t>(part)] != part)
            part = islands[static_cast<std::size_t>(part)] =
                islands[static_cast<std::size_t>(islands[static_cast<std::size_t>(part)])];
        return part;
    };
    for (const TileParts& tile : parts)
        for (const auto& [part, to] : tile.exits) {
            const TileParts& other = parts[mesh->decodePolyIdTile(to)];
            const int one = lowest(tile.first + part);
            const int next = lowest(other.first + other.partOf[mesh->decodePolyIdPoly(to)]);
            // Joins two islands at their lowest parts: with 4 and 1, part 4 now points to 1. Equal
            // ones simply point to themselves.
            islands[static_cast<std::size_t>(std::max(one, next))] = std::min(one, next);
        }
    // Afterwards each part names its island directly, so `IslandOf` needs one look and writes
    // nothing, which lets several threads ask.
    for (int part = 0; part < count; ++part)
        islands[static_cast<std::size_t>(part)] = lowest(part);
}

// Nothing is checked here: the polygon must be valid in the present version, since its number is
// used as an index.
int WalkMesh::IslandOf(std::uint32_t polygon) const {
    const TileParts& tile = parts[mesh->decodePolyIdTile(polygon)];
    return islands[static_cast<std::size_t>(tile.first + tile.partOf[mesh->decodePolyIdPoly(polygon)])];
}

MeshPoint WalkMesh::Nearest(Vector3 point, Vector3 reach, int worker) const {
    // The library looks at each tile that might lie there.
    constexpr float Longest = 1000;
    reach = {std::min(reach.x, Longest), std::min(reach.y, Longest), std::min(reach.z, Longest)};
    MeshPoint nearest;
    Query(worker).findNearestPoly(&point.x, &reach.x, &everywhere, &nearest.polygon, &nearest.point.x);
    return nearest;
}

bool WalkMesh::IsValid(std::uint32_t polygon) const {
    return mesh->isValidPolyRef(polygon);
}

bool WalkMesh::AreConnected(std::uint32_t from, std::uint32_t to) const {
    return IslandOf(from) == IslandOf(to);
}

MeshPoint WalkMesh::NearestOnIsland(std::uint32_t of, Vector3 point, int worker) const {
    const dtNavMeshQuery& query = Query(worker);
    IslandSearch search(query, point, [&](dtPolyRef polygon) { return AreConnected(of, polygon); });
    // The box grows from 8 to 32, 128 and so on, which keeps it cheap when the island is near. The
    // polygon `of` suits as well, so a box wide enough to hold it finds something.
    for (float reach = 8; !search.found; reach *= 4) {
        const Vector3 extents = Vector3::One * reach;
        query.queryPolygons(&point.x, &extents.x, &everywhere, &search);
    }
    return search.found;
}

PathStatus WalkMesh::FindWay(const MeshPoint& from, MeshPoint& to, std::vector<std::uint32_t>& way,
                             int worker) const {
    way.clear();
    if (!from || !to)
        return PathStatus::None;
    PathStatus status = PathStatus::Complete;
    // Known beforehand from the islands; otherwise the search would go through the whole island
    // before giving up.
    if (!AreConnected(from.polygon, to.polygon)) {
        status = PathStatus::Partial;
        to = NearestOnIsland(from.polygon, to.point, worker);
    }
    dtPolyRef polygons[LongestWay];
    int length = 0;
    Query(worker).findPath(from.polygon, to.polygon, &from.point.x, &to.point.x, &everywhere, polygons,
                           &length, LongestWay);
    way.assign(polygons, polygons + length);
    if (way.empty())
        return PathStatus::None;
    // The search ended early, for instance because the way has more than `LongestWay` polygons.
    // The goal then moves to the last polygon that was reached, so that goal and way agree.
    if (way.back() != to.polygon) {
        status = PathStatus::Partial;
        to.polygon = way.back();
        Query(worker).closestPointOnPoly(way.back(), &to.point.x, &to.point.x, nullptr);
    }
    return status;
}

std::vector<Vector3> WalkMesh::Straighten(Vector3 from, Vector3 to,
                                          std::span<const std::uint32_t> way) const {
    float points[LongestWay * 3];
    int count = 0;
    // Both ends are moved onto the first and last polygon by the library. For an empty way `count`
    // stays 0 and no corners come back.
    Query().findStraightPath(&from.x, &to.x, way.data(), static_cast<int>(way.size()), points, nullptr,
                             nullptr, &count, LongestWay);
    std::vector<Vector3> corners;
    for (int i = 0; i < count; ++i)
        corners.push_back({points[i * 3], points[i * 3 + 1], points[i * 3 + 2]});
    return corners;
}
