#pragma once

#include <concepts>
#include <cstddef>
#include <cstdint>
#include <stdexcept>
#include <string>
#include <type_traits>

#include "engine/classes/TypeName.h"

/// Thrown when an empty `Ref` is used; the engine ends the hook or call that did it and goes on.
class EmptyReference : public std::logic_error {
public:
    explicit EmptyReference(const std::string& type);
};

/// The place where a thing notes whether it still exists. Places are used again, never given back to the
/// system, so a reference may outlive its thing, and even the game it was in.
struct LifeMark {
    std::uint32_t generation = 0;
    /// While a tree of objects is copied: the copy of the thing that holds this place.
    class Referable* copy = nullptr;
};

class ClassTable;

/// Anything that a `Ref` can point to: scene objects and components.
class Referable {
public:
    Referable();
    virtual ~Referable();
    Referable(const Referable&) = delete;
    Referable& operator=(const Referable&) = delete;

    virtual const ClassTable& Class() const = 0;
    /// Where it is, for messages: "/Base/Gate", "/Base/Gate:Door".
    virtual std::string Path() const = 0;
    /// Where the whole thing starts in memory: what the offsets in its class table count from.
    void* Whole() { return dynamic_cast<void*>(this); }
    const void* Whole() const { return dynamic_cast<const void*>(this); }
    bool Exists() const { return exists; }
    LifeMark* Life() const { return life; }

protected:
    /// From here on every reference to this reads as none; the memory stays until the frame ends.
    void EndLife();

private:
    LifeMark* life;
    bool exists = true;
};

/// A checked reference to an object, a component or an interface of one. It reads as none from the moment
/// its target is destroyed; using an empty one throws `EmptyReference`.
template <class T>
class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}

    template <class U>
        requires std::convertible_to<U*, T*>
    Ref(U* thing) : Ref(thing ? static_cast<T*>(thing) : nullptr, thing ? thing->Life() : nullptr) {
        if (thing && !thing->Exists())
            *this = Ref();
    }

    template <class U>
        requires std::convertible_to<U*, T*>
    Ref(U& thing) : Ref(&thing) {}

    template <class U>
        requires(std::convertible_to<U*, T*> && !std::same_as<U, T>)
    Ref(const Ref<U>& other) : Ref(static_cast<T*>(other.Get()), other.Life()) {}

    /// For the engine: a known part of a living thing.
    Ref(T* target, LifeMark* life) : target(target), life(life), generation(life ? life->generation : 0) {}

    /// The target, or a null pointer when there is none. Keep it no longer than the running call.
    T* Get() const { return life && life->generation == generation ? target : nullptr; }
    explicit operator bool() const { return Get() != nullptr; }

    T* operator->() const { return &**this; }
    T& operator*() const {
        T* found = Get();
        if (!found) [[unlikely]]
            ThrowEmpty();
        return *found;
    }

    /// References whose targets are gone equal none, and so each other.
    template <class U>
    bool operator==(const Ref<U>& other) const {
        return Life() == other.Life() && Get() == other.Get();
    }
    bool operator==(std::nullptr_t) const { return !Get(); }

    LifeMark* Life() const { return Get() ? life : nullptr; }

private:
    [[noreturn]] static void ThrowEmpty() { throw EmptyReference(TypeName<T>()); }

    T* target = nullptr;
    LifeMark* life = nullptr;
    std::uint32_t generation = 0;
};

/// While a tree of objects is copied: turns a reference to one of them into one to its copy.
template <class T>
void FollowCopyOf(Ref<T>& reference) {
    if (Referable* copy = reference ? reference.Life()->copy : nullptr)
        reference = Ref<T>(dynamic_cast<T*>(copy), copy->Life());
}
