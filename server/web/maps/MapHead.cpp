/*
 * Reads the short values of a map's record without building its JSON tree, and replaces one value
 * in the text itself. `Read` lets the parser call `HeadReader`, which follows the depth and keeps
 * what lies in the first two levels. `Change` goes through the characters on its own and expects
 * valid JSON.
 */
#include "server/web/maps/MapHead.h"

#include <nlohmann/json.hpp>
#include <vector>

namespace {

/// Builds nothing of what it doesn't keep: a hostile record would take a hundred times its size.
class HeadReader : public nlohmann::json_sax<nlohmann::json> {
public:
    std::map<std::string, std::string> values;

    bool null() override { return true; }
    bool boolean(bool value) override { return Keep(value ? "1" : "0"); }
    bool number_integer(number_integer_t value) override { return Keep(std::to_string(value)); }
    bool number_unsigned(number_unsigned_t value) override { return Keep(std::to_string(value)); }
    bool number_float(number_float_t, const string_t& text) override { return Keep(text); }
    bool string(string_t& text) override { return Keep(text); }
    bool binary(binary_t&) override { return true; }
    // A key comes before its value, so the last names seen are those of the value that follows. In
    // {"terrain": {"size": 5}} they give "terrain.size" the value "5".
    bool key(string_t& name) override {
        (depth == 1 ? outer : inner) = name.substr(0, LongestName);
        return true;
    }
    bool start_object(std::size_t) override { return Enter(); }
    bool end_object() override { return Leave(); }
    bool start_array(std::size_t) override {
        ++arrays;
        // False stops the parser: a list at the top is no record.
        return Enter() && depth > 1;
    }
    bool end_array() override {
        --arrays;
        return Leave();
    }
    bool parse_error(std::size_t, const std::string&, const nlohmann::detail::exception&) override {
        return false;
    }

private:
    static constexpr std::size_t LongestName = 64, LongestValue = 1024, MostValues = 500;

    bool Enter() {
        ++depth;
        return true;
    }
    bool Leave() {
        --depth;
        return true;
    }
    bool Keep(const std::string& value) {
        // A bare value outside of any object ends the reading too.
        if (depth < 1)
            return false;
        // What is too long, too deep or in a list is passed over, and the reading goes on.
        if (depth <= 2 && arrays == 0 && value.size() <= LongestValue && values.size() < MostValues)
            values[depth == 1 ? outer : outer + "." + inner] = value;
        return true;
    }

    int depth = 0, arrays = 0;
    std::string outer, inner;
};

}  // namespace

std::optional<MapHead> MapHead::Read(std::string_view record) {
    HeadReader reader;
    // An object of which nothing was kept, such as {}, also counts as none.
    if (!nlohmann::json::sax_parse(record, &reader) || reader.values.empty())
        return std::nullopt;
    MapHead head;
    head.values = std::move(reader.values);
    return head;
}

std::string MapHead::Change(std::string record, std::string_view name, std::string_view value) {
    // Finds the closing quote. A backslash skips the sign after it, so \" does not end the text.
    const auto endOfText = [&](std::size_t at) {
        while (++at < record.size() && record[at] != '"')
            at += record[at] == '\\';
        return at;
    };
    int depth = 0;
    std::size_t begin = record.npos;
    for (std::size_t i = 0; i < record.size(); ++i) {
        const char sign = record[i];
        // Commas within a nested value lie deeper, and those in texts are skipped, so this sign
        // ends the value. In {"version":3,"a":1} the value begins at 11 and ends at 12, and one
        // sign is replaced.
        if (depth == 1 && begin != record.npos && (sign == ',' || sign == '}'))
            return record.replace(begin, i - begin, value);
        if (sign == '{' || sign == '[')
            ++depth;
        else if (sign == '}' || sign == ']')
            --depth;
        else if (sign == '"') {
            const std::size_t end = endOfText(i), next = record.find_first_not_of(" \t\r\n", end + 1);
            // Only a text with a colon after it is a name; a value that reads the same is left
            // alone.
            if (depth == 1 && next != record.npos && record[next] == ':' &&
                std::string_view(record).substr(i + 1, end - i - 1) == name)
                begin = next + 1;
            i = end;
        }
    }
    return record;
}

std::string MapHead::operator[](const std::string& name) const {
    const auto found = values.find(name);
    return found == values.end() ? "" : found->second;
}
