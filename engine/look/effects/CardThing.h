#pragma once

#include <filament/Engine.h>
#include <filament/Scene.h>
#include <utils/EntityManager.h>

#include <memory>

/// Something of the graphics library that is given back when its owner goes.
template <class T>
using Owned = std::shared_ptr<T>;

template <class T>
Owned<T> Own(filament::Engine& engine, T* thing) {
    return {thing, [&engine](const T* old) { engine.destroy(old); }};
}

/// An entry in the drawn world, for as long as it lives.
class CardThing {
public:
    CardThing(filament::Engine& engine, filament::Scene& world)
        : entity(engine.getEntityManager().create()), engine(engine), world(world) {
        world.addEntity(entity);
    }
    ~CardThing() {
        world.remove(entity);
        engine.destroy(entity);
        engine.getEntityManager().destroy(entity);
    }
    CardThing(const CardThing&) = delete;

    const utils::Entity entity;

    void SetShown(bool shown) { shown ? world.addEntity(entity) : world.remove(entity); }

private:
    filament::Engine& engine;
    filament::Scene& world;
};
