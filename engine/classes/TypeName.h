#pragma once

#include <string>
#include <string_view>

/// The name in a compiler's "... [T = Outer::Inner]", as content writes it: "Outer.Inner".
std::string TypeNameIn(std::string_view signature);

/// The name of a class as the code has it. Content, messages and the network use the same one.
template <class T>
const std::string& TypeName() {
    static const std::string name = TypeNameIn(__PRETTY_FUNCTION__);
    return name;
}
