#pragma once

#include <filament/Engine.h>
#include <utils/EntityManager.h>

#include <memory>

/// Hands something back to the renderer's library.
struct GiveBack {
    filament::Engine* engine = nullptr;

    template <class T>
    void operator()(T* made) const {
        engine->destroy(made);
    }
};

template <class T>
using Owned = std::unique_ptr<T, GiveBack>;

template <class T>
Owned<T> Own(filament::Engine& engine, T* made) {
    return Owned<T>(made, {&engine});
}

/// A thing, lamp or camera of the library, which goes with all that was made for it.
class OwnedEntity : public utils::Entity {
public:
    explicit OwnedEntity(filament::Engine& engine)
        : Entity(engine.getEntityManager().create()), engine(engine) {}
    ~OwnedEntity() {
        engine.destroy(*this);
        engine.getEntityManager().destroy(*this);
    }
    OwnedEntity(const OwnedEntity&) = delete;

private:
    filament::Engine& engine;
};
