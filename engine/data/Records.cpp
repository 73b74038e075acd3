#include "engine/data/Records.h"

#include <nlohmann/json.hpp>

#include "engine/data/ParseJson.h"

std::string ToJson(const Type& type, const void* value, Layout layout, const Writing& writing) {
    Json json;
    type.Write(value, json, writing);
    // A name that arrived with broken characters must not keep the rest from being saved.
    return json.dump(layout == Layout::Indented ? 4 : -1, ' ', false, Json::error_handler_t::replace);
}

std::vector<std::string> FromJson(const Type& type, void* value, std::string_view text,
                                  const std::string& name) {
    const Json json = ParseJson(text, name);
    Reader reader(Reader::Unknown::Ignore);
    const Reader::Inside inside(reader, name);
    type.Read(value, json, reader);
    return reader.Problems();
}
