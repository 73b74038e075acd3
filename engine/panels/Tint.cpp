/*
 * Settles which colour a tint stands for at the moment it is asked, so a named one follows the
 * current theme, and moves tints to and from JSON, where the resulting colour is written rather
 * than the name.
 */
#include "engine/panels/Tint.h"

#include <nlohmann/json.hpp>

#include "engine/panels/Panels.h"

Colour Tint::Or(Colour fitting) const {
    if (isFixed)
        return colour;
    return name.empty() ? fitting : Panels::Current().theme.ColourOf(name);
}

template <>
std::string SimpleType<Tint>::Name() const {
    return "colour of the theme";
}

template <>
void SimpleType<Tint>::Read(void* value, const Json& json, Reader& reader) const {
    std::string name;
    TypeOf<std::string>().Read(&name, json, reader);
    // An unknown colour is reported and leaves the old value; an empty name passes as none.
    if (!name.empty() && !Panels::Current().theme.HasColour(name) && !Colour::Read(name))
        reader.Report("there is no colour \"" + name + "\" in the theme");
    else
        *static_cast<Tint*>(value) = name.c_str();
}

template <>
void SimpleType<Tint>::Write(const void* value, Json& json, const Writing& writing) const {
    const Colour colour = static_cast<const Tint*>(value)->Or({0, 0, 0, 0});
    TypeOf<Colour>().Write(&colour, json, writing);
}
