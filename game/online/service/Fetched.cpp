/*
 * Turns a raw web reply into usable data or into a ServiceProblem that says why there is none. The
 * functions that read a body first hand the reply to FindProblem, and only when it finds nothing
 * do they take the body as it is, as one word, or as JSON through ReadTame. Typed records are
 * filled by a callback from the header's templates, so that parsing and limits stay here. Callers
 * then use the problem's key and status to choose between waiting, asking again and telling the
 * player.
 */
#include "game/online/service/Fetched.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "engine/classes/Reader.h"
#include "engine/log/Log.h"
#include "engine/panels/Paragraph.h"
#include "engine/text/Percent.h"
#include "engine/text/Strings.h"
#include "engine/text/Utf8.h"
#include "game/foundation/language/LocalizationManager.h"

namespace {

// WasSilent and IsRefusal recognise a problem by these keys, so a new key for a similar case has
// to be considered there as well.
constexpr const char *Silent = "ServiceIsSilent", *Untrusted = "ServiceIsUntrusted", *Open = "ServiceIsOpen",
                     *Refuses = "ServiceRefuses", *Garbled = "ServiceIsGarbled";

bool IsUnseen(char32_t sign) {
    const auto isWithin = [sign](char32_t first, char32_t last) { return sign >= first && sign <= last; };
    // Control characters, line ends, and what turns the direction of writing for all that follows.
    return sign < U' ' || isWithin(0x7F, 0x9F) || isWithin(0x2028, 0x202E) || isWithin(0x2066, 0x2069);
}

// The text is cut before it is cleaned, and each unseen sign becomes one space: "a\nb" turns into
// "a b". Trimming comes last, because a line end at either edge has become a space by then.
std::string PlainLine(const std::string& text, std::size_t mostSigns) {
    std::u32string signs = Characters(FirstCharacters(text, mostSigns));
    std::ranges::replace_if(signs, IsUnseen, U' ');
    return std::string(Trimmed(ToUtf8(signs)));
}

std::optional<ServiceProblem> FindProblem(const WebReply& reply) {
    // An error comes before the status, since without a proper answer the status says nothing.
    if (!reply.error.empty())
        return ServiceProblem{.key = reply.isUntrusted ? Untrusted : reply.lacksTls ? Open : Silent};
    // Whole-number division: 200 to 299 all give 2.
    if (reply.status / 100 == 2)
        return std::nullopt;
    // Some other program answers there with its error page.
    if (reply.status < 400 || Trimmed(reply.body).starts_with('<'))
        return ServiceProblem{.status = reply.status, .key = Garbled};
    // The game has a text for it, unless the service is newer.
    if (const std::string reason = reply.Header("X-Refusal"); reason != LocalizationManager::GetText(reason))
        return ServiceProblem{.status = reply.status, .key = reason};
    // Reached only when the header gave no reason that the game knows, so a 429 with such a reason
    // keeps its own text.
    if (reply.status == ServiceProblem::TooOften)
        return ServiceProblem{.status = reply.status, .key = "Too many attempts. Please try again later."};
    constexpr std::size_t LongestRefusal = 200;
    // A dialog would take "<" for the beginning of a style.
    return ServiceProblem{reply.status, Refuses, Replaced(PlainLine(reply.body, LongestRefusal), "<", "")};
}

/// None when it is no JSON, or nothing that a record can be.
std::optional<Json> ReadTame(const std::string& text) {
    // Checked before parsing, so that an oversized text costs no more than this comparison.
    // Exactly 1048576 bytes are still read.
    if (text.size() > FetchedLimits::RecordBytes)
        return std::nullopt;
    constexpr int Deepest = 16;
    // Returning false from the callback merely drops the value at hand while the parser goes on.
    // The flag therefore stays set, and the whole text is refused at the end.
    bool isTooDeep = false;
    const auto tame = [&](int depth, Json::parse_event_t event, Json& value) {
        isTooDeep = isTooDeep || depth > Deepest;
        if (event == Json::parse_event_t::value && value.is_string())
            value = PlainLine(value.get_ref<const std::string&>(), FetchedLimits::Signs);
        return !isTooDeep;
    };
    // With `false` the parser reports broken text as a discarded value instead of throwing.
    Json json = Json::parse(text, tame, false);
    return json.is_discarded() || isTooDeep ? std::nullopt : std::optional(std::move(json));
}

}  // namespace

bool ServiceProblem::WasSilent() const {
    return key == Silent || key == Untrusted || key == Open;
}

// An error page has a status too: 502 with "<html>" is Garbled, and so no refusal of the service.
bool ServiceProblem::IsRefusal() const {
    return status >= 400 && key != Garbled;
}

bool ServiceProblem::IsAboutName() const {
    return key == "NameIsTaken";
}

// An error page with 502 may pass although it is no refusal; 403 and 409 may not.
bool ServiceProblem::MayPass() const {
    return WasSilent() || status == TooOften || status >= 500;
}

std::string ServiceProblem::Text() const {
    return LocalizationManager::GetText(key) + (words.empty() ? "" : " " + words);
}

std::string ServiceProblem::TextForMenu() const {
    return WithoutTags(Text()) + (WasSilent() ? " " + LocalizationManager::GetText("ServiceAdvice") : "");
}

Fetched<std::string> FetchedText(const WebReply& reply) {
    if (auto problem = FindProblem(reply))
        return *std::move(problem);
    return reply.body;
}

// The status is not looked at here. A header that can't be decoded reads like a missing one.
std::string FetchedHeader(const WebReply& reply, std::string_view name) {
    return PlainLine(PercentDecoded(reply.Header(name)).value_or(""), FetchedLimits::Signs);
}

Fetched<std::string> FetchedWord(const WebReply& reply) {
    if (auto problem = FindProblem(reply))
        return *std::move(problem);
    const std::string word(Trimmed(reply.body));
    if (word == "OK" || word == "true" || word == "false")
        return word;
    return ServiceProblem{.key = Garbled};
}

std::optional<ServiceProblem> FindObjection(const WebReply& reply) {
    if (auto problem = FindProblem(reply))
        return problem;
    return Trimmed(reply.body) == "OK" ? std::nullopt : std::optional(ServiceProblem{.key = Garbled});
}

// `take` is called for an object only. When it fails, the record may be half filled, so the caller
// has to drop it.
std::optional<ServiceProblem> TakeRecord(const WebReply& reply, const TakesJson& take) {
    if (auto problem = FindProblem(reply))
        return problem;
    const std::optional<Json> json = ReadTame(reply.body);
    if (!json || !json->is_object() || !take(*json))
        return ServiceProblem{.key = Garbled};
    return std::nullopt;
}

std::optional<ServiceProblem> TakeRows(const WebReply& reply, const TakesJson& take) {
    if (auto problem = FindProblem(reply))
        return problem;
    const std::optional<Json> json = ReadTame(reply.body);
    if (!json || !json->is_array())
        return ServiceProblem{.key = Garbled};
    // Of 250 rows the first 200 are read, and the rest are neither read nor counted as skipped.
    const std::size_t count = std::min(json->size(), FetchedLimits::Rows);
    // The counting is also the loop that hands over the rows: `take` runs once for each, and those
    // it can't read are counted. One bad row doesn't spoil the others.
    const auto skipped =
        std::count_if(json->begin(), json->begin() + std::ptrdiff_t(count), std::not_fn(take));
    if (skipped > 0)
        LogWarning("The web service sent " + std::to_string(skipped) + " rows that make no sense");
    return std::nullopt;
}

bool ReadJson(const Type& type, void* record, const Json& json) {
    // Fields that the type doesn't know are no problem, so the service may send more than the game
    // reads.
    Reader reader(Reader::Unknown::Ignore);
    type.Read(record, json, reader);
    return reader.Problems().empty();
}
