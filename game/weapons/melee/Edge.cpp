/*
 * Sweeps a thick line from where the edge was to where it is now and reports what it newly
 * touches. MoveTo keeps the last line and the things that the edge was in between calls; Forget
 * drops both, so that the next call starts without a past.
 */
#include "game/weapons/melee/Edge.h"

#include "engine/maths/Geometry.h"
#include "engine/physics/Collider.h"
#include "game/actors/ZelvorActor.h"
#include "game/weapons/carrying/HandMoves.h"
#include "game/weapons/guns/VRGunHandler.h"

namespace {

/// A tip that has come further has been teleported.
constexpr float LongestSwing = 1.5f;
/// From the eyes: a player who can't lean or stoop has to reach what bites at its feet.
constexpr float ReachAtAScreen = 2.3f, WidthAtAScreen = 0.55f;

}  // namespace

void Edge::Forget() {
    last.reset();
    inside.clear();
}

std::vector<Edge::Cut> Edge::MoveTo(Vector3 start, Vector3 end, float radius, const VRGunHandler& weapon) {
    const ShotRay wielder = weapon.Aim();
    if (weapon.IsHeldOnScreen()) {
        if (!weapon.object.Get<HandMoves>()->IsStriking()) {
            Forget();
            return {};
        }
        radius = WidthAtAScreen;
        start = wielder.origin + wielder.direction * radius;
        end = wielder.origin + wielder.direction * ReachAtAScreen;
    }
    // After Forget, or a jump of 1.5 m or more, the sweep starts and ends at the new line, so
    // nothing in between is cut.
    const Line from = last && Distance(last->end, end) < LongestSwing ? *last : Line{start, end};
    last = {start, end};

    std::vector<Cut> cuts;
    std::vector<Ref<SceneObject>> met;
    // Steps of the tip are shorter than the edge is thick: with a radius of 0.05 and a way of
    // 0.35, 3.5 becomes 3, so 4 steps of 0.0875.
    const int steps = 1 + int(Distance(from.end, end) / (2 * radius));
    for (int step = 1; step <= steps; ++step) {
        const float share = float(step) / float(steps);
        const Line line{Blend(from.start, start, share), Blend(from.end, end, share)};
        for (const Ref<Collider>& collider :
             physics->InCapsule(line.start, line.end, radius, wielder.layers)) {
            const Ref<ZelvorActor> actor = ZelvorActor::Of(collider->object);
            const Ref<SceneObject> whole = actor ? actor->object : collider->Owner();
            if (!wielder.IsStoppedBy(*collider) || std::ranges::count(met, whole) > 0)
                continue;
            // Noted even if the edge was already in it, or it would count as new in the next
            // frame.
            met.push_back(whole);
            if (std::ranges::count(inside, whole) == 0)
                cuts.push_back({collider, actor ? NearestOnSegment(line.start, line.end,
                                                                   actor->GetPreferredTargetPoint())
                                                : line.end});
        }
    }
    inside = std::move(met);
    return cuts;
}
