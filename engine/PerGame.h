#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/Game.h"

/// The values of all `PerGame` variables in one game; they are destroyed in the reverse order of their making.
class Slots {
public:
    ~Slots();

    static int TakeNumber();
    /// Null until it was set.
    void* Get(int number) const;
    void Set(int number, std::shared_ptr<void> value);

private:
    std::vector<std::shared_ptr<void>> values;
    std::vector<int> order;
};

/// A variable that each running game has for itself. Use it wherever you would use a static one:
///
///     static inline PerGame<int> waveNumber{1};
template <class T>
class PerGame {
public:
    /// The arguments make the value in every game, when it is first used there.
    template <class... A>
    explicit PerGame(A... arguments) : make([=] { return std::make_shared<T>(arguments...); }) {}

    T& operator*() const {
        Slots& slots = Game::Current()->slots;
        if (void* known = slots.Get(number))
            return *static_cast<T*>(known);
        const std::shared_ptr<T> value = make();
        slots.Set(number, value);
        return *value;
    }
    T* operator->() const { return &**this; }

private:
    int number = Slots::TakeNumber();
    std::function<std::shared_ptr<T>()> make;
};

/// The one component of its class that others ask for; none when it is gone or there never was one.
///
///     static inline Instance<Bank> instance;    // in the class
///     instance = *this;                         // in its OnCreated
///     Bank::instance->Pay(100);                 // everywhere else
template <class T>
class Instance {
public:
    Instance() = default;
    Instance(const Instance&) = delete;

    Instance& operator=(const Ref<T>& component) {
        *value = component;
        return *this;
    }
    operator Ref<T>() const { return *value; }
    explicit operator bool() const { return bool(*value); }
    T* operator->() const { return &**value; }
    T& operator*() const { return **value; }

private:
    PerGame<Ref<T>> value;
};
