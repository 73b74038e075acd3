/*
 * Checks how described classes become JSON text and come back, and how ParseJson treats good,
 * broken and extreme texts. Guard and Camp are small examples that cover text, numbers, a truth
 * value, an enumeration and a list of records. Most checks compare whole texts, so a change in
 * field order, defaults or number format shows at once.
 */
#include "engine/data/Records.h"

#include <gmock/gmock.h>

#include <chrono>
#include <nlohmann/json.hpp>

#include "engine/classes/ClassOf.h"
#include "engine/data/ParseJson.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

enum class Mood { Calm, Angry };

struct Guard {
    std::string name;
    // The default shows whether a field left out of a text keeps its value.
    float range = 0.1f;

    static void Describe(ClassOf<Guard>& it) {
        it.Field("name", &Guard::name);
        it.Field("range", &Guard::range);
    }
};

struct Camp {
    std::string title;
    int size = 4;
    bool isOpen = true;
    Mood mood = Mood::Angry;
    std::vector<Guard> guards;

    // The order of these calls is the order of the keys in the text, which the tests compare
    // letter by letter.
    static void Describe(ClassOf<Camp>& it) {
        it.Field("title", &Camp::title);
        it.Field("size", &Camp::size);
        it.Field("isOpen", &Camp::isOpen);
        it.Field("mood", &Camp::mood);
        it.Field("guards", &Camp::guards);
    }
};

namespace {

// Gives the message as a value, so that a text which parses wrongly without complaint fails the
// comparison too.
std::string ErrorOf(std::string_view text) {
    try {
        ParseJson(text, "maps.json");
    } catch (const std::exception& error) {
        return error.what();
    }
    return "no error";
}

TEST(Records, AreWrittenInOrderAndReadBack) {
    // What isn't named here keeps its default: size is 4, mood is Angry, and the range of Bo is
    // 0.1.
    Camp camp{.title = "North", .guards = {{"Ann", 2}, {"Bo"}}};
    EXPECT_EQ(ToJson(camp), R"({"title":"North","size":4,"isOpen":true,"mood":1,)"
                            R"("guards":[{"name":"Ann","range":2.0},{"name":"Bo","range":0.1}]})");
    EXPECT_THAT(ToJson(camp, Layout::Indented, {.enumerationNames = true}),
                HasSubstr("\n    \"mood\": \"Angry\",\n"));
    EXPECT_EQ(ToJson(camp.guards), R"([{"name":"Ann","range":2.0},{"name":"Bo","range":0.1}])");

    std::vector<Camp> camps;
    // One camp is written compactly and one indented; both must read the same.
    EXPECT_THAT(FromJson(camps, "[" + ToJson(camp) + "," + ToJson(camp, Layout::Indented) + "]", "camps"),
                IsEmpty());
    ASSERT_EQ(camps.size(), 2u);
    EXPECT_EQ(ToJson(camps[1]), ToJson(camp));

    // A broken character costs that character only.
    camp.title = "N\xFForth";
    // The byte FF is not valid UTF-8. Writing puts U+FFFD in its place, so the text can be read
    // again.
    EXPECT_THAT(FromJson(camp, ToJson(camp), "camp"), IsEmpty());
    EXPECT_EQ(camp.title, "N\uFFFDorth");
}

TEST(Records, KeepWhatATextLeavesOutOrHasWrong) {
    Camp camp;
    // The unknown "owner" is ignored, 8.0 is accepted as the whole number 8, and the mood may be
    // given by name although it is written as 1 or 0 by default.
    EXPECT_THAT(
        FromJson(camp, R"({"mood": "Calm", "owner": {"id": 3}, "size": 8.0, "guards": [{"name": "Ann"}]})",
                 "camp"),
        IsEmpty());
    EXPECT_EQ(ToJson(camp),
              R"({"title":"","size":8,"isOpen":true,"mood":0,"guards":[{"name":"Ann","range":0.1}]})");

    // Reading goes on after a problem: isOpen, which comes last, is still taken. The new guard has
    // no name, so entries start fresh and keep nothing of Ann. Entries are counted from 1 in
    // messages.
    EXPECT_THAT(
        FromJson(camp, R"({"title": 5, "size": "big", "guards": [{"range": []}], "isOpen": false})", "camp"),
        ElementsAre("camp, title: expected text, found 5", HasSubstr("camp, size: "),
                    HasSubstr("camp, guards, entry 1, range: ")));
    EXPECT_EQ(ToJson(camp),
              R"({"title":"","size":8,"isOpen":false,"mood":0,"guards":[{"name":"","range":0.1}]})");

    const std::string before = ToJson(camp);
    // The text breaks off after a valid title. It is parsed as a whole before any field is
    // touched, so "South" never arrives.
    EXPECT_THROW(std::ignore = FromJson(camp, R"({"title": "South", "size": 1)", "camp"), std::runtime_error);
    EXPECT_EQ(ToJson(camp), before);
    // This text is well formed but of the wrong kind, so it is a returned problem and not an
    // exception.
    EXPECT_THAT(FromJson(camp, "[]", "camp"), ElementsAre(HasSubstr("camp: expected an object")));
}

TEST(ParseJson, ReadsAnyValueInOrder) {
    // The byte order mark is skipped, and "b" stays before "a", which a sorted object would swap.
    EXPECT_EQ(
        ParseJson("\xEF\xBB\xBF {\"b\": [1, -2, 2.5, \"\\u00e9\"], \"a\": {\"c\": null, \"d\": true}}", "x")
            .dump(),
        R"({"b":[1,-2,2.5,"é"],"a":{"c":null,"d":true}})");
    EXPECT_EQ(ParseJson("7", "x"), 7);
}

TEST(ParseJson, NamesThePlaceOfAMistake) {
    // Columns count from 1 and leave out the byte order mark. An unexpected end lies one past the
    // last character: "[1, 2" has 5, so column 6 is named.
    const std::pair<const char*, const char*> cases[]{
        {"", "maps.json, line 1, column 1: syntax error while parsing value - unexpected end of input"},
        {"{\n  \"a\" 1}", "maps.json, line 2, column 7: "},
        {"{\n  \"a\" 1}", "expected ':'"},
        {"\xEF\xBB\xBF{a: 1}", "maps.json, line 1, column 2: "},
        {"[1, 2",
         "line 1, column 6: syntax error while parsing array - unexpected end of input; expected ']'"},
        {"[1] // two", "expected end of input"},
        {"[\"\xFF\"]", "ill-formed UTF-8"},
        {"[1e999]", "line 1, column 6: number overflow"},
    };
    for (const auto& [text, message] : cases)
        EXPECT_THAT(ErrorOf(text), HasSubstr(message));
}

TEST(ParseJson, WithstandsHostileTexts) {
    const auto nested = [](std::size_t depth) { return std::string(depth, '[') + std::string(depth, ']'); };
    EXPECT_EQ(ErrorOf(nested(100)), "no error");
    EXPECT_THAT(ErrorOf(nested(101)), HasSubstr("at most 100"));
    // These brackets never close, so the limit must stop the parser on the way down, not after it
    // has seen the end.
    EXPECT_THAT(ErrorOf(std::string(1'000'000, '[')), HasSubstr("at most 100"));

    // If each new key were compared with all before it, 100,000 keys would take about 5 billion
    // comparisons, far too many for the time allowed below.
    std::string manyKeys = "{\"0\": 0";
    for (int i = 1; i < 100'000; ++i)
        manyKeys += ", \"" + std::to_string(i) + "\": 0";
    const auto start = std::chrono::steady_clock::now();
    EXPECT_EQ(ParseJson(manyKeys + "}", "x").size(), 100'000u);
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(5));
}

}  // namespace
