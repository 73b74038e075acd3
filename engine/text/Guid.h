#pragma once

#include <string>

/// A new name that nothing else in the world has, such as "0f8fad5b-d9cb-469f-a165-70867728950e".
std::string NewGuid();
/// Whether a name is of that kind, and says nothing to people.
bool IsGuid(const std::string& name);
