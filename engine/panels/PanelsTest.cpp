/*
 * Runs the panel classes in a test game with the real theme, icons and templates. Most tests hand
 * Show some JSON, which becomes a scene with one canvas, then press, aim or type and compare what
 * the Witness was told. The finds a component by its path below the panel, and Said hands over the
 * words and forgets them, so each check covers what came since the last one. Code that needs the
 * current game stands within game.Do, and game.Run between two such blocks lets fades and motions
 * pass.
 */
#include <gmock/gmock.h>

#include "engine/content/Scenes.h"
#include "engine/content/Templates.h"
#include "engine/objects/Find.h"
#include "engine/panels/Button.h"
#include "engine/panels/Canvas.h"
#include "engine/panels/Classes.h"
#include "engine/panels/Dialog.h"
#include "engine/panels/DropDown.h"
#include "engine/panels/Group.h"
#include "engine/panels/List.h"
#include "engine/panels/Panels.h"
#include "engine/panels/Pointer.h"
#include "engine/panels/Press.h"
#include "engine/panels/Scroll.h"
#include "engine/panels/Selector.h"
#include "engine/panels/SharedSigns.h"
#include "engine/panels/Slider.h"
#include "engine/panels/Switch.h"
#include "engine/panels/Tabs.h"
#include "engine/panels/Text.h"
#include "engine/panels/Typing.h"
#include "engine/testing/TestGame.h"
#include "engine/text/NumberText.h"
#include "engine/text/Utf8.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::SizeIs;

namespace {

/// Writes down what it is told.
class Witness : public Component {
public:
    // Events in a scene's JSON name their method as text, so what they are to call is registered
    // here.
    static void Describe(ClassOf<Witness>& it) {
        it.Method("Say", &Witness::Say);
        it.Method("SayNumber", &Witness::SayNumber);
        it.Method("SayWhole", &Witness::SayWhole);
    }
    void Say(std::string word) { said.push_back(std::move(word)); }
    // Numbers become words too, so that one list keeps the order of everything that was told,
    // whatever its type.
    void SayNumber(float number) { said.push_back(Plain(number)); }
    void SayWhole(int number) { said.push_back(std::to_string(number)); }

    std::vector<std::string> said;
};

/// A game with the theme, icons and controls of the real content, and one canvas of 1000 x 1000 units at the
/// origin, on which each test puts its own elements.
class PanelsOfGame : public testing::Test {
protected:
    // Copies the theme file and what lies directly in the two folders into the test game. A path
    // that is no folder is taken as a single file.
    PanelsOfGame() : game(Classes()) {
        const std::filesystem::path content = CONTENT_FOLDER;
        for (const char* part : {"panels/theme.json", "panels/icons", "templates/panels"})
            if (std::filesystem::is_directory(content / part))
                for (const auto& file : std::filesystem::directory_iterator(content / part))
                    CopyFile(content, file.path());
            else
                CopyFile(content, content / part);
    }
    // Called while the game is being constructed, before the test has any state, hence static.
    static ClassList Classes() {
        ClassList classes;
        AddPanelClasses(classes);
        classes.Add<Witness>();
        return classes;
    }
    // The path relative to the content folder is kept, so the game finds each file where the real
    // one has it. Reading as binary leaves every byte as it is.
    void CopyFile(const std::filesystem::path& content, const std::filesystem::path& file) {
        std::ifstream stream(file, std::ios::binary);
        game.Write(file.lexically_relative(content).string(),
                   std::string(std::istreambuf_iterator<char>(stream), {}));
    }

    /// The rest of the canvas's object as JSON: its components and children.
    void Show(const std::string& components, const std::string& children) {
        // The scale makes the canvas one unit of the world wide, which is why Aim divides by 1000.
        // The components follow those of the panel and so begin with a comma, or are empty; the
        // children are the inside of an array.
        game.Write("scenes/panel.json", R"({"objects": [{"name": "Panel", "scale": 0.001, "components": {
            "Witness": {}, "Canvas": {"size": [1000, 1000]})" +
                                            components + R"(}, "children": [)" + children + "]}]}");
        // The update lays everything out, since places, sizes and targets of pointers are needed
        // right after.
        game.Do([&] {
            ASSERT_TRUE(game.Get().scenes.Load("panel"));
            Panels::Current().Update();
        });
    }

    // Takes a path such as "Page/Rows" and looks it up from the root, so that equal names
    // elsewhere are no matter.
    template <class T>
    static Ref<T> The(const std::string& path) {
        return FindByPath("/Panel/" + path)->Get<T>();
    }
    // The exchange leaves an empty list behind. A test that leaves words unread finds them in its
    // next check.
    static std::vector<std::string> Said() { return std::exchange(FindFirst<Witness>()->said, {}); }

    /// A hand's ray, straight at a point of the canvas.
    static void Aim(Pointer& pointer, Vector2 point) {
        // Starts one unit of the world in front of the canvas and goes straight at it, so x and y
        // of the hit are those of the point.
        pointer.Aim({point.x / 1000, point.y / 1000, -1}, Vector3::Forward);
    }

    TestGame game;
};

// Each case lays out up to three boxes and compares their middles, measured from the parent's
// middle with y up, and their sizes.
TEST_F(PanelsOfGame, LayOutElements) {
    const std::string small = R"("components": {"Box": {"size": [100, 50]}}})";
    // The names are numbers, since the check below looks for "1", "2" and so on in the order of
    // the expected values.
    const auto box = [](const std::string& name, const std::string& fields) {
        return R"({"name": ")" + name + R"(", "components": {"Box": {)" + fields + "}}}";
    };
    // Some of the sums: at the right, 500 - 50 for half the width, - 10 for the margin and - 5 for
    // the offset make 435. In the row with padding the first box starts at -480 and has its middle
    // at -430; the next starts after a gap of 10 at -370. What grows shares 900 as 300 and 600.
    // Three columns with two gaps of 20 are (1000 - 40) / 3 = 320 wide, and a cell over two of
    // them is 320 + 20 + 320 = 660. A size of 0 means to fill that direction.
    const struct {
        const char* what;
        std::string components, children;
        std::vector<std::array<float, 4>> expected;  // x and y of the middle, width, height
    } cases[] = {
        {"without settings it fills its parent", "", box("1", ""), {{0, 0, 1000, 1000}}},
        {"a margin stays free", "", box("1", R"("margin": [10, 20])"), {{0, 0, 980, 960}}},
        {"sides and corners",
         "",
         box("1", R"("size": [100, 50], "x": "Left", "y": "Top")") + "," +
             box("2",
                 R"("size": [100, 50], "x": "Right", "y": "Bottom", "offset": [-5, 5], "margin": [10, 0])") +
             "," + box("3", R"("size": [0, 50], "y": "Bottom")"),
         {{-450, 475, 100, 50}, {435, -470, 100, 50}, {0, -475, 1000, 50}}},
        {"a row packs at the left",
         R"(, "Row": {"gap": 10}, "Box": {"padding": [20, 30]})",
         box("1", R"("size": [100, 0])") + "," + box("2", R"("size": [200, 50])"),
         {{-430, 0, 100, 940}, {-270, 0, 200, 50}}},
        {"a row spreads out",
         R"(, "Row": {"pack": "Fill"})",
         box("1", R"("size": [100, 0])") + "," + box("2", R"("size": [100, 0])") + "," +
             box("3", R"("size": [100, 0])"),
         {{-450, 0, 100, 1000}, {0, 0, 100, 1000}, {450, 0, 100, 1000}}},
        {"what grows shares the rest",
         R"(, "Row": {"gap": 0})",
         box("1", R"("size": [100, 0])") + "," + box("2", R"("grow": 1)") + "," + box("3", R"("grow": 2)"),
         {{-450, 0, 100, 1000}, {-250, 0, 300, 1000}, {200, 0, 600, 1000}}},
        {"a column goes down, and what is loose takes no part",
         R"(, "Column": {"gap": 10})",
         box("1", R"("size": [0, 100])") + "," + box("2", R"("loose": true)") + "," +
             box("3", R"("grow": 1)"),
         {{0, 450, 1000, 100}, {0, 0, 1000, 1000}, {0, -55, 1000, 890}}},
        {"a grid has equal cells, and some are wider",
         R"(, "Grid": {"columns": 3, "gap": 20, "rowHeight": 100})",
         box("1", "") + "," + box("2", R"("span": 2)") + "," + box("3", ""),
         {{-340, 450, 320, 100}, {170, 450, 660, 100}, {-340, 330, 320, 100}}},
        {"a hidden element leaves no gap",
         R"(, "Column": {"gap": 10})",
         R"({"name": "0", "active": false, "components": {"Box": {"size": [0, 100]}}},)" +
             box("1", R"("size": [0, 100])"),
         {{0, 450, 1000, 100}}},
    };
    // Each case loads its own scene, and the trace names the case when a check fails.
    for (const auto& each : cases) {
        SCOPED_TRACE(each.what);
        Show(each.components, each.children);
        game.Do([&] {
            for (std::size_t i = 0; i < each.expected.size(); ++i) {
                const Ref<Box> element = The<Box>(std::to_string(i + 1));
                const Vector3 place = element->transform.LocalPosition();
                const Vector2 size = element->Extent();
                // Sums of floats may be off by a little, so a hundredth of a unit is allowed.
                EXPECT_THAT((std::array{place.x, place.y, size.x, size.y}),
                            testing::Pointwise(testing::FloatNear(0.01f), each.expected[i]))
                    << "element " << i + 1;
            }
        });
    }
}

// Widths are given in sizes of the text, so the cases hold for any size. A space stays at the end
// of the line that it closes, and an empty text still has one line.
TEST_F(PanelsOfGame, BreakTextsIntoLines) {
    // A hyphen ends a line, while a sign and its number, or a number and its percent, stay
    // together. A word that is too long for any line is split within. Two line breaks in a row
    // leave an empty line between them.
    const struct {
        const char* text;
        float width;  // in sizes of the text
        std::vector<std::string> lines;
    } cases[] = {
        {"one two three", 100, {"one two three"}},
        {"one two three", 4.2f, {"one two ", "three"}},
        {"one\ntwo\n\nthree", 100, {"one", "two", "", "three"}},
        {"Attack-move it", 4, {"Attack-", "move it"}},
        {"gun +40 %", 4.4f, {"gun ", "+40 %"}},
        {"Unbelievable", 3.2f, {"Unbeli", "evable"}},
        {"", 10, {""}},
        // Anywhere but before closing marks and after opening ones.
        {"武器庫を守れ。", 3.1f, {"武器庫", "を守", "れ。"}},
        {"武「器庫」", 2.1f, {"武", "「器", "庫」"}},
        {"防卫十秒。", 4.1f, {"防卫十", "秒。"}},
        {"再等10秒", 3, {"再等", "10秒"}},
        // Japanese in whole phrases, where that takes no more lines; and no sign is left alone.
        {"武器庫を守れ。", 6.1f, {"武器庫を", "守れ。"}},
        {"場所を選びます。", 7.1f, {"場所を", "選びます。"}},
        {"消灭所有外星人。", 7.1f, {"消灭所有外", "星人。"}},
        // Korean keeps its words.
        {"새벽까지 무기고를", 5, {"새벽까지 ", "무기고를"}},
        {"Покинуть игру?", 5, {"Покинуть ", "игру?"}},
    };
    game.Do([&] {
        for (const auto& each : cases) {
            // A glyph tells its character as an index into the whole text, so the lines are put
            // together again from this list.
            const std::u32string characters = Characters(each.text);
            const Paragraph paragraph(Panels::Current().faces, each.text, false, Tags::Show);
            std::vector<std::string> lines;
            for (const Paragraph::Line& line : paragraph.Lines(each.width)) {
                std::u32string shown;
                for (std::size_t i = line.first; i < line.end; ++i)
                    shown += characters[paragraph.Parts()[i].glyph.character];
                lines.push_back(ToUtf8(shown));
                // Comparing the words alone would miss a line that has the right text but sticks
                // out.
                EXPECT_LE(line.width, each.width + 0.01f) << each.text;
            }
            EXPECT_EQ(lines, each.lines) << each.text;
        }
    });
}

// Some signs are shared by several languages that draw them differently. The face chosen for one
// has to change with the language, while letters outside of that group keep theirs.
TEST_F(PanelsOfGame, ShapeSharedSignsAsTheLanguageDoes) {
    game.Do([] {
        // Shapes a text and takes the face of its first glyph; at throws if there is none, instead
        // of reading past the end.
        const auto faceOf = [](const char* text) {
            return Panels::Current().faces.Shape(Characters(text), false).at(0).face;
        };
        // Asked before the language is set, as the value to compare with.
        const int shared = faceOf("直");
        *languageOfSharedSigns = "ja";
        EXPECT_NE(faceOf("直"), shared);
        // Latin letters come from the first face whatever the language is.
        EXPECT_EQ(faceOf("A"), 0);
        EXPECT_EQ(faceOf("한"), shared) << "the Japanese font lacks it";
    });
}

// Looks at one letter at a time, so that neighbours and their spacing play no part. The list holds
// wide Cyrillic letters, accents and ligatures, where a sign is most likely to reach past its own
// space.
TEST_F(PanelsOfGame, NoLetterCoversTheNext) {
    game.Do([] {
        Panels& panels = Panels::Current();
        for (const char32_t letter : std::u32string(U"абвгдежзийклмнопрстуфхцчшщъыьэюяёДЩЪabcfijßäçł")) {
            const Glyph glyph = panels.faces.Shape({&letter, 1}, true).at(0);
            // With the margin that signs have in the atlas.
            const float margin = 0.15f;
            // The right side of the sign's square may go beyond the advance, where the next letter
            // starts, by less than the margin. More than that would lie over the neighbour.
            EXPECT_LT(panels.atlas.Find(glyph).place.high.x, glyph.advance + margin) << ToUtf8({&letter, 1});
        }
    });
}

// Counts signs, coloured signs and icons, which shows whether a tag was followed, shown as text or
// ignored, without a look at the colours themselves.
TEST_F(PanelsOfGame, FollowTagsButNotThoseOfOthers) {
    // In the first case d is coloured too, as the inner end tag goes back to the outer colour: b,
    // c and d make 3. Case doesn't matter, and a missing end tag colours the rest. A line break
    // and an icon count as one sign each, so the third has 4. An unknown colour is no tag, and all
    // its 25 characters stay. Text that went through WithoutTags can't colour anything, though it
    // stands in a text whose tags are followed.
    const struct {
        std::string text;
        Tags tags;
        std::size_t signs, coloured, icons;
    } cases[] = {
        {"a<color=#FF0000>b<color=green>c</color>d</color>e", Tags::Follow, 5, 3, 0},
        {"<Color=Green>ab", Tags::Follow, 2, 2, 0},
        {"a<br>b<icon=lock>", Tags::Follow, 4, 0, 1},
        {"1 < 2 <color=nonsense> 3>", Tags::Follow, 25, 0, 0},
        {"<color=red>x", Tags::Show, 12, 0, 0},
        {"<b>" + WithoutTags("<color=red>x") + "</b>", Tags::Follow, 13, 0, 0},
    };
    game.Do([&] {
        for (const auto& each : cases) {
            const Paragraph paragraph(Panels::Current().faces, each.text, false, each.tags);
            const auto& parts = paragraph.Parts();
            EXPECT_THAT(parts, SizeIs(each.signs)) << each.text;
            // Parts without a colour of their own hold none, so having a value is enough to count.
            EXPECT_EQ(std::ranges::count_if(parts, [](const auto& part) { return part.colour.has_value(); }),
                      static_cast<std::ptrdiff_t>(each.coloured))
                << each.text;
            EXPECT_EQ(std::ranges::count_if(parts, [](const auto& part) { return !part.icon.empty(); }),
                      static_cast<std::ptrdiff_t>(each.icons))
                << each.text;
        }
    });
}

// The beginning of an event's JSON that calls Say on the witness. It stops within the value: the
// test adds the word and closes the string, the object and the array.
const std::string Say = R"([{"object": "/Panel", "method": "Say", "value": ")";

// Goes through hands, presses by name and keys on three buttons: one that works, one that is not
// usable and one that is locked. The steps build on each other, since the hands stay where the
// last step left them.
TEST_F(PanelsOfGame, AButtonAnswersEveryKindOfPointer) {
    Show(R"(, "Column": {})", R"(
        {"name": "Go", "template": "Button", "components": {"Text": {"text": "Play"}, "Button": {"Pressed": )" +
                                  Say + R"(go"}]}}},
        {"name": "Off", "template": "Button", "components": {"Button": {"usable": false, "Pressed": )" +
                                  Say + R"(off"}]}}},
        {"name": "Closed", "template": "Button", "components": {"Button": {"locked": true, "Pressed": )" +
                                  Say + R"(closed"}]}}})");
    game.Do([&] {
        const Ref<Control> go = The<Control>("Go"), off = The<Control>("Off");
        const Vector3 at = go->transform.LocalPosition(), offAt = off->transform.LocalPosition();
        // Two hands, because a button has to stay lit until the last of them has gone.
        Pointer hand, other;
        std::vector<std::string> felt;
        // Collects what this one hand feels; the other hand and Press are not heard here.
        hand.Felt.Listen([&](const Theme::Feedback& feedback) { felt.push_back(feedback.sound); });

        Aim(hand, {at.x, at.y});
        Aim(other, {at.x, at.y});
        EXPECT_EQ(hand.Over(), go);
        EXPECT_EQ(go->State(), ControlState::Hovered);
        hand.SetPressed(true);
        EXPECT_EQ(go->State(), ControlState::Pressed);
        // The press takes effect when the button is let go, not when it goes down.
        EXPECT_THAT(Said(), IsEmpty());
        hand.SetPressed(false);
        EXPECT_THAT(Said(), ElementsAre("go"));

        // The trigger's pull moves the hand.
        const float edge = go->object.Get<Box>()->Inside().high.y;
        // Pressed 10 units within the upper rim and let go 40 beyond it. That is near enough to
        // count as a press of the same button.
        Aim(hand, {at.x, at.y + edge - 10});
        hand.SetPressed(true);
        Aim(hand, {at.x, at.y + edge + 40});
        hand.SetPressed(false);
        EXPECT_THAT(Said(), ElementsAre("go"));
        Aim(hand, {at.x, at.y});

        // Let go elsewhere.
        hand.SetPressed(true);
        // Moved far off, onto another control, before it is let go: neither of the two is pressed.
        Aim(hand, {offAt.x, offAt.y});
        hand.SetPressed(false);
        Aim(hand, {offAt.x, offAt.y});
        EXPECT_THAT(Said(), IsEmpty());
        EXPECT_EQ(go->State(), ControlState::Hovered) << "the other hand is still there";
        other.SetPressed(true);
        // The hand is taken away while it still holds the button down. The button must neither
        // fire nor stay lit.
        other.Rest();
        EXPECT_THAT(Said(), IsEmpty()) << "a hand that is gone has not pressed";
        EXPECT_EQ(go->State(), ControlState::Normal);

        // The hand is still over Off, so this is the refused press among the sounds below.
        hand.SetPressed(true);
        hand.SetPressed(false);
        Press("Closed");
        EXPECT_THAT(Said(), IsEmpty());
        const Theme& theme = Panels::Current().theme;
        // One hover, then three presses of Go by this hand, at its middle, at its rim and with the
        // release elsewhere, and last the refusal from Off. No second hover comes when the hand
        // returns to Go, where the other hand has been all the time.
        EXPECT_THAT(felt, ElementsAre(theme.hovered.sound, theme.pressed.sound, theme.pressed.sound,
                                      theme.pressed.sound, theme.refused.sound));

        // From behind, past it, and through a wall.
        EXPECT_FALSE(hand.Aim({at.x / 1000, at.y / 1000, 1}, -Vector3::Forward));
        // Far to the right of the canvas, whose half width is 0.5 in the world.
        EXPECT_FALSE(hand.Aim({3, 0, -1}, Vector3::Forward));
        // The last argument ends the ray after half a unit, while the canvas is one unit away, as
        // if a wall stood between.
        EXPECT_FALSE(hand.Aim({at.x / 1000, at.y / 1000, -1}, Vector3::Forward, 0.5f));
        EXPECT_EQ(hand.Over(), nullptr);

        // A control can be named by its object, by the text that it shows or by the end of its
        // path. A name that fits nothing throws, so a typing error in a test is noticed.
        Press("Go");
        Press("Play");
        Press("Panel/Go");
        EXPECT_THAT(Said(), ElementsAre("go", "go", "go"));
        EXPECT_THROW(Press("Pause"), std::runtime_error);

        Typing& keys = Typing::Current();
        // The first key lights the first control that can be used; it takes a second key to press
        // it.
        EXPECT_TRUE(keys.Press(PanelKey::Down));
        EXPECT_EQ(go->State(), ControlState::Hovered);
        EXPECT_TRUE(keys.Press(PanelKey::Enter));
        EXPECT_FALSE(keys.Press(PanelKey::Down)) << "the others can't be used";
        EXPECT_THAT(Said(), ElementsAre("go"));
    });

    // It shrinks while it is pressed, though not away from a hand at its rim.
    Pointer hand;
    // One unit within the right rim, where a shrunken button would no longer reach. The box is
    // asked each time, as its place may have changed.
    const auto aimAtRim = [&] {
        const Ref<Control> go = The<Control>("Go");
        const Vector3 at = go->transform.LocalPosition();
        Aim(hand, {at.x + go->object.Get<Box>()->Inside().high.x - 1, at.y});
    };
    game.Do([&] {
        aimAtRim();
        hand.SetPressed(true);
    });
    // Long enough for the button to have become smaller before the hand aims again.
    game.Run(0.5f);
    game.Do([&] {
        aimAtRim();
        hand.SetPressed(false);
        EXPECT_THAT(Said(), ElementsAre("go"));
    });
}

// News is above the button in the column, so showing or hiding it moves the button while it is
// held. Next is there to tell if the press lands on a neighbour instead.
TEST_F(PanelsOfGame, AButtonThatMovesUnderTheFingerIsPressedAllTheSame) {
    Show(R"(, "Column": {})", R"(
        {"name": "News", "active": false, "components": {"Box": {"size": [0, 300]}}},
        {"name": "Go", "template": "Button", "components": {"Button": {"Pressed": )" +
                                  Say + R"(go"}]}}},
        {"name": "Next", "template": "Button", "components": {"Button": {"Pressed": )" +
                                  Say + R"(next"}]}}})");
    game.Do([&] {
        const Vector3 at = The<Control>("Go")->transform.LocalPosition();
        Pointer hand;
        // First News appears and pushes the button down, then it goes and the button comes back
        // up. The place is read anew in each round, since the last one moved it.
        for (const bool comes : {true, false}) {
            const Vector3 now = The<Control>("Go")->transform.LocalPosition();
            Aim(hand, {now.x, now.y});
            hand.SetPressed(true);
            FindByPath("/Panel/News")->SetActive(comes);
            // A small move after the change makes the pointer look again at what lies under it.
            // The button it went down on has to win.
            Aim(hand, {now.x + 5, now.y});
            hand.SetPressed(false);
            EXPECT_THAT(Said(), ElementsAre("go"));
            // Confirms that the button really moved, by more than 200 units, and only while News
            // is shown. Without this the test could pass with nothing having happened.
            EXPECT_EQ(The<Control>("Go")->transform.LocalPosition().y < at.y - 200, comes);
        }
    });
}

// Puts the same button below parents with different components. Press has to throw where the
// button can't be reached, and the witness must have heard exactly one word or none.
TEST_F(PanelsOfGame, OnlyWhatCanBeSeenCanBePressed) {
    const std::string button =
        R"("template": "Button", "components": {"Button": {"Pressed": )" + Say + R"(go"}]}}})";
    // With an alpha of 0 or without input, the painter's Catch adds no target, so there is nothing
    // for a pointer to meet. Half an alpha still counts as seen.
    const struct {
        const char* what;
        std::string around;  // components of its parent
        bool works;
    } cases[] = {
        {"plain", R"("Box": {})", true},
        {"faded", R"("Group": {"alpha": 0.5})", true},
        {"invisible", R"("Group": {"alpha": 0})", false},
        {"without input", R"("Group": {"takesInput": false})", false},
        {"not usable", R"("Group": {"usable": false})", false},
        {"within a mask", R"("Box": {"size": [400, 400]}, "Mask": {})", true},
        {"beyond a mask",
         R"("Box": {"size": [400, 400], "offset": [0, 300]}, "Mask": {}, "Row": {"pack": "Right"})", true},
    };
    for (const auto& each : cases) {
        Show("", R"({"name": "Around", "components": {)" + each.around +
                     R"(}, "children": [{"name": "Go", )" + button + "]}");
        game.Do([&] {
            if (each.works)
                EXPECT_NO_THROW(Press("Go")) << each.what;
            else
                EXPECT_THROW(Press("Go"), std::runtime_error) << each.what;
            // Checked besides the exception, since a press that throws must not have told anyone
            // before.
            EXPECT_EQ(Said().size(), each.works ? 1u : 0u) << each.what;
        });
    }
}

// Compares two ways to the same look: the whole group made unusable, and each of its controls made
// so by itself. A control that forgets the group in its drawing would differ in its colours.
TEST_F(PanelsOfGame, AGroupThatCannotBeUsedLooksLikeItsControlsAndTakesNoKeys) {
    Show("", R"({"name": "Around", "components": {"Box": {}, "Group": {}, "Column": {}}, "children": [
        {"name": "Slider", "template": "Slider", "components": {"Slider": {"value": 0.5, "step": 0.25}}},
        {"name": "Switch", "template": "Switch", "components": {"Switch": {"on": true}}},
        {"name": "Button", "template": "Button", "components": {"Text": {"text": "Go"}}}]})");
    // Gathers the colour of every corner in the canvas's mesh. The shapes are the same both times,
    // so equal lists mean an equal picture.
    const auto colours = [&] {
        // Before that the colours are still on their way from one state to the other, and the
        // lists would differ by chance.
        game.Run(1);  // they fade
        std::vector<Colour> all;
        game.Do([&] {
            Panels::Current().Update();
            for (const PanelMesh::Corner& corner : FindFirst<Canvas>()->Mesh().corners)
                all.push_back(corner.colour);
        });
        return all;
    };
    game.Do([&] {
        const Ref<Slider> slider = The<Slider>("Around/Slider");
        // The first key lights the slider, and the second moves it by one step from 0.5 to 0.75.
        Typing::Current().Press(PanelKey::Next);
        Typing::Current().Press(PanelKey::Right);
        EXPECT_EQ(slider->Value(), 0.75f);
        The<Group>("Around")->SetUsable(false);
        // The slider is still the one that the keys had, so this shows that the group stops them
        // even there.
        Typing::Current().Press(PanelKey::Right);
        EXPECT_EQ(slider->Value(), 0.75f);
    });
    const std::vector<Colour> asGroup = colours();
    // The group is given back before its controls are switched off one by one. With both at once
    // it would be unclear which of them gave the look.
    game.Do([&] {
        The<Group>("Around")->SetUsable(true);
        for (const char* name : {"Slider", "Switch", "Button"})
            The<Control>("Around/" + std::string(name))->SetUsable(false);
    });
    EXPECT_TRUE(asGroup == colours());
}

// Draws the line between changes by the player, which are told, and settings by code, many of
// which are silent so that a menu can show a stored value without setting it again. Flip and
// SetIndex of the selector are told although code calls them.
TEST_F(PanelsOfGame, ControlsTellWhatThePlayerDidAndWhatCodeDid) {
    // A listener without a value: the event passes its own, as an index or a number.
    const auto tell = [](const char* method) {
        return R"([{"object": "/Panel", "method": ")" + std::string(method) + "\"}]";
    };
    Show(R"(, "Column": {})", R"(
        {"name": "Switch", "template": "Switch", "components": {"Switch": {"TurnedOn": )" +
                                  Say + R"(on"}], "TurnedOff": )" + Say + R"(off"}]}}},
        {"name": "Selector", "template": "Selector", "components": {"Selector": {"Changed": )" +
                                  tell("SayWhole") + R"(, "items": [
            {"title": "Easy", "Chosen": )" +
                                  Say + R"(easy"}]}, {"title": "Hard", "Chosen": )" + Say + R"(hard"}]}]}}},
        {"name": "Slider", "template": "Slider", "components": {"Slider": {"minimum": 10, "maximum": 20, "step": 2, "Changed": )" +
                                  tell("SayNumber") + R"(}}},
        {"name": "Drop", "template": "Drop-down", "components": {"DropDown": {"options": ["Snow", "Sand"], "Changed": )" +
                                  tell("SayWhole") + "}}}");
    game.Do([&] {
        const Ref<Switch> toggle = The<Switch>("Switch");
        // Silent, but the switch is on now, so the press turns it off and the flip turns it on
        // again.
        toggle->SetOn(true);
        EXPECT_THAT(Said(), IsEmpty());
        Press("Switch");
        toggle->Flip();
        EXPECT_THAT(Said(), ElementsAre("off", "on"));

        const Ref<Selector> selector = The<Selector>("Selector");
        // ShowIndex is the silent way. SetIndex tells first the item's own event and then the
        // general one with the index, and 7 is held to the last item, 1.
        selector->ShowIndex(1);
        EXPECT_THAT(Said(), IsEmpty());
        selector->SetIndex(0);
        selector->SetIndex(7);
        EXPECT_THAT(Said(), ElementsAre("easy", "0", "hard", "1"));
        EXPECT_EQ(The<Text>("Selector")->Get(), "Hard");
        // The left half goes back, and after the last comes the first.
        Pointer mouse;
        const Vector3 at = selector->transform.LocalPosition();
        // Aims to one side of the middle and clicks there, since the selector tells its halves
        // apart by where it was hit.
        const auto pressAt = [&](float side) {
            Aim(mouse, {at.x + side, at.y});
            mouse.SetPressed(true);
            mouse.SetPressed(false);
        };
        // From Hard the left side leads back to Easy, the right side on to Hard, and once more to
        // the right around to Easy.
        for (const float side : {-200.0f, 200.0f, 200.0f})
            pressAt(side);
        EXPECT_THAT(Said(), ElementsAre("easy", "0", "hard", "1", "easy", "0"));
        // If its word is a button, the ends still choose.
        selector->hasWordButton = true;
        // Far enough to the side to miss the word. From Easy the left end goes round to Hard, the
        // middle changes nothing, and the right end goes round to Easy again.
        const float end = selector->object.Get<Box>()->Extent().x * 0.3f;
        for (const float side : {-end, 0.0f, end})
            pressAt(side);
        EXPECT_THAT(Said(), ElementsAre("hard", "1", "easy", "0"));

        const Ref<Slider> slider = The<Slider>("Slider");
        // Held to the maximum of 20, and silent since code did it.
        slider->SetValue(100);
        EXPECT_EQ(slider->Value(), 20);
        EXPECT_THAT(Said(), IsEmpty());
        const Vector3 track = slider->transform.LocalPosition();
        Aim(mouse, {track.x, track.y});
        mouse.SetPressed(true);
        // A slider that is held follows the hand though it is far above it, and the place far to
        // the left gives the minimum. Every value told is one of the steps 10, 12 and so on up to
        // 20.
        Aim(mouse, {track.x + 100, track.y + 300});
        Aim(mouse, {track.x - 900, track.y});
        mouse.SetPressed(false);
        EXPECT_THAT(Said(), ElementsAre("14", "16", "10"));
        // The mouse leaves, so that the hover found by the next loop comes from the keys.
        mouse.Rest();
        // Goes from control to control until the slider is lit. It also ends when there is no next
        // one, so a slider out of reach fails the check below instead of looping on.
        while (Typing::Current().Press(PanelKey::Next) && !slider->IsHovered()) {
        }
        Typing::Current().Press(PanelKey::Right);
        EXPECT_THAT(Said(), ElementsAre("12"));

        const Ref<DropDown> drop = The<DropDown>("Drop");
        // Silent as well; the later choice of Snow is then a real change, from 1 to 0.
        drop->SetIndex(1);
        EXPECT_THAT(Said(), IsEmpty());
        Press("Drop");
        EXPECT_THROW(Press("Switch"), std::runtime_error) << "the open list lies before it";
        Press("Snow");
        EXPECT_THAT(Said(), ElementsAre("0"));
        EXPECT_EQ(drop->Option(), "Snow");
        drop->Open();
        // A click in the far corner, away from the open list, closes it. After that the switch can
        // be pressed again, and it goes from on to off.
        Aim(mouse, {-490, -490});
        mouse.SetPressed(true);
        mouse.SetPressed(false);
        Press("Switch");
        EXPECT_THAT(Said(), ElementsAre("off"));
    });
}

// Two canvases stand side by side, the right one turned and set a little apart like panels on a
// curved wall. Keys have to find the way between them by where the controls are in the world.
TEST_F(PanelsOfGame, ArrowsLeadOverToThePanelBeside) {
    // Both panels have the same three buttons. The third takes no keys, so it must be passed over
    // though it is next in the column.
    const auto panel = [](const std::string& name, const std::string& place) {
        return R"({"name": ")" + name + R"(", "scale": 0.001, )" + place +
               R"(, "components": {"Canvas": {"size": [1000, 1000]}, "Column": {}}, "children": [
                   {"name": "Upper", "template": "Button"}, {"name": "Lower", "template": "Button"},
                   {"name": "Unseen", "template": "Button", "components": {"Button": {"takesKeys": false}}}]})";
    };
    game.Write("scenes/wall.json",
               R"({"objects": [)" + panel("West", R"("position": [0, 0, 0])") + "," +
                   panel("East", R"("position": [1.1, 0, -0.3], "rotation": [0, 30, 0])") + "]}");
    game.Do([&] {
        ASSERT_TRUE(game.Get().scenes.Load("wall"));
        Panels::Current().Update();
        // True only if the key was used and the named control is lit afterwards.
        const auto leadsTo = [](PanelKey key, const char* path) {
            return Typing::Current().Press(key) && FindByPath(path)->Get<Control>()->IsHovered();
        };
        // Lights the first control, the upper one at the left, from which the rest starts.
        Typing::Current().Press(PanelKey::Down);
        EXPECT_TRUE(leadsTo(PanelKey::Down, "/West/Lower"));
        // Below there is only the button that takes no keys, so the key is not used and may serve
        // something else.
        EXPECT_FALSE(Typing::Current().Press(PanelKey::Down));
        // Leads to the button at the same height, not to the first one of the other panel.
        EXPECT_TRUE(leadsTo(PanelKey::Right, "/East/Lower"));
        EXPECT_FALSE(Typing::Current().Press(PanelKey::Right));
        EXPECT_TRUE(leadsTo(PanelKey::Up, "/East/Upper"));
        EXPECT_TRUE(leadsTo(PanelKey::Left, "/West/Upper"));
    });
}

// Three kinds of field take the same keys, both from a real keyboard and from the one on the
// panel. The text of the first is followed letter by letter, so each step depends on the one
// before.
TEST_F(PanelsOfGame, ATextFieldTakesWhatIsTyped) {
    Show(R"(, "Column": {})", R"(
        {"name": "Name", "template": "Text field", "components": {"TextField": {"text": "Ro", "longest": 6, "Ended": [{"object": "/Panel", "method": "Say"}]}}},
        {"name": "Price", "template": "Text field", "components": {"TextField": {"kind": "Number"}}},
        {"name": "Code", "template": "Text field", "components": {"TextField": {"kind": "Code"}}},
        {"name": "Keys", "template": "Keyboard", "components": {"Box": {"size": [900, 500]}}})");
    game.Do([&] {
        Typing& typing = Typing::Current();
        const Ref<TextField> name = The<TextField>("Name"), price = The<TextField>("Price");
        // No field is being edited yet, so this goes nowhere.
        typing.Type("lost");
        Press("Name");
        EXPECT_EQ(typing.Field(), name);
        typing.Press(PanelKey::End);
        // The line break is dropped, and the text is "Roök". Left and Backspace then take out the
        // ö and leave the cursor between o and k.
        typing.Type("ök\n");
        typing.Press(PanelKey::Left);
        typing.Press(PanelKey::Backspace);
        // The first letter is a Cyrillic one, which takes two bytes. With it the text has six
        // characters and seven bytes, so the limit counts characters; the marks after it find no
        // room. The tag stays plain text.
        typing.Type("о<b>!!");
        EXPECT_EQ(name->Get(), "Roо<bk") << "no longer than six characters";
        typing.Press(PanelKey::Backspace);
        // Backspace has made room for one. The two signs without a font are left out and use up no
        // room, so the b still fits.
        typing.Type("\U0001F600שb");
        EXPECT_EQ(name->Get(), "Roо<bk") << "neither font has the first two";
        typing.Press(PanelKey::Home);
        typing.Press(PanelKey::Delete);
        // Shift makes the next letter a capital. The second h is one too many and changes nothing.
        Press("shift");
        Press("h");
        Press("h");
        EXPECT_EQ(name->Get(), "Hoо<bk");
        // Typing alone doesn't end the edit; the enter key does, and passes the text on.
        EXPECT_THAT(Said(), IsEmpty());
        Press("enter");
        EXPECT_THAT(Said(), ElementsAre("Hoо<bk"));

        Press("Code");
        const Ref<TextField> code = The<TextField>("Code");
        // A code keeps its digits and leaves out the rest.
        typing.Type("1,5x0");
        EXPECT_EQ(code->Get(), "150");
        // With everything selected, a sign that is refused must not delete the selection either.
        typing.Press(PanelKey::All);
        typing.Type("x");
        EXPECT_EQ(code->Get(), "150") << "it doesn't take that";

        // A number is not cleaned in the same way, since leaving out the comma would turn it into
        // another amount. The text stays as typed.
        Press("Price");
        typing.Type("1,5x0");
        EXPECT_EQ(price->Get(), "1,5x0") << "150 would be another price";
        typing.Press(PanelKey::All);
        typing.Type("20");
        EXPECT_EQ(price->Get(), "20");
        // Left after selecting everything ends the selection and puts the cursor one place before
        // the end. Backspace then takes the 2, not the whole text.
        typing.Press(PanelKey::All);
        typing.Press(PanelKey::Left);
        typing.Press(PanelKey::Backspace);
        EXPECT_EQ(price->Get(), "0");
        Press("Name");
        Press("Price");
        // Price has no listener for the end of its edit, so the one word comes from Name as it
        // loses the keys.
        EXPECT_THAT(Said(), ElementsAre("Hoо<bk")) << "editing another one ends it";
        // Destroying the field in the middle of an edit must leave no field behind that later keys
        // would go to.
        price->object.Destroy();
        EXPECT_EQ(typing.Field(), nullptr);
    });
}

// A press on another control first ends the typing, and what listens to that may change the panel
// before the press itself is done. The target was found before the change, so it may have moved,
// been hidden or been destroyed by then.
TEST_F(PanelsOfGame, WhatIsPressedAnswersAlsoWhereTheEndOfTypingChangesThePanel) {
    Show(R"(, "Column": {})", R"(
        {"name": "Name", "template": "Text field"},
        {"name": "News", "active": false, "components": {"Box": {"size": [0, 300]}}},
        {"name": "Go", "template": "Button", "components": {"Button": {"Pressed": )" +
                                  Say + R"(go"}]}}},
        {"name": "Other", "template": "Text field"})");
    game.Do([&] {
        std::function<void()> change;
        // The update within the listener lays the panel out again at once, which is the hardest
        // case: places and targets are no longer those the press began with.
        The<TextField>("Name")->Ended.Listen([&](const std::string&) {
            change();
            Panels::Current().Update();
        });
        // The change is set after the field was entered, and it runs when the press on the other
        // control ends the edit.
        const auto pressAfterTyping = [&](const char* control, std::function<void()> then) {
            Press("Name");
            change = std::move(then);
            Press(control);
        };
        // News appears above the button and pushes it down, but the press still belongs to it.
        pressAfterTyping("Go", [] { FindByPath("/Panel/News")->SetActive(true); });
        EXPECT_THAT(Said(), ElementsAre("go"));
        pressAfterTyping("Other", [] { The<Control>("Other")->object.SetActive(false); });
        EXPECT_EQ(Typing::Current().Field(), nullptr) << "Nobody would see what is typed there.";
        // The button is gone before it could answer. Nothing is told, and the press has to get by
        // without it.
        pressAfterTyping("Go", [] { The<Control>("Go")->object.Destroy(); });
        EXPECT_THAT(Said(), IsEmpty());
    });
}

// Each edit ends in one of several ways, and the list at the end shows which text the field gave
// each time: Escape gives the text from before, Enter and a press elsewhere give the new one.
TEST_F(PanelsOfGame, EscapePutsBackWhatATextFieldHeld) {
    Show(R"(, "Column": {})", R"(
        {"name": "Name", "template": "Text field", "components": {"TextField": {"text": "Ro", "Ended": [{"object": "/Panel", "method": "Say"}]}}},
        {"name": "Other", "template": "Button"})");
    game.Do([&] {
        Typing& typing = Typing::Current();
        const Ref<TextField> name = The<TextField>("Name");
        // Selects what is there before typing, so the text replaces the old one instead of joining
        // it.
        const auto write = [&](const char* text) {
            Press("Name");
            typing.Press(PanelKey::All);
            typing.Type(text);
        };
        std::string followed;
        // Hears each change, also the one that Escape makes when it puts the old text back.
        // Whoever filters a list while the player types would otherwise keep the dropped text.
        name->Changed.Listen([&](const std::string& text) { followed = text; });
        write("Max");
        EXPECT_TRUE(typing.Press(PanelKey::Escape)) << "it closes nothing else";
        EXPECT_EQ(typing.Field(), nullptr);
        EXPECT_EQ(followed, "Ro") << "for a list that follows each key";
        // Accepted with Enter, so Mia is what the next Escape returns to, not the text from the
        // start.
        write("Mia");
        typing.Press(PanelKey::Enter);
        write("Max");
        typing.Press(PanelKey::Escape);
        write("Ann");
        Press("Other");
        // Typing an empty text does nothing, so it is the Backspace below that deletes the
        // selection.
        write("");
        typing.Press(PanelKey::Backspace);
        // Somebody else has changed it meanwhile.
        name->SetText("Ben");
        // Typed after code has set the text to Ben during the edit. Escape must return to Ben, not
        // to Ann, which the field held when the edit began.
        typing.Type("x");
        typing.Press(PanelKey::Escape);
        EXPECT_THAT(Said(), ElementsAre("Ro", "Mia", "Mia", "Ann", "Ben"));
    });
}

// Twenty rows in a box that shows only some of them, moved by drag, wheel, code and keys. The
// position runs from 0 at the top to 1 at the end.
TEST_F(PanelsOfGame, ScrollByDraggingAndByWheel) {
    // Each row says its own number, so a press on the wrong one is seen at once.
    std::string rows;
    for (int i = 1; i <= 20; ++i)
        rows += std::string(i > 1 ? "," : "") + R"({"name": "Row )" + std::to_string(i) +
                R"(", "template": "Button", "components": {"Button": {"Pressed": )" + Say +
                std::to_string(i) + R"("}]}}})";
    Show("", R"({"name": "List", "components": {"Box": {"size": [800, 400]}, "Scroll": {}}, "children": [
        {"name": "Rows", "components": {"Box": {"y": "Top"}, "Column": {"gap": 0}}, "children": [)" +
                 rows + "]}]}");
    game.Do([&] {
        const Ref<Scroll> scroll = The<Scroll>("List");
        // The box is 800 wide; the rows give up some of that while there is something to scroll.
        EXPECT_LT(The<Box>("List/Rows")->Extent().x, 790) << "beside the bar";
        Press("Row 2");
        // Beyond the lower rim and cut off, so there is nothing to press.
        EXPECT_THROW(Press("Row 9"), std::runtime_error);
        Pointer hand;
        // The hand goes down on a row and moves up by 280 units in two steps. It lets go over
        // another row, and neither may take that as a press.
        Aim(hand, {0, -100});
        hand.SetPressed(true);
        Aim(hand, {0, -50});
        Aim(hand, {0, 180});
        hand.SetPressed(false);
        EXPECT_THAT(Said(), ElementsAre("2")) << "a drag presses nothing";
        EXPECT_GT(scroll->Position(), 0.1f);
        Aim(hand, {0, 0});
        // Much farther than there is content, so the position has to stop at 1.
        hand.Scroll(1e6f);
        EXPECT_EQ(scroll->Position(), 1);
        Press("Row 20");
        EXPECT_THROW(Press("Row 2"), std::runtime_error);
        scroll->SetPosition(0);
        Press("Row 1");
        EXPECT_THAT(Said(), ElementsAre("20", "1"));

        Typing& keys = Typing::Current();
        // The first key lights row 1 and the twentieth row 20, so the keys also reach rows that
        // lie outside of the box. After that there is nowhere to go.
        for (int i = 1; i <= 20; ++i)
            EXPECT_TRUE(keys.Press(PanelKey::Down)) << i;
        EXPECT_FALSE(keys.Press(PanelKey::Down));
        keys.Press(PanelKey::Enter);
        // One key fewer, since row 20 is lit already; nineteen steps lead to row 1.
        for (int i = 1; i < 20; ++i)
            EXPECT_TRUE(keys.Press(PanelKey::Up)) << i;
        keys.Press(PanelKey::Enter);
        EXPECT_THAT(Said(), ElementsAre("20", "1")) << "also what is out of sight at first";
        // Two rows are left, which fit into the box. The bar goes, and the rows get the full width
        // back.
        for (int i = 3; i <= 20; ++i)
            FindByName("Row " + std::to_string(i))->Destroy();
        Panels::Current().Update();
        EXPECT_EQ(The<Box>("List/Rows")->Extent().x, 800) << "no bar";
        Press("Row 2");
    });
}

// A box on top of others is wider than the button it belongs to, and would stick out of the page
// at the right. In the world that is allowed, on the screen it is moved back.
TEST_F(PanelsOfGame, WhatFloatsOnTheScreenStaysWithinItsPanel) {
    Show("", R"(
        {"name": "Page", "components": {"Box": {"size": [400, 600], "x": "Left"}, "Plate": {}}, "children": [
            {"name": "Go", "template": "Button", "components": {"Box": {"size": [100, 80], "x": "Right"}},
             "children": [{"name": "Float", "components": {"Box": {"onTop": true, "x": "Centre", "y": "Middle",
                                                                  "size": [300, 60]}}}]}]})");
    game.Do([&] {
        // As large as the canvas, so that the screen itself leaves room and the page's rim is what
        // counts.
        Panels::Current().window = {1000, 1000};
        const Ref<Canvas> canvas = FindByName("Panel")->Get<Canvas>();
        const Ref<Box> box = The<Box>("Page/Go/Float");
        // The box is placed anew for each case. Its place is turned into the canvas's own units,
        // since its parent is the button, not the canvas.
        const auto rightEdge = [&](bool isOnScreen) {
            canvas->onScreen = isOnScreen;
            box->Float(Vertical::Top);
            Panels::Current().Update();
            return canvas->transform.PointToLocal(box->transform.Position()).x + box->Extent().x / 2;
        };
        // The page ends at -500 + 400 = -100 and the button's middle is at -150. The box reaches
        // 150 to each side of it, so up to 0.
        EXPECT_NEAR(rightEdge(false), 0, 1);
        // Moved to the left until its right edge meets that of the page.
        EXPECT_NEAR(rightEdge(true), -100, 1);
    });
}

// Tips cover the card they belong to, but the name in its foot must stay readable. A short and a
// long text are tried, as the long one needs more lines and so more height.
TEST_F(PanelsOfGame, ATipOfACardHidesNoName) {
    const auto card = [](const std::string& name, const std::string& tip) {
        return R"({"name": ")" + name + R"(", "components": {"Box": {"foot": 100}, "Plate": {}, "Button": {},
            "Tooltip": {"covers": true, "text": ")" +
               tip + R"("}, "Text": {"text": "Name"}}})";
    };
    Show("",
         R"({"name": "Cards", "components": {"Box": {"size": [1000, 660]}, "Grid": {"columns": 1, "gap": 20}},
                 "children": [)" +
             card("Above", "") + "," + card("Short", "Not yet") + "," +
             card("Long", "Not yet, as all that comes before it has to be done first of all") + "]}");
    // Lives through the frames in between, as the tip comes after a while of hovering.
    Pointer pointer;
    for (const std::string name : {"Short", "Long"}) {
        game.Do([&] {
            const Vector3 place = The<Box>("Cards/" + name)->transform.Position();
            // From the world back to the units of the canvas, which Aim expects.
            Aim(pointer, Vector2{place.x, place.y} * 1000);
        });
        game.Run(1);
        game.Do([&] {
            const Ref<Box> own = The<Box>("Cards/" + name);
            // The card's own name and the tip's text. The tip was added later and so comes last;
            // with any other number the check below would measure the wrong box.
            const std::vector<Ref<Text>> texts = own->object.GetAllBelow<Text>();
            ASSERT_THAT(texts, SizeIs(2)) << name;
            const Box& tip = *texts.back()->object.Get<Box>();
            // The tip's place is measured from the middle of the card, like the card's foot and
            // inside, so the three can be compared.
            const float middle = tip.transform.LocalPosition().y, half = tip.Extent().y / 2;
            // The lower edge stays above the foot, up to one unit for rounding. The upper one may
            // rise over the card by at most 20.
            EXPECT_GE(middle - half, own->Foot().high.y - 1) << name;
            EXPECT_LE(middle + half, own->Inside().high.y + 20) << name;
        });
    }
    // Leaves the card while the game still runs, before the pointer itself is gone.
    game.Do([&] { pointer.Rest(); });
}

// Seven records on pages of three follow the list through filling, turning, choosing, filling
// again and shrinking. The witness hears the number of the record, not the place of the row.
TEST_F(PanelsOfGame, AListShowsRecordsAndTurnsPages) {
    Show("", R"(
        {"name": "Page", "components": {"Box": {"size": [800, 900]}, "Column": {}}, "children": [
            {"name": "None", "template": "Label", "components": {"Text": {"text": "Nothing yet"}}},
            {"name": "Rows", "components": {"Column": {"gap": 0}, "List": {
                "row": {"template": "Button"}, "perPage": 3, "before": "../Before", "next": "../Next",
                "pageText": "../Number", "ifEmpty": "../None",
                "Pressed": [{"object": "/Panel", "method": "SayWhole"}]}}},
            {"name": "Before", "template": "Button"}, {"name": "Number", "template": "Label"},
            {"name": "Next", "template": "Button"}]})");
    const auto isSeen = [](const std::string& path) { return FindByPath("/Panel/Page/" + path)->IsActive(); };
    // Updates at once, so the rows can be pressed in the same block without waiting for a frame.
    const auto fill = [](std::vector<std::string> names) {
        The<List>("Page/Rows")->Fill(std::move(names), [](SceneObject& row, const std::string& name) {
            row.Get<Text>()->SetText(name);
        });
        Panels::Current().Update();
    };
    game.Do([&] {
        const Ref<List> list = The<List>("Page/Rows");
        // An empty list that was filled says so; one that still waits for its records shows
        // nothing.
        EXPECT_FALSE(isSeen("None")) << "it has not been filled yet";
        fill({});
        EXPECT_TRUE(isSeen("None"));
        fill({"A", "B", "C", "D", "E", "F", "G"});
        EXPECT_FALSE(isSeen("None"));
        Press("B");
        // Pages of 3, 3 and 1: G is record 2 * 3 + 0 = 6, though it uses the first row, where A
        // was before.
        Press("Next");
        Press("Next");
        EXPECT_EQ(The<Text>("Page/Number")->Get(), "3/3");
        Press("G");
        EXPECT_FALSE(The<Button>("Page/Next")->IsUsable());
        // Its record is on another page, and no row shows it now.
        EXPECT_THROW(Press("B"), std::runtime_error);
        EXPECT_THAT(Said(), ElementsAre("1", "6"));

        // The last page has one row, the first child, which now shows record 6. Filling with the
        // same number of records keeps both the page and this choice.
        list->Choose(6);
        fill({"A", "B", "C", "D", "E", "F", "H"});
        Press("H");
        EXPECT_TRUE(list->object.Child(0)->Get<Button>()->IsSelected()) << "the same list, asked for again";
        // Record 6 no longer exists, so the choice is dropped. The page falls back to the first,
        // and with one page the buttons go away.
        fill({"A", "B"});
        EXPECT_EQ(list->Chosen(), -1);
        Press("A");
        EXPECT_FALSE(isSeen("Next"));
        EXPECT_THAT(Said(), ElementsAre("6", "0"));
    });
}

// Making rows is slow, so a list adds 12 at once and the next ones frame by frame. With 200
// records that is one batch in Fill and 16 more frames.
TEST_F(PanelsOfGame, ALongListGrowsOverSomeFrames) {
    Show("", R"({"name": "Rows", "components": {"Column": {}, "List": {"row": {"template": "Button"}}}})");
    game.Do([&] {
        The<List>("Rows")->Fill(
            200, [](SceneObject& row, int record) { row.Get<Text>()->SetText(std::to_string(record)); });
        // Right after filling there are some rows but far from all; a list that made everything at
        // once would fail here.
        EXPECT_LT(The<List>("Rows")->object.ChildCount(), 50);
    });
    game.Run(1);
    game.Do([&] {
        const SceneObject& rows = The<List>("Rows")->object;
        ASSERT_EQ(rows.ChildCount(), 200);
        // The last row shows the last record, so the batches were added in order and none was
        // filled twice or left out.
        EXPECT_EQ(rows.Child(199)->Get<Text>()->Get(), "199");
    });
}

// Escape belongs to the dialog that was opened last, which isn't always the later one in the
// scene. So both orders of opening are tried with the same two dialogs.
TEST_F(PanelsOfGame, EscapeGivesTheSafeAnswerOfTheDialogOnTop) {
    // The answer No closes the dialog, and Yes leaves a word, so a wrong answer by Escape would be
    // heard.
    const auto dialog = [](const std::string& name) {
        return R"({"name": ")" + name +
               R"(", "template": "Dialog", "components": {"Dialog": {"safeAnswer": "No"}},
            "children": [
                {"name": "Yes", "template": "Button", "components": {"Button": {"Pressed": )" +
               Say + R"(yes"}]}}},
                {"name": "No", "template": "Button", "components": {"Button": {"Pressed": [{"object": "..", "method": "Close"}]}}}]})";
    };
    Show("", dialog("First") + "," + dialog("Second"));
    for (const auto& [before, after] : {std::pair("First", "Second"), std::pair("Second", "First")}) {
        game.Do([&] { The<Dialog>(before)->Open(); });
        // Gives the dialog time to finish its opening before the next one comes over it.
        game.Run(0.3f);
        game.Do([&] { The<Dialog>(after)->Open(); });
        game.Run(0.3f);
        game.Do([&] {
            const Ref<Dialog> lower = The<Dialog>(before), upper = The<Dialog>(after);
            Typing& keys = Typing::Current();
            // Lights an answer of the upper dialog first. Escape still has to give the one named
            // in the dialog, not the one that is lit.
            keys.Press(PanelKey::Next);
            EXPECT_TRUE(keys.Press(PanelKey::Escape));
            EXPECT_FALSE(upper->IsOpen()) << after;
            EXPECT_TRUE(lower->IsOpen()) << before;
            // With the upper dialog closed, the lower one is on top and takes the next Escape.
            // After that there is none, and the key is not used.
            EXPECT_TRUE(keys.Press(PanelKey::Escape));
            EXPECT_FALSE(lower->IsOpen());
            EXPECT_FALSE(keys.Press(PanelKey::Escape));
            EXPECT_THAT(Said(), ElementsAre());
        });
        // Both have to be closed fully before the round in the other order begins.
        game.Run(0.3f);
    }
}

// A dialog lies over the rest of the panel and keeps presses from it. The clock stands still here,
// so its motion can't depend on the time of the game, or it would never come up in a pause.
TEST_F(PanelsOfGame, ADialogLetsNothingElseBePressedAlsoInAPause) {
    Show(
        "",
        R"({"name": "Go", "template": "Button", "components": {"Box": {"y": "Bottom"}, "Button": {"Pressed": )" +
            Say + R"(go"}]}}},
        {"name": "Ask", "template": "Dialog", "children": [
            {"name": "Yes", "template": "Button", "components": {"Button": {"Pressed": [{"object": "..", "method": "Close"}]}}}]})");
    game.Do([&] {
        // Stops the game's time before the dialog opens, as a pause menu would.
        game.Get().clock.scale = 0;
        const Ref<Dialog> dialog = The<Dialog>("Ask");
        dialog->SetTitle("Leave?");
        dialog->Open();
        EXPECT_TRUE(dialog->IsOpen());
    });
    game.Run(0.3f);
    game.Do([&] {
        EXPECT_THROW(Press("Go"), std::runtime_error);
        // The dialog counts as closed as soon as it is answered, though its motion still runs. In
        // the same block the button below can already be pressed.
        Press("Yes");
        EXPECT_FALSE(The<Dialog>("Ask")->IsOpen());
        Press("Go");
        EXPECT_THAT(Said(), ElementsAre("go")) << "no motion makes the player wait";
    });
    game.Run(0.3f);
    // When the motion is over, the object itself is switched off.
    game.Do([&] { EXPECT_FALSE(The<Dialog>("Ask")->object.IsActive()); });
}

// The slider was lit by the keys before the dialog opened over it. Arrows must not reach it any
// more, even though nothing in the dialog uses them.
TEST_F(PanelsOfGame, ArrowsChangeNothingBelowADialog) {
    Show("", R"({"name": "Loud", "template": "Slider", "components": {"Slider": {"maximum": 10, "step": 1}}},
        {"name": "Ask", "template": "Dialog", "children": [{"name": "Yes", "template": "Button"}]})");
    game.Do([&] {
        Typing& keys = Typing::Current();
        keys.Press(PanelKey::Next);
        // Shows that the arrow works without a dialog; otherwise the second check would prove
        // nothing.
        keys.Press(PanelKey::Right);
        EXPECT_EQ(The<Slider>("Loud")->Value(), 1);
        The<Dialog>("Ask")->Open();
    });
    game.Run(0.3f);
    game.Do([&] {
        Typing::Current().Press(PanelKey::Right);
        EXPECT_EQ(The<Slider>("Loud")->Value(), 1);
    });
}

// A player who presses Enter as a dialog pops up has not read it. The first Enter presses neither
// the button that was lit before nor an answer of the dialog.
TEST_F(PanelsOfGame, EnterGivesNoAnswerThatWasNotChosen) {
    const std::string yes = R"({"name": "Yes", "template": "Button", "components": {"Button": {"Pressed": )" +
                            Say + R"(yes"}]}}})";
    Show("",
         R"({"name": "Delete", "template": "Button"}, {"name": "Ask", "template": "Dialog", "children": [)" +
             yes + "]}");
    game.Do([&] {
        Typing::Current().Press(PanelKey::Next);
        The<Dialog>("Ask")->Open();
    });
    game.Run(0.3f);
    game.Do([&] {
        Typing& keys = Typing::Current();
        keys.Press(PanelKey::Enter);
        EXPECT_THAT(Said(), ElementsAre());
        // Now an answer is lit on purpose, and the same key gives it.
        keys.Press(PanelKey::Next);
        keys.Press(PanelKey::Enter);
        EXPECT_THAT(Said(), ElementsAre("yes"));
    });
}

// Tabs pair a button with a page. The scene starts with index 1, the second page, so the first
// press has something to change.
TEST_F(PanelsOfGame, TabsShowOnePage) {
    Show(
        R"(, "Column": {}, "Tabs": {"index": 1, "pages": [{"tab": "A", "page": "First"}, {"tab": "B", "page": "Second"}]})",
        R"(
        {"name": "A", "template": "Button"}, {"name": "B", "template": "Button"},
        {"name": "First"}, {"name": "Second"})");
    game.Do([&] {
        // Looks at the first page alone and takes the second for shown if that is hidden.
        const auto open = [] { return FindByPath("/Panel/First")->IsActive() ? "First" : "Second"; };
        EXPECT_STREQ(open(), "Second");
        Press("A");
        EXPECT_STREQ(open(), "First");
        EXPECT_TRUE(The<Button>("A")->IsSelected());
        // Opened by the name of the page instead of by its tab.
        FindByName("Panel")->Get<Tabs>()->Open("Second");
        EXPECT_STREQ(open(), "Second");
    });
}

// Drawing costs time, so a canvas keeps its mesh until something that shows has changed. Some
// changes must lead to a new mesh here, and others must not.
TEST_F(PanelsOfGame, AreDrawnAnewOnlyWhenSomethingChanged) {
    Show(
        "",
        R"({"name": "Go", "template": "Button", "components": {"Box": {"y": "Top"}, "Text": {"text": "Play"}}}, {"name": "Other", "active": false, "template": "Label"})");
    // Lets the motions at the start come to rest, since an element in motion asks for a new mesh
    // by itself.
    game.Run(0.5f);
    game.Do([&] {
        const Ref<Canvas> canvas = FindFirst<Canvas>();
        // Updates and tells whether that gave a new version. It draws what is due as it asks, so a
        // second call without a change gives false.
        const auto isDrawn = [&] {
            const int before = canvas->Version();
            Panels::Current().Update();
            return canvas->Version() != before;
        };
        const Ref<SceneObject> go = FindByName("Go");
        const Ref<Text> text = go->Get<Text>();
        isDrawn();
        EXPECT_FALSE(isDrawn());
        // The mesh is in units of the canvas, so moving the whole canvas leaves it as it is.
        // Setting the same text again is no change either.
        canvas->transform.SetPosition({1, 2, 3});
        text->SetText("Play");
        EXPECT_FALSE(isDrawn());
        // A display may say the same in every frame.
        const Ref<Group> group = go->Add<Group>();
        // Both values are tried, so that each setting is once turned on and once off.
        for (const bool to : {false, true}) {
            // Sets everything that a display may set in each frame. The first call may change
            // things, and the time after it lets their fades end; the second call repeats the same
            // values and must cost nothing.
            const auto tell = [&] {
                text->SetPlainText("Play");
                go->Get<Button>()->SetSelected(to);
                group->SetTakesInput(!to);
                group->SetUsable(!to);
            };
            tell();
            isDrawn();
            game.Run(0.5f);
            isDrawn();
            tell();
            EXPECT_FALSE(isDrawn()) << to;
        }
        const std::size_t corners = canvas->Mesh().corners.size();
        text->SetText("Playing");
        EXPECT_TRUE(isDrawn());
        // Three letters more, each a square of four corners; nothing else in the mesh has changed.
        EXPECT_EQ(canvas->Mesh().corners.size(), corners + 3 * 4);

        FindByPath("/Panel/Other")->SetActive(true);
        EXPECT_TRUE(isDrawn());
        // Code moves it, and it stays there though the layout runs again.
        go->transform.SetLocalPosition({10, 20, 0});
        EXPECT_TRUE(isDrawn());
        // The new text makes the layout run again. A place that code has set must not be put back
        // by it.
        text->SetText("Play");
        EXPECT_TRUE(isDrawn());
        EXPECT_EQ(go->transform.LocalPosition(), (Vector3{10, 20, 0}));
        // Leaves a gap that has to be drawn once, and then the canvas is at rest again.
        go->Destroy();
        EXPECT_TRUE(isDrawn());
        EXPECT_FALSE(isDrawn());
    });
}

// Fills the atlas with ever new signs until it is emptied and begins a new edition. The mesh must
// then hold places of the new edition, as those of the old one would show other signs.
TEST_F(PanelsOfGame, OutgrowTheAtlas) {
    Show("", R"({"name": "A", "template": "Label"})");
    game.Do([&] {
        const Atlas& atlas = Panels::Current().atlas;
        const int edition = atlas.Edition();
        const Ref<Canvas> canvas = FindFirst<Canvas>();
        // Adds 300 characters a round that were not asked for before, beginning with the block of
        // Chinese characters. The bound in the loop ends the test if the atlas never starts anew.
        for (char32_t first = 0x4E00; atlas.Edition() == edition; first += 300) {
            std::u32string text;
            for (char32_t i = 0; i < 300; ++i)
                text += first + i;
            The<Text>("A")->SetText(ToUtf8(text));
            // Draws the text, which is what puts the signs into the atlas.
            Panels::Current().Update();
            ASSERT_LT(first, 0x9000u);
        }
        // The signs of this text are all in the new edition.
        for (const PanelMesh::Corner& corner : canvas->Mesh().corners)
            ASSERT_LE(corner.atlas.y * Atlas::Height, static_cast<float>(atlas.RowEnd()));
        // The second pass in Panels::Update has already drawn the canvas for the new edition, so
        // another update finds nothing to do.
        const int version = canvas->Version();
        Panels::Current().Update();
        EXPECT_EQ(canvas->Version(), version);
    });
}

// Takes the JSON from the documentation and loads it as a scene, so the example fails here when
// the classes or templates change.
TEST_F(PanelsOfGame, TheExampleOfTheReadmeWorks) {
    std::ifstream file(std::filesystem::path(CONTENT_FOLDER).parent_path() / "engine/panels/README.md");
    const std::string text(std::istreambuf_iterator<char>(file), {});
    // Skips the mark that opens the block, which is 7 characters long, to the first character of
    // the JSON.
    const std::size_t start = text.find("```json") + 7;
    // The example is a single object, so it is wrapped into the list that a scene consists of.
    game.Write("scenes/example.json",
               R"({"objects": [)" + text.substr(start, text.find("```", start) - start) + "]}");
    game.Do([&] {
        ASSERT_TRUE(game.Get().scenes.Load("example"));
        // The example's switch makes the slider beside it unusable, and its button closes the
        // panel.
        Press("Music");
        EXPECT_FALSE(FindByName("Loudness")->Get<Control>()->IsUsable());
        Press("Play");
        EXPECT_FALSE(FindByPath("/Options")->IsActive());
    });
}

// Pictures are kept as long as their scene lasts or somebody holds them. The test looks at both
// reasons one after the other through two changes of scene.
TEST_F(PanelsOfGame, LetGoOfPicturesWithTheirScene) {
    game.Write("panels/pictures/map.png", Image(2, 2).ToPng());
    for (const char* scene : {"scenes/Next.json", "scenes/Last.json"})
        game.Write(scene, R"({"objects": []})");
    game.Do([] {
        Panels& panels = Panels::Current();
        // Notes the name of the present scene, so that the next update drops pictures only if
        // another one was loaded.
        panels.Update();
        // A weak pointer keeps nothing alive, so what holds the image now is the list of the
        // scene's pictures.
        const std::weak_ptr<const Image> unused = panels.Picture({"map.png"});
        panels.Update();
        EXPECT_FALSE(unused.expired()) << "it may be shown again soon";

        // Now the test holds it as well, and the change of scene can't free it.
        std::shared_ptr<const Image> held = unused.lock();
        Game::Current()->scenes.Load("Next");
        panels.Update();
        // The weak map still finds the image, so no second copy is read. Asking for it also adds
        // it to the pictures of this scene.
        EXPECT_EQ(panels.Picture({"map.png"}), held) << "somebody still shows it";

        // Without this holder the scene's list is the last one, and the update after the next load
        // clears it.
        held = nullptr;
        Game::Current()->scenes.Load("Last");
        panels.Update();
        EXPECT_TRUE(unused.expired());
        // The entry in the map has expired by now, so the file is read once more.
        EXPECT_TRUE(panels.Picture({"map.png"})) << "it is read anew";
    });
}

}  // namespace
