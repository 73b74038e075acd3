/*
 * Stands for one lamp in both kinds of picture. For a full picture, Face rebuilds the library's
 * light when the lamp's values have changed, and puts it into the world or takes it out. For a
 * plain picture, no light is built: Fade gives a share, and Plain turns the lamp and that share
 * into numbers for the paints. Weight serves both, as the measure by which lamps are chosen.
 */
#include "engine/look/LampLikeness.h"

#include <filament/LightManager.h>
#include <filament/Scene.h>

#include <algorithm>

#include "engine/look/CardNumbers.h"
#include "engine/maths/Numbers.h"
#include "engine/objects/SceneObject.h"

using filament::LightManager;

LampLikeness::LampLikeness(Lamp& lamp, Store& store, std::vector<TransformWatch*>& moved)
    : Likeness(lamp, moved), lamp(lamp), store(store), entity(store.engine) {}

LampLikeness::~LampLikeness() {
    store.world.remove(entity);
}

void LampLikeness::Follow() {
    if (!shown)
        return;
    LightManager& lights = store.engine.getLightManager();
    const LightManager::Instance light = lights.getInstance(entity);
    lights.setPosition(light, Floats(ToCard(lamp.transform.Position())));
    lights.setDirection(light, Floats(ToCard(lamp.transform.Forward())));
}

void LampLikeness::Face(const Sight& sight, bool lit) {
    LampLight wanted = lamp;
    // Shadows are settled before the comparison, so a change of quality alone also rebuilds the
    // light.
    wanted.shadows &= wanted.angle < 180 && sight.quality.shadows >= Quality::Shadows::Medium;
    if (std::exchange(shown, wanted) != wanted)
        Light();
    if (std::exchange(isLit, lit) == lit)
        return;
    if (lit)
        store.world.addEntity(entity);
    else
        store.world.remove(entity);
}

void LampLikeness::Light() {
    const float edge = shown->angle / 2 * ToRadians;
    LightManager::Builder(shown->angle < 180 ? LightManager::Type::SPOT : LightManager::Type::POINT)
        .color(Floats(LightOf(shown->colour)))
        .intensityCandela(shown->strength)
        .falloff(shown->range)
        .spotLightCone(edge * 0.6f, edge)
        .castShadows(shown->shadows)
        .shadowOptions({.mapSize = 1024, .constantBias = 0.01f})
        .build(store.engine, entity);
    // Building replaces the entity's light, and the new one has neither the lamp's place nor its
    // direction yet.
    Follow();
}

float LampLikeness::Weight(const Purview& purview) const {
    const Vector3 place = lamp.transform.Position();
    if (lamp.strength <= 0 || lamp.range <= 0 || !purview.sight.Shows(lamp.object.layer) ||
        !purview.Sees(place, lamp.range))
        return 0;
    // Adding the range keeps this finite at the lamp itself. Strength 100 and range 10, seen from
    // 5 away, give 100 / (25 + 10), about 2.9.
    const float weight = lamp.strength / ((place - purview.sight.place.origin).LengthSquared() + lamp.range);
    return weight > 0 ? weight : 0;  // also for what is no number
}

float LampLikeness::Fade(bool isInSight, bool isWanted) {
    constexpr float Step = 0.05f;
    const float wanted = isInSight && isWanted ? 1.0f : 0.0f;
    // A lamp that has just come into sight starts at its goal; later it moves by at most 0.05 a
    // picture, so from 1 to 0 takes 20 pictures.
    const float before = plainShare.value_or(wanted);
    const float now = before + std::clamp(wanted - before, -Step, Step);
    plainShare = isInSight ? std::optional(now) : std::nullopt;
    return now;
}

Paints::PlainLamp LampLikeness::Plain(float share) const {
    const float edge = lamp.angle / 2 * ToRadians;
    // Makes (cosine - cosine of the edge) * steepness run from 1 at 0.6 of the half angle to 0 at
    // the edge. For 100 degrees that is 1 / (0.866 - 0.643), about 4.5. The lower bound avoids a
    // division by zero for very narrow cones.
    const float steepness = 1 / std::max(std::cos(edge * 0.6f) - std::cos(edge), 1e-3f);
    return {Floats(ToCard(lamp.transform.Position()), 1 / (lamp.range * lamp.range)),
            Floats(LightOf(lamp.colour) * (lamp.strength * share), 0),
            lamp.angle < 180
                ? Floats(ToCard(lamp.transform.Forward()) * -steepness, -std::cos(edge) * steepness)
                : Floats(Vector3(), 1)};
}
