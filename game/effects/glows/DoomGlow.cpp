/*
 * Turns one glow into 16 coloured corners and the triangles between them, reckoned anew for the
 * eye that is passed in. A glow with no manager above it puts itself into the shared strays on its
 * first frame; a manager then calls UpdateMeshVR and hands over the mesh. Several glows share that
 * mesh, so each one only appends.
 */
#include "game/effects/glows/DoomGlow.h"

#include <algorithm>
#include <cmath>

#include "engine/maths/Numbers.h"
#include "game/effects/glows/DoomGlowManager.h"

namespace {

// After the square's four corners come three for each: toward the one before, the next, and between.
constexpr std::uint32_t GlowQuad[] = {0, 1, 2, 0, 2, 3};
// The first eight triangles are the strips along the edges, the last eight fill the gaps at the
// corners. Edge 0 to 1 uses rim points 5 and 7; the gap at corner 0 uses 4, 6 and 5.
constexpr std::uint32_t GlowFringe[] = {0,  5, 7, 0,  7, 1,  1,  8, 10, 1,  10, 2,  2,  11, 13, 2,
                                        13, 3, 3, 14, 4, 3,  4,  0, 0,  4,  6,  0,  6,  5,  1,  7,
                                        9,  1, 9, 8,  2, 10, 12, 2, 12, 11, 3,  13, 15, 3,  15, 14};

}  // namespace

void DoomGlow::Describe(ClassOf<DoomGlow>& it) {
    it.Field("quadSize", &DoomGlow::quadSize);
    it.Field("quadColor", &DoomGlow::quadColor);
    it.Field("edgeColor", &DoomGlow::edgeColor);
    it.Field("pushDistance", &DoomGlow::pushDistance);
    it.Field("showQuad", &DoomGlow::showQuad);
}

void DoomGlow::OnFirstFrame() {
    if (!object.GetAbove<DoomGlowManager>())
        strays->push_back(*this);
}

void DoomGlow::UpdateMeshVR(Mesh& mesh, const Matrix& toMesh, Vector3 eye) const {
    const Matrix& place = transform.World();
    const float half = quadSize / 2;
    const Vector3 corners[] = {place.Point({-half, -half, 0}), place.Point({half, -half, 0}),
                               place.Point({half, half, 0}), place.Point({-half, half, 0})};
    // Positive while the eye is on the side the forward axis points to. The cross products below
    // turn inward on that side and outward on the other, so the sign of push must follow it.
    const float facing = Dot((place.origin - eye).Normalized(), -place.forward.Normalized());
    const float push = facing < 0 ? pushDistance : -pushDistance;
    const auto across = [&](int from, int to) {
        return Cross(corners[from % 4] - eye, corners[to % 4] - eye).Normalized();
    };

    // Taken before anything is appended, since the index tables count from this glow's own first
    // corner.
    const auto first = std::uint32_t(mesh.positions.size());
    for (const Vector3 corner : corners)
        mesh.positions.push_back(toMesh.Point(corner));
    for (int at = 0; at < 4; ++at) {
        const Vector3 before = across(at, at + 3), next = across(at + 1, at);
        for (const Vector3 way : {before, next, (before + next).Normalized()})
            mesh.positions.push_back(toMesh.Point(corners[at] + way * push));
    }
    // The alpha factor is 0 at a facing of 0.001 and 1 at 0.1, which is about six degrees off the
    // square's plane.
    mesh.colours.insert(mesh.colours.end(), 4,
                        quadColor * Colour{1, 1, 1, InverseBlend(0.001f, 0.1f, std::abs(facing))});
    // Four and twelve colours match the 16 positions in order; the rim's alpha is forced to 0.
    mesh.colours.insert(mesh.colours.end(), 12, edgeColor * Colour{1, 1, 1, 0});
    const auto add = [&](std::uint32_t corner) { mesh.corners.push_back(first + corner); };
    if (showQuad)
        std::ranges::for_each(GlowQuad, add);
    std::ranges::for_each(GlowFringe, add);
}
