/*
 * Drives two on-screen keyboards in a running game, one that edits another field and one that
 * reports its text through an event. Both tests compare leaving without a result with finishing by
 * Enter.
 */
#include <gtest/gtest.h>

#include "engine/panels/Press.h"
#include "engine/panels/Typing.h"
#include "game/spares/panels/UI_BNKeyboard.h"
#include "game/spares/panels/VRCoreKeyboard.h"
#include "game/testing/ManagedGame.h"

namespace {

// The panel is the parent from the start, so the element is created in its place on it.
Ref<SceneObject> PutOnPanel(const Ref<SceneObject>& panel, const std::string& name) {
    return Create(*Template(name), {.parent = panel});
}

TEST(Keyboards, ThePinPadChangesItsFieldOnlyAtEnter) {
    ManagedGame game;
    game.Start();
    game.Do([] {
        const Ref<SceneObject> panel = Create(*Template("Wall panel"));
        UI_BNKeyboard& pad = *PutOnPanel(panel, "Pin pad")->Get<UI_BNKeyboard>();
        pad.name = PutOnPanel(panel, "Text field")->Get<TextField>();
        pad.name->SetText("12");

        pad.ShowKeyboard();
        Press("9");
        // Escape drops the 9, so the field keeps its "12".
        Typing::Current().Press(PanelKey::Escape);
        EXPECT_FALSE(pad.KeyboardVisible());
        EXPECT_EQ(pad.name->Get(), "12");

        pad.ShowKeyboard();
        Press("erase");
        Press("7");
        // From "12", erase leaves "1" and 7 makes "17"; the x is refused and the 5 taken, which
        // gives "175".
        Typing::Current().Type("x5");
        Press("enter");
        EXPECT_FALSE(pad.KeyboardVisible());
        EXPECT_EQ(pad.name->Get(), "175");
    });
}

TEST(Keyboards, AnAbandonedTextComesBackButNoPassword) {
    ManagedGame game;
    game.Start();
    std::vector<std::string> told;
    game.Do([&] {
        VRCoreKeyboard::FinishedTyping->Listen([&](std::string text) { told.push_back(text); });
        VRCoreKeyboard& keys =
            *PutOnPanel(Create(*Template("Hand panel")), "Text keyboard")->Get<VRCoreKeyboard>();
        for (const int type : {0, VRCoreKeyboard::Password}) {
            keys.ShowKeyboard("ro", type);
            keys.HideKeyboard();
            // The keyboard is hidden by now, so this key must not reach the text.
            keys.ClickKey("x");
            // Opening with no text brings back the abandoned "ro", but nothing after a password.
            keys.ShowKeyboard("", 0);
            keys.ToggleShift();
            keys.ClickKey("o");
            // Shift holds for one key only: o comes out as "O", and then "K" as "k", which makes
            // "roOk".
            keys.ClickKey("K");
            keys.Enter();
        }
    });
    EXPECT_EQ(told, (std::vector<std::string>{"roOk", "Ok"}));
}

}  // namespace
