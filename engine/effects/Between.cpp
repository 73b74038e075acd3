/*
 * Reads and writes a Between as JSON. One number or a pair is accepted, but a pair is always
 * written, so [2, 2] may come from a plain 2.
 */
#include "engine/effects/Between.h"

#include <nlohmann/json.hpp>

void TypeFor<Between>::Read(void* value, const Json& json, Reader& reader) const {
    Between& between = *static_cast<Between*>(value);
    // With only `low` given, `high` takes its value as default.
    if (json.is_number())
        between = {json.get<float>()};
    else if (json.is_array() && json.size() == 2 && json[0].is_number() && json[1].is_number())
        between = {json[0].get<float>(), json[1].get<float>()};
    else
        reader.ReportKind("a number or a list of 2 numbers", json);
}

void TypeFor<Between>::Write(const void* value, Json& json, const Writing&) const {
    const Between& between = *static_cast<const Between*>(value);
    json = Json::array({between.low, between.high});
}

void TypeFor<Between>::Copy(void* to, const void* from) const {
    *static_cast<Between*>(to) = *static_cast<const Between*>(from);
}
