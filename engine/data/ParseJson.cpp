#include "engine/data/ParseJson.h"

#include <nlohmann/json.hpp>
#include <stdexcept>
#include <vector>

#include "engine/text/TextPlace.h"

namespace {

/// Builds the values. The library's own builder compares every key with all those before it, so that a text
/// of one megabyte can stop the game for a minute, and it nests until those who walk the result run out of
/// stack.
class Builder : public Json::json_sax_t {
public:
    Builder(std::string_view text, const std::string& name) : text(text), name(name) {}

    Json result;

    bool null() override { return Add(nullptr); }
    bool boolean(bool value) override { return Add(value); }
    bool number_integer(std::int64_t value) override { return Add(value); }
    bool number_unsigned(std::uint64_t value) override { return Add(value); }
    bool number_float(double value, const std::string&) override { return Add(value); }
    bool string(std::string& value) override { return Add(std::move(value)); }
    bool binary(Json::binary_t&) override { return false; }
    bool start_object(std::size_t) override { return Open(Json::object()); }
    bool key(std::string& value) override {
        nextKey = std::move(value);
        return true;
    }
    bool end_object() override { return Close(); }
    bool start_array(std::size_t) override { return Open(Json::array()); }
    bool end_array() override { return Close(); }

    bool parse_error(std::size_t count, const std::string&, const Json::exception& error) override {
        // "[json.exception.parse_error.101] parse error at line 1, column 5: syntax error while ..."
        std::string_view reason = error.what();
        reason.remove_prefix(reason.find("] ") + 2);
        if (reason.starts_with("parse error at "))
            reason.remove_prefix(reason.find(": ") + 2);
        constexpr std::size_t Longest = 200;
        throw std::runtime_error(name + ", " + TextPlace(text, count - 1) + ": " +
                                 std::string(reason.substr(0, Longest)));
    }

private:
    Json* Place(Json value) {
        if (open.empty()) {
            result = std::move(value);
            return &result;
        }
        if (open.back()->is_array())
            return &open.back()->emplace_back(std::move(value));
        return &open.back()
                    ->get_ref<Json::object_t&>()
                    .emplace_back(std::move(nextKey), std::move(value))
                    .second;
    }
    bool Add(Json value) {
        Place(std::move(value));
        return true;
    }
    bool Open(Json value) {
        constexpr std::size_t Deepest = 100;
        if (open.size() == Deepest)
            throw std::runtime_error(name + ": expected at most 100 lists and objects inside each other");
        open.push_back(Place(std::move(value)));
        return true;
    }
    bool Close() {
        open.pop_back();
        return true;
    }

    std::string_view text;
    const std::string& name;
    /// The lists and objects that are not complete yet, from the outermost on.
    std::vector<Json*> open;
    std::string nextKey;
};

}  // namespace

Json ParseJson(std::string_view text, const std::string& name) {
    constexpr std::string_view ByteOrderMark = "\xEF\xBB\xBF";
    if (text.starts_with(ByteOrderMark))
        text.remove_prefix(ByteOrderMark.size());
    Builder builder(text, name);
    Json::sax_parse(text, &builder);
    return std::move(builder.result);
}
