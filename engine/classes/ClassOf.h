#pragma once

#include <bit>
#include <utility>

#include "engine/classes/ClassTable.h"
#include "engine/classes/Invoke.h"
#include "engine/classes/Types.h"

/// The pen with which a class describes itself, once, in its static `Describe`.
template <class T>
class ClassOf {
public:
    /// Takes over what a base class or interface describes.
    template <class Base>
    void Inherits() {
        // No object is touched: the place of a base within its class is fixed.
        T* object = reinterpret_cast<T*>(alignof(std::max_align_t) * 64);
        table.Inherit(TableOf<Base>(),
                      reinterpret_cast<char*>(static_cast<Base*>(object)) - reinterpret_cast<char*>(object));
    }

    template <class V, class Owner>
    void Field(const char* name, V Owner::*member) {
        table.AddField({name, &TypeOf<V>(), OffsetOf<V>(member)});
    }

    /// An event that content can bind listeners to.
    template <class E, class Owner>
    void Event(const char* name, E Owner::*member) {
        Field(name, member);
    }

    /// A method that content, messages and animations may call.
    template <class Owner, class R, class... A>
    void Method(const char* name, R (Owner::*method)(A...)) {
        Add(name, method, std::nullopt);
    }

    /// A method that other peers may call too, if they are who may.
    template <class Owner, class R, class... A>
    void Remote(const char* name, R (Owner::*method)(A...), From from, Kept kept = Kept::All) {
        Add(name, method, from, kept);
    }

    /// Hooks of that class run first, on whatever objects they are.
    template <class Other>
    void RunsAfter() {
        table.runsAfter.push_back(&TableOf<Other>);
    }

    /// Keeps its physics-step hook, on real time, while the game stands still.
    void RunsWhilePaused() { table.runsWhilePaused = true; }

    static const ClassTable& Table() {
        static const ClassOf it;
        return it.table;
    }

private:
    ClassOf() : table(TypeName<T>()) {
        if constexpr (requires { T::template HooksOf<T>(); })
            table.hooks = T::template HooksOf<T>();
        if constexpr (std::is_base_of_v<Referable, T> && std::is_default_constructible_v<T>)
            table.Make = []() -> Referable* { return new T; };
        T::Describe(*this);
    }

    template <class V>
    static std::ptrdiff_t OffsetOf(V T::*member) {
        static_assert(sizeof(member) == sizeof(std::ptrdiff_t));
        return std::bit_cast<std::ptrdiff_t>(member);
    }

    template <class Owner, class R, class... A>
    void Add(const char* name, R (Owner::*method)(A...), std::optional<From> remote, Kept kept = Kept::All) {
        using Pointer = R (T::*)(A...);
        table.AddMethod({name, ParameterNames<std::remove_cvref_t<A>...>(),
                         MethodKey::Of(static_cast<Pointer>(method)), remote, 0,
                         &FitOfAll<std::remove_cvref_t<A>...>, &CallBy<R, A...>, kept});
    }

    template <class... A>
    static std::string ParameterNames() {
        std::string names;
        ((names += (names.empty() ? "" : ", ") + Argument<A>::Name()), ...);
        return names;
    }

    template <class... A>
    static Fit FitOfAll(std::span<const Value> arguments) {
        if (arguments.size() != sizeof...(A))
            return Fit::No;
        Fit worst = Fit::Exact;
        [[maybe_unused]] std::size_t i = 0;
        ((worst = std::min(worst, Argument<A>::FitOf(arguments[i++]))), ...);
        return worst;
    }

    template <class R, class... A>
    static Value CallBy(const MethodKey& key, void* object, std::span<const Value> arguments) {
        return CallWith<R, A...>(key.As<R (T::*)(A...)>(), *static_cast<T*>(object), arguments,
                                 std::index_sequence_for<A...>());
    }

    template <class R, class... A, std::size_t... I>
    static Value CallWith(R (T::*method)(A...), T& object, [[maybe_unused]] std::span<const Value> arguments,
                          std::index_sequence<I...>) {
        if constexpr (std::constructible_from<Value, R>) {
            return Value((object.*method)(Argument<std::remove_cvref_t<A>>::From(arguments[I])...));
        } else {
            Invoke(object, method, Argument<std::remove_cvref_t<A>>::From(arguments[I])...);
            return {};
        }
    }

    ClassTable table;
};

template <class T>
const ClassTable& TableOf() {
    return ClassOf<T>::Table();
}
