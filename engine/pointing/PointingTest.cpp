/*
 * Plays through the pointing components with scripted input, from the device to the pressed button
 * or the typed text. The fixture builds a player and a wall panel, and its helpers turn the name
 * of a control into a mouse movement or a hand's direction. Changes to the scene go through
 * game.Do, after which the game must run for a step or more before the results are checked. All
 * listeners count into the one number presses.
 */
#include <gmock/gmock.h>

#include "engine/content/Templates.h"
#include "engine/input/Classes.h"
#include "engine/input/Input.h"
#include "engine/input/ScriptedInput.h"
#include "engine/maths/Numbers.h"
#include "engine/objects/Create.h"
#include "engine/objects/Find.h"
#include "engine/panels/Button.h"
#include "engine/panels/Classes.h"
#include "engine/panels/Press.h"
#include "engine/panels/Typing.h"
#include "engine/pointing/Classes.h"
#include "engine/scenery/Classes.h"
#include "engine/scenery/GameScreen.h"
#include "engine/sound/Classes.h"
#include "engine/testing/TestGame.h"

namespace {

ClassList Classes() {
    ClassList classes;
    for (const auto add : {AddInputClasses, AddPanelClasses, AddPointingClasses, AddScenery, AddSoundClasses})
        add(classes);
    return classes;
}

/// A player at the origin, before a wall with the button "Play" and the field "Name".
class Pointing : public testing::Test {
protected:
    void SetUp() override {
        game.Do([&] {
            // The scripted player replaces all other sources, so real devices can't disturb a
            // test. The fixed screen size is what MoveMouseTo reckons with.
            input->sources = {player};
            *gameScreen = {.width = 1600, .height = 900};
            Create(*Template("Eyes and ears"));
            Create(*Template("Pointing hands"));
            const Ref<SceneObject> wall =
                Create(*Template("Wall panel"), {.position = Vector3{0.6f, 0, 2.5f}});
            const Ref<SceneObject> button = Create(*Template("Button"), {.parent = wall});
            button->SetName("Play");
            button->Get<Button>()->Pressed.Listen([this] { ++presses; });
            Create(*Template("Text field"), {.parent = wall})->SetName("Name");
        });
        game.Step();
    }

    void Do(ScriptedInput::Deed deed) {
        player->Do(std::move(deed));
        game.Run(0.05f);
    }
    Vector3 PlaceOf(const char* control) {
        Vector3 place;
        game.Do([&] {
            // Brings the panels up to date before the place is read, since controls may have been
            // created or moved just before.
            Panels::Current().Update();
            place = FindControl(control)->transform.Position();
        });
        return place;
    }
    void MoveMouseTo(const char* control) {
        const Vector3 at = PlaceOf(control);
        // Projects the place onto the screen by hand, for eyes at the origin that see 60 degrees
        // from top to bottom. At a distance of one metre, a metre spans 450 / tan 30°, about 779
        // pixels, so a point at x = 0.6 and z = 2.5 lies 187 pixels right of the middle, at 987.
        const Vector2 pixel =
            Vector2{800, 450} + Vector2{at.x, at.y} * (450 / std::tan(30 * ToRadians) / at.z);
        Vector2 way;
        // The script moves the mouse by a distance, not to a place, so the present place is taken
        // off.
        game.Do([&] { way = pixel - input->mouse.place; });
        Do({.moveMouse = way});
    }
    void PointAt(const char* control, Vector3 hand = {0.2f, -0.4f, 0.2f}) {
        Do({.place = {{BodyPart::RightHand, hand, Quaternion::Look(PlaceOf(control) - hand)}}});
    }
    // Sends a bare stroke without text for one step. It is added as the last source, so pop_back
    // takes away just this one and leaves the player.
    void Strike(Key key) {
        struct Stroke : InputSource {
            explicit Stroke(Key key) : key(key) {}
            void Read(Input& input) override { input.strokes.push_back({.key = key}); }
            Key key;
        };
        game.Do([&] { input->sources.push_back(std::make_shared<Stroke>(key)); });
        game.Step();
        game.Do([&] { input->sources.pop_back(); });
    }
    std::string Name() {
        std::string name;
        game.Do([&] { name = FindFirst<TextField>()->Get(); });
        return name;
    }

    TestGame game{Classes(), CONTENT_FOLDER};
    std::shared_ptr<ScriptedInput> player = std::make_shared<ScriptedInput>();
    int presses = 0;
};

TEST_F(Pointing, TheMousePressesWhatItIsOverAlsoInAPause) {
    // Nothing is under the mouse yet, so this click must not count.
    Do({.hold = {Key::MouseLeft}});
    EXPECT_EQ(presses, 0);
    // Stops the game's clock, but panels have to go on answering.
    game.Do([&] { game.Get().clock.scale = 0; });
    MoveMouseTo("Play");
    Do({.hold = {Key::MouseLeft}});
    EXPECT_EQ(presses, 1);
}

TEST_F(Pointing, KeysLeadTheWayPastAMouseThatLiesStill) {
    MoveMouseTo("Name");
    // The mouse still lies over "Name", yet the button gets pressed: the keys have chosen "Play"
    // and the pointer rests.
    Strike(Key::Tab);
    Strike(Key::Enter);
    EXPECT_EQ(presses, 1);

    Strike(Key::Down);
    Strike(Key::Enter);
    // W is held while the text arrives, as it would be in real typing, and the field must get the
    // text alone.
    Do({.hold = {Key::W}, .type = "Rook"});
    EXPECT_EQ(Name(), "Rook");
    game.Do([] { EXPECT_TRUE(input->isTyping); });
    Strike(Key::Enter);
    game.Do([] { EXPECT_FALSE(input->isTyping); });
}

TEST_F(Pointing, AHandPressesFeelsItAndTypesOnKeysThatComeToIt) {
    PointAt("Play");
    // Merely coming over the button gives one pulse.
    EXPECT_EQ(player->felt.size(), 1u);
    Do({.hold = {Key::RightTrigger}});
    EXPECT_EQ(presses, 1);

    // The order matters: the keys can be found only once pressing "Name" has called the keyboard,
    // and "enter" sends it away again.
    for (const char* control : {"Name", "h", "i", "enter"}) {
        PointAt(control);
        Do({.hold = {Key::RightTrigger}});
    }
    EXPECT_EQ(Name(), "hi");
    // Only the wall's own canvas is left, so the keyboard is gone.
    game.Do([] { EXPECT_EQ(Panels::Current().Canvases().size(), 1u); });
}

TEST_F(Pointing, TheKeysLeaveFreeWhatComesBelowTheField) {
    game.Do([&] {
        const Ref<SceneObject> done =
            Create(*Template("Button"), {.parent = FindControl("Name")->object.Parent()});
        done->SetName("Done");
        done->Get<Button>()->Pressed.Listen([this] { ++presses; });
    });
    // For the eyes, and for a hand that hangs low.
    for (const Vector3 from : {Vector3::Zero, Vector3{0.15f, -0.55f, 0.3f}})
        for (const char* control : {"Name", "o", "Done"}) {
            PointAt(control, from);
            Do({.hold = {Key::RightTrigger}});
        }
    // Each of the two rounds types one "o" into the same field and presses "Done" once. "Play"
    // would count too, so 2 also shows that it wasn't hit.
    EXPECT_EQ(Name(), "oo");
    EXPECT_EQ(presses, 2);
}

TEST_F(Pointing, TheKeysComeIntoTheViewOfWhoLooksAtTheFieldOfATallPanel) {
    game.Do([] {
        for (int line = 0; line < 8; ++line)
            Create(*Template("Button"), {.parent = FindControl("Name")->object.Parent()});
    });
    PointAt("Name");
    Do({.hold = {Key::RightTrigger}});
    const Vector3 field = PlaceOf("Name");
    // The eyes are at the origin, so places serve as directions and the angle between them is what
    // the player sees.
    for (const char* key : {"1", "0", "@", "enter"})
        EXPECT_LT(Angle(field, PlaceOf(key)), 33) << key;
}

}  // namespace
