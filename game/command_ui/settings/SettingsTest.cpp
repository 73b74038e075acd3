#include <gmock/gmock.h>

#include "engine/objects/Find.h"
#include "engine/panels/Selector.h"
#include "engine/panels/Switch.h"
#include "engine/sound/Sounds.h"
#include "game/command_ui/menu/ContextualUIController.h"
#include "game/command_ui/pointer/VRPointer.h"
#include "game/command_ui/settings/ContextualUISettings.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/interaction/VRInteractor.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/testing/Overflow.h"
#include "game/testing/Story.h"

namespace {

class SettingsPage : public testing::Test {
protected:
    void SetUp() override {
        ASSERT_TRUE(ann.Plays(R"(
            until health > 0
            wait 1.5
            hand left -0.2,-0.25,0.4 -10,0,0
            tap RightLower
            press "Settings tab")"));
    }

    static ContextualUISettings& Page() { return *FindFirst<ContextualUISettings>(); }

    Story story;
    Story::Player& ann = story.Add("Ann", Story::Gear::Headset, "Desert");
};

/// Reads what is saved, as a new start of the game does.
struct RestartedOptions : PlayerOptions {
    RestartedOptions() { LoadOptions(); }
};

TEST_F(SettingsPage, EveryRowChangesItsSettingAndARestartKeepsIt) {
    ann.game.Do([] {
        const auto chosen = [](std::size_t sheet, std::size_t row) {
            return SettingsSheets()[sheet].settings[row].chosen();
        };
        const std::vector<SettingsSheet> sheets = SettingsSheets();
        for (std::size_t sheet = 0; sheet < sheets.size(); ++sheet) {
            Page().sheetSelector->SetIndex(int(sheet));
            for (std::size_t row = 0; row < sheets[sheet].settings.size(); ++row) {
                SCOPED_TRACE(sheets[sheet].settings[row].title);
                const int before = chosen(sheet, row);
                if (const Ref<Switch> toggle = Page().rows.at(row)->GetBelow<Switch>())
                    toggle->Flip();
                else
                    Page().rows.at(row)->GetBelow<Selector>()->Previous();
                const int after = chosen(sheet, row);
                EXPECT_NE(after, before);
                if (sheets[sheet].title == "Spectator")  // for this run only
                    continue;
                static_cast<PlayerOptions&>(*AppSettings::instance) = RestartedOptions();
                EXPECT_EQ(chosen(sheet, row), after);
            }
        }
        EXPECT_NEAR(sounds->mixer.Get("MasterVolume").value(), -0.92f, 0.01f);
        EXPECT_EQ(sounds->mixer.Get("PlayerVoice"), -80);
        EXPECT_TRUE(ZelvorPlayerController::instance->LeftHand->object.Get<VRPointer>()->IsEnabled());
        EXPECT_TRUE(ContextualUIController::instance->pinnedToRightHand);
    });
}

TEST_F(SettingsPage, EverySheetFitsInEveryLanguage) {
    ann.game.Do([] {
        AppSettings::instance->gameType = GameType::TeamDeathMatch;
        for (const LocalizationManager::Language& language : LocalizationManager::instance->languages) {
            LocalizationManager::instance->SetLanguage(language.languageID);
            for (int sheet = 0; sheet < Page().sheetSelector->Count(); ++sheet) {
                Page().sheetSelector->SetIndex(sheet);
                EXPECT_THAT(Overflowing(Page().object), testing::IsEmpty())
                    << language.languageString << ", sheet " << sheet;
            }
        }
    });
}

}  // namespace
