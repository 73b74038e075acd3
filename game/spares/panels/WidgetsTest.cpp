#include <gtest/gtest.h>

#include "engine/objects/Create.h"
#include "engine/panels/Canvas.h"
#include "engine/panels/Pointer.h"
#include "game/spares/panels/VRButton.h"
#include "game/spares/panels/VRSlider.h"
#include "game/spares/panels/VRToggle.h"
#include "game/testing/Story.h"

namespace {

TEST(PointerWidgets, ActOnceWhenTheTriggerGoesDown) {
    Story story;
    story.Add("Ann").game.Do([] {
        Canvas& canvas = *CreateEmpty("Panel")->Add<Canvas>();
        SceneObject& element = *CreateEmpty("Widget", {.parent = canvas.object});
        Pointer pointer;
        const auto pull = [&](Vector2 point) {
            pointer.AimAt(canvas, point);
            pointer.SetPressed(true);
        };

        const Ref<VRButton> button = element.Add<VRButton>();
        int presses = 0;
        button->Pressed.Listen([&] { ++presses; });
        pull({});
        EXPECT_EQ(presses, 1);
        pointer.Rest();
        EXPECT_EQ(presses, 1);
        button->Destroy();

        const Ref<VRToggle> toggle = element.Add<VRToggle>();
        pull({});
        EXPECT_TRUE(toggle->Enabled());
        pointer.Rest();
        EXPECT_TRUE(toggle->Enabled());
        toggle->Destroy();

        const Ref<VRSlider> slider = element.Add<VRSlider>();
        pull({});
        pointer.AimAt(canvas, {5000, 0});
        EXPECT_EQ(slider->XPercent(), 1);
    });
}

}  // namespace
