/*
 * Reads, writes and copies a map from actor kind to weight as a JSON object, in which each key is
 * the name of a kind.
 */
#include <nlohmann/json.hpp>

#include "game/actors/ZelvorActor.h"

using TargetValues = ZelvorActor::TargetValuesDictionary;

std::string TypeFor<TargetValues>::Name() const {
    return "table of target values";
}

void TypeFor<TargetValues>::Read(void* value, const Json& json, Reader& reader) const {
    if (!json.is_object()) {
        reader.ReportKind("a table of target values", json);
        return;
    }
    // Filled aside and moved in at the end, so the caller's table is replaced as a whole and
    // entries that it had before don't survive. A JSON value that isn't an object leaves it
    // untouched.
    TargetValues values;
    for (const auto& [name, weight] : json.items()) {
        const Reader::Inside inside(reader, name);
        ZelvorActor::ActorNameId kind{};
        TypeOf<ZelvorActor::ActorNameId>().Read(&kind, Json(name), reader);
        TypeOf<float>().Read(&values[kind], weight, reader);
    }
    *static_cast<TargetValues*>(value) = std::move(values);
}

void TypeFor<TargetValues>::Write(const void* value, Json& json, const Writing&) const {
    json = Json::object();
    for (const auto& [kind, weight] : *static_cast<const TargetValues*>(value))
        json[std::string(NameOf(kind))] = weight;
}

void TypeFor<TargetValues>::Copy(void* to, const void* from) const {
    *static_cast<TargetValues*>(to) = *static_cast<const TargetValues*>(from);
}
