/*
 * Traces an arc piece by piece, casting a ray along each, until something is struck or a limit is
 * reached. `hit` stays empty if nothing was struck, and the last point is then simply where the
 * tracing stopped.
 */
#include "game/player/movement/ArcPath.h"

namespace {

constexpr int MostArcSteps = 500;

}  // namespace

ArcPath ArcPath::Bent(Vector3 start, Quaternion rotation, float step, float drop, LayerMask layers) {
    ArcPath path{{start}, {}};
    // The slight forward part keeps a heading, which a look straight down would lack.
    const Quaternion down = Quaternion::Look(rotation.Forward().Flat() * 0.01f - Vector3::Up);
    for (int i = 0; i < MostArcSteps; ++i) {
        rotation = TurnToward(rotation, down, 1);
        const bool drops = IsNear(rotation, down);
        // Once the arc points down, one long last piece looks for ground, and tracing ends whether
        // it finds any or not.
        if (!path.Extend(rotation.Forward() * (drops ? drop : step), layers) || drops)
            break;
    }
    return path;
}

ArcPath ArcPath::Thrown(Vector3 start, Vector3 velocity, float gravity, float step, float longest,
                        LayerMask layers) {
    ArcPath path{{start}, {}};
    float length = 0;
    for (int i = 0; i < MostArcSteps && length <= longest; ++i) {
        velocity.y -= gravity * step;
        length += velocity.Length() * step;
        if (!path.Extend(velocity * step, layers))
            break;
    }
    return path;
}

bool ArcPath::Extend(Vector3 way, LayerMask layers) {
    // A little further than the step, or a surface at its very end would slip between two rays.
    hit = physics->Ray(points.back(), way.Normalized(), way.Length() * 1.1f, layers);
    points.push_back(hit ? hit->point : points.back() + way);
    return !hit;
}
