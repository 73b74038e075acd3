#pragma once

#include <string>

/// The player has chosen a name. The service knows nobody without one.
bool HasName();

/// A text of this key, with a player's name in its place "{0}".
std::string WithName(const std::string& key, const std::string& name);
