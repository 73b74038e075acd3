#pragma once

#include <algorithm>
#include <future>
#include <memory>
#include <set>
#include <span>
#include <vector>

#include "engine/paths/Path.h"
#include "engine/paths/WalkGround.h"

class Workers;
class dtNavMesh;
class dtNavMeshQuery;
class dtQueryFilter;

/// A point on a mesh, and the polygon that holds it; 0 where there is none.
struct MeshPoint {
    std::uint32_t polygon = 0;
    Vector3 point;

    explicit operator bool() const { return polygon != 0; }
};

/// All ground for one kind of agents, on which ways are found. Several grounds may lie beside and upon each
/// other; ways lead from one to the next. Points in `Blocker`s are no part of it.
class WalkMesh {
public:
    /// Polygons that a way may lead through.
    static constexpr int LongestWay = 2048;
    /// How far from a point the ground may be that is taken for it: wide enough to walk to the foot of a
    /// building, or below what flies.
    static constexpr Vector3 Reach{4, 10, 4};
    /// For the library, which could also leave some ground out.
    static const dtQueryFilter everywhere;

    /// The blockers are those of the whole game, which change only together with `Touch`.
    WalkMesh(const WalkKind& kind, const std::vector<Blocker>& blockers, Workers& workers);
    /// Takes the place of another mesh, or of none, and heeds these blockers from now on.
    void Succeed(const WalkMesh* other, const std::vector<Blocker>& those);
    ~WalkMesh();

    const WalkKind& Kind() const { return kind; }
    /// Whether this is all that it is made of, if of anything.
    bool HasOnly(const std::shared_ptr<const WalkGround>& ground) const {
        return std::ranges::all_of(grounds, [&](const auto& one) { return one == ground; });
    }
    /// Grows whenever something changes; until then polygons keep their numbers.
    unsigned Version() const { return version; }

    /// Either may be none.
    void Replace(const std::shared_ptr<const WalkGround>& old, std::shared_ptr<const WalkGround> next);
    /// Something in this box has begun or ceased to block the way. The tiles there are made anew beside the
    /// following frames.
    void Touch(const WalkBox& box);
    /// Once a frame: brings in what is ready, and begins the next. Where it may wait, it always brings in
    /// what the last frame has begun, so that every run is the same.
    void Update(bool mayWait);

    // What follows may run on several threads at once, each with its own number.

    /// The nearest point within a box around this one.
    MeshPoint Nearest(Vector3 point, Vector3 reach, int worker = 0) const;
    bool IsValid(std::uint32_t polygon) const;
    bool AreConnected(std::uint32_t from, std::uint32_t to) const;
    /// Fills in the polygons of the shortest way. Where none leads to the goal, the goal moves to the nearest
    /// point that can be reached.
    PathStatus FindWay(const MeshPoint& from, MeshPoint& to, std::vector<std::uint32_t>& way,
                       int worker = 0) const;
    /// The corners of the shortest line through these polygons, with its ends.
    std::vector<Vector3> Straighten(Vector3 from, Vector3 to, std::span<const std::uint32_t> way) const;
    /// The library's own query, for walking along the mesh.
    dtNavMeshQuery& Query(int worker = 0) const { return *queries[static_cast<std::size_t>(worker)]; }

    const dtNavMesh& Tiles() const { return *mesh; }

private:
    struct Baked {
        TilePlace place;
        TileShape shape;
    };
    /// What a tile is made from, kept alive until it is done.
    struct Order {
        TilePlace place;
        std::vector<std::shared_ptr<const WalkGround>> grounds;
        std::vector<Blocker> blockers;

        TileShape Bake(const WalkKind& kind) const;
    };

    Order OrderFor(TilePlace place) const;
    void Renew(const std::vector<TilePlace>& places);
    void FinishBatch();
    void SetTile(TilePlace place, const TileShape& shape);
    void AddTile(TilePlace place, const TileShape& shape);
    void Changed();
    void FindParts(int tile);
    void NumberIslands();
    /// The same for two polygons when there is a way between them.
    int IslandOf(std::uint32_t polygon) const;
    MeshPoint NearestOnIsland(std::uint32_t of, Vector3 point, int worker) const;

    const WalkKind kind;
    const TileGrid grid;
    const std::vector<Blocker>* blockers;
    Workers& workers;

    std::unique_ptr<dtNavMesh> mesh;
    std::vector<std::unique_ptr<dtNavMeshQuery>> queries;
    /// Polygons that one search can look at.
    unsigned searchRoom = 0;
    std::vector<std::shared_ptr<const WalkGround>> grounds;
    unsigned version = 0;
    bool leavesGroundOut = false;

    std::set<TilePlace> outdated;
    std::future<std::vector<Baked>> batch;

    /// A tile falls into parts with no way between them inside it. Parts of several tiles make up an island.
    struct TileParts {
        struct Exit {
            int part;
            std::uint32_t to;
        };
        /// Of each polygon.
        std::vector<int> partOf;
        int count = 0;
        std::vector<Exit> exits;
        /// In `islands`.
        int first = 0;
    };
    std::vector<TileParts> parts;
    /// Those whose parts or exits have changed.
    std::set<int> changedTiles;
    /// Of each part.
    std::vector<int> islands;
};
