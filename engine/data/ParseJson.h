#pragma once

#include <string>
#include <string_view>

#include "engine/classes/Json.h"

/// Reads a JSON text of any origin. One that is malformed, or nests deeper than 100 levels, throws a message
/// with its name, the line and column, and what was expected there.
Json ParseJson(std::string_view text, const std::string& name);
