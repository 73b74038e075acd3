/*
 * Plays a story with one headset player, opens the settings tab, and lets each test work on the
 * live page from within that player's game. The rows come from SettingsSheets(), and a row's
 * control is found at the same index in the rows of the opened page, so both must keep the same
 * order. The tests check that changed choices survive a reload, that rows come and go with other
 * settings, that the controls of god mode reach what they steer, and that the sheets fit in each
 * language tried.
 */
#include <gmock/gmock.h>

#include "engine/objects/Find.h"
#include "engine/panels/Button.h"
#include "engine/panels/Selector.h"
#include "engine/panels/Switch.h"
#include "engine/panels/TextField.h"
#include "engine/scenery/Sun.h"
#include "engine/scenery/Surroundings.h"
#include "engine/sound/Sounds.h"
#include "game/command_ui/menu/ContextualUIController.h"
#include "game/command_ui/pointer/VRPointer.h"
#include "game/command_ui/settings/ContextualUISettings.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/Saved.h"
#include "game/foundation/travel/CoreSceneLoader.h"
#include "game/interaction/VRInteractor.h"
#include "game/match/GameControllerBase.h"
#include "game/match/WaveManager.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/testing/Overflow.h"
#include "game/testing/Story.h"

namespace {

class SettingsPage : public testing::Test {
protected:
    // A fatal failure in SetUp keeps the test body from running, so the tests may count on the tab
    // being open.
    void SetUp() override {
        ASSERT_TRUE(ann.Plays(R"(
            until health > 0
            wait 1.5
            hand left -0.2,-0.25,0.4 -10,0,0
            tap RightLower
            press "Settings tab")"));
    }

    // Searches anew on each call and dereferences the result unchecked, so the page has to exist
    // by then.
    static ContextualUISettings& Page() { return *FindFirst<ContextualUISettings>(); }

    /// Uses the control of the row that has this title.
    static void Work(ContextualUISettings& page, const std::string& title, const std::string& typed) {
        // Fetched on each call, because an earlier step may have changed which rows there are.
        const std::vector<SettingsSheet> sheets = SettingsSheets();
        for (std::size_t sheet = 0; sheet < sheets.size(); ++sheet) {
            const auto found = std::ranges::find(sheets[sheet].settings, title, &Setting::title);
            if (found == sheets[sheet].settings.end())
                continue;
            // The sheet has to be opened before its rows are read. A title found third in its
            // sheet then gives offset 2 and so page.rows.at(2), which throws if the page shows
            // fewer rows than the sheet lists.
            page.Open(int(sheet));
            const SceneObject& row = *page.rows.at(found - sheets[sheet].settings.begin());
            // The kinds are tried in turn: text field, selector, switch. A row with none of them
            // must have a button, as that one is used unchecked.
            if (const Ref<TextField> field = row.GetBelow<TextField>()) {
                // Setting the text is not enough here; raising Ended stands for the player
                // finishing the entry.
                field->SetText(typed);
                return field->Ended.Raise(typed);
            }
            if (const Ref<Selector> selector = row.GetBelow<Selector>())
                return selector->Previous();
            return row.GetBelow<Switch>() ? row.GetBelow<Switch>()->Flip()
                                          : row.GetBelow<Button>()->Pressed.Raise();
        }
        // Reached only if no sheet has the title. The failure isn't fatal, so the caller goes on
        // to its next step.
        ADD_FAILURE() << "There is no row " << title;
    }

    // Must stay above ann, which is initialised from it; members are built in the order of their
    // declaration.
    Story story;
    Story::Player& ann = story.Add("Ann", Story::Gear::Headset, "Desert");
};

// Titles of rows that must change when used but are left out of the check after a reload.
const std::set<std::string> ForThisRun{"Fly-by camera"};

/// Reads what is saved, as a new start of the game does.
struct RestartedOptions : PlayerOptions {
    // Loads over freshly built options, so whatever isn't saved shows its initial value and not
    // the one in use.
    RestartedOptions() { LoadOptions(); }
};

// Moves each row that has a choice by one step, then puts reloaded options in place of the live
// ones and expects the same choice.
TEST_F(SettingsPage, EveryRowChangesItsSettingAndARestartKeepsIt) {
    ann.game.Do([] {
        // One row may bring another.
        const auto rows = [](std::size_t sheet) { return SettingsSheets()[sheet].settings; };
        // This copy serves for the number of sheets and their titles. The rows are asked for again
        // at each step, so one that appears during the loop gets its turn too.
        const std::vector<SettingsSheet> sheets = SettingsSheets();
        for (std::size_t sheet = 0; sheet < sheets.size(); ++sheet) {
            Page().Open(int(sheet));
            for (std::size_t row = 0; row < rows(sheet).size(); ++row) {
                // A copy is needed, since the list that rows returns is gone at the end of this
                // statement.
                const Setting setting = rows(sheet)[row];
                SCOPED_TRACE(setting.title);
                if (!setting.choose)
                    continue;
                const int before = setting.chosen();
                if (const Ref<Switch> toggle = Page().rows.at(row)->GetBelow<Switch>()) {
                    toggle->Flip();
                } else {
                    // Below the least of a scale there is nothing.
                    Selector& selector = *Page().rows.at(row)->GetBelow<Selector>();
                    // From 3 it steps back and from 0 it steps forward, so the choice can change
                    // at the bottom of the scale too.
                    before > 0 ? selector.Previous() : selector.Next();
                }
                const int after = setting.chosen();
                EXPECT_NE(after, before);
                if (sheets[sheet].title == "Spectator" || ForThisRun.contains(setting.title))
                    continue;
                // The assignment replaces only the PlayerOptions part of the live settings; the
                // rest of AppSettings stays as it is.
                static_cast<PlayerOptions&>(*AppSettings::instance) = RestartedOptions();
                EXPECT_EQ(setting.chosen(), after);
                // Or the rows about walking would be gone.
                if (setting.title == "Moving")
                    setting.choose(before);
            }
        }
        // Looks past the settings at what they act on: the mixer, the left hand's pointer and the
        // menu. The volumes follow from the one step made above, so another starting value or step
        // size would move them.
        EXPECT_NEAR(sounds->mixer.Get("MasterVolume").value(), -0.92f, 0.01f);
        EXPECT_EQ(sounds->mixer.Get("PlayerVoice"), -80);
        EXPECT_TRUE(ZelvorPlayerController::instance->LeftHand->object.Get<VRPointer>()->IsEnabled());
        EXPECT_TRUE(ContextualUIController::instance->pinnedToRightHand);
    });
}

TEST_F(SettingsPage, HasNoRowThatAnotherMakesUseless) {
    // Builds the sheets on each call, so it sees the settings assigned just before.
    const auto has = [](const char* title) {
        return std::ranges::any_of(SettingsSheets(), [&](const SettingsSheet& sheet) {
            return std::ranges::count(sheet.settings, title, &Setting::title) > 0;
        });
    };
    ann.game.Do([&] {
        // The order counts: the loop ends with teleporting in force, and the check on manual
        // reloading below starts from there.
        for (const bool walks : {true, false}) {
            AppSettings::instance->locomotionType =
                walks ? AppSettings::LocomotionType::Smooth : AppSettings::LocomotionType::Teleport;
            for (const char* title : {"Always run", "Walk where the hand points", "Soft start", "Jet pack"})
                EXPECT_EQ(has(title), walks) << title;
            EXPECT_TRUE(has("Teleport by stick"));
        }
        AppSettings::instance->preferredReloadMethod = AppSettings::PreferredReloadMethod::Manual;
        EXPECT_FALSE(has("Teleport by stick")) << "The stick aims the arc in any case.";
    });
}

TEST_F(SettingsPage, TheGodSheetsComeWithGodModeAndEachControlHasItsEffect) {
    const auto count = [](const char* name) { return FindByName(name) ? 1.0f : 0.0f; };
    // Taken once but read after each control, so the table's functions see the current values
    // through it.
    const AppSettings& settings = *ann.Ask([] { return Ref<AppSettings>(AppSettings::instance); });
    // Looked up when an effect is read, because the table is built before StartGameBase runs.
    const auto hub = [] { return Ref<GameControllerBase>(GameControllerBase::instance); };
    // Each step has a title, the text to type, a reading of the effect and the figure it must
    // give, 1 unless stated; a bool reads as 1 or 0. The steps share one game and run in this
    // order, so some lean on those before them: "many" must leave the multiplier at the 5 typed
    // earlier, and 0 must give 1. The code with a space at its end must not save Gravity, while
    // the next step without the space must.
    const struct {
        std::string title, typed;
        std::function<float()> effect;
        float expected = 1;
    } cases[] = {{"Name", "Bea", [] { return CoreUser::instance->GetNickName() == "Bea"; }},
                 {"Unlimited minerals", "", [&] { return settings.UnlimitedResources; }},
                 {"Invincible", "", [&] { return settings.invincible; }},
                 {"One enemy a wave", "", [&] { return settings.OnlyOneEnemy; }},
                 {"Delayed reloading", "", [&] { return settings.automaticReloadDelay; }},
                 {"Code", "quillbasketzo ", [] { return Saved::Has("Gravity"); }, 0},
                 {"Code", "quillbasketzo", [] { return Saved::Has("Gravity"); }},
                 {"All weapons", "", [&] { return settings.UnlockAllWeapons; }},
                 {"Enemy multiplier", "5", [&] { return hub()->waveManager->GetEnemyMultiplier(); }, 5},
                 {"Enemy multiplier", "many", [&] { return hub()->waveManager->GetEnemyMultiplier(); }, 5},
                 {"Enemy multiplier", "0", [&] { return hub()->waveManager->GetEnemyMultiplier(); }},
                 {"Health bonus", "40", [&] { return hub()->waveManager->waves.back().hpBonus; }, 40},
                 {"Sun", "", [] { return FindFirst<Sun>()->shadows; }, 0},
                 {"Sun's intensity", "2", [] { return FindFirst<Sun>()->strength; }, 16},
                 {"Ambient intensity", "0.5", [] { return FindFirst<Surroundings>()->ambientLight; }, 0.5f},
                 {"Next world is generated", "", [] { return *CoreSceneLoader::ProceduralLevel; }},
                 {"RideableTank", "", [&] { return count("RideableTankPreview(Clone)"); }},
                 {"Win", "", [&] { return hub()->LastGameWon; }}};
    ann.game.Do([&] {
        // Counted before god mode is on, as the sheets it adds show only by comparison.
        const int sheets = Page().Count();
        AppSettings::instance->GodMode = true;
        Page().SetParameters();
        EXPECT_GT(Page().Count(), sheets);
        ContextualUISettings& page = Page();
        hub()->StartGameBase();
        for (const auto& [title, typed, effect, expected] : cases) {
            Work(page, title, typed);
            // Compares floats exactly, which works because the expected figures, such as 0.5, 5
            // and 16, have exact binary forms.
            EXPECT_EQ(effect(), expected) << title << " " << typed;
        }
    });
}

TEST_F(SettingsPage, EverySheetFitsInEveryLanguage) {
    ann.game.Do([] {
        // The game type and god mode are set before SetParameters, so that the page is set up with
        // both in force.
        AppSettings::instance->gameType = GameType::TeamDeathMatch;
        AppSettings::instance->GodMode = true;
        Page().SetParameters();
        // Languages go by index, 0 to 10; a further one is tested only if this bound grows.
        for (int language = 0; language < 11; ++language) {
            // Comes before the sheets are opened, so each is laid out with the texts of this
            // language.
            LocalizationManager::instance->SetLanguage(language);
            // With the title above it. The first has only the tabs.
            for (int sheet = -1; sheet < Page().Count(); ++sheet) {
                Page().Open(sheet);
                EXPECT_THAT(Misfits(*ContextualUIController::instance->canvas), testing::IsEmpty())
                    << language << ", sheet " << sheet;
            }
        }
    });
}

}  // namespace
