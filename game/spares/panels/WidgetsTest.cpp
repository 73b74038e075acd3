/*
 * Tests the spare panel widgets by their visible results. A pointer presses a button, a switch and
 * a slider on a canvas, a refused address is looked for in the log, and a panel is compared before
 * and after `UIOptimizer` has worked on it. The games run only as long as a test tells them to, so
 * times can be chosen to fall just before or after an event.
 */
#include <gmock/gmock.h>

#include "engine/content/Templates.h"
#include "engine/objects/Create.h"
#include "engine/objects/Find.h"
#include "engine/panels/Canvas.h"
#include "engine/panels/Panels.h"
#include "engine/panels/Pointer.h"
#include "game/spares/panels/UIOptimizer.h"
#include "game/spares/panels/URLOpener.h"
#include "game/spares/panels/VRButton.h"
#include "game/spares/panels/VRSlider.h"
#include "game/spares/panels/VRToggle.h"
#include "game/spares/panels/VectorUtil.h"
#include "game/testing/Story.h"
#include "game/testing/WholeGame.h"

namespace {

TEST(PointerWidgets, ActOnceWhenTheTriggerGoesDown) {
    Story story;
    story.Add("Ann").game.Do([] {
        Canvas& canvas = *CreateEmpty("Panel")->Add<Canvas>();
        SceneObject& element = *CreateEmpty("Widget", {.parent = canvas.object});
        Pointer pointer;
        // The pointer has to rest on the widget before the trigger goes down, so that the press
        // lands there.
        const auto pull = [&](Vector2 point) {
            pointer.AimAt(canvas, point);
            pointer.SetPressed(true);
        };

        const Ref<VRButton> button = element.Add<VRButton>();
        int presses = 0;
        button->Pressed.Listen([&] { ++presses; });
        pull({});
        EXPECT_EQ(presses, 1);
        // By default the button acts on the press and ignores the release, so the count has to
        // stay at 1.
        pointer.Rest();
        EXPECT_EQ(presses, 1);
        // The widgets take turns on one element, so each goes before the next comes.
        button->Destroy();

        const Ref<VRToggle> toggle = element.Add<VRToggle>();
        pull({});
        EXPECT_TRUE(toggle->Enabled());
        // The switch has flipped at the press; a second flip at the release would turn it off
        // again.
        pointer.Rest();
        EXPECT_TRUE(toggle->Enabled());
        toggle->Destroy();

        const Ref<VRSlider> slider = element.Add<VRSlider>();
        pull({});
        // Drags far past the right end with the trigger still held. The share has to stop at 1.
        pointer.AimAt(canvas, {5000, 0});
        EXPECT_EQ(slider->XPercent(), 1);
    });
}

TEST(SparePanels, OnlyPagesOfTheWebAreOpened) {
    TestGame game;
    std::string logged;
    game.Do([&] {
        // Keeps the latest entry only, which is enough as the refusal is the last thing logged
        // here.
        Game::Current()->log.Written.Listen([&](const LogEntry& entry) { logged = entry.text; });
        CreateEmpty("Link")->Add<URLOpener>()->OpenURL("file:///nothing");
    });
    EXPECT_THAT(logged, testing::HasSubstr("no page of the web"));
}

TEST(SparePanels, AFlattenedPanelKeepsItsLook) {
    WholeGame game;
    std::map<std::string, Vector3> places;
    Ref<SceneObject> panel;
    game.Do([&] {
        panel = Create(*Template("Wall panel"));
        const auto add = [](const char* name, Ref<SceneObject> parent, bool isMarked) {
            const Ref<SceneObject> element = Create(*Template("Button"), {.parent = parent});
            element->SetName(name);
            element->SetTag(isMarked ? "Test" : "");
            return element;
        };
        // The inner call runs first, so a hangs under C, and C under the panel. B hangs under
        // Holder, the only one of the four that isn't marked.
        add("a", add("C", panel, true), true);
        add("B", add("Holder", panel, false), true);
        panel->Add<UIOptimizer>()->waitSeconds = 1;
    });
    // Ends at 0.9 of the 1 second to wait, so the places noted next are those from before the
    // flattening.
    game.Run(0.9f);
    game.Do([&] {
        Panels::Current().Update();
        for (const char* name : {"a", "B", "C", "Holder"})
            places[name] = FindByName(name)->transform.Position();
    });
    // Brings the time to 1.1 seconds, just past the wait.
    game.Run(0.2f);
    game.Do([&] {
        Panels::Current().Update();
        std::vector<std::string> order;
        for (const Ref<SceneObject>& child : panel->Children()) {
            order.push_back(child->Name());
            EXPECT_LT(Distance(child->transform.Position(), places[child->Name()]), 1e-3f) << child->Name();
        }
        // The marked ones now all lie directly under the panel, behind Holder. They stand as a, B,
        // C, though C was made before a, and capitals come before small letters in ASCII.
        EXPECT_THAT(order, testing::ElementsAre("Holder", "a", "B", "C"));
    });
}

// From the corners 1, 2 and 4, 8 come a width of 4 - 1 = 3 and a height of 8 - 2 = 6.
TEST(VectorUtil, GivesTheSizeRatherThanTheOtherCorner) {
    EXPECT_THAT(VectorUtil::ToVector({{1, 2}, {4, 8}}), testing::ElementsAre(1, 2, 3, 6));
}

}  // namespace
