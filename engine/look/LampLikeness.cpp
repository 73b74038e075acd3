#include "engine/look/LampLikeness.h"

#include <filament/LightManager.h>
#include <filament/Scene.h>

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

void LampLikeness::Face(const Sight& sight) {
    LampLight wanted = lamp;
    wanted.shadows &= wanted.angle < 180 && sight.quality.shadows >= Quality::Shadows::Medium;
    if (std::exchange(shown, wanted) != wanted)
        Light();
    const bool lit = lamp.strength > 0 && lamp.range > 0 && sight.Shows(lamp.object.layer);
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
    Follow();
}
