/*
 * Tests the counter, the typed text, the sliding panel and the tips on a running game whose clock
 * stands still, so whatever moves here does so in real time. Each test puts its component on the
 * label or on a button, changes it inside game.Do and then lets frames pass. TextsWithin collects
 * what the label showed on the way.
 */
#include <gmock/gmock.h>

#include "engine/panels/Control.h"
#include "engine/panels/Group.h"
#include "engine/panels/Text.h"
#include "game/command_ui/animators/CountUIAnimator.h"
#include "game/command_ui/animators/TextWritter.h"
#include "game/command_ui/animators/ToolTipController.h"
#include "game/command_ui/animators/UIAnimator.h"
#include "game/testing/ManagedGame.h"

namespace {

using testing::ElementsAre;

/// All of it in a pause, in which menus have to work.
class Animators : public testing::Test {
protected:
    Animators() {
        game.Start();
        game.Do([&] {
            Game::Current()->clock.scale = 0;
            label = Create(*Template("Label"))->Get<Text>();
        });
    }
    std::vector<std::string> TextsWithin(float seconds) {
        std::vector<std::string> seen;
        // Takes 90 steps for a second. A text is noted only when it differs from the last one
        // noted, and the first is compared with an empty one, so what the label still shows from
        // before comes first in the list.
        for (int frame = 0; frame < seconds * 90; ++frame) {
            game.Step();
            game.Do([&] {
                if (label->Get() != (seen.empty() ? "" : seen.back()))
                    seen.push_back(label->Get());
            });
        }
        return seen;
    }

    ManagedGame game;
    Ref<Text> label;
};

TEST_F(Animators, ACountNeverPassesItsEndAndIsThereAtOnceWhenHidden) {
    Ref<CountUIAnimator> counter;
    int ends = 0;
    game.Do([&] {
        counter = label->object.Add<CountUIAnimator>();
        counter->targetTxt = label;
        counter->OnAnimationEnded.Listen([&] { ++ends; });
        counter->AnimateText(0, 1000, 0.1f, 300);
    });
    // The fourth step would reach 1,200 and is held at the end value.
    EXPECT_THAT(TextsWithin(1), ElementsAre("300", "600", "900", "1,000"));
    game.Do([&] { counter->AnimateText(5, 3, 0.1f, 0); });
    // The 1,000 is left from the first count. A delta of 0 is raised to 1, so the count goes down
    // by 4 and 3 and does not stand still.
    EXPECT_THAT(TextsWithin(1), ElementsAre("1,000", "4", "3"));
    game.Do([&] {
        counter->AnimateText(0, 50, 0.1f, 1);
        label->object.SetActive(false);
    });
    // Hiding the object in the middle of the count writes the last number at once but raises no
    // event, so only the two finished counts are in `ends`.
    EXPECT_THAT(TextsWithin(1), ElementsAre("50"));
    EXPECT_EQ(ends, 2);
}

TEST_F(Animators, TypingCutsNoSignInTwo) {
    game.Do([&] {
        const Ref<TextWritter> writer = label->object.Add<TextWritter>();
        writer->textField = label;
        writer->text = "兵 ä";
    });
    // The blank takes no wait, so the text with the blank at its end is never there when a frame
    // is over. The first sign has three bytes in UTF-8; cut by bytes, it would show up broken.
    EXPECT_THAT(TextsWithin(0.5f), ElementsAre("兵", "兵 ä"));
}

TEST_F(Animators, APanelSlidesInOrIsThereAtOnce) {
    Ref<UIAnimator> animator;
    game.Do([&] {
        label->object.Add<Group>();
        animator = label->object.Add<UIAnimator>();
        animator->alwaysUpdatePosition = true;
        animator->duration = 1;
        animator->endPoint = {8, 0, 0};
        animator->TriggerEffect();
    });
    game.Run(0.5f);
    game.With([&](AppSettings& settings) {
        // At half the time the move, which slows down towards its end, has covered 7 of 8 units (1
        // - 0.5³ = 0.875). The fade is not eased and stands at 0.5.
        EXPECT_NEAR(animator->transform.LocalPosition().x, 7, 0.01f);
        EXPECT_NEAR(animator->canvas->Alpha(), 0.5f, 0.01f);
        settings.disableContextualTween = true;
        animator->TriggerEffect();
        // No frame passes between the call and these checks: without motion the end has to be
        // reached within TriggerEffect.
        EXPECT_EQ(animator->transform.LocalPosition().x, 8);
        EXPECT_EQ(animator->canvas->Alpha(), 1);
        EXPECT_FALSE(animator->isAnimating);
    });
}

TEST_F(Animators, ATipWaitsForAPointerThatStays) {
    Ref<Control> button;
    game.Do([&] {
        button = Create(*Template("Button"))->Get<Control>();
        const Ref<ToolTipController> tip = button->object.Add<ToolTipController>();
        tip->infoPanel = label->object;
        tip->showUpDelay = 0.3f;
    });
    // The tip listens to its button only from its first frame on; a pointer that entered before
    // would go unnoticed.
    game.Step();
    for (const bool stays : {false, true}) {
        game.Do([&] { button->Enter(); });
        game.Run(stays ? 0.4f : 0.2f);
        game.Do([&] {
            // In the first round nothing has hidden the label yet, so its being active would prove
            // nothing.
            if (stays)
                EXPECT_TRUE(label->object.IsActive());
            button->Leave();
        });
        // Longer than the delay of 0.3 s: a wait that outlived the pointer would show the tip by
        // now.
        game.Run(0.4f);
        game.Do([&] { EXPECT_FALSE(label->object.IsActive()); });
    }
}

TEST_F(Animators, ControlsThatShareAPlaceForTipsShowTheirOwnThere) {
    std::vector<Ref<Control>> buttons;
    game.Do([&] {
        for (const char* key : {"First", "Second"}) {
            buttons.push_back(Create(*Template("Button"))->Get<Control>());
            const Ref<ToolTipController> tip = buttons.back()->object.Add<ToolTipController>();
            tip->infoPanel = label->object;
            tip->infoText = label;
            tip->tipKey = key;
        }
    });
    game.Step();
    for (const Ref<Control>& button : buttons)
        game.Do([&] {
            button->Enter();
            // There is no delay here, so the tip is up within Enter. Both buttons write into the
            // same label, and each has to bring its own text again.
            EXPECT_EQ(label->Get(), button == buttons[0] ? "First" : "Second");
            button->Leave();
        });
}

}  // namespace
