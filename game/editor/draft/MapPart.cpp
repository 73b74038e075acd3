/*
 * Reads and changes one value of a map's record by its path. The field at the head of the path is
 * written to JSON, the rest is looked up or changed there as a JSON pointer, and for a change the
 * field is read back into a copy of the record. That copy replaces the record only when all steps
 * have worked. Whatever throws on the way ends as an empty text in ReadPart and as a message in
 * WritePart.
 */
#include "game/editor/draft/MapPart.h"

#include <nlohmann/json.hpp>

#include "engine/classes/ClassOf.h"
#include "engine/data/ParseJson.h"
#include "game/world/map/MapFolder.h"

namespace {

using World = MapRecords::World;
using Place = Json::json_pointer;

/// The field of the record in which the part lies, so that the others need not be written and read again.
const Field& FieldAround(const std::string& part) {
    // "stages/0/Waves" looks for "stages". A path without a slash is taken whole, as npos reaches
    // to the end.
    if (const Field* field = TableOf<World>().FindField(part.substr(0, part.find('/'))))
        return *field;
    throw std::runtime_error("there is no such field");
}

Json WithField(const World& map, const Field& field) {
    Json json;
    field.type->Write(field.In(&map), json[field.name], {});
    return json;
}

void ChangeJson(Json& whole, const Place& place, const std::string& part, const std::string& json) {
    Json& around = whole.at(place.parent_pointer());
    if (json.empty()) {
        if (!around.is_array())
            throw std::runtime_error("only parts of lists can be removed");
        // Throws for a place that the list doesn't have, before erase gets its number.
        whole.at(place);
        around.erase(std::stoul(place.back()));
    } else if (around.is_array() && place.back() == "-") {
        around.push_back(ParseJson(json, part));
    } else {
        // `at` refuses a name that isn't there, where `[]` would add it.
        whole.at(place) = ParseJson(json, part);
    }
}

void AddSmallest(const Json& before, const Json& after, const std::string& part, PartChanges& changes) {
    if (before == after)
        return;
    if (!before.is_object() || !after.is_object())
        return changes.push_back({part, after.dump()});
    // With {"a":1,"b":2} before and {"a":1,"b":3} after, only "b" is noted, as 3. A key that is
    // new is compared with null and so goes in whole.
    for (const auto& [key, value] : after.items())
        AddSmallest(before.contains(key) ? before[key] : Json(), value, part + "/" + key, changes);
}

}  // namespace

std::string ReadPart(const World& map, const std::string& part) {
    try {
        return WithField(map, FieldAround(part)).at(Place("/" + part)).dump();
    } catch (const std::exception&) {
        return "";
    }
}

std::string WritePart(World& map, const std::string& part, const std::string& json) {
    try {
        const Field& field = FieldAround(part);
        Json whole = WithField(map, field);
        ChangeJson(whole, Place("/" + part), part, json);
        World changed = map;
        Reader reader(Reader::Unknown::Report);
        field.type->Read(field.In(&changed), whole[field.name], reader);
        if (!reader.Problems().empty())
            throw std::runtime_error(reader.Problems().front());
        TameMap(changed);
        map = std::move(changed);
        return "";
    } catch (const std::exception& error) {
        return error.what();
    }
}

std::string WriteParts(World& map, const PartChanges& changes) {
    // Each change sees the ones before it: removing place 0 of a list twice takes its first two
    // entries.
    World changed = map;
    for (const auto& [part, json] : changes)
        if (std::string problem = WritePart(changed, part, json); !problem.empty())
            return problem;
    map = std::move(changed);
    return "";
}

PartChanges SmallestChanges(const World& before, const World& after, const std::string& part) {
    PartChanges changes;
    AddSmallest(ParseJson(ReadPart(before, part), part), ParseJson(ReadPart(after, part), part), part,
                changes);
    return changes;
}
