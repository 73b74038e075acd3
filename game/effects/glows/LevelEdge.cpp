#include "game/effects/glows/LevelEdge.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/models/Mesh.h"
#include "engine/objects/Find.h"
#include "engine/scenery/BuiltMesh.h"
#include "game/player/ZelvorPlayerController.h"

namespace {

/// Neighbouring corners of a hexagon: right of and above its middle, as shares of a line. The lines between
/// them are half of it; the other half belongs to its neighbours.
constexpr float HalfWidth = 0.8660254f;
constexpr Vector2 HalfHexagon[] = {{HalfWidth, 0.5f}, {0, 1}, {-HalfWidth, 0.5f}, {-HalfWidth, -0.5f}};

}  // namespace

void LevelEdge::Describe(ClassOf<LevelEdge>& it) {
    it.Field("reach", &LevelEdge::reach);
    it.Field("line", &LevelEdge::line);
}

void LevelEdge::OnFirstFrame() {
    if (const Ref<SceneObject> border = FindByName("Border"))
        walls = border->GetAll<Collider>();
}

void LevelEdge::OnLateFrame() {
    const Ref<ZelvorPlayerController> player = ZelvorPlayerController::instance;
    if (!player || walls.empty())
        return;
    const Vector3 eye = player->centerEyeAnchor->transform.Position();
    BuiltMesh& lattice = *object.Get<BuiltMesh>();
    std::vector<Vector3> near;
    for (const Ref<Collider>& wall : walls)
        if (const Vector3 point = wall->WorldBounds().Nearest(eye); Distance(point, eye) < reach)
            near.push_back(point);
    if (near.empty() && lattice.Get().corners.empty())
        return;
    Mesh& mesh = lattice.Edit() = {};
    for (const Vector3 point : near)
        Draw(mesh, point, eye);
}

void LevelEdge::Draw(Mesh& mesh, Vector3 nearest, Vector3 eye) const {
    // Whoever leans against the wall still sees more than one line.
    constexpr float Thinness = 0.002f, Beyond = 0.6f;
    const Vector3 outward = (nearest - eye).Flat().Normalized();
    const Vector3 right = Cross(Vector3::Up, outward);
    // The lattice is fixed to the world, so that it stands still while one walks along it.
    const Vector3 plane = outward * (Dot(nearest, outward) + Beyond);
    const float across = Dot(nearest, right), width = 2 * HalfWidth * line, height = 1.5f * line;

    const auto add = [&](Vector2 from, Vector2 to) {
        const Vector2 aside = Vector2{from.y - to.y, to.x - from.x} / line;
        const auto first = std::uint32_t(mesh.positions.size());
        for (const auto& [place, side] : {std::pair{from, -1}, {from, 1}, {to, 1}, {to, -1}}) {
            const Vector3 point = plane + right * place.x + Vector3::Up * place.y;
            const float distance = Distance(point, eye), nearness = std::max(1 - distance / reach, 0.0f);
            // As thin from near as from afar.
            const Vector2 rim = aside * (float(side) * distance * Thinness);
            mesh.positions.push_back(point + right * rim.x + Vector3::Up * rim.y);
            mesh.colours.push_back({1, 1, 1, nearness});
        }
        for (const std::uint32_t corner : {0, 1, 2, 0, 2, 3})
            mesh.corners.push_back(first + corner);
    };
    const int rows = int(std::ceil(reach / height)), columns = int(std::ceil(reach / width));
    const int middleRow = int(std::round(eye.y / height)), middleColumn = int(std::round(across / width));
    for (int row = middleRow - rows; row <= middleRow + rows; ++row)
        for (int column = middleColumn - columns; column <= middleColumn + columns; ++column) {
            const Vector2 middle{(float(column) + (row % 2 ? 0.5f : 0)) * width, float(row) * height};
            const Vector3 place = plane + right * middle.x + Vector3::Up * middle.y;
            if (Distance(place, eye) < reach)
                for (int corner = 0; corner < 3; ++corner)
                    add(middle + HalfHexagon[corner] * line, middle + HalfHexagon[corner + 1] * line);
        }
}
