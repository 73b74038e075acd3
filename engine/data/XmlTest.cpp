/*
 * Checks ParseXml on one rich text, where order, blanks, entities and CDATA must survive, and on
 * broken texts, whose messages must name the right place.
 */
#include "engine/data/Xml.h"

#include <gmock/gmock.h>

#include <stdexcept>

#include "engine/testing/ErrorOf.h"

using testing::HasSubstr;

namespace {

TEST(Xml, KeepsAttributesOrderAndTheWholeText) {
    const XmlElement root = ParseXml(
        "\xEF\xBB\xBF<?xml version=\"1.0\"?>\n<!-- words -->\n"
        "<Language ID=\"3\" LANG=\"日本語\">\n"
        "  <a key=\"You killed \"> <b>x</b> <i>y &amp; z</i>\n</a><c key=\"k\"><![CDATA[<&]]></c><c "
        "key=\"blank\"> </c>\n"
        "</Language>",
        "words.xml");
    EXPECT_EQ(root.name, "Language");
    EXPECT_EQ(root.Attribute("ID"), "3");
    EXPECT_EQ(root.Attribute("LANG"), "日本語");
    ASSERT_EQ(root.children.size(), 3u);
    EXPECT_EQ(root.children[0].Attribute("key"), "You killed ");
    // The blanks between the inner elements and the line break at the end belong to the text, and
    // &amp; has become &.
    EXPECT_EQ(root.children[0].text, " x y & z\n");
    EXPECT_EQ(root.children[1].text, "<&");
    EXPECT_EQ(root.children[2].text, " ");
    // The name in a place is that of the tag, after its bracket: "</a><" fills 5 columns, so c is
    // at 6.
    EXPECT_THAT(ErrorOf([&] { root.children[1].Attribute("id"); }),
                HasSubstr("words.xml, line 5, column 6: <c> has no attribute \"id\""));
}

TEST(Xml, NamesThePlaceOfAMistake) {
    // Every element is closed, so the text is well formed and only the limit on depth can refuse
    // it.
    std::string deep;
    for (int i = 0; i < 100'000; ++i)
        deep += "<a>";
    for (int i = 0; i < 100'000; ++i)
        deep += "</a>";
    const std::pair<std::string, const char*> cases[]{
        {"", "words.xml, line 1, column 1: "},
        {"<a>\n  <b></c>\n</a>", "words.xml, line 2, column "},
        {"<a>\n<b>", "words.xml, line 2, column "},
        {"<a/>\n<a/>", "words.xml, line 2, column 2: expected only one"},
        {deep, "at most 100"},
    };
    for (const auto& [text, message] : cases)
        EXPECT_THAT(ErrorOf([&] { ParseXml(text, "words.xml"); }), HasSubstr(message));
}

}  // namespace
