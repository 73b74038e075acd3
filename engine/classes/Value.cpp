/*
 * Names the kinds of `Value` and lets whole numbers serve as floats.
 */
#include "engine/classes/Value.h"

#include <array>

const char* Value::KindName() const {
    // Must follow the order of the variant's alternatives: 2.5f has index 3, which gives "float".
    // The assertion below compares only the counts.
    static constexpr std::array names{"none",     "bool",     "int",    "float",     "text", "Vector2",
                                      "Vector3",  "rotation", "colour", "reference", "list", "table"};
    static_assert(names.size() == std::variant_size_v<variant>);
    return names[index()];
}

Fit Argument<float>::FitOf(const Value& value) {
    if (std::holds_alternative<float>(value))
        return Fit::Exact;
    return std::holds_alternative<int>(value) ? Fit::Converted : Fit::No;
}

float Argument<float>::From(const Value& value) {
    const int* whole = std::get_if<int>(&value);
    // Throws std::bad_variant_access for other kinds, so `FitOf` must come first.
    return whole ? static_cast<float>(*whole) : std::get<float>(value);
}
