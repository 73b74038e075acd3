/*
 * Shows a ball around the eyes whose cover grows with the speed of the watched object. In a late
 * frame MeasureMotion turns the movement since its last call into 0 to 1, the strength follows at
 * limited rates, and Build makes the mesh anew from it.
 */
#include "engine/scenery/Vignette.h"

#include <algorithm>
#include <array>

#include "engine/maths/Numbers.h"
#include "engine/objects/SceneObject.h"

namespace {

/// Degrees from the middle of the view: beyond what any eye sees, and what stays clear at the very least.
constexpr float WidestOpening = 70, NarrowestOpening = 20;
constexpr float SecondsToClose = 0.15f, SecondsToOpen = 0.4f;
constexpr std::uint32_t RimCorners = 48;

}  // namespace

void Vignette::Describe(ClassOf<Vignette>& it) {
    it.Field("narrows", &Vignette::narrows);
    it.Field("watched", &Vignette::watched);
    it.Field("coverage", &Vignette::coverage);
    it.Field("feather", &Vignette::feather);
    it.Field("fullSpeed", &Vignette::fullSpeed);
    it.Field("fullTurnSpeed", &Vignette::fullTurnSpeed);
    it.Field("darkness", &Vignette::darkness);
}

void Vignette::OnFirstFrame() {
    ball = object.Get<BuiltMesh>() ? object.Get<BuiltMesh>() : object.Add<BuiltMesh>();
    // Called just to store where the watched object is; otherwise the first frame would take its
    // distance from the origin for speed.
    MeasureMotion();
}

void Vignette::OnLateFrame() {
    const float motion = MeasureMotion();
    // Motion is only the goal: in a frame of 0.015 s the strength can rise by 0.1 and fall by
    // 0.0375. As motion lies within 0 and 1, so does the strength.
    strength = std::clamp(narrows ? motion : 0, strength - FrameTime() / SecondsToOpen,
                          strength + FrameTime() / SecondsToClose);
    ball->SetEnabled(strength > 0 || darkness > 0);
    if (ball->IsEnabled())
        Build(ball->Edit());
}

float Vignette::MeasureMotion() {
    if (!watched)
        return 0;
    const Transform& now = watched->transform;
    const float way =
        Distance(std::exchange(lastPosition, now.Position()), now.Position()) / now.WorldScale().x;
    const Quaternion before = std::exchange(lastRotation, now.Rotation());
    const float turn = before == lastRotation ? 0 : Angle(before, lastRotation);
    // With the default speeds, 2 metres and 45 degrees a second add up to 1. A frame of no length
    // would divide by zero.
    return FrameTime() > 0 ? Clamp01((way / fullSpeed + turn / fullTurnSpeed) / FrameTime()) : 0;
}

void Vignette::Build(Mesh& mesh) const {
    const float clear = Blend(WidestOpening, NarrowestOpening, coverage * strength);
    // The soft edge ends at 70 + 50 = 120 degrees at most, below the fixed ring at 135, so the
    // rings stay in order.
    const float soft = Blend(6, 50, feather);
    // Each ring's degrees from the middle, and its cover.
    const std::array<Vector2, 6> rings{
        {{0, 0}, {clear, 0}, {clear + soft / 3, 0.6f}, {clear + soft, 1}, {135, 1}, {180, 1}}};
    mesh = {};
    for (const Vector2 ring : rings)
        for (std::uint32_t i = 0; i < RimCorners; ++i) {
            const Quaternion around = Quaternion::AngleAxis(360.0f * i / RimCorners, Vector3::Forward);
            mesh.positions.push_back(around * Quaternion::Euler(0, ring.x, 0).Forward() * 2);
            mesh.colours.push_back({1, 1, 1, std::max(ring.y, darkness)});
        }
    for (std::uint32_t at = 0; at + RimCorners < mesh.positions.size(); ++at) {
        // Wraps within the ring: after corner 95 comes 48.
        const std::uint32_t next = at - at % RimCorners + (at + 1) % RimCorners;
        mesh.corners.insert(mesh.corners.end(),
                            {at, next, at + RimCorners, next, next + RimCorners, at + RimCorners});
    }
}
