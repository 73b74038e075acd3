#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include <nlohmann/json_fwd.hpp>

#include "engine/text/Strings.h"
#include "server/web/OpenFile.h"

/// Of each kind, only one is done at a time, for all who ask; and beside it one that is small, as games have
/// it.
enum class SlowWork {
    /// A hash that takes 64 MB. Two at a time, since whoever saves by hand waits for it.
    Phrase,
    /// Makes a large one smaller.
    Picture,
    /// Reads or changes a large one.
    Record,
    /// Writes one, and waits for the disk.
    File,
    Count
};

/// What a game asks. Nothing in it has been checked but its size.
struct Question {
    bool isPost = false;
    /// The values in the address, decoded.
    std::map<std::string, std::string, std::less<>> query;
    /// By which an installation of the game makes itself known.
    std::string key;
    /// Only games of the same one can play with each other. Older ones don't say theirs.
    std::string version;
    /// Where it comes from.
    std::string address;
    std::string body;
    /// What came as a form, in place of a body, by the names of its fields.
    std::map<std::string, std::string, std::less<>> files;
    /// In seconds, from whatever beginning.
    double time = 0;

    /// Runs work that touches nothing shared, while others are answered. What was read before may have
    /// changed afterwards; never call it within `Database::AllOrNothing`. `bytes` is how much it works on.
    std::function<void(SlowWork kind, std::size_t bytes, const std::function<void()>& work)> aside =
        [](SlowWork, std::size_t, const auto& work) { work(); };

    /// Empty when it is missing.
    std::string operator[](std::string_view name) const {
        const auto found = query.find(name);
        return found == query.end() ? "" : found->second;
    }
    /// The parts of a value that were joined by "+".
    std::vector<std::string> List(std::string_view name) const { return SplitList((*this)[name], ListBreak); }
    /// Stands for such a "+" in a value.
    static constexpr char ListBreak = '\n';
};

struct Answer {
    enum Status {
        Good = 200,
        Malformed = 400,
        Forbidden = 403,
        Unknown = 404,
        Taken = 409,
        TooLarge = 413,
        TooOften = 429,
        Failed = 500
    };

    Status status = Good;
    /// The game takes every text with the letters "ok" in it for a yes, so no refusal may have them.
    std::string text;
    /// Of a `WebRefusal`.
    std::string reason;
    /// The title of the map that was kept as a copy.
    std::string copy;
    /// Sent in place of the text.
    std::shared_ptr<const OpenFile> file = nullptr;

    /// Good, and written as JSON. What is no sound text in it is replaced.
    static Answer Of(const nlohmann::json& json);
};

/// Answers what is asked under one path.
class Endpoint {
public:
    virtual ~Endpoint() = default;

    /// In bytes; asked before the body is read, also while another question is answered.
    virtual std::size_t LongestBody(const Question& question) const = 0;
    /// One question at a time, of all endpoints.
    virtual Answer Reply(const Question& question) = 0;
    /// Asked before that, and by many at once: an answer for which nobody has to wait, if there is one.
    virtual std::optional<Answer> ReplyAtOnce(const Question&) { return std::nullopt; }
};
