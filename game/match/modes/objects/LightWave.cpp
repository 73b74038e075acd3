/*
 * Spreads a ring of light over the ground and kills the aliens it passes. Each frame turns the
 * elapsed time into a radius, from which RingOnGround makes the points, DimBefore the gradient
 * along them, and Fell the deaths. The ring starts on the side away from the viewer, and DimBefore
 * relies on this: the middle of the line is then what lies nearest to them. The last frame fells
 * all that remain and switches the object off.
 */
#include "game/match/modes/objects/LightWave.h"

#include <algorithm>
#include <cmath>

#include "engine/effects/WorldLine.h"
#include "engine/maths/Numbers.h"
#include "engine/physics/Physics.h"
#include "engine/scenery/Camera.h"
#include "engine/scenery/Lamp.h"
#include "game/actors/LivingActors.h"
#include "game/actors/ZelvorActor.h"

void LightWave::Describe(ClassOf<LightWave>& it) {
    it.Field("reach", &LightWave::reach);
    it.Field("seconds", &LightWave::seconds);
}

void LightWave::OnFrame() {
    constexpr float LampHeight = 4;
    time += FrameTime();
    if (time >= seconds) {
        // Also what has come from beyond the level.
        Fell(INFINITY);
        return object.SetActive(false);
    }
    const float radius = reach * time / seconds;
    const Vector3 toViewer = (Camera::Main()->transform.Position() - transform.Position()).Flat();
    const std::vector<Vector3> ring = RingOnGround(radius, -toViewer);
    const Gradient light = DimBefore(toViewer.Length(), radius);
    for (const Ref<WorldLine>& line : object.GetAllBelow<WorldLine>()) {
        line->points = ring;
        line->colourAlong = light;
    }
    const std::vector<Ref<Lamp>> lamps = object.GetAllBelow<Lamp>();
    // Spreads the lamps evenly: of 181 points, 4 lamps take 0, 45, 90 and 135.
    for (std::size_t i = 0; i < lamps.size(); ++i)
        lamps[i]->transform.SetPosition(ring[i * ring.size() / lamps.size()] + Vector3::Up * LampHeight);
    Fell(radius);
}

Gradient LightWave::DimBefore(float viewer, float radius) {
    constexpr float Reach = 45;
    // The middle is 0 while the front is within 9 metres of the viewer, 0.5 at 31.5, and 1 from 54
    // on.
    const float cover = Clamp01((std::abs(viewer - radius) - Reach / 5) / Reach);
    // The share of the ring that 90 metres make up, about 0.14 at a radius of 100. The cap keeps
    // the stops in order on small rings.
    const float width = std::min(2 * Reach / (2 * Pi * radius), 0.49f);
    return {.covers = {{0, 1}, {0.5f - width, 1}, {0.5f, cover}, {0.5f + width, 1}, {1, 1}}};
}

std::vector<Vector3> LightWave::RingOnGround(float radius, Vector3 start) {
    constexpr std::size_t Corners = 180;
    // In so many frames it gets on by a metre; all at once would take too long for one.
    constexpr std::size_t Turns = 3;
    constexpr float Highest = 60, Hover = 0.4f;
    const Quaternion first = Quaternion::Look(start);
    const LayerMask ground = LayersNamed({"Ground"});
    const bool isFirst = heights.empty();
    heights.resize(Corners + 1);
    std::vector<Vector3> ring;
    for (std::size_t i = 0; i <= Corners; ++i) {
        const Quaternion turned = Quaternion::AngleAxis(360 * float(i) / Corners, Vector3::Up);
        Vector3& corner = ring.emplace_back(transform.Position() + first * turned.Forward() * radius);
        // The first frame asks for all heights, as there are no old ones to use. Corners 0 and 180
        // are the same place and share a turn, because 180 divides by 3; otherwise the ends could
        // differ in height.
        if (isFirst || i % Turns == turn) {
            // They are too far apart to be asked together.
            const std::optional<Hit> floor = physics->Ray(corner + Vector3::Up * Highest, -Vector3::Up,
                                                          2 * Highest, ground, Triggers::Skip);
            // Over a hole the corner takes the height of the one before it, and the first corner
            // that of the wave itself.
            heights[i] = floor ? floor->point.y + Hover : i > 0 ? heights[i - 1] : transform.Position().y;
        }
        corner.y = heights[i];
    }
    turn = (turn + 1) % Turns;
    return ring;
}

// Measured without heights, so aliens in the air or below ground are reached too.
void LightWave::Fell(float radius) const {
    for (const Ref<ZelvorActor>& actor : livingActors->All())
        if (actor && actor->actorType == ZelvorActor::ActorType::Alien &&
            Distance(actor->transform.Position().Flat(), transform.Position().Flat()) < radius)
            actor->ActorDeath();
}
