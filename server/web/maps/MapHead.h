#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>

/// The short values at the top of a map's record and one level below it, by names such as "version" and
/// "terrain.size". The rest, of which there may be megabytes, is only checked for its form.
class MapHead {
public:
    /// None when the text is no JSON object.
    static std::optional<MapHead> Read(std::string_view record);

    /// The record with another value, written as JSON, in the place of one at its top. Without that name it
    /// stays as it is.
    static std::string Change(std::string record, std::string_view name, std::string_view value);

    /// Empty when it is missing.
    std::string operator[](const std::string& name) const;

private:
    std::map<std::string, std::string> values;
};
