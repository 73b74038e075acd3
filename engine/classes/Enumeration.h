#pragma once

#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/classes/TypeName.h"

/// The names of an enumeration's values, read off the code, so that files and peers can use them.
class Enumeration {
public:
    /// None when the value has no name.
    std::string_view NameOf(int value) const;
    /// Case-sensitive; false when no value has this name.
    bool Find(std::string_view name, int& value) const;
    /// What unknown text reads as: the value 0, or the lowest one where 0 has no name.
    int First() const;
    const std::string& Name() const { return name; }
    const std::vector<std::pair<std::string, int>>& Values() const { return values; }

    /// From the compiler's text for `Listed` below.
    Enumeration(std::string name, std::string_view signature, int lowest);

private:
    std::string name;
    std::vector<std::pair<std::string, int>> values;
};

/// The value with this name; unknown text reads as the first value.
int ValueOf(const Enumeration& enumeration, std::string_view name);

namespace enumerations {

inline constexpr int Lowest = -1;
inline constexpr int Count = 128;

// One function names all values at once: far cheaper to compile than one function a value.
template <class E, E... V>
std::string_view Listed() {
    return __PRETTY_FUNCTION__;
}

template <class E, int... I>
std::string_view ListedFrom(std::integer_sequence<int, I...>) {
    return Listed<E, static_cast<E>(I + Lowest)...>();
}

}  // namespace enumerations

template <class E>
    requires std::is_enum_v<E>
const Enumeration& EnumerationOf() {
    static const Enumeration enumeration(
        TypeName<E>(), enumerations::ListedFrom<E>(std::make_integer_sequence<int, enumerations::Count>()),
        enumerations::Lowest);
    return enumeration;
}

template <class E>
    requires std::is_enum_v<E>
std::string_view NameOf(E value) {
    return EnumerationOf<E>().NameOf(static_cast<int>(value));
}

template <class E>
    requires std::is_enum_v<E>
E ValueOf(std::string_view name) {
    return static_cast<E>(ValueOf(EnumerationOf<E>(), name));
}
