#pragma once

#include <future>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/PerGame.h"
#include "engine/System.h"
#include "engine/paths/Crowd.h"
#include "engine/paths/Path.h"
#include "engine/paths/WalkMesh.h"
#include "engine/paths/Workers.h"

class Agent;
class Obstacle;
class WalkArea;

/// The ground of an area, and a mesh of it alone with what blocked it when that was begun.
struct MeasuredGround {
    std::shared_ptr<const WalkGround> ground;
    std::unique_ptr<WalkMesh> mesh;
    std::unique_ptr<const std::vector<Blocker>> blockers;
};

/// A place where the ground ends. The normal points back to where one can walk.
struct GroundEdge {
    Vector3 point;
    Vector3 normal;
    float distance = 0;
};

/// Finds ways on the ground that the game's `WalkArea`s have baked, and steers its agents.
///
/// The answers are those of this moment. Points need not lie on the ground: the nearest one that does is
/// taken, if there is one in `WalkMesh::Reach`. The kind is that of the agents who are to walk there.
class Paths : public System {
public:
    static PerGame<Paths> instance;

    /// Ground that an obstacle has changed, or that a file has brought, comes in a fixed frame, so that every
    /// run is the same. Off, it comes when it is ready, and no frame waits for it unless somebody asks for a
    /// way.
    bool waitsForTiles = true;

    /// Where there is no way to the goal, the path leads to the nearest point that can be reached.
    Path Find(Vector3 from, Vector3 to, const std::string& kind = "");
    /// Whether `Find` would give a complete path, at a fraction of its price.
    bool CanReach(Vector3 from, Vector3 to, const std::string& kind = "");
    std::optional<Vector3> NearestPoint(Vector3 point, float within, const std::string& kind = "");
    std::optional<GroundEdge> NearestEdge(Vector3 point, float within, const std::string& kind = "");
    /// What ends a straight walk from one point to another; none when nothing does.
    std::optional<GroundEdge> Ray(Vector3 from, Vector3 to, const std::string& kind = "");
    /// The whole mesh, to be shown.
    WalkTriangles Shape(const std::string& kind = "");

    // For the components of this folder.

    /// Null until there was an area for this kind.
    WalkMesh* Mesh(const std::string& kind);
    void Add(Agent& agent) { agents.push_back(&agent); }
    void Remove(Agent& agent) { std::erase(agents, &agent); }
    /// Either may be none. Throws, and changes nothing, when there is ground of the same kind for others than
    /// these.
    void Replace(const std::shared_ptr<const WalkGround>& old, const std::shared_ptr<const WalkGround>& next);
    void Add(MeasuredGround measured);
    /// The area's ground is being measured beside the game, and is given to it before anybody walks there.
    void Expect(WalkArea& area, std::future<MeasuredGround> ground);
    void Forget(const WalkArea& area);
    /// Who asks for ground or ways of this kind now has to wait.
    bool IsExpecting(const std::string& kind) const;
    /// Brings in what is expected for this kind. It waits for that.
    void Settle(const std::string& kind);
    const std::vector<Blocker>& Blockers() const { return blockers; }
    void Block(const Obstacle& obstacle, const Blocker& blocker);
    void Unblock(const Obstacle& obstacle);

    Workers workers;

private:
    struct Expected {
        WalkArea* area;
        std::future<MeasuredGround> ground;
        /// What has begun or ceased to block the way since.
        std::vector<WalkBox> touched;
    };

    void Animate() override;
    WalkMesh& Install(std::unique_ptr<WalkMesh> mesh);
    void Touch(const WalkBox& box);

    std::map<std::string, std::unique_ptr<WalkMesh>, std::less<>> meshes;
    /// Each has the blocker of the same number.
    std::vector<const Obstacle*> obstacles;
    std::vector<Blocker> blockers;
    std::vector<Agent*> agents;
    Crowd crowd{workers};
    std::vector<Expected> expected;
};
