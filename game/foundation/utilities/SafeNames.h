#pragma once

#include <optional>
#include <string>
#include <string_view>

// Names that come from other players, the web or a map's files are checked here before they become paths.

/// Letters, digits and "-", at least one and at most 64.
bool IsMapId(std::string_view text);

/// Names one file within a folder: no separators, no control characters, and neither "." nor "..".
bool IsFileName(std::string_view text);

/// "<map id>/<file name>", a name for `DataFolder`; none unless both are what they should be.
std::optional<std::string> MapFile(std::string_view mapId, std::string_view fileName);
