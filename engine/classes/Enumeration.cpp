/*
 * Reads the names of an enumeration's values out of the compiler's text for a template, and looks
 * them up by name or number.
 */
#include "engine/classes/Enumeration.h"

#include <algorithm>

Enumeration::Enumeration(std::string name, std::string_view signature, int lowest) : name(std::move(name)) {
    // "... [E = Colour, V = <(Colour)-1, Colour::Red, Colour::Green, (Colour)2>]"
    const std::string_view start = "V = <";
    signature.remove_prefix(signature.rfind(start) + start.size());
    signature = signature.substr(0, signature.rfind('>'));
    // The number comes from the place in the list, so entries without a name must be counted too.
    // With a lowest of -1, the example above skips -1, gives Red 0 and Green 1, and skips 2.
    for (int value = lowest; !signature.empty(); ++value) {
        const std::size_t end = std::min(signature.find(", "), signature.size());
        std::string_view entry = signature.substr(0, end);
        signature.remove_prefix(std::min(end + 2, signature.size()));
        // A value without a name is written as a cast: "(Colour)2".
        if (entry.substr(entry.rfind(')') + 1).find_first_not_of("-0123456789") == std::string_view::npos)
            continue;
        const std::size_t colons = entry.rfind("::");
        values.emplace_back(entry.substr(colons == std::string_view::npos ? 0 : colons + 2), value);
    }
}

std::string_view Enumeration::NameOf(int value) const {
    for (const auto& [name, number] : values)
        if (number == value)
            return name;
    return {};
}

bool Enumeration::Find(std::string_view name, int& value) const {
    for (const auto& [known, number] : values)
        if (known == name) {
            value = number;
            return true;
        }
    // `value` is left as it was, which `ValueOf` relies on.
    return false;
}

int Enumeration::First() const {
    // The list was filled in rising order, so its front is the lowest named value.
    return values.empty() || !NameOf(0).empty() ? 0 : values.front().second;
}

int ValueOf(const Enumeration& enumeration, std::string_view name) {
    // Set beforehand, so that it remains when the name is unknown.
    int value = enumeration.First();
    enumeration.Find(name, value);
    return value;
}
