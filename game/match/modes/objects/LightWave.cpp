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
    for (std::size_t i = 0; i < lamps.size(); ++i)
        lamps[i]->transform.SetPosition(ring[i * ring.size() / lamps.size()] + Vector3::Up * LampHeight);
    Fell(radius);
}

Gradient LightWave::DimBefore(float viewer, float radius) {
    constexpr float Reach = 45;
    const float cover = Clamp01((std::abs(viewer - radius) - Reach / 5) / Reach);
    const float width = std::min(2 * Reach / (2 * Pi * radius), 0.49f);
    return {.covers = {{0, 1}, {0.5f - width, 1}, {0.5f, cover}, {0.5f + width, 1}, {1, 1}}};
}

std::vector<Vector3> LightWave::RingOnGround(float radius, Vector3 start) const {
    constexpr int Corners = 180;
    constexpr float Highest = 60, Hover = 0.4f;
    const Quaternion first = Quaternion::Look(start);
    std::vector<Vector3> ring;
    for (int i = 0; i <= Corners; ++i)
        ring.push_back(transform.Position() + Vector3::Up * Highest +
                       first * Quaternion::AngleAxis(360.0f * i / Corners, Vector3::Up).Forward() * radius);
    const auto floor =
        physics->Rays(ring, -Vector3::Up, 2 * Highest, LayersNamed({"Ground"}), Triggers::Skip);
    for (std::size_t i = 0; i < ring.size(); ++i)
        ring[i].y = floor[i] ? floor[i]->point.y + Hover : i > 0 ? ring[i - 1].y : transform.Position().y;
    return ring;
}

void LightWave::Fell(float radius) const {
    for (const Ref<ZelvorActor>& actor : livingActors->All())
        if (actor && actor->actorType == ZelvorActor::ActorType::Alien &&
            Distance(actor->transform.Position().Flat(), transform.Position().Flat()) < radius)
            actor->ActorDeath();
}
