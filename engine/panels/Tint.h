#pragma once

#include <string>

#include "engine/classes/Types.h"

/// A colour for a part of a panel: the theme's by its name, or any other. None is the one that fits the
/// ground on which it stands, and changes with it.
class Tint {
public:
    Tint() = default;
    /// "own", "warning", "#2FE0C0".
    Tint(const char* name) : name(name) {}
    Tint(Colour colour) : colour(colour), isFixed(true) {}

    bool operator==(const Tint&) const = default;
    bool IsNone() const { return name.empty() && !isFixed; }
    Colour Or(Colour fitting) const;

private:
    std::string name;
    Colour colour;
    bool isFixed = false;
};

template <>
struct TypeFor<Tint> : SimpleType<Tint> {};
