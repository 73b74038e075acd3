#pragma once

#include <nlohmann/json_fwd.hpp>

/// JSON whose keys keep the order in which they were written.
using Json = nlohmann::ordered_json;
