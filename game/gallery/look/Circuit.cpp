/*
 * Moves the object along a closed Catmull-Rom curve. `done` is the place on the loop, counted in
 * points, and `At` turns it into a position. Each frame samples two short steps ahead, which give
 * the direction, the pace and the bend to lean into.
 */
#include "game/gallery/look/Circuit.h"

#include "engine/animation/Animator.h"
#include "engine/maths/Numbers.h"

void Circuit::Describe(ClassOf<Circuit>& it) {
    it.Field("points", &Circuit::points);
    it.Field("speed", &Circuit::speed);
    it.Field("banks", &Circuit::banks);
}

Vector3 Circuit::At(float place) const {
    const auto point = [&](int offset) {
        // The size is added so that the offset of -1 leads from the first point to the last.
        return points[(std::size_t(place) + points.size() + offset) % points.size()];
    };
    const Vector3 a = point(-1), b = point(0), c = point(1), d = point(2);
    const float t = place - std::floor(place);
    // At t = 0 this is b, and close to t = 1 it nears c, so the curve runs through every point.
    return b + ((c - a) + ((2 * a - 5 * b + 4 * c - d) + (3 * (b - c) + d - a) * t) * t) * (t / 2);
}

void Circuit::OnFrame() {
    constexpr float Ahead = 0.005f;
    if (points.size() < 3)
        return;
    const Vector3 here = At(done), way = At(done + Ahead) - here, then = At(done + 2 * Ahead) - here - way;
    // The lower bound keeps the divisions below finite where points coincide.
    const float length = std::max(way.Length(), 1e-4f);
    // Dividing by the length keeps the speed even between near and far points: if the step ahead
    // covers 0.05, a speed of 5 over 0.02 seconds adds 0.01.
    done = ::Repeat(done + Ahead * speed * FrameTime() / length, float(points.size()));

    // Angle over length is the curvature, and times the speed squared it is the sideways
    // acceleration. A pull of 9.81 gives a lean of 45 degrees, which `lean` approaches bit by bit.
    const float pull = SignedAngle(way.Flat(), then.Flat(), Vector3::Up) * ToRadians / length * speed * speed;
    lean = Blend(lean, -std::atan(pull / 9.81f) * ToDegrees * banks, 2 * FrameTime());
    transform.SetPlace(here, Quaternion::Look(way) * Quaternion::Euler(0, 0, lean));
    if (const Ref<Animator> animator = object.Get<Animator>())
        animator->Set("Speed", speed / transform.LocalScale().x);
}
