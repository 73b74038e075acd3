/*
 * Measures three things on one walkable map: frames with travelling agents, searches for ways, and
 * the baking of the mesh. The first two have a twin that calls Detour directly with the same
 * travellers or questions. Each pair reports a count, of walkers or of complete ways, which shows
 * whether both sides did comparable work.
 */
#include <benchmark/benchmark.h>
#include <recastnavigation/DetourCommon.h>
#include <recastnavigation/DetourCrowd.h>

#include "bench/Battlefield.h"
#include "bench/EmptyGame.h"
#include "engine/objects/Find.h"
#include "engine/paths/Agent.h"
#include "engine/paths/Paths.h"
#include "engine/paths/WalkArea.h"

// Units that find their way across a map of 200 m, each next to the bare library on the same mesh.

namespace {

struct Map : EmptyGame {
    Map() { game.Do(AddWalkingGround); }
    const WalkMesh& Mesh() const { return *Paths::instance->Mesh(""); }
};

void Agents(benchmark::State& state) {
    Map map;
    map.game.Do(AddTravellers);
    // These frames let the travellers get under way, so that their start isn't measured.
    for (int i = 0; i < FramesBefore; ++i)
        map.game.Step(FrameTime);
    for (auto _ : state)
        map.game.Step(FrameTime);
    map.game.Do([&] {
        for (const Ref<Agent>& agent : FindAll<Agent>())
            state.counters["walking"] += agent->Velocity().Length() > 1;
    });
}

void BareCrowd(benchmark::State& state) {
    Map map;
    dtCrowd crowd;
    map.game.Do([&] {
        // Detour's init takes a mesh that isn't const. The crowd only borrows it, so the map is
        // declared first and outlives the crowd.
        crowd.init(AgentCount, 0.5f, const_cast<dtNavMesh*>(&map.Mesh().Tiles()));
        ForTravellers([&](Vector3 from, Vector3 to) {
            dtCrowdAgentParams params{};
            params.radius = 0.5f;
            params.height = 2;
            params.maxAcceleration = 8;
            params.maxSpeed = 8;
            params.collisionQueryRange = 5;
            params.pathOptimizationRange = 15;
            params.updateFlags = DT_CROWD_OBSTACLE_AVOIDANCE | DT_CROWD_OPTIMIZE_VIS | DT_CROWD_OPTIMIZE_TOPO;
            const MeshPoint goal = map.Mesh().Nearest(to, WalkMesh::Reach);
            // The index from addAgent is what requestMoveTarget needs. Detour reads three floats
            // from the address of x, so y and z must follow it directly.
            crowd.requestMoveTarget(crowd.addAgent(&from.x, &params), goal.polygon, &goal.point.x);
        });
        // The zeroed parameters above give each agent avoidance set 0, so changing this one set
        // reaches them all.
        dtObstacleAvoidanceParams caution = *crowd.getObstacleAvoidanceParams(0);
        caution.adaptiveDepth = 3;
        crowd.setObstacleAvoidanceParams(0, &caution);
    });
    for (int i = 0; i < FramesBefore; ++i)
        crowd.update(FrameTime, nullptr);
    for (auto _ : state)
        crowd.update(FrameTime, nullptr);
    for (int i = 0; i < AgentCount; ++i)
        state.counters["walking"] += dtVlen(crowd.getAgent(i)->vel) > 1;
}

void Queries(benchmark::State& state) {
    Map map;
    const std::vector<WayQuestion> questions = Questions();
    map.game.Do([&] {
        std::size_t complete = 0;
        for (auto _ : state) {
            // Begun anew in each pass, so that the counter tells of one pass and doesn't grow with
            // the iterations.
            complete = 0;
            for (const WayQuestion& question : questions)
                complete += Paths::instance->Find(question.from, question.to).status == PathStatus::Complete;
        }
        state.counters["complete"] = static_cast<double>(complete);
    });
}

void BareQueries(benchmark::State& state) {
    Map map;
    const std::vector<WayQuestion> questions = Questions();
    map.game.Do([&] {
        dtNavMeshQuery query;
        query.init(&map.Mesh().Tiles(), 8192);
        const dtQueryFilter filter;
        std::size_t complete = 0;
        for (auto _ : state) {
            complete = 0;
            for (const WayQuestion& question : questions) {
                dtPolyRef from = 0, to = 0, way[1024];
                Vector3 start, end, corners[1024];
                int count = 0;
                query.findNearestPoly(&question.from.x, &WalkMesh::Reach.x, &filter, &from, &start.x);
                query.findNearestPoly(&question.to.x, &WalkMesh::Reach.x, &filter, &to, &end.x);
                query.findPath(from, to, &start.x, &end.x, &filter, way, &count, 1024);
                // A search that can't reach its goal still returns a way to the nearest polygon it
                // found, so the last polygon has to be the goal itself. This comes before the next
                // call, which overwrites count with the number of corners, and count > 0 keeps
                // way[-1] from being read.
                complete += count > 0 && way[count - 1] == to;
                query.findStraightPath(&start.x, &end.x, way, count, &corners[0].x, nullptr, nullptr, &count,
                                       1024);
                benchmark::DoNotOptimize(corners);
            }
        }
        state.counters["complete"] = static_cast<double>(complete);
    });
}

void Bake(benchmark::State& state) {
    Map map;
    map.game.Do([&] {
        const Ref<WalkArea> area = FindFirst<WalkArea>();
        for (auto _ : state)
            area->Bake();
    });
}

// Real time also covers waiting for work on other threads. Both crowds run 500 frames, so they are
// compared over the same stretch of the journey.
BENCHMARK(Agents)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(500);
BENCHMARK(BareCrowd)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(500);
BENCHMARK(Queries)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(BareQueries)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(Bake)->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace
