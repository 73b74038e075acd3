/*
 * Checks for every solid that its triangles turn the same way as its normals and that it reaches
 * half a metre from the origin along each axis in which it is not flat.
 */
#include "engine/look/SolidMesh.h"

#include <gtest/gtest.h>

namespace {

void ExpectFacesOutward(const Mesh& mesh) {
    for (std::size_t i = 0; i < mesh.corners.size(); i += 3) {
        const std::uint32_t a = mesh.corners[i], b = mesh.corners[i + 1], c = mesh.corners[i + 2];
        const Vector3 out =
            Cross(mesh.positions[b] - mesh.positions[a], mesh.positions[c] - mesh.positions[a]);
        // Not strictly above 0: the triangles at a sphere's poles and a cylinder's lid centres
        // have no area, and rounding may take them slightly below.
        ASSERT_GE(Dot(out, mesh.normals[a] + mesh.normals[b] + mesh.normals[c]), -1e-6f)
            << "triangle " << i / 3;
    }
}

TEST(Solids, FaceOutwardAndAreOneMetreLarge) {
    for (const Solid solid : {Solid::Box, Solid::Sphere, Solid::Cylinder, Solid::Plane, Solid::Card}) {
        const Mesh mesh = SolidMesh(solid);
        ExpectFacesOutward(mesh);
        Vector3 largest;
        for (const Vector3 place : mesh.positions)
            largest = {std::max(largest.x, place.x), std::max(largest.y, place.y),
                       std::max(largest.z, place.z)};
        EXPECT_TRUE(
            IsNear(largest, {0.5f, solid == Solid::Plane ? 0 : 0.5f, solid == Solid::Card ? 0 : 0.5f}))
            << int(solid);
    }
}

}  // namespace
