/*
 * Plays the menu's progression in running games: the first start, research, avatars, hidden codes,
 * ship themes, and names at the web service. The tests drive games through `StartedGame`, `Story`
 * or `TestPlayers`, press controls by name or path, and read the state back in lambdas that run
 * inside the game concerned. Starting the same `StartedGame` again shows what outlasts a run.
 * Where a service has to answer, the test runs one on this machine, at a port that the system
 * picks, and points the game's host to it.
 */
#include <gmock/gmock.h>

#include <filesystem>

#include "engine/data/DataFolder.h"
#include "engine/data/Preferences.h"
#include "engine/input/Input.h"
#include "engine/objects/Find.h"
#include "engine/panels/Text.h"
#include "engine/scenery/Model.h"
#include "engine/text/Date.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/Saved.h"
#include "game/foundation/user/CoreUser.h"
#include "game/menu/AlertManager.h"
#include "game/menu/MainMenuController.h"
#include "game/menu/ShipConfigurationController.h"
#include "game/menu/progression/ResearchController.h"
#include "game/menu/progression/ResearchTree.h"
#include "game/menu/saving/SavedProgress.h"
#include "game/multiplayer/sessions/TestPlayers.h"
#include "game/online/service/WebApi.h"
#include "game/player/avatar/AvatarSkinController.h"
#include "game/player/avatar/VisualStatus.h"
#include "game/testing/StartedGame.h"
#include "game/testing/Story.h"
#include "server/web/WebService.h"

using testing::ElementsAre;

namespace {

using Ship = ShipConfigurationController;

// The parameter is the gear, so each test of this suite runs once with a mouse and once with a
// headset. Script lines that begin with `headset:` or `mouse:` are for that run alone.
class FirstStart : public testing::TestWithParam<Story::Gear> {};

TEST_P(FirstStart, LeadsThroughTermsAndSettingsToTheFirstMission) {
    Story story;
    story.isFirstStart = true;
    Story::Player& ann = story.Add("Ann", GetParam());
    ASSERT_TRUE(ann.Plays("wait 0.1"));
    // Controllers are known only some time after their headset.
    ann.game.Do([] {
        if (GetParam() == Story::Gear::Headset)
            input->headset.controllers.fill("valve/index_controller");
    });
    // The map table alone isn't enough: the dark of the opening must be gone as well, which is why
    // the script below ends with a wait.
    const auto isInHangar = [] {
        return FindByPath("/Menu/Map table")->IsActive() && !FindByPath("/Opening/Dark")->IsActive();
    };
    EXPECT_FALSE(ann.Ask(isInHangar));
    // The ship and its crew are there from the start.
    EXPECT_TRUE(ann.Ask([] { return FindByPath("/Ship/Hangar/Things")->IsActive(); }));
    ASSERT_TRUE(ann.Plays(R"(
        press Accept
        press "Row 2/Choice" left
        headset: press Continue
        headset: press "Row 1/Choice" right
        headset: press Continue
        press Done
        wait 3.1)"));
    EXPECT_TRUE(ann.Ask(isInHangar));
    ASSERT_TRUE(ann.Plays(R"(
        press Places/Avatar
        press Centre/Android
        press Looks/Head right
        press Places/Campaign
        press DesertIntro
        press Right/Play
        until scene is DesertIntro)"));
    ann.game.Do([] {
        const AppSettings& settings = *AppSettings::instance;
        EXPECT_FALSE(DefaultSettingsPanel::IsNeeded());
        EXPECT_EQ(settings.difficulty, AppSettings::Difficulty::Easy);
        EXPECT_EQ(settings.AvatarPrefabName, "Android");
        EXPECT_EQ(settings.AvatarHeadSkinName, "Head02_Mesh");
        // The hand is chosen on a page that only the headset run goes through, and the grip
        // follows from the controllers set above. The comparisons work both ways: the mouse run
        // fails if it ends up with the left hand, the permanent grip or that entry for `LeftB`.
        const bool isLeftHanded = GetParam() == Story::Gear::Headset;
        EXPECT_EQ(settings.mainHand == AppSettings::MainHand::Left, isLeftHanded);
        const bool isStrapped = GetParam() == Story::Gear::Headset;
        EXPECT_EQ(settings.gripType == AppSettings::GripType::Permanent, isStrapped);
        EXPECT_EQ(Game::Current()->preferences.GetText("LeftB") == "AK5", isLeftHanded);
    });
    // Whoever puts such a headset on later gets that grip as well.
    ASSERT_TRUE(ann.Plays("mouse: wear headset"));
    // For the mouse run this is the first time that the controllers are known. The headset run has
    // the grip already, so there the check below holds from the start.
    ann.game.Do([] { input->headset.controllers.fill("valve/index_controller"); });
    EXPECT_TRUE(
        ann.Sees([] { return AppSettings::instance->gripType == AppSettings::GripType::Permanent; }, 3));
}

// The typed " Bee" goes behind the "Ann" that is there, which gives "Ann Bee". The mouse run never
// confirms it with a key, so pressing the button has to end the editing and still take the name.
TEST_P(FirstStart, ABeginnerCanGiveANameBeforeSkippingTheRest) {
    Story story;
    story.isFirstStart = true;
    Story::Player& ann = story.Add("Ann", GetParam());
    ASSERT_TRUE(ann.Plays(R"(
        press Accept
        press "Row 1/Field"
        type " Bee"
        headset: press enter
        press "I am new: start on Easy"
        wait 0.5)"));
    ann.game.Do([] {
        EXPECT_FALSE(DefaultSettingsPanel::IsNeeded());
        EXPECT_EQ(CoreUser::instance->GetNickName(), "Ann Bee");
        EXPECT_EQ(AppSettings::instance->difficulty, AppSettings::Difficulty::Easy);
    });
}

TEST_P(FirstStart, ABeginnerWithoutANameIsAskedForItBeforeTheBattle) {
    Story story;
    story.isFirstStart = true;
    Story::Player& ann = story.Add("Ann", GetParam());
    ann.game.Do([] { CoreUser::instance->SetUserName(""); });
    ASSERT_TRUE(ann.Plays(R"(
        press Accept
        press "I am new: start on Easy"
        wait 0.5
        expect shown "What is your name?")"));
    // Without a name, the short way doesn't leave the panel yet. The choice of Easy has to survive
    // the detour, as the last check of this test shows.
    EXPECT_TRUE(ann.Ask(DefaultSettingsPanel::IsNeeded));
    // Its field is open already.
    ASSERT_TRUE(ann.Plays(R"(
        type "Bee"
        headset: press enter
        mouse: tap Enter
        wait 0.1)"));
    // The question goes away as soon as the name is there, while the panel itself stays until Done
    // is pressed.
    EXPECT_FALSE(ann.Ask([] { return FindFirst<DefaultSettingsPanel>()->nameWanted->IsActive(); }));
    ASSERT_TRUE(ann.Plays("press Done \n wait 0.5"));
    ann.game.Do([] {
        EXPECT_FALSE(DefaultSettingsPanel::IsNeeded());
        EXPECT_EQ(CoreUser::instance->GetNickName(), "Bee");
        EXPECT_EQ(AppSettings::instance->difficulty, AppSettings::Difficulty::Easy);
    });
}

// The headset is put on in the middle of typing. The last page then turns into one with others
// after it, so Continue replaces Done, and the half-typed name must be kept.
TEST(FirstStartAtAScreen, OffersWhatAHeadsetNeedsToWhoPutsItOnOnlyThen) {
    Story story;
    story.isFirstStart = true;
    Story::Player& ann = story.Add("Ann", Story::Gear::Mouse);
    ASSERT_TRUE(ann.Plays(R"(
        press Accept
        until shown Done
        press "Row 1/Field"
        type " Bee"
        wear headset
        until shown Comfort)"));
    EXPECT_TRUE(ann.Ask([] { return Senses::Reads("Continue") && !Senses::Reads("Done"); }));
    EXPECT_EQ(ann.Ask([] { return CoreUser::instance->GetNickName(); }), "Ann Bee");
}

// Stands in for the service's list of names: "Ann Bee" gets a list that holds it, any other name
// an empty one. `NameField::CheckUserName` refuses the first and accepts the second.
struct AnnBeeIsTaken : Endpoint {
    std::size_t LongestBody(const Question&) const override { return 0; }
    Answer Reply(const Question& question) override {
        return {Answer::Good, question["username"] == "Ann Bee" ? R"(["Ann Bee"])" : "[]"};
    }
};

TEST_P(FirstStart, ABeginnerWhoseOnlyNameIsTakenIsAskedForAnotherOnce) {
    // Declared before the server, which keeps a pointer to it, so that it is destroyed only after
    // the server.
    AnnBeeIsTaken names;
    const HttpServer server({.port = 0}, {{"/Games/Api/getUserProfile.php", &names}});
    Story story;
    story.isFirstStart = true;
    Story::Player& ann = story.Add("Ann", GetParam());
    ann.game.Do([&] { WebApi::instance->SetHost("127.0.0.1:" + std::to_string(server.Port())); });
    ann.game.Do([] { CoreUser::instance->SetUserName(""); });
    ASSERT_TRUE(ann.Plays(R"(
        press Accept
        press "Row 1/Field"
        type "Ann Bee"
        headset: press enter
        mouse: tap Enter
        until shown "Already taken. If it's yours, see the hangar.")"));
    // After keys, the mouse counts again once it has moved.
    ASSERT_TRUE(ann.Plays("press English \n press \"I am new: start on Easy\" \n wait 0.5"));
    // The refused name was never given to the player, who therefore still has none, and the short
    // way stays closed once. After that Done is enough, although no other name was typed.
    EXPECT_TRUE(ann.Ask(DefaultSettingsPanel::IsNeeded));
    ASSERT_TRUE(ann.Plays("headset: press enter \n press Done \n wait 0.5"));
    EXPECT_FALSE(ann.Ask(DefaultSettingsPanel::IsNeeded));
}

TEST_P(FirstStart, ATakenNameIsToldBesideItsFieldAndKeepsNobodyFromGoingOn) {
    AnnBeeIsTaken names;
    const HttpServer server({.port = 0}, {{"/Games/Api/getUserProfile.php", &names}});
    Story story;
    story.isFirstStart = true;
    Story::Player& ann = story.Add("Ann", GetParam());
    ann.game.Do([&] { WebApi::instance->SetHost("127.0.0.1:" + std::to_string(server.Port())); });
    ASSERT_TRUE(ann.Plays(R"(
        press Accept
        press "Row 1/Field"
        type " Bee"
        headset: press enter
        mouse: tap Enter
        until shown "Already taken. If it's yours, see the hangar.")"));
    EXPECT_TRUE(ann.Ask(DefaultSettingsPanel::IsNeeded));
    // `NameField::Refuse` sends a player to the Home section who no longer sees the alert, but not
    // out of the first start, where that would skip the remaining settings.
    EXPECT_EQ(ann.Ask([] { return MainMenuController::instance->currentSection; }),
              MainMenuController::Section::FirstStart);
    // After keys, the mouse counts again once it has moved.
    ASSERT_TRUE(ann.Plays(R"(
        press English
        press "Row 1/Field"
        type "2"
        headset: press enter
        press "I am new: start on Easy")"));
    // The field still offers the refused "Ann Bee", so the added "2" makes "Ann Bee2". The button
    // is pressed while the service may still be asked, hence a wait instead of a check at once.
    EXPECT_TRUE(ann.Sees([] { return !DefaultSettingsPanel::IsNeeded(); }, 5));
    EXPECT_EQ(ann.Ask([] { return CoreUser::instance->GetNickName(); }), "Ann Bee2");
}

INSTANTIATE_TEST_SUITE_P(ByEither, FirstStart, testing::Values(Story::Gear::Mouse, Story::Gear::Headset));

// The 205 points pay for exactly the three studies begun here: the rifle's first and both of the
// mind. A study paid twice, or one begun too early, would show in the remainder of 0 at the end.
TEST(Research, IsPaidOnceAndALongOneEndsWhileTheGameIsClosed) {
    StartedGame game;
    game.Start();
    const auto canBegin = [&] { return game.Holds([] { return bool(FindByName("Begin")); }); };
    game.Do([] { AppSettings::instance->AddResearchPoints(205); });
    game.Press("Places/Research");
    game.Press("Mind/Then");
    EXPECT_FALSE(canBegin()) << "without the one before";
    game.Press("Rifle/First");
    game.Press("Right/Begin");
    game.Press("Rifle/Then");
    EXPECT_TRUE(game.Shows("<icon=lock>Research first: Long magazine")) << "before that is done";
    game.Press("Rifle/First");
    game.Pass(10);
    EXPECT_TRUE(game.Shows("Researched · Long magazine"));
    EXPECT_FALSE(canBegin());
    game.Press("Mind/First");
    game.Press("Right/Begin");
    game.Pass(20);
    EXPECT_TRUE(game.Shows("Researched · Mind control I"));
    EXPECT_FALSE(game.Shows("+1")) << "would read like a level";

    game.Press("Mind/Then");
    game.Press("Right/Begin");
    game.Start();
    game.Press("Places/Research");
    game.Press("Jump/First");
    EXPECT_FALSE(canBegin()) << "while another runs";
    game.Do([] {
        // Begun while the clock was a year ahead.
        Saved::Write("researchStartDate", (Date::Now() + TimeSpan{365 * TimeSpan::Day}).Stored());
        // A start in the future must count as just begun, with about 0 elapsed and not minus a
        // year. The second look makes sure that this holds after the first one has dealt with the
        // date.
        for (int look = 0; look < 2; ++look)
            EXPECT_NEAR(ResearchTree::InProgress()->elapsed, 0, 30);
        // Moves the beginning a day back, as if the game had been closed that long. The next start
        // must then find the study complete.
        Saved::Write("researchStartDate", (Date::Now() + TimeSpan{-TimeSpan::Day}).Stored());
    });
    game.Start();
    game.Press("Places/Research");
    game.Do([] {
        // Number 8, the first study of the mind, gives way to its successor 9 among the unlocked
        // ones. The list of news keeps both, because the player hasn't been told of either yet.
        EXPECT_THAT(AppSettings::instance->unlockedTech, ElementsAre(5, 9));
        EXPECT_EQ(AppSettings::instance->totalResearchPoints, 0);
        EXPECT_THAT(AlertManager::instance->newResearchUnlocked, ElementsAre(5, 8, 9));
        // With 0 points left, not even a study that needs no other before it can begin.
        EXPECT_FALSE(ResearchTree::Begin(ResearchTree::WithId(4)));
    });
    EXPECT_FALSE(game.Holds([] { return bool(FindByName("Badge")); })) << "the open page tells of them";
    game.Press("Places/Home");
    EXPECT_FALSE(game.Holds([] { return bool(FindByName("Badge")); })) << "they were seen";
    game.Press("Places/Research");
    EXPECT_FALSE(game.Holds([] { return bool(FindByName("Notice")); }));
}

// The 10 points are enough for two short studies, one after the other. The badge must therefore
// show before the first, go while that runs, come back between the two, and stay away after the
// second.
TEST(Research, HasABadgeWhilePointsCanBeSpent) {
    StartedGame game;
    game.Start();
    const auto hasBadge = [&] {
        return game.Holds([] { return FindByPath("/Menu/Left/Places/Research/Badge")->IsActive(); });
    };
    EXPECT_FALSE(hasBadge());
    game.Do([] { AppSettings::instance->AddResearchPoints(10); });
    // The points were added while the menu was already up, so the game is started again to have
    // the badge worked out with them.
    game.Start();
    EXPECT_TRUE(hasBadge());
    game.Press("Places/Research");
    game.Press("Rifle/First");
    game.Press("Right/Begin");
    EXPECT_FALSE(hasBadge()) << "the other points have to wait";
    game.Press("Places/Home");
    EXPECT_FALSE(hasBadge());
    game.Pass(11);
    EXPECT_TRUE(hasBadge());
    game.Press("Places/Research");
    game.Press("Jump/First");
    game.Press("Right/Begin");
    game.Pass(11);
    EXPECT_FALSE(hasBadge()) << "it is complete, and nothing else can begin";
}

// Three studies can begin with 10 points. Once the jump thrusters are paid and done, the badge
// falls to 1 and not to 2, because the dense pulses drop out along with them. Simply subtracting
// finished studies would give the wrong number.
TEST(Research, HasAsManyOnItsBadgeAsStarsOnItsPage) {
    StartedGame game;
    game.Start();
    game.Do([] { AppSettings::instance->AddResearchPoints(10); });
    game.Start();
    const auto badge = [] { return FindByPath("/Menu/Left/Places/Research/Badge")->Get<Text>()->Get(); };
    game.Do([&] { EXPECT_EQ(badge(), "3") << "long magazine, dense pulses and jump thrusters"; });
    game.Press("Places/Research");
    game.Press("Jump/First");
    game.Press("Right/Begin");
    game.Pass(11);
    game.Do([&] { EXPECT_EQ(badge(), "1") << "long magazine"; });
}

// Each tab has its own studies, and the title on the right must belong to one of the tab that is
// open. A choice made on one tab must not remain in the title after changing to another.
TEST(Research, TellsOnlyOfWhatStandsOnTheOpenPage) {
    StartedGame game;
    game.Start();
    const auto isToldOf = [&](const char* name) {
        return game.Holds(
            [&] { return FindByPath("/Menu/Research/Right/Title")->Get<Text>()->Get() == name; });
    };
    game.Do([] { AppSettings::instance->AddResearchPoints(165); });
    game.Press("Places/Research");
    game.Press("Jump/First");
    EXPECT_TRUE(isToldOf("Jump thrusters"));
    game.Press("Tabs/Army");
    EXPECT_TRUE(isToldOf("Droid flamer")) << "the first has no weapon yet that would use it";
    game.Press("Droid/First");
    game.Press("Right/Begin");
    game.Pass(20);
    game.Press("Then/Gunner");
    game.Press("Right/Begin");

    // After a restart the page opens at the running study, so the Army tab is in front and nothing
    // called "Jump" can be found, although that was the first thing chosen before.
    game.Start();
    game.Press("Places/Research");
    EXPECT_TRUE(isToldOf("Droid gunner")) << "since it runs";
    EXPECT_FALSE(game.Holds([] { return bool(FindByName("Jump")); }));
    game.Press("Tabs/Gear");
    EXPECT_TRUE(isToldOf("Long magazine"));
}

TEST(Research, NamesTheControlOfJumpThrustersWithWhatIsDoneToIt) {
    using Reloading = AppSettings::PreferredReloadMethod;
    Story story;
    Story::Player& ann = story.Add("Ann", Story::Gear::Headset);
    // The same page is read under two ways of reloading. One has to name a button and say that it
    // is pressed twice, the other has to name the stick and say that it is flicked, so both the
    // control and the verb follow the settings.
    for (const auto& [reloading, words] : {std::pair{Reloading::SemiAutomatic, "press B twice"},
                                           std::pair{Reloading::Manual, "flick <icon=stick>"}}) {
        ann.game.Do([&] {
            // By that, too, where no button has to work the magazines.
            AppSettings::instance->joystickTeleport = true;
            AppSettings::instance->preferredReloadMethod = reloading;
        });
        ASSERT_TRUE(ann.Plays("press Research \n press Jump/First \n wait 0.1"));
        EXPECT_THAT(ann.Ask([] { return FindFirst<ResearchController>()->infoTxt->Get(); }),
                    testing::HasSubstr(words));
    }
}

TEST(Research, PutsNothingForwardThatWouldBeOfNoUseYet) {
    StartedGame game;
    game.Start();
    game.Do([] {
        AppSettings::instance->AddResearchPoints(20);
        const auto isWorthwhile = [](int id) { return ResearchTree::IsWorthwhile(ResearchTree::WithId(id)); };
        constexpr int MindControl = 8;
        EXPECT_FALSE(isWorthwhile(MindControl));
        // Only the experience changes between the two checks. The 20 points stay as they are, so
        // what turns the answer is whether the study is of use and not whether it can be paid.
        AppSettings::instance->SetExperience(4800);
        EXPECT_TRUE(isWorthwhile(MindControl)) << "with an armoury";
    });
    game.Press("Places/Research");
    game.Press("Tabs/Army");
    EXPECT_TRUE(game.Shows("Droid flamer")) << "with no points left for it, while rockets could be paid";
    game.Press("Rockets/First");
    EXPECT_TRUE(game.Shows("No use without: AK9 Rocket Launcher"));
}

TEST(Research, SaysWhichSettingKeepsJumpThrustersFromJumping) {
    Story story;
    Story::Player& ann = story.Add("Ann", Story::Gear::Headset);
    // Ends on another page, so that the next call opens the research anew and reads the settings
    // as they are by then.
    const auto isTold = [&](const std::string& missing) {
        EXPECT_TRUE(ann.Plays(
            "press Research \n press Jump/First \n wait 0.1 \n expect shown \"No use without: " + missing +
            "\" \n press Places/Settings"));
    };
    ann.game.Do([] { AppSettings::instance->locomotionType = AppSettings::LocomotionType::Teleport; });
    isTold("Moving · Smoothly");
    // Puts the first setting right before spoiling the second, so that only one of them can be the
    // reason given.
    ann.game.Do([] {
        AppSettings::instance->locomotionType = AppSettings::LocomotionType::Smooth;
        AppSettings::instance->jetPackMode = AppSettings::JetPackMode::Disabled;
    });
    isTold("Jet pack · On");
    ann.game.Do([] {
        AppSettings::instance->jetPackMode = AppSettings::JetPackMode::Enabled;
        EXPECT_EQ(ResearchTree::MissingForUse(ResearchTree::WithId(4)), "");
    });
}

TEST(Avatars, OpenWithExactlyTheirExperienceAndOutlastTheGame) {
    StartedGame game;
    game.Start();
    game.Do([] { AppSettings::instance->SetExperience(9600); });
    game.Press("Places/Avatar");
    EXPECT_TRUE(game.Shows("38,400 XP"));
    game.Press("Centre/MercenaryWoman");
    game.Press("Looks/Paint");
    game.Press("Centre/Veteran");
    // 9600 is enough for MercenaryWoman but not for the two pressed after her, of which one asks
    // for 38,400. Those presses must leave both the avatar and the paint as they were, which is
    // read only after a restart.
    game.Press("Centre/HiveHunter");
    game.Start();
    game.Do([] {
        EXPECT_EQ(AppSettings::instance->AvatarPrefabName, "MercenaryWoman");
        EXPECT_THAT(AppSettings::instance->AvatarBodySkinName, testing::EndsWith("Skin02"));
    });
}

TEST(Avatars, ChangedInTheLobbyAreSeenByOthersAtOnce) {
    Story story;
    Story::Player &ann = story.Add("Ann"), &bob = story.Add("Bob");
    ASSERT_TRUE(ann.Plays(Story::IntoOwnLobby));
    ASSERT_TRUE(bob.Plays("press \"Join a game\" \n press Ann \n until scene is Lobby"));
    // Runs in Ann's game and looks for the character that isn't hers. Body and head are joined
    // into one text, so a single comparison covers both; until the other player's body has arrived
    // the result is "nobody", which simply fails the comparison.
    const auto looksOfBob = [] {
        for (const Ref<ZelvorCharacter>& character : FindAll<ZelvorCharacter>())
            if (const Ref<SceneObject> body = character->object.Get<VisualStatus>()->avatar;
                body && !character->IsMine())
                return body->Name() + " " + body->Get<AvatarSkinController>()->head->name.name;
        return std::string("nobody");
    };
    ASSERT_TRUE(ann.Sees([&] { return looksOfBob() == "Soldier(Clone) head_soldier_1"; }))
        << ann.Ask(looksOfBob);
    ASSERT_TRUE(bob.Plays("press Places/Avatar \n press Centre/Android \n press Looks/Head right \n wait 1"));
    EXPECT_EQ(ann.Ask(looksOfBob), "Android(Clone) head_android_2");
}

TEST(HiddenCodes, OpenAchievementsAndOneTechnologyAndGodModeHasNoControl) {
    StartedGame game;
    game.Start();
    game.Press("Places/Settings");
    game.Press("Backup");
    game.Do([] { EXPECT_ANY_THROW(FindControl("God mode")); });
    const auto isRefused = [&] {
        return game.Holds(
            [] { return FindControl("Code")->object.Get<TextField>()->Hint() == "There is no such code"; });
    };
    game.Type("Code", "nonsense");
    EXPECT_TRUE(isRefused());
    // One code is typed twice on purpose. `UnlockedTech` must read "2," after the restart and not
    // "2,2,", so repeating a code adds nothing.
    for (const char* code : {"gunsmith", "gunsmith", "laurel"})
        game.Type("Code", code);
    EXPECT_FALSE(isRefused());
    game.Start();
    game.Do([] { EXPECT_EQ(Game::Current()->preferences.GetText("UnlockedTech"), "2,"); });
    game.Press("Places/Avatar");
    // This is the trace of the other code: the avatar can be used although the test has given the
    // player no experience.
    EXPECT_TRUE(game.Holds([] { return FindControl("Centre/HiveHunter")->IsUsable(); }));
}

TEST(Themes, ArePaidOnceAndAPreviewEndsByItself) {
    StartedGame game;
    game.Start();
    game.Do([] {
        AppSettings::instance->SetLevelCompleted("Snow Rescue", "Easy");
        AppSettings::instance->SetMinerals(4000);
    });
    game.Start();
    const auto shows = [&](int theme) {
        return game.Holds([&] { return Ship::instance->ShownTheme() == theme; });
    };
    game.Press("ThemeJade");
    game.Press("Buy");
    EXPECT_TRUE(shows(3));
    // Jade is shown but not bought: after the preview the ship is back at theme 0, and 3 is
    // missing from the owned themes at the end.
    game.Pass(5);
    EXPECT_TRUE(shows(0));

    game.Press("ThemeFrost");
    game.Press("Buy");
    // A bought theme no longer offers Buy, and `Press` throws where it finds nothing to press. The
    // price is thus taken once: 4000 minerals become 2000.
    game.Do([] { EXPECT_ANY_THROW(Press("Buy")); });
    game.Press("Assign");
    game.Start();
    EXPECT_TRUE(shows(2));
    game.Do([] {
        EXPECT_EQ(AppSettings::instance->totalMinerals, 2000);
        EXPECT_THAT(Ship::LoadConfiguration().availableThemes, ElementsAre(0, 2));
    });
}

TEST(Themes, OutlastARecordThatCannotBeReadAndBackupsFromAnyScene) {
    StartedGame game;
    game.Start();
    game.Do([] {
        Ship::SaveConfiguration({.currentTheme = 2, .availableThemes = {0, 2}});
        CoreSceneLoader::instance->LoadSceneLoader("Desert");
    });
    ASSERT_TRUE(game.ArrivesIn("Desert", 20));
    game.Do([] {
        // No ship exists in this scene, so gathering and applying the backup has to work on the
        // saved record alone.
        EXPECT_FALSE(Ship::instance);
        SavedProgress backup;
        backup.Gather();
        EXPECT_THAT(backup.savedGame.availableThemes, ElementsAre(0, 2));
        // A list where a record is expected can't be read as one. Loading then has to fall back to
        // theme 0 without failing, and the backup gathered before must bring theme 2 back.
        Saved::Write("ShipConfiguration", "[]");
        EXPECT_EQ(Ship::LoadConfiguration().currentTheme, 0);
        backup.Apply();
        EXPECT_TRUE(Ship::LoadConfiguration().Owns(2));
    });
}

// `next` plays what a player would find after `game` was killed. It starts from a copy of that
// game's folder, taken once before the purchase is written and once after. Minerals and theme must
// change together: 4000 without theme 2, or 2000 with it, but never the price without the theme or
// the reverse.
TEST(Themes, AreThereWithTheirPriceOrNotAtAllWhenTheGameIsKilled) {
    StartedGame game, next;
    game.Start();
    next.Start();
    const auto folderOf = [](StartedGame& one) { return one.Get().files.PathOf("."); };
    game.Do([] {
        AppSettings::instance->SetLevelCompleted("Snow Rescue", "Easy");
        AppSettings::instance->SetMinerals(4000);
        // From an older game.
        Game::Current()->files.Write("Data/ShipConfiguration.txt",
                                     R"({"currentTheme":3,"availableThemes":[0,3]})");
    });
    game.Start();
    game.Press("ThemeFrost");
    game.Do([] { Press("Buy"); });
    for (const bool isWritten : {false, true}) {
        const std::string left = folderOf(next);
        // The copy has to lie between `Restart` and `Start`, so that the new run reads the copied
        // files.
        next.Restart();
        std::filesystem::copy(
            folderOf(game), left,
            std::filesystem::copy_options::recursive | std::filesystem::copy_options::overwrite_existing);
        next.Start();
        next.Do([&] {
            EXPECT_EQ(AppSettings::instance->totalMinerals, isWritten ? 2000 : 4000);
            EXPECT_EQ(Ship::LoadConfiguration().Owns(2), isWritten);
            // Theme 3 comes from the older file and stays current in both rounds, since buying a
            // theme doesn't yet assign it.
            EXPECT_EQ(Ship::LoadConfiguration().currentTheme, 3);
        });
        // Much less than the second in which all else is written.
        game.Step(0.01f);
        ASSERT_TRUE(game.Awaits([] { return !Game::Current()->preferences.IsWriting(); }));
    }
    game.Press("Assign");
}

TEST(WithTheWebService, AGuestSeesTheHostsColoursAndAStrangerGetsNeitherNameNorShip) {
    // Declared before the service and so removed after it, because the service keeps its database
    // in this folder.
    const TemporaryFolder folder;
    const WebService service{{{.port = 0}, folder.Path() + "/web.sqlite"}};
    const std::string host = "127.0.0.1:" + std::to_string(service.Port());
    // `call` lives outside the lambda because it is sent inside the game but waited for out here,
    // while the game goes on. The result is the HTTP status that the service gave.
    const auto statusOfSaving = [](StartedGame& game, const std::string& record) {
        WebCall call;
        game.Do([&] {
            call = WebApi::instance->Send("/Games/Api/progress.php",
                                          {{"t", "saveShipConfiguratio"}, {"u", "Ann"}}, record);
        });
        EXPECT_TRUE(game.Awaits([&] { return call.IsDone(); }));
        return call.Reply().status;
    };
    StartedGame owner, stranger;
    for (StartedGame* game : {&owner, &stranger}) {
        game->Start();
        game->Do([&] { WebApi::instance->SetHost(host); });
    }
    owner.Type("Name field", "Ann");
    ASSERT_TRUE(owner.Awaits([] { return MainMenuController::instance->playerName->Get() == "Ann"; }));
    EXPECT_EQ(statusOfSaving(owner, R"({"currentTheme":4,"availableThemes":[0,4]})"), 200);
    // Three ways to be no proper record: a list instead of an object, one without
    // `availableThemes`, and one with a text where a number belongs. The name is the owner's own,
    // so 400 is about the content.
    for (const char* bad : {"[]", R"({"currentTheme":1})", R"({"currentTheme":1,"availableThemes":["a"]})"})
        EXPECT_EQ(statusOfSaving(owner, bad), 400) << bad;

    stranger.Type("Name field", "Ann");
    EXPECT_TRUE(stranger.ComesToShow("Name already in use"));
    EXPECT_TRUE(stranger.Shows("Anonymous"));
    // This record is well formed, so the 409 is about the name, which the first player already
    // holds.
    EXPECT_EQ(statusOfSaving(stranger, R"({"currentTheme":1,"availableThemes":[1]})"), 409);
    // Without an answer, nobody can say that it is in use.
    stranger.Do([] { WebApi::instance->SetHost("127.0.0.1:1"); });
    stranger.Type("Name field", "Ann");
    // No list of names comes back from that address, so `CheckUserName` takes the name unchecked
    // and the alert goes.
    EXPECT_TRUE(stranger.Awaits([] { return MainMenuController::instance->playerName->Get() == "Ann"; }));
    EXPECT_FALSE(stranger.Shows("Name already in use"));

    TestPlayers room;
    room.AddHost("Ann");
    TestPlayers::Player& bob = room.Add("Bob");
    bob.game.Do([&] {
        // Bob has a theme of his own, 1, that differs from the 4 stored for Ann. Seeing 4 in her
        // lobby therefore proves that it came from the service, and the last check proves that his
        // own record wasn't overwritten by it.
        Ship::SaveConfiguration({.currentTheme = 1, .availableThemes = {0, 1}});
        WebApi::instance->SetHost(host);
    });
    bob.Join("Ann");
    ASSERT_TRUE(bob.ComesTo("Lobby"));
    EXPECT_TRUE(bob.Sees([] {
        // The answer comes over a real connection, so each look leaves it a little real time.
        std::this_thread::sleep_for(std::chrono::milliseconds(2));
        return Ship::instance->ShownTheme() == 4;
    }));
    EXPECT_EQ(bob.Ask([] { return Ship::LoadConfiguration().currentTheme; }), 1);
}

}  // namespace
