/*
 * Closes a map off with box colliders and, where a bank is asked for, builds a mesh that runs
 * outward and down from the terrain's outermost points. ShapeBank collects those points from the
 * active halves in this object's space and repeats them once for each ring. It replaces the mesh
 * and can be called again, while Surround adds new walls each time.
 */
#include "game/world/terrain/MapEdge.h"

#include <algorithm>
#include <cmath>

#include "engine/physics/BoxCollider.h"
#include "engine/scenery/BuiltMesh.h"
#include "game/world/terrain/TerrainGenerator.h"

void MapEdge::Surround(const std::vector<Ref<TerrainGenerator>>& halves, Vector2 limits, bool hasBank) {
    AddWalls(limits);
    if (hasBank)
        ShapeBank(halves, limits);
}

void MapEdge::ShapeBank(const std::vector<Ref<TerrainGenerator>>& halves, Vector2 limits) {
    constexpr float Margin = 0.1f;
    std::vector<Vector3> rim;
    for (const Ref<TerrainGenerator>& half : halves)
        for (const Vector3 own : half->GetVertices())
            if (const Vector3 point = transform.PointToLocal(half->transform.PointToWorld(own));
                half->object.IsActive() &&
                (std::abs(point.x) > limits.x - Margin || std::abs(point.z) > limits.y - Margin))
                rim.push_back(point);
    // The order by angle makes neighbours in the list neighbours on the rim. The removal of
    // doubles compares only neighbours, and the strips below join them.
    std::ranges::sort(rim, {}, [](Vector3 point) { return std::atan2(point.x, point.z); });
    rim.erase(std::ranges::unique(rim, [](Vector3 a, Vector3 b) { return Distance(a, b) < Margin; }).begin(),
              rim.end());
    object.Get<BuiltMesh>()->material = halves.front()->object.Get<BuiltMesh>()->material;

    // Metres outward, and the share of the rim's height that is left there. The last ring lies below the
    // land.
    constexpr Vector2 Rings[] = {{0, 1}, {12, 0.9f}, {45, 0.25f}, {75, 0}};
    constexpr float Below = 1;
    Mesh& mesh = object.Get<BuiltMesh>()->Edit();
    mesh = {};
    // With Below at 1, a rim point 10 m high gives 10, 8.9, 1.75 and -1 m on the four rings.
    for (const Vector2 ring : Rings)
        for (const Vector3 point : rim)
            mesh.positions.push_back(point.Flat() + point.Flat().Normalized() * ring.x +
                                     Vector3::Up * ((point.y + Below) * ring.y - Below));
    const auto around = std::uint32_t(rim.size());
    for (std::uint32_t inner = 0; inner + around < mesh.positions.size(); ++inner) {
        // The next point on the same ring, where the last one returns to the first: with 4 points
        // around, 7 leads to 4.
        const std::uint32_t next = inner - inner % around + (inner + 1) % around;
        mesh.corners.insert(mesh.corners.end(),
                            {inner, inner + around, next, next, inner + around, next + around});
    }
}

void MapEdge::AddWalls(Vector2 limits) {
    constexpr float Thickness = 2, Height = 1000;
    for (const float side : {-1.0f, 1.0f}) {
        const Ref<BoxCollider> across = object.Add<BoxCollider>(), along = object.Add<BoxCollider>();
        // The thickness lies wholly outside, so the inner faces stand exactly at the limits, and
        // the extra length closes the corners.
        across->SetSize({2 * (limits.x + Thickness), Height, Thickness});
        across->SetCentre({0, 0, side * (limits.y + Thickness / 2)});
        along->SetSize({Thickness, Height, 2 * (limits.y + Thickness)});
        along->SetCentre({side * (limits.x + Thickness / 2), 0, 0});
    }
}
