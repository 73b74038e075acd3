/*
 * Checks the text helpers against fixed results, many of them in tables of cases that one loop
 * runs through. EXPECT lets a table go on after a failure, and some loops add the text to the
 * message to tell which case it was. Other tests write a value and read it back. The date tests
 * depend on the time zone of the process, which their fixture sets before each test and puts back
 * afterwards.
 */
#include <gmock/gmock.h>

#include <cstdlib>
#include <ctime>
#include <limits>
#include <set>

#include "engine/text/Date.h"
#include "engine/text/Guid.h"
#include "engine/text/Md5.h"
#include "engine/text/NumberText.h"
#include "engine/text/Percent.h"
#include "engine/text/Strings.h"
#include "engine/text/TextPlace.h"
#include "engine/text/Utf8.h"

namespace {

using testing::ElementsAre;

// The four characters take 1, 2, 3 and 4 bytes, so a count of bytes would give 10 instead of 4.
TEST(Utf8, TellsCharactersFromBytes) {
    const std::string text = "aß漢🚀";
    EXPECT_EQ(Characters(text), U"aß漢🚀");
    EXPECT_EQ(ToUtf8(U"aß漢🚀"), text);
    EXPECT_EQ(CountCharacters(text), 4);
    EXPECT_EQ(CountColumns("Игра"), 4);
    // Two narrow letters and seven wide characters of two columns each make 16.
    EXPECT_EQ(CountColumns("aß漢字なし아니요"), 16);
    EXPECT_EQ(FirstCharacters(text, 2), "aß");
    EXPECT_EQ(FirstCharacters(text, 9), text);
    // One question mark stands for a whole character, not for each of its bytes.
    EXPECT_EQ(ToAscii(text), "a???");
}

TEST(Utf8, CutsTextsBetweenWords) {
    EXPECT_EQ(FirstWords("the hill to the west", 20), "the hill to the west");
    EXPECT_EQ(FirstWords("the hill to the west", 19), "the hill to the…");
    // The limit includes the ellipsis: 15 characters and the mark make just 16. With a limit of 15
    // one more word has to go.
    EXPECT_EQ(FirstWords("the hill to the west", 16), "the hill to the…");
    EXPECT_EQ(FirstWords("the hill to the west", 15), "the hill to…");
    // Without blanks the cut falls between characters, and three of them with the ellipsis make 4.
    EXPECT_EQ(FirstWords("摧毁传送门", 4), "摧毁传…");
}

// Each byte that belongs to no valid character is read as one U+FFFD, and reading goes on with the
// next byte. In new cases, mind that a hexadecimal escape takes in every hexadecimal digit after
// it; the z ends it.
TEST(Utf8, RefusesBrokenText) {
    const struct {
        const char* text;
        std::u32string read;
    } cases[] = {
        {"a\x80z", U"a\xFFFDz"},                            // an inner byte alone
        {"a\xE6\xBC", U"a\xFFFD\xFFFD"},                    // cut off
        {"\xC0\xAF", U"\xFFFD\xFFFD"},                      // "/" in a longer form
        {"\xED\xA0\x80", U"\xFFFD\xFFFD\xFFFD"},            // half a character of UTF-16
        {"\xF4\x90\x80\x80", U"\xFFFD\xFFFD\xFFFD\xFFFD"},  // beyond the last character
        {"\xFFz", U"\xFFFDz"},
    };
    for (const auto& it : cases) {
        EXPECT_FALSE(IsUtf8(it.text));
        EXPECT_EQ(Characters(it.text), it.read);
    }
    EXPECT_TRUE(IsUtf8("aß漢🚀"));
}

// Each text is changed in both directions and also into the case it already has, which must leave
// it alone. The signs ÷ and × lie as far apart as a letter and its capital but are no pair, so
// they must stay.
TEST(Utf8, ChangesTheCaseOfAllLanguages) {
    const struct {
        const char *lower, *upper;
    } cases[] = {{"abz {09}", "ABZ {09}"}, {"àöøþÿœžşł÷×", "ÀÖØÞŸŒŽŞŁ÷×"}, {"ёжя", "ЁЖЯ"}, {"漢字", "漢字"}};
    for (const auto& it : cases) {
        EXPECT_EQ(UpperCase(it.lower), it.upper);
        EXPECT_EQ(UpperCase(it.upper), it.upper);
        EXPECT_EQ(LowerCase(it.upper), it.lower);
        EXPECT_EQ(LowerCase(it.lower), it.lower);
    }
    // ß remains one character and does not become "SS".
    EXPECT_EQ(UpperCase("straße"), "STRAßE");
}

// 2.5 and 1234567.875 lie exactly between two results and go to the even digit, giving "2" and
// "1234567.88". 999.96 shows that commas are set after rounding, as it only then reaches four
// digits. -0.004 loses its sign where nothing but zeros remains, and keeps it in the plain form.
TEST(NumberText, WritesNumbersTheSameEverywhere) {
    const struct {
        double value;
        const char *grouped, *withOne, *fixed, *plain;
    } cases[] = {
        {0, "0", "0.0", "0.00", "0"},
        {1234567.875, "1,234,568", "1,234,567.9", "1234567.88", "1234567.875"},
        {-1250, "-1,250", "-1,250.0", "-1250.00", "-1250"},
        {999.96, "1,000", "1,000.0", "999.96", "999.96"},
        {2.5, "2", "2.5", "2.50", "2.5"},
        {-0.004, "0", "0.0", "0.00", "-0.004"},
        {1e21, "1,000,000,000,000,000,000,000", "1,000,000,000,000,000,000,000.0",
         "1000000000000000000000.00", "1000000000000000000000"},
        {-std::numeric_limits<double>::infinity(), "-Infinity", "-Infinity", "-Infinity", "-Infinity"},
        {std::numeric_limits<double>::quiet_NaN(), "NaN", "NaN", "NaN", "NaN"},
    };
    for (const auto& it : cases) {
        EXPECT_EQ(Grouped(it.value), it.grouped);
        EXPECT_EQ(Grouped(it.value, 1), it.withOne);
        EXPECT_EQ(Fixed(it.value, 2), it.fixed);
        EXPECT_EQ(Plain(it.value), it.plain);
    }
    // Needs the overload for float: widened to double, the same value would be written with many
    // more digits.
    EXPECT_EQ(Plain(0.1f), "0.1");
    EXPECT_EQ(Plain(16777216.0f), "16777216");
}

// Both readers get the same texts, so a case shows where they part: 2147483648 is one too many for
// an int but fits a float, while 1e99 is too large for either.
TEST(NumberText, ReadsWholeNumbersOnly) {
    const struct {
        const char* text;
        std::optional<int> whole;
        std::optional<float> real;
    } cases[] = {
        {"42", 42, 42.0f},
        {" -7\r\n", -7, -7.0f},
        {"+3", 3, 3.0f},
        {"0.025", {}, 0.025f},
        {".5", {}, 0.5f},
        {"1e3", {}, 1000.0f},
        {"1,250", 1250, 1250.0f},
        {"-12,345,678.5", {}, -12345678.5f},
        {"2147483648", {}, 2147483648.0f},
        {"1e99", {}, {}},
        {"", {}, {}},
        {" ", {}, {}},
        {"-", {}, {}},
        {"+-3", {}, {}},
        {"12 apples", {}, {}},
        {"0x10", {}, {}},
        {"1,5", {}, {}},
        {"1,5e3", {}, {}},
        {"1234,567", {}, {}},
        {",123", {}, {}},
        {"1.234,567", {}, {}},
        {"nan", {}, {}},
        {"inf", {}, {}},
    };
    for (const auto& it : cases) {
        EXPECT_EQ(ReadInt(it.text), it.whole) << it.text;
        EXPECT_EQ(ReadFloat(it.text), it.real) << it.text;
    }
    // The shortest text still leads back to the very same float, so the comparison can be exact.
    for (const float value : {0.1f, 1e-7f, 3.4e38f, -11.25f})
        EXPECT_EQ(ReadFloat(Plain(value)), value);
}

// "1,250" gives none, while "1.250" is 1.25, because a single point is taken as the decimal one.
// In "1.25,5" the comma comes last, so the point would have to divide thousands, and a group of
// two digits is refused.
TEST(NumberText, ReadsWhatPlayersOfAnyCountryType) {
    const struct {
        const char* text;
        std::optional<float> number;
    } cases[] = {
        {"2.5", 2.5f},
        {"2,5", 2.5f},
        {" -2,5 ", -2.5f},
        {"0,125", 0.125f},
        {"-0,125", -0.125f},
        {",5", 0.5f},
        {"1.250", 1.25f},
        {"1,25", 1.25f},
        {"1.250,5", 1250.5f},
        {"1,250.5", 1250.5f},
        {"1.250.000", 1250000.0f},
        {"1,250,000", 1250000.0f},
        {"1e9", 1e9f},
        {"2,5e3", 2500.0f},
        {"1,250", {}},
        {"-1,250", {}},
        {"1.2.5", {}},
        {"1,2,5", {}},
        {"1.25,5", {}},
        {"1.250,5,5", {}},
        {"2 5", {}},
        {"2x5", {}},
        {"-", {}},
        {",", {}},
        {"", {}},
        {"1e99", {}},
    };
    for (const auto& it : cases)
        EXPECT_EQ(ReadTyped(it.text), it.number) << it.text;
}

// Here either mark may divide thousands, so "1.250" is 1250, unlike in ReadTyped. "1.25" has no
// group of three and is read as a fraction, and so is whatever begins with a zero, such as
// "0,125".
TEST(NumberText, ReadsWholeNumbersWithEitherMarkBetweenThousands) {
    const struct {
        const char* text;
        std::optional<float> number;
    } cases[] = {
        {"1250", 1250.0f},
        {"1,250", 1250.0f},
        {" 1.250 ", 1250.0f},
        {"-1,250", -1250.0f},
        {"1.250.000", 1.25e6f},
        {"1,250.5", 1250.5f},
        {"2,5", 2.5f},
        {"1.25", 1.25f},
        {" 0,125", 0.125f},
        {"-0.125", -0.125f},
        {"0", 0.0f},
        {"1,2,5", {}},
        {"12x", {}},
        {"", {}},
    };
    for (const auto& it : cases)
        EXPECT_EQ(ReadTypedWhole(it.text), it.number) << it.text;
}

// The 62 letters and digits leave no room in their block for the mark and the length, so the
// filling runs into a second block. The 80 digits need two blocks by themselves.
TEST(Md5, GivesTheKnownSums) {
    const struct {
        std::string text, sum;
    } cases[] = {
        {"", "d41d8cd98f00b204e9800998ecf8427e"},
        {"abc", "900150983cd24fb0d6963f7d28e17f72"},
        {"message digest", "f96b697d7cb7938d525a2f31aaf161d0"},
        {"ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789",
         "d174ab98d277d9f5a5611c2c9f419d9f"},
        {"12345678901234567890123456789012345678901234567890123456789012345678901234567890",
         "57edf4a22be3c955ac49da2e2107b67a"},
    };
    for (const auto& it : cases)
        EXPECT_EQ(Md5(it.text), it.sum);
}

TEST(Guid, IsNewEachTime) {
    std::set<std::string> all;
    for (int i = 0; i < 100; ++i) {
        const std::string guid = NewGuid();
        // Stricter than IsGuid: the third group must begin with 4 and the fourth with 8, 9, a or
        // b, which shows that the marks were set.
        EXPECT_THAT(guid, testing::MatchesRegex(
                              "[0-9a-f]{8}-[0-9a-f]{4}-4[0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}"));
        EXPECT_TRUE(IsGuid(guid));
        all.insert(guid);
    }
    // Has the 36 characters of a GUID, so the length alone cannot decide.
    EXPECT_FALSE(IsGuid("A name of people, of the same length"));
    // The set drops doubles, so a repeated name would leave fewer than 100.
    EXPECT_EQ(all.size(), 100);
}

TEST(Percent, KeepsAValueInOnePiece) {
    EXPECT_EQ(PercentEncoded("a b&c=d+é/~"), "a%20b%26c%3Dd%2B%C3%A9%2F~");
    // Lower-case digits as in "%3d" are read too, though encoding writes capitals.
    EXPECT_EQ(PercentDecoded("a%20b%26c%3dd+%C3%A9"), "a b&c=d+é");
    for (const char* text : {"%", "a%2", "%zz", "%-1"})
        EXPECT_EQ(PercentDecoded(text), std::nullopt) << text;
    std::string all;
    for (int byte = 0; byte < 256; ++byte)
        all += static_cast<char>(byte);
    // Covers every byte, also zero and those that are no valid UTF-8 by themselves.
    EXPECT_EQ(PercentDecoded(PercentEncoded(all)), all);
}

TEST(Strings, SplitTrimAndReplace) {
    EXPECT_THAT(Split("a$$b", '$'), ElementsAre("a", "", "b"));
    EXPECT_THAT(Split("", '$'), ElementsAre(""));
    EXPECT_THAT(SplitList("3,7,"), ElementsAre("3", "7"));
    EXPECT_THAT(SplitList(""), ElementsAre());
    EXPECT_EQ(Trimmed(" \t a b\r\n"), "a b");
    EXPECT_EQ(Trimmed(" \n"), "");
    EXPECT_EQ(Replaced("Tank(Clone)(Clone)", "(Clone)", ""), "Tank");
    // Would never end if the text put in were searched again.
    EXPECT_EQ(Replaced("aaa", "a", "aa"), "aaaaaa");
    EXPECT_EQ(Replaced("abc", "", "x"), "abc");
}

TEST(TextPlace, CountsLinesAndColumns) {
    EXPECT_EQ(TextPlace("ab\ncd", 0), "line 1, column 1");
    EXPECT_EQ(TextPlace("ab\ncd", 4), "line 2, column 2");
    // An offset beyond the end gives the place just behind the last character.
    EXPECT_EQ(TextPlace("ab\ncd", 99), "line 2, column 3");
}

// The clock gets only the minutes and seconds within the hour, so 3725 seconds show as "02:05"
// while the full text has the hour. Fractions are cut, not rounded: 59.999 stays at 59. NaN
// becomes no time at all, and infinity the longest span that 64 bits of ticks can hold.
TEST(TimeSpan, ShowsTheHandsOfAClock) {
    const struct {
        double seconds;
        const char *clock, *text;
    } cases[] = {
        {0, "00:00", "00:00:00"},
        {3725, "02:05", "01:02:05"},
        {59.999, "00:59", "00:00:59.9990000"},
        {93784.5, "03:04", "1.02:03:04.5000000"},
        {-65, "-01:05", "-00:01:05"},
        {-0.25, "00:00", "-00:00:00.2500000"},
        {std::numeric_limits<double>::quiet_NaN(), "00:00", "00:00:00"},
        {std::numeric_limits<double>::infinity(), "48:05", "10675199.02:48:05.4775807"},
    };
    for (const auto& it : cases) {
        const TimeSpan span = TimeSpan::FromSeconds(it.seconds);
        EXPECT_EQ(ClockText({span.Minutes(), span.Seconds()}), it.clock);
        EXPECT_EQ(span.Text(), it.text);
    }
    // The first number is not wrapped or cut to two digits.
    EXPECT_EQ(ClockText({123, 4, 5}), "123:04:05");
}

/// In a place with summer time, one hour ahead of UTC in winter.
class DateTest : public testing::Test {
protected:
    // Runs before each test of the fixture. The old value is copied into a string first, since
    // setenv may make the pointer from getenv invalid.
    void SetUp() override {
        if (const char* old = std::getenv("TZ"))
            before = old;
        // In this notation the sign is turned round: -1 is one hour ahead of UTC. Summer time runs
        // from the last Sunday of March to the last Sunday of October. With the rule written out,
        // no zone data of the device is needed.
        setenv("TZ", "CET-1CEST,M3.5.0,M10.5.0/3", 1);
        // Makes the C library take over the changed variable; needed after putting it back, too.
        tzset();
    }
    void TearDown() override {
        before ? setenv("TZ", before->c_str(), 1) : unsetenv("TZ");
        tzset();
    }

    // Empty when TZ was not set, so that TearDown removes the variable instead of giving it a
    // value.
    std::optional<std::string> before;
};

// The expected texts are in the fixture's zone, with the distance that holds on that day: +01:00
// in December, +02:00 in July. "2024-02-29T23:30:00-01:30" is 01:00 UTC on 1 March and so 02:00
// here. Half a second before 22:00 UTC in 1969 shows that fractions are cut towards the past, also
// before 1970.
TEST_F(DateTest, ReadsTextsFromEveryZone) {
    const struct {
        const char *given, *local;
    } cases[] = {
        {"2024-05-01T18:30:00Z", "2024-05-01T20:30:00+02:00"},
        {"2024-05-01T18:30:00.1234567Z", "2024-05-01T20:30:00+02:00"},
        {"2024-02-29T23:30:00-01:30", "2024-03-01T02:00:00+01:00"},
        {"2024-12-31 23:59", "2024-12-31T23:59:00+01:00"},
        {"2024-07-01", "2024-07-01T00:00:00+02:00"},
        {"1969-12-31T22:59:59.5Z", "1969-12-31T23:59:59+01:00"},
        {"2000-02-29T12:00:00+14:00", "2000-02-28T23:00:00+01:00"},
    };
    for (const auto& it : cases) {
        const std::optional<Date> date = Date::Read(it.given);
        // ASSERT leaves the test at once, so a missing date is not dereferenced in the next line.
        ASSERT_TRUE(date) << it.given;
        EXPECT_EQ(date->Text(), it.local);
    }
    // 1900 was no leap year, though 2000 was. The last text is well formed, but its moment lies
    // one hour before the first one a Date can hold.
    for (const char* text : {"", "soon", "2023-02-29", "1900-02-29", "2024-13-01", "2024-04-31", "0000-01-01",
                             "2024-5-1", "2024-05-01T24:00:00Z", "2024-05-01T18:30:00.Z",
                             "2024-05-01T18:30:00+2", "2024-05-01T18:30:00Zulu", "0001-01-01T00:00:00+01:00"})
        EXPECT_FALSE(Date::Read(text)) << text;
}

TEST_F(DateTest, ComparesMomentsNotClocks) {
    const Date summer = *Date::Read("2024-05-01T18:30:00Z");
    EXPECT_EQ(summer, Date::Read("2024-05-01T20:30:00"));
    // The clocks go back in the night between these two noons, so 25 hours pass.
    EXPECT_EQ(*Date::Read("2024-10-27T12:00:00") - *Date::Read("2024-10-26T12:00:00"),
              (TimeSpan{25 * TimeSpan::Hour}));
    // Adding a day adds 24 hours of ticks; the clock shows the same time only because no change
    // lies between.
    EXPECT_EQ((summer + TimeSpan{TimeSpan::Day}).Text(), "2024-05-02T20:30:00+02:00");
    EXPECT_EQ(Date::Read("1970-01-01T00:00:00Z")->ticks, 621355968000000000);
    // 18:30 UTC is 1714588200 seconds after 1970 began; the two hours of summer time add 7200.
    EXPECT_EQ(summer.LocalSeconds(), 1714595400);

    const std::time_t now = std::time(nullptr);
    // Midnight of 1 January 1970 by the local clock counts as 0, so the difference is the current
    // local count. The clock is read several times on the way, hence the 2 seconds of leeway.
    EXPECT_NEAR(static_cast<double>(Date::Now().LocalSeconds() - Date::Read("1970-01-01")->LocalSeconds()),
                static_cast<double>(now + Date::Now().Local().minutesAhead * 60), 2);
}

TEST_F(DateTest, IsStoredAsOneNumber) {
    const Date date = *Date::Read("2024-05-01T18:30:00.25Z");
    // The ticks are 638501850002500000; the highest bit, as a sign, takes 2^63 from them.
    EXPECT_EQ(date.Stored(), "-8584870186852275808");
    EXPECT_EQ(Date::ReadStored(date.Stored()), date);
    // The bare ticks, without the highest bit, are read as the same date.
    EXPECT_EQ(Date::ReadStored(std::to_string(date.ticks)), date);
    // A blank behind the number is refused, as is a number too large for 64 bits. The last one
    // fits, but lies far beyond the year 9999.
    for (const char* text : {"", "-", "12 ", "99999999999999999999", "4611686018427387903"})
        EXPECT_FALSE(Date::ReadStored(text)) << text;
}

}  // namespace
