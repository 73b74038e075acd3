/*
 * Moves an object along a curve through the waypoints: `reached` trails `pathPosition`, and
 * `PointAt` turns it into a place.
 */
#include "game/effects/cameras/DollyCamera.h"

#include <algorithm>

#include "engine/maths/Numbers.h"

void DollyCamera::Describe(ClassOf<DollyCamera>& it) {
    it.Field("path", &DollyCamera::path);
    it.Field("pathPosition", &DollyCamera::pathPosition);
    it.Field("damping", &DollyCamera::damping);
    it.Field("lookAt", &DollyCamera::lookAt);
    it.Field("lookAbove", &DollyCamera::lookAbove);
}

// A Catmull-Rom curve, which passes through each waypoint. Position 1.5 gives `from` 1 and `t`
// 0.5. At the ends the missing neighbour is replaced by the end point itself, and the path needs
// at least one child.
Vector3 DollyCamera::PointAt(float position) const {
    const int last = int(path->ChildCount()) - 1;
    const auto waypoint = [&](int number) {
        return path->Child(std::clamp(number, 0, last))->transform.Position();
    };
    const float along = std::clamp(position, 0.0f, float(last));
    const int from = Truncate(along);
    const float t = along - float(from);
    const Vector3 a = waypoint(from - 1), b = waypoint(from), c = waypoint(from + 1), d = waypoint(from + 2);
    return b + ((c - a) + ((a * 2 - b * 5 + c * 4 - d) + ((b - c) * 3 + d - a) * t) * t) * (t / 2);
}

void DollyCamera::OnLateFrame() {
    // The 3 leaves about 5% of the way (e^-3) after `damping` seconds.
    reached = Blend(reached, pathPosition, 3 * FrameTime() / damping);
    transform.SetPosition(PointAt(reached));
    if (lookAt)
        transform.LookAt(lookAt->transform.Position() + Vector3::Up * lookAbove);
}
