#pragma once

#include <type_traits>
#include <utility>

/// Calls a method as all callers by name or pointer do: one that is a routine is started on its object.
template <class T, class Owner, class R, class... P, class... A>
auto Invoke(T& object, R (Owner::*method)(P...), A&&... arguments) {
    if constexpr (requires(R result) { object.Start(std::move(result)); })
        object.Start((object.*method)(std::forward<A>(arguments)...));
    else
        return (object.*method)(std::forward<A>(arguments)...);
}
