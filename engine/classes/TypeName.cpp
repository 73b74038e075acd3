/*
 * Cuts the type out of a function signature and rewrites it in one pass from front to back.
 */
#include "engine/classes/TypeName.h"

std::string TypeNameIn(std::string_view signature) {
    const std::string_view start = "[T = ";
    signature.remove_prefix(signature.find(start) + start.size());
    signature.remove_suffix(1);

    std::string name;
    const std::string_view unnamed = "(anonymous namespace)::";
    // The unnamed prefix takes its own "::" along, so "(anonymous namespace)::Gate" gives "Gate"
    // without a leading dot.
    while (!signature.empty()) {
        if (signature.starts_with(unnamed)) {
            signature.remove_prefix(unnamed.size());
        } else if (signature.starts_with("::")) {
            name += '.';
            signature.remove_prefix(2);
        } else {
            name += signature.front();
            signature.remove_prefix(1);
        }
    }
    return name;
}
