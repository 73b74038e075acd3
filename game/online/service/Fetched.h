#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/classes/Types.h"
#include "engine/web/WebRequest.h"

/// Why the web service has given nothing that could be used.
struct ServiceProblem {
    /// The status with which it refuses; 0 when it was silent or made no sense.
    int status = 0;
    /// Of a text.
    std::string key;
    /// What the service itself says of its refusal, in English.
    std::string words;

    static constexpr int Unknown = 404, Taken = 409, TooOften = 429;

    /// Nobody has answered at all, or nobody who could be trusted.
    bool WasSilent() const;
    /// The service itself has said no.
    bool IsRefusal() const;
    /// It knows somebody else by the player's name.
    bool IsAboutName() const;
    /// The same request may be granted later.
    bool MayPass() const;
    /// For the player.
    std::string Text() const;
    /// The same for a panel in the menu, where there is something to be done about a silent service.
    std::string TextForMenu() const;
};

/// What the web service has answered to a request, or the reason why there is nothing. Whatever has got into
/// one is safe to show: the service may be anybody's, so status, size and form are checked here, and nowhere
/// else.
///
///     co_await call;
///     const auto maps = FetchedList<wsMapInfo>(call.Reply());
///     if (!maps)
///         co_return ShowMessage(maps.Problem().Text());
///     for (const wsMapInfo& map : *maps)
template <class T>
class Fetched {
public:
    Fetched(T value) : value(std::move(value)) {}
    Fetched(ServiceProblem problem) : problem(std::move(problem)) {}

    explicit operator bool() const { return value.has_value(); }
    const T& operator*() const { return value.value(); }
    const T* operator->() const { return &value.value(); }
    const ServiceProblem& Problem() const { return problem; }

private:
    std::optional<T> value;
    ServiceProblem problem;
};

namespace FetchedLimits {

inline constexpr std::size_t RecordBytes = 1 << 20, Rows = 200, Signs = 1000;

}  // namespace FetchedLimits

/// As it came: a word, a file, or a text that has its own reader.
Fetched<std::string> FetchedText(const WebReply& reply);

/// What a percent-encoded header says, in one short line; empty when it is missing.
std::string FetchedHeader(const WebReply& reply, std::string_view name);

/// For a result, which the service answers with one of its words: "OK", or for a score "true" or "false".
Fetched<std::string> FetchedWord(const WebReply& reply);

/// For requests that a service grants with the word "OK": why it has not.
std::optional<ServiceProblem> FindObjection(const WebReply& reply);

// What the two below stand on. `take` gets the record or, one by one, the rows, and tells whether it could
// read it.
using TakesJson = std::function<bool(const Json&)>;
std::optional<ServiceProblem> TakeRecord(const WebReply& reply, const TakesJson& take);
std::optional<ServiceProblem> TakeRows(const WebReply& reply, const TakesJson& take);
bool ReadJson(const Type& type, void* record, const Json& json);

/// One record. Its texts are plain, short and of one line.
template <class T>
Fetched<T> FetchedRecord(const WebReply& reply) {
    T record{};
    if (auto problem = TakeRecord(reply, [&](const Json& it) { return ReadJson(TypeOf<T>(), &record, it); }))
        return *std::move(problem);
    return record;
}

/// As many rows as anybody reads, with the same kind of texts. Those with a wrong value are left out.
template <class T>
Fetched<std::vector<T>> FetchedList(const WebReply& reply) {
    std::vector<T> rows;
    if (auto problem = TakeRows(reply, [&](const Json& row) {
            T record{};
            const bool isRead = ReadJson(TypeOf<T>(), &record, row);
            if (isRead)
                rows.push_back(std::move(record));
            return isRead;
        }))
        return *std::move(problem);
    return rows;
}
