/*
 * Answers requests for news and sales from published JSON, and has a check for each that throws a
 * `runtime_error` saying what is wrong. The news endpoint serves two things under one path: the
 * item itself, and the picture it names when the query has "image". Without published data both
 * still answer with valid, empty JSON.
 */
#include "server/web/opponents/PublishedEndpoints.h"

#include <stdexcept>

#include "engine/text/Percent.h"

namespace {

using Json = nlohmann::json;

void Expect(bool isSound, const char* otherwise) {
    if (!isSound)
        throw std::runtime_error(otherwise);
}

bool IsText(const Json& record, const char* name) {
    // A missing field passes; callers test separately for those that must be there.
    return !record.contains(name) || record[name].is_string();
}

}  // namespace

void NewsEndpoint::Check(const Json& item) {
    Expect(item.is_object() && item.contains("Id") && item.contains("Title"),
           "it needs an \"Id\" and a \"Title\"");
    // This comes before the `value` calls below, which would throw the library's own type error if
    // a field were no string.
    for (const char* name : {"Id", "Title", "Description", "ImageUrl"})
        Expect(IsText(item, name), "all of it must be texts");
    Expect(item.value("Id", "").find(',') == std::string::npos, "its \"Id\" can't have a comma");
    // The name is later appended to `folder`, and ".." could lead out of it.
    Expect(item.value("ImageUrl", "").find("..") == std::string::npos, "the picture must lie beside it");
}

Answer NewsEndpoint::Reply(const Question& question) {
    Json item = news.Get();
    if (item.is_null())
        return {Answer::Good, "{}"};
    const std::string picture = item.value("ImageUrl", "");
    // A full address with "://" is passed on unchanged, and no picture is served for it.
    const bool isBeside = !picture.empty() && picture.find("://") == std::string::npos;
    // Only the one that the news names.
    if (question.query.contains("image")) {
        if (!isBeside || question["image"] != picture)
            return {Answer::Unknown, "There is no such picture"};
        return {.file = std::make_shared<const OpenFile>(folder + "/" + picture)};
    }
    // `item` is a copy, so the published news keeps the plain name that requests are compared
    // with. A picture "a b.png" becomes "?image=a%20b.png" after the path.
    if (isBeside)
        item["ImageUrl"] = Path + ("?image=" + PercentEncoded(picture));
    return Answer::Of(item);
}

void SalesEndpoint::Check(const Json& offers) {
    Expect(offers.is_object() && offers.contains("items") && offers["items"].is_array(),
           "it needs a list of \"items\"");
    for (const Json& item : offers["items"])
        Expect(item.is_object() && IsText(item, "type") && IsText(item, "itemId") && item.contains("cost") &&
                   item["cost"].is_number_integer(),
               "each item needs \"type\", \"itemId\" and a whole \"cost\"");
}

Answer SalesEndpoint::Reply(const Question&) {
    const Json& offers = sales.Get();
    return offers.is_null() ? Answer{Answer::Good, R"({"items":[]})"} : Answer::Of(offers);
}
