/*
 * Builds simple bodies out of bent grids. `SolidMesh` picks the sheets for a body, `AddSquare`,
 * `AddSphere` and `AddCylinder` describe each as a function of two numbers, and `AddSheet` turns
 * that function into points and triangles. The sheets append to one mesh, so the part that covers
 * them all is added last.
 */
#include "engine/look/SolidMesh.h"

#include <cmath>

#include "engine/maths/Numbers.h"

namespace {

constexpr int Around = 48;

/// A grid over a surface that is given by a function of (0..1, 0..1). Seen from outside, the first number
/// grows to the left and the second upwards.
template <class Sheet>
void AddSheet(Mesh& mesh, int columns, int rows, Sheet sheet) {
    // The corners count from here, which lets several sheets share one mesh.
    const auto start = std::uint32_t(mesh.positions.size());
    for (int y = 0; y <= rows; y++) {
        // One point more than columns: the seam of a round body has its points twice, so that the
        // texture can end at one edge and start at the other.
        for (int x = 0; x <= columns; x++) {
            const float u = float(x) / columns, v = float(y) / rows;
            const auto [position, normal] = sheet(u, v);
            mesh.positions.push_back(position);
            mesh.normals.push_back(normal);
            mesh.texturePlaces.push_back({1 - u, v});
        }
    }
    for (int y = 0; y < rows; y++) {
        for (int x = 0; x < columns; x++) {
            // With one column and one row the points are 0 to 3 and the triangles 0, 1, 3 and 0,
            // 3, 2. `ExpectFacesOutward` in the test checks this order of turning.
            const std::uint32_t a = start + y * (columns + 1) + x, b = a + 1, c = a + columns + 1, d = c + 1;
            mesh.corners.insert(mesh.corners.end(), {a, b, d, a, d, c});
        }
    }
}

struct Point {
    Vector3 position;
    Vector3 normal;
};

// `normal` and `right` must have length 1 and be at right angles, or the square is skewed. A
// reversed normal reverses `up` too, which keeps the triangles facing outward.
void AddSquare(Mesh& mesh, Vector3 normal, Vector3 right, float height) {
    const Vector3 up = Cross(normal, right);
    AddSheet(mesh, 1, 1, [&](float u, float v) {
        return Point{normal * height + right * (u - 0.5f) + up * (v - 0.5f), normal};
    });
}

void AddSphere(Mesh& mesh) {
    // Height spans half a turn, so half as many rows give the same 7.5 degrees a step. At the
    // poles a whole row of points falls together, and some triangles have no area.
    AddSheet(mesh, Around, Around / 2, [](float u, float v) {
        const float turn = u * 2 * Pi, rise = (v - 0.5f) * Pi;
        const Vector3 normal{std::cos(rise) * std::sin(turn), std::sin(rise),
                             std::cos(rise) * std::cos(turn)};
        return Point{normal * 0.5f, normal};
    });
}

void AddCylinder(Mesh& mesh) {
    const auto onRim = [](float u) { return Vector3{std::sin(u * 2 * Pi), 0, std::cos(u * 2 * Pi)}; };
    AddSheet(mesh, Around, 1, [&](float u, float v) {
        return Point{onRim(u) * 0.5f + Vector3::Up * (v - 0.5f), onRim(u)};
    });
    for (const float side : {-0.5f, 0.5f}) {
        AddSheet(mesh, Around, 1, [&](float u, float v) {
            // The upper lid runs from rim to centre and the lower one from centre to rim. This
            // turns the triangles round, so that both face out.
            const float radius = side > 0 ? 0.5f - v * 0.5f : v * 0.5f;
            return Point{onRim(u) * radius + Vector3::Up * side, Vector3::Up * (side * 2)};
        });
    }
}

}  // namespace

Mesh SolidMesh(Solid solid) {
    Mesh mesh;
    switch (solid) {
        case Solid::Box:
            for (const float side : {-1.0f, 1.0f}) {
                AddSquare(mesh, Vector3::Right * side, Vector3::Forward, 0.5f);
                AddSquare(mesh, Vector3::Up * side, Vector3::Right, 0.5f);
                AddSquare(mesh, Vector3::Forward * side, Vector3::Right, 0.5f);
            }
            break;
        case Solid::Sphere:
            AddSphere(mesh);
            break;
        case Solid::Cylinder:
            AddCylinder(mesh);
            break;
        case Solid::Plane:
            AddSquare(mesh, Vector3::Up, Vector3::Right, 0);
            break;
        case Solid::Card:
            // With both vectors negated, their cross product, and so the picture's upward
            // direction, is the same as for `Forward` and `Right`.
            AddSquare(mesh, -Vector3::Forward, -Vector3::Right, 0);
            break;
    }
    mesh.paints.push_back({});
    mesh.parts.push_back({0, 0, std::uint32_t(mesh.corners.size())});
    return mesh;
}
