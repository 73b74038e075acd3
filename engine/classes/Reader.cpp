/*
 * Builds messages that begin with the place in the JSON, which nested `Inside` steps spell out:
 * "waves, entry 2: expected text, found 7".
 */
#include "engine/classes/Reader.h"

#include <nlohmann/json.hpp>

Ref<Referable> Reader::Find(const Json&, const Wanted&) {
    Report("a reference, which only scenes and templates can hold");
    return {};
}

Reader::Inside::Inside(Reader& reader, std::string_view part) : reader(reader), length(reader.place.size()) {
    if (length > 0)
        reader.place += ", ";
    reader.place += part;
}

Reader::Inside::~Inside() {
    // Cuts off the separator too. Steps must end in the reverse order of their start, as locals
    // do.
    reader.place.resize(length);
}

void Reader::Report(const std::string& problem) {
    problems.push_back(place.empty() ? problem : place + ": " + problem);
}

void Reader::ReportKind(const char* expected, const Json& found) {
    constexpr std::size_t Longest = 40;
    // Bytes that are not UTF-8 are replaced; by default dump would throw on them.
    std::string text = found.dump(-1, ' ', false, Json::error_handler_t::replace);
    if (text.size() > Longest)
        text = text.substr(0, Longest) + "...";
    Report(std::string("expected ") + expected + ", found " + text);
}
