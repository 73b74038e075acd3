/*
 * Plays the training hall and its range in a running game, by the same keys, hands and looks that
 * a player has, and checks what comes of it. InHall brings a player to the first step, and OnRange
 * goes on from there to the range with a gun drawn. Scripts given to Plays walk, look and press,
 * while Do and Ask run code inside the game, where the instance of the hall can be reached. Begins
 * starts a novice who does the lessons unaided, and Sees waits for a condition up to a limit in
 * seconds.
 */
#include <gmock/gmock.h>

#include <algorithm>
#include <cmath>

#include "engine/effects/WorldLine.h"
#include "engine/network/Network.h"
#include "engine/objects/Find.h"
#include "engine/panels/Selector.h"
#include "engine/panels/Tabs.h"
#include "engine/panels/Text.h"
#include "engine/paths/Agent.h"
#include "engine/physics/Physics.h"
#include "engine/text/NumberText.h"
#include "game/actors/AskMatch.h"
#include "game/actors/ZelvorActor.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/actors/minerals/MineralSource.h"
#include "game/actors/visuals/Floating.h"
#include "game/command_ui/menu/ContextualUIGame.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/Saved.h"
#include "game/foundation/travel/CoreSceneLoader.h"
#include "game/interaction/VRInteractor.h"
#include "game/match/TestMatch.h"
#include "game/match/modes/objects/DrawnWay.h"
#include "game/player/PersonalInventoryController.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/movement/RigTravel.h"
#include "game/testing/Overflow.h"
#include "game/tutorials/ControlHint.h"
#include "game/tutorials/LessonGuide.h"
#include "game/tutorials/hall/GameControllerTutorial.h"
#include "game/tutorials/hall/TutorialIndexController.h"
#include "game/tutorials/hall/TutorialSpawner.h"
#include "game/tutorials/hall/TutorialTipButton.h"
#include "game/weapons/carrying/WeaponNetManager.h"
#include "game/weapons/guns/VRGunHandler.h"
#include "game/weapons/parts/VRMagazine.h"

namespace {

using Gear = Story::Gear;
using Hall = GameControllerTutorial;

// Returns when the player is alive, the first step stands and two more seconds have passed, so
// that a test can use the hall at once. It checks with EXPECT, as ASSERT needs a function that
// returns nothing; after a failure the test therefore goes on.
Story::Player& InHall(Story& story, Gear gear) {
    Story::Player& player = story.Add("Ann", gear, "Tutorial");
    // As on a slow computer. That takes a third of the time.
    story.peers.SetFrameRate(player.game, 30);
    EXPECT_TRUE(player.Plays("until health > 0 \n until lesson is 0 \n wait 2"));
    return player;
}

// Needs a gun in the main hand, as nothing here checks for an empty one: the script has to draw
// first. It touches objects of the game, so call it inside Do or Ask.
Ref<VRGunHandler> GunInHand() {
    return ZelvorPlayerController::instance->MainHand()->heldItem->object.Get<VRGunHandler>();
}

/// All that is shared, but for effects, which come and go.
std::map<std::string, int> Things() {
    // Counts by name, so that a second turret left behind shows as 2 against 1 when two such maps
    // are compared. What is inactive counts as well, since it still exists.
    std::map<std::string, int> found;
    for (const Ref<NetworkView>& view : FindAll<NetworkView>(Inactive::Include))
        if (const std::string& name = view->object.Name();
            name.find("SFX") == std::string::npos && name.find("Effect") == std::string::npos)
            ++found[name];
    return found;
}

// For a novice that is interrupted.
constexpr const char* LetGoOfMouse =
    "release W \n release Space \n release Q \n release MouseLeft \n release MouseRight \n wait 0.5";
constexpr const char* LetGoOfControllers =
    "stick left 0 0 \n release RightTrigger \n release RightLower \n release LeftGrip \n wait 0.5";

// Each TEST_P of this suite runs once for either gear, and gets its own from GetParam.
class HallByGear : public testing::TestWithParam<Gear> {};

// The last argument names the runs, as in Each/HallByGear.LeadsOnWhenAllIsDone/Headset. Without it
// they would end in 0 and 1.
INSTANTIATE_TEST_SUITE_P(Each, HallByGear, testing::Values(Gear::Mouse, Gear::Headset),
                         [](const auto& gear) { return gear.param == Gear::Mouse ? "Mouse" : "Headset"; });

// One visit serves two checks. The novice has to get through all lessons within 600 seconds on the
// clock of the game, and sections repeated out of their order have to come to an end again without
// leaving anything more behind.
TEST_P(HallByGear, IsDoneInTenMinutesAndItsSectionsAgainInAnyOrder) {
    constexpr float TenMinutes = 600;
    const bool byMouse = GetParam() == Gear::Mouse;
    Story story;
    Story::Player& ann = InHall(story, GetParam());
    const double start = ann.Ask([] { return Game::Current()->clock.Now(); });
    ASSERT_TRUE(ann.Plays("play novice"));
    EXPECT_LT(ann.Ask([] { return Game::Current()->clock.Now(); }) - start, TenMinutes);
    EXPECT_EQ(ann.Ask([] { return Hall::instance->Sections().size(); }), 10u);

    // Used before and after the repeats, so that both counts are taken at the same place. The ten
    // seconds give things of the last section time to go before they are counted.
    const auto thingsOnRange = [&] {
        ann.game.Do([] { Hall::instance->SetPracticeRangeMode(); });
        EXPECT_TRUE(ann.Plays("wait 10"));
        return ann.Ask(Things);
    };
    const std::map<std::string, int> things = thingsOnRange();
    // Neither list follows the order of the lessons. With 5 names here and 6 there, and reloading
    // in both, the two runs together repeat ten different sections, as many as the hall is
    // expected to have.
    const std::vector<std::string> sections =
        byMouse ? std::vector<std::string>{"reloading", "building", "crate", "alien", "moving"}
                : std::vector<std::string>{"maps", "shield", "weapons", "orders", "reloading", "jet pack"};
    for (const std::string& section : sections) {
        // The novice of the round before was stopped in the midst of something. A key or stick
        // still held would act in the section that is opened next, and could finish a deed that
        // nobody has begun.
        ASSERT_TRUE(ann.Plays(byMouse ? LetGoOfMouse : LetGoOfControllers));
        ann.game.Do([&] { Hall::instance->OpenSection(section); });
        const auto isHere = [&] { return Hall::instance->Section() == section; };
        // Nobody has done anything yet.
        EXPECT_FALSE(ann.Sees([&] { return !isHere(); }, 1.5f)) << section;
        // Begins does not wait for the novice to finish, so the next line can watch meanwhile. A
        // section counts as done when the hall has gone on to another one. If that takes more than
        // 120 seconds, the message shows the words at which the novice was stuck.
        ann.Begins("play novice");
        EXPECT_TRUE(ann.Sees([&] { return !isHere(); }, 120))
            << section << ": " << ann.Ask([] { return Hall::instance->Words(); });
    }
    EXPECT_EQ(thingsOnRange(), things);
}

TEST_P(HallByGear, LeadsOnWhenAllIsDone) {
    Story story;
    Story::Player& ann = InHall(story, GetParam());
    // Far from the entrance, where the panel hangs at first.
    ann.game.Do([] {
        // The order matters: the player has to stand at the station before the view is read, or
        // the robot would be put ahead of the place they came from. The step is set last, so that
        // the robot is in the way already when the panel is hung.
        ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
        rig.MovePlayerTo(FindByName("Station maps")->transform);
        // The robot has led there, and stands where the panel will hang.
        const Vector3 ahead = rig.centerEyeAnchor->transform.Forward().Flat().Normalized() * 2.3f;
        Hall::instance->guide->object.Get<Agent>()->Warp(rig.transform.Position() + ahead);
        Hall::instance->SetStep(Hall::instance->StepOf(Hall::Farewell));
    });
    ASSERT_TRUE(ann.Plays("wait 7"));
    EXPECT_TRUE(ann.Ask([] { return Hall::instance->IsPanelInView(); }));
    constexpr float HalfAPanelAndARobot = 1.6f;
    // Measured on the level, as a panel that merely hangs higher than the robot stands would
    // otherwise seem to be apart from it.
    EXPECT_GT(ann.Ask([] {
        const Hall& hall = *Hall::instance;
        return (hall.guide->transform.Position() - hall.index->transform.Position()).Flat().Length();
    }),
              HalfAPanelAndARobot);
    EXPECT_TRUE(ann.Ask([] { return Hall::IsRangeOpen(); }));
    EXPECT_TRUE(ann.Plays("expect count \"Range door/Locked\" is 0"));
    // Player and question share one call, so that no frame passes between the move and the answer.
    EXPECT_LT(ann.Ask([] {
        RigTravel::StandAt(*ZelvorPlayerController::instance, FindByName("Index")->transform.Position());
        return Distance(*Hall::instance->Goal(), FindByName("Range door")->transform.Position());
    }),
              1)
        << "From elsewhere the arrow leads to what is named.";
    // The check before has moved the player away, and the panel with the button hangs at this
    // station.
    ann.game.Do(
        [] { ZelvorPlayerController::instance->MovePlayerTo(FindByName("Station maps")->transform); });
    EXPECT_TRUE(ann.Plays(R"(
        expect shown "All done!"
        press "Back to the hangar"
        until scene is MainMenu)"));
}

// Walks towards the window of each bay from two heights and measures where the eyes end up. A bay
// without a window, or without a floor at that height, is passed over.
TEST_P(HallByGear, KeepsHeadsOutOfItsWindows) {
    // In metres. The last platform is the one that a lesson has one jump onto.
    constexpr float Aside = -3, Ahead = 2, Platforms[] = {0, 3};
    Story story;
    Story::Player& ann = InHall(story, GetParam());
    int windows = 0;
    for (int bay = 1; bay <= 12; ++bay)
        for (const float height : Platforms) {
            // Looks the window up anew for each use, since that has to happen inside the game. A
            // bay that does not exist gives null, just as one without a window does.
            const auto window = [&] {
                const Ref<SceneObject> found = FindByName("Bay " + std::to_string(bay));
                return found ? found->FindChild("Window") : nullptr;
            };
            const bool stands = ann.Ask([&] {
                if (!window())
                    return false;
                const Transform& pane = window()->transform;
                // Flat takes away the height of the pane, so that the 0 and 3 of the platforms are
                // added to the ground. The feet come to stand 2 m from the pane, on the side that
                // its forward axis points away from, and 3 m aside.
                const Vector3 feet = pane.PointToWorld({Aside, 0, -Ahead}).Flat() + Vector3::Up * height;
                ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
                // The second call is given a place but no direction. It is the first one that can
                // turn the player to face as the pane does, and the walk straight ahead relies on
                // that.
                rig.MovePlayerTo(pane);
                rig.MovePlayerToPosition(feet);
                // The ray starts 1 m above the feet and is 1.2 m long, so it finds a floor down to
                // 0.2 m below them. Without one the player would fall, and the walk would tell
                // nothing.
                return physics->Ray(feet + Vector3::Up, -Vector3::Up, 1.2f).has_value();
            });
            if (!stands)
                continue;
            ++windows;
            // In a headset one leans half a metre further.
            ASSERT_TRUE(ann.Plays(R"(
                mouse: hold W
                headset: stick left 0 1
                wait 1
                mouse: release W
                headset: stick left 0 0
                headset: head 0,1.7,0.5
                wait 0.5)"));
            // In the space of the pane the eyes start at about z = -2 and grow towards 0. They
            // have to pass 0.5 - 2 = -1.5, which proves that the player did walk, and to stay
            // below -0.4, short of the glass.
            const Vector3 eyes =
                ann.Ask([&] { return window()->transform.PointToLocal(Viewer()->transform.Position()); });
            EXPECT_GT(eyes.z, 0.5f - Ahead) << bay << ", " << height << " m up: has not walked on";
            EXPECT_LT(eyes.z, -0.4f) << bay << ", " << height << " m up";
            // Takes back the lean, or the next start would already be half a metre further ahead.
            ASSERT_TRUE(ann.Plays("headset: head 0,1.7,0 \n headset: wait 0.3"));
        }
    // Of 24 pairs of bay and height, 11 are expected to be tried. Without this count the test
    // would also pass if no window were found at all.
    EXPECT_EQ(windows, 11);
}

TEST_P(HallByGear, LeadsWhoAimsAtTheSignOfTheBunkerIntoIt) {
    Story story;
    Story::Player& ann = InHall(story, GetParam());
    // Makes six starts, at two distances in three directions each. The section is opened anew for
    // every one, since arriving in the bunker is what the step asks for.
    for (const float away : {4.0f, 9.0f})
        // Where the hall has room: its back, a corner and a side.
        for (const float turn : {180, 225, 270}) {
            ann.game.Do([] {
                Hall::instance->OpenSection("building");
                Hall::instance->SetStep(Hall::instance->StepOf(Hall::EnterShelter));
            });
            // Exactly one: the bunker of the round before has to be gone, or the place might be
            // read from the wrong one.
            ASSERT_TRUE(ann.Plays("until count Bunker is 1"));
            const Vector3 bunker = ann.Ask([&] {
                const Transform& place = FindByName("Bunker(Clone)")->transform;
                // Turns the forward direction of the bunker about the upright axis and goes along
                // it. With 180 and 4 the player comes to stand 4 m behind it.
                const Vector3 way = Quaternion::Euler(0, turn, 0) * place.Forward();
                ZelvorPlayerController::instance->MovePlayerToPosition(place.Position() + way * away);
                return place.Position();
            });
            ASSERT_TRUE(ann.Plays(R"(
                aim "Lesson mark"
                mouse: tap MouseRight 0.3
                headset: tap RightUpper 0.3
                wait 0.3)"));
            EXPECT_LT(
                ann.Ask([&] { return Distance(RigTravel::Feet(*ZelvorPlayerController::instance), bunker); }),
                1)
                << "from " << away << " m, turned by " << turn;
        }
}

// Catches the short time between the landing and the next step. The step is still the same then,
// but its words have to be the praise, and there must be no goal left for the arrow.
TEST_P(HallByGear, AsksForNoJumpOnceOneHasLanded) {
    Story story;
    Story::Player& ann = InHall(story, GetParam());
    ann.game.Do([] { Hall::instance->OpenSection("jet pack"); });
    ann.Begins("play novice");
    const auto isFlying = [] { return ZelvorPlayerController::instance->isJumping; };
    ASSERT_TRUE(ann.Sees([&] { return isFlying(); }, 60));
    // Waiting for the landing makes sense only after a jump was seen, as somebody who has not
    // jumped yet is not flying either.
    ASSERT_TRUE(ann.Sees([&] { return !isFlying(); }, 10));
    ASSERT_TRUE(ann.Plays("wait 0.2"));
    ann.game.Do([] {
        EXPECT_EQ(Hall::instance->currentStep, Hall::instance->StepOf(Hall::Fly));
        EXPECT_EQ(Hall::instance->Words(), LocalizationManager::GetText("HintDone"));
        EXPECT_FALSE(Hall::instance->Goal());
    });
}

TEST_P(HallByGear, LeavesTheShotgunFromTheCrateForAMomentAndSaysWhyItGoes) {
    Story story;
    Story::Player& ann = InHall(story, GetParam());
    ann.game.Do([] { Hall::instance->OpenSection("crate"); });
    ann.Begins("play novice");
    // Knows the shotgun by its not being part of the initial inventory, whatever it is called.
    // Another gun picked up in this section would count just the same.
    const auto hasShotgun = [] {
        return std::ranges::any_of(FindAll<WeaponNetManager>(),
                                   [](const auto& weapon) { return !weapon->initialInventory; });
    };
    ASSERT_TRUE(ann.Sees(hasShotgun, 60));
    // Sees waits for the gun to be gone, so false is the good answer here: it stayed for the whole
    // two seconds.
    EXPECT_FALSE(ann.Sees([&] { return !hasShotgun(); }, 2));
    EXPECT_TRUE(ann.Plays("until shown \"The shotgun was only lent\""));
    EXPECT_FALSE(ann.Ask(hasShotgun));
}

TEST(Hall, HasAPausePageWithoutTheModeAndTheLobbyThatItDoesNotHave) {
    Story story;
    Story::Player& ann = InHall(story, Gear::Mouse);
    EXPECT_TRUE(ann.Plays("tap Escape \n wait 0.5 \n expect shown \"Learn to move\""));
    ann.game.Do([] {
        const ContextualUIGame& page = *FindFirst<ContextualUIGame>();
        EXPECT_EQ(page.typeDesc->Get(), "");
        EXPECT_FALSE(page.btnBackToLobby->IsActive());
        EXPECT_TRUE(page.btnLeave->IsActive());
    });
}

// The section takes its gun back as it ends, while the player may be holding it. Once the hall has
// gone on, the main hand has to hold something within half a second.
TEST(Hall, LeavesAGunInTheHandWhenItTakesBackTheOneFromTheCrate) {
    Story story;
    Story::Player& ann = InHall(story, Gear::Mouse);
    ann.game.Do([] { Hall::instance->OpenSection("crate"); });
    ann.Begins("play novice");
    ASSERT_TRUE(ann.Sees([] { return Hall::instance->Section() != "crate"; }, 120));
    EXPECT_TRUE(ann.Sees([] { return bool(ZelvorPlayerController::instance->MainHand()->heldItem); }, 0.5f));
}

TEST(Hall, CountsAShieldOnlyBeforeTheAlienThatItIsToShoveBack) {
    Story story;
    Story::Player& ann = InHall(story, Gear::Mouse);
    ann.game.Do([] { Hall::instance->OpenSection("shield"); });
    ASSERT_TRUE(ann.Plays("until count BugModel2AI is 1 \n look ~0,0,-5 \n wait 0.5"));
    const auto isTaught = [] {
        return Hall::instance->currentStep == Hall::instance->StepOf(Hall::RaiseShield);
    };
    // A bearing of more than 90 degrees to either side lies behind the viewer. This is asserted
    // before the shield is raised, as the first half of the test would prove nothing with the
    // alien in view.
    const auto alienIsBehind = [] {
        return std::abs(BearingOf(FindByName("BugModel2AI(Clone)")->transform.Position(),
                                  Viewer()->transform)) > 90;
    };
    ASSERT_TRUE(ann.Ask(alienIsBehind));
    // Three seconds are enough to notice a step that went on wrongly. The same key has to count
    // below, once the alien is looked at.
    ASSERT_TRUE(ann.Plays("tap Q \n wait 3"));
    EXPECT_TRUE(ann.Ask(isTaught));
    EXPECT_TRUE(ann.Plays("look BugModel2AI \n wait 0.3 \n tap Q"));
    EXPECT_TRUE(ann.Sees([&] { return !isTaught(); }, 6));
}

TEST(Hall, TakesAwayOnlyWhatWasMadeInItsLessons) {
    Story story;
    Story::Player& ann = InHall(story, Gear::Mouse);
    ann.game.Do([] {
        // This turret is made for the room and set up for the player's team directly, not by a
        // lesson. With the one that the novice builds there are 2, and when the section goes, 1
        // has to be left.
        const Ref<SceneObject> turret = network->Create("Turret", {0, 0, -15}, {}, OwnedBy::Room);
        AskMatch::SetUpStructure(*turret->Get<ZelvorActor>(), ZelvorCharacter::Local()->teamId);
        Hall::instance->OpenSection("building");
    });
    ann.Begins("play novice");
    // The step after the turret shows that the novice has built one, so the count is taken before
    // the section is over and cleared.
    EXPECT_TRUE(ann.Sees(
        [] { return Hall::instance->currentStep == Hall::instance->StepOf(Hall::BuildExtractor); }, 60));
    EXPECT_TRUE(ann.Plays("expect count Turret is 2"));
    ann.game.Do([] { Hall::instance->OpenSection("moving"); });
    EXPECT_TRUE(ann.Plays("wait 1 \n expect count Turret is 1"));
    EXPECT_FALSE(ann.Ask([] { return bool(FindFirst<MineralSource>()); }));
}

TEST(Hall, OpensWhatWasReachedAlsoBySkipping) {
    Story story;
    // Others have won elsewhere, and find all open.
    story.isFirstStart = true;
    Story::Player& ann = InHall(story, Gear::Mouse);
    // Who happens to point at a locked section still reads how to begin.
    ASSERT_TRUE(ann.Plays(R"(
        look Sections/shield
        until shown "The lessons lead you here first."
        expect shown "when you are ready")"));
    // All of this runs in one call, with no frame in between. Opening a locked section must change
    // nothing, which is why the hall still welcomes. Skipping up to the aliens then opens them,
    // while reloading, not reached yet, stays closed.
    ann.game.Do([] {
        Hall& hall = *Hall::instance;
        hall.OpenSection("reloading");
        EXPECT_TRUE(hall.IsWelcoming());
        hall.Begin();
        while (hall.Section() != "alien")
            hall.SkipStep();
        hall.OpenSection("moving");
        EXPECT_EQ(hall.Section(), "moving");
        EXPECT_TRUE(hall.IsOpen("alien") && !hall.IsOpen("reloading"));
    });
    // Who is stuck is offered the same by the robot, by mouse too.
    ASSERT_TRUE(ann.Plays("wait 22 \n look Robot \n press Skip"));
    EXPECT_TRUE(
        ann.Ask([] { return Hall::instance->currentStep == Hall::instance->StepOf(Hall::FollowOn); }));
}

TEST(Hall, LetsADroidStandWhereItIsToBeSelected) {
    Story story;
    Story::Player& ann = InHall(story, Gear::Mouse);
    ann.game.Do([] {
        Hall::instance->OpenSection("orders");
        Hall::instance->SetStep(Hall::instance->StepOf(Hall::MoveDroid));
    });
    // Comes close and waits a second before the place is noted, so that a droid still settling is
    // not taken for one that walks off.
    ASSERT_TRUE(ann.Plays("until count CombatDroid is 1 \n walk CombatDroid 2.5 \n wait 1"));
    const auto place = [] { return FindByName("CombatDroid(Clone)")->transform.Position(); };
    const Vector3 before = ann.Ask(place);
    // Looks away and back again, as a droid that moves when it is out of sight or looked at would
    // be hard to select. Up to 0.2 m is allowed for small shifts.
    ASSERT_TRUE(ann.Plays("look ~0,0,-9 \n wait 2 \n look CombatDroid \n wait 3"));
    EXPECT_LT(Distance(ann.Ask(place), before), 0.2f);
}

TEST(Hall, ShowsHowToWalkBeforeOneHasWalkedThere) {
    Story story;
    Story::Player& ann = InHall(story, Gear::Mouse);
    ASSERT_TRUE(ann.Plays("press Start \n wait 0.5"));
    EXPECT_EQ(ann.Ask(ControlHint::Shown), Controls::Deed::Walk);
}

// Has the player face the deed of one station while the lesson moves on to another that lies off
// to the side. Some of the trail must then be in view, or they would not notice where to go.
TEST(Hall, BeginsItsTrailBeforeTheEyesOfWhoLooksElsewhere) {
    Story story;
    Story::Player& ann = InHall(story, Gear::Headset);
    // Skips step by step until the section is reached. It has to lie ahead, as the loop has no
    // other end.
    const auto skip = [&](const char* section) {
        ann.game.Do([&] {
            while (Hall::instance->Section() != section)
                Hall::instance->SkipStep();
        });
    };
    skip("weapons");
    ASSERT_TRUE(ann.Plays("walk \"Station weapons\" 0.5 \n look \"Station weapons/Deed\" \n wait 0.5"));
    skip("alien");
    ASSERT_TRUE(ann.Plays("wait 1"));
    ann.game.Do([] {
        const Transform& eyes = Viewer()->transform;
        // Makes sure of the premise: the new station is more than 60 degrees off. The trail then
        // needs a point less than 30 degrees from the middle of the view, and more than 3 m away,
        // as points near the feet would not lead the eyes anywhere.
        EXPECT_GT(BearingOf(FindByName("Station alien")->transform.Position(), eyes), 60);
        EXPECT_TRUE(std::ranges::any_of(FindFirst<DrawnWay>()->pathTrail->points, [&](Vector3 point) {
            return Distance(point, eyes.Position()) > 3 && std::abs(BearingOf(point, eyes)) < 30;
        }));
    });
}

TEST(Hall, CanBeBegunFromBehindItsPanel) {
    Story story;
    EXPECT_TRUE(InHall(story, Gear::Headset).Plays(R"(
        walk "Station moving" 2
        look "Index panel"
        press Start
        until lesson is 1)"));
}

// With a gun in hand the words tell of the gesture and no control is hinted at. Tilting the hand
// by 70 degrees then has to do for reloading, without a button.
TEST(Hall, AsksWhoseGunsReloadByAGestureForNothingElse) {
    Story story;
    Story::Player& ann = InHall(story, Gear::Headset);
    ASSERT_TRUE(ann.Plays("draw \n hand right 0.2,-0.15,0.4"));
    ann.game.Do([] { Hall::instance->OpenSection("reloading"); });
    ASSERT_TRUE(ann.Plays("until shown \"Reload: point yours at the floor\" \n wait 0.5"));
    EXPECT_EQ(ann.Ask(ControlHint::Shown), Controls::Deed::None);
    EXPECT_TRUE(ann.Plays(R"(
        hand right 0.2,-0.4,0.3 70,0,0
        until shown "Hit the targets")"));
}

// Begins like the test before, but the button pressed once the words are shown changes what the
// hand holds. The hint then has to turn from none to the grip.
TEST(Hall, AsksWhoHoldsTheMultitoolForAGunToReload) {
    Story story;
    Story::Player& ann = InHall(story, Gear::Headset);
    ASSERT_TRUE(ann.Plays("draw \n hand right 0.2,-0.15,0.4"));
    ann.game.Do([] { Hall::instance->OpenSection("reloading"); });
    ASSERT_TRUE(ann.Plays("until shown \"Reload: point yours at the floor\" \n tap RightLower \n wait 0.5"));
    EXPECT_EQ(ann.Ask(ControlHint::Shown), Controls::Deed::Grip);
}

TEST(Hall, CountsATargetThatFallsToTheFirstShotAndThenAsksToReload) {
    Story story;
    Story::Player& ann = InHall(story, Gear::Mouse);
    ann.game.Do([] {
        Hall::instance->OpenSection("reloading");
        Hall::instance->SetStep(Hall::instance->StepOf(Hall::ShootTargets));
    });
    ASSERT_TRUE(ann.Plays("draw \n wait 0.5"));
    // One round leaves the magazine and the target dies in the same call, as if a single shot had
    // felled it. The hit must not be missed because the target is gone so soon.
    ann.game.Do([] {
        GunInHand()->magazine->TakeBullet();
        Slay(*FindByName("Hall target(Clone)")->Get<ZelvorActor>());
    });
    EXPECT_TRUE(ann.Plays("until shown \"Now reload\" \n tap R \n until shown \"Hit the targets\""));
}

TEST(Hall, LeavesTheChoiceOfAGunInHandAsItWasAndKeepsWhatFinishingBrings) {
    Story story;
    Story::Player& ann = InHall(story, Gear::Mouse);
    ann.game.Do([] {
        AppSettings& settings = *AppSettings::instance;
        // None of the three may hold at the start, or the checks after the farewell would pass
        // without the hall having done anything.
        EXPECT_FALSE(settings.preloadWeapon || Hall::IsRangeOpen() || settings.IsTutorialCompleted());
        Hall::instance->SetStep(Hall::instance->StepOf(Hall::Farewell));
        EXPECT_TRUE(Hall::IsRangeOpen() && settings.IsTutorialCompleted());
        EXPECT_THAT(settings.unlockedLevels, testing::Contains("Refinery"));
        EXPECT_TRUE(Saved::Has("Holodeckcompleted"));
        CoreSceneLoader::instance->LoadMainMenu();
    });
    ASSERT_TRUE(ann.Plays("until scene is MainMenu"));
    // The choice was off during the first visit, so that one cannot show whether it is restored.
    // It is turned on in the menu here, has to read false in the hall, and true again after
    // leaving.
    ann.game.Do([] { AppSettings::instance->preloadWeapon = true; });
    ann.game.Do([] { Game::Current()->scenes.Load("Tutorial"); });
    ASSERT_TRUE(ann.Plays("until scene is Tutorial \n until health > 0"));
    EXPECT_FALSE(ann.Ask([] { return AppSettings::instance->preloadWeapon; }));
    ann.game.Do([] { CoreSceneLoader::instance->LoadMainMenu(); });
    ASSERT_TRUE(ann.Plays("until scene is MainMenu"));
    EXPECT_TRUE(ann.Ask([] { return AppSettings::instance->preloadWeapon; }));
}

TEST(Hall, LendsGunsThatCanBeReloadedAndGivesOnesOwnBackOnTheRange) {
    Story story;
    // Does not start in the hall, unlike the others, as the player's own loadout has to be set
    // before the scene reads it.
    Story::Player& ann = story.Add("Ann", Gear::Headset);
    const std::vector<InventoryMap> own{{"Axe", SlotPositions::RightBottom},
                                        {"PlasmaBow", SlotPositions::LeftBottom},
                                        {"Multi", SlotPositions::Special}};
    ann.game.Do([&] {
        AppSettings::instance->initialLoadout = own;
        Game::Current()->scenes.Load("Tutorial");
    });
    // Waits two seconds for the guns to be changed, then collects their names in a set. A set is
    // sorted, so the expected names below stand in the order of the alphabet and not in that of
    // the slots.
    const auto worn = [&] {
        EXPECT_TRUE(ann.Plays("wait 2"));
        return ann.Ask([] {
            std::set<std::string> ids;
            for (const auto& item :
                 ZelvorPlayerController::instance->inventoryController->GetInventoryItems())
                ids.insert(item->itemId);
            return ids;
        });
    };
    ASSERT_TRUE(ann.Plays("until scene is Tutorial \n until health > 0"));
    ann.game.Do([] { Hall::instance->OpenSection("reloading"); });
    EXPECT_THAT(worn(), testing::ElementsAre("AK2", "AK5", "Multi"));
    ann.game.Do([] { Hall::instance->SetPracticeRangeMode(); });
    EXPECT_THAT(worn(), testing::ElementsAre("Axe", "Multi", "PlasmaBow"));
    ann.game.Do([] { Hall::instance->OpenSection("alien"); });
    EXPECT_THAT(worn(), testing::ElementsAre("AK2", "AK5", "Multi"));
    // The door back works in the midst of a lesson.
    ASSERT_TRUE(ann.Plays(R"(
        patience 60
        walk "Way out" 2.5
        stick left 0 1
        until scene is MainMenu)"));
    // What was lent must not have replaced the player's own choice: the loadout still has three
    // items with the axe first, and nothing is marked as lent any more.
    ann.game.Do([&] {
        const auto& kept = AppSettings::instance->initialLoadout;
        EXPECT_THAT(kept, testing::SizeIs(own.size()));
        EXPECT_EQ(kept.front().itemId, "Axe");
        EXPECT_TRUE(PersonalInventoryController::lentLoadout->empty());
    });
}

// ---- The range

Story::Player& OnRange(Story& story, Gear gear = Gear::Mouse) {
    Story::Player& player = InHall(story, gear);
    player.game.Do([] { Hall::instance->SetPracticeRangeMode(); });
    EXPECT_TRUE(player.Plays("wait 0.5 \n draw"));
    return player;
}

int CountEnemies() {
    return int(TheDirector().aliveEnemies.size());
}

// Sends a single enemy of every kind that the director knows, waits up to 20 seconds for it to
// move, and then slays it.
TEST(Range, BringsEachKindOfEnemyWhichFightsAndFalls) {
    Story story;
    Story::Player& ann = OnRange(story);
    for (const std::string& kind : ann.Ask([] { return TheDirector().enemyKinds; })) {
        const Vector3 before = ann.Ask([&] {
            TutorialSpawner& range = *Hall::instance->spawner;
            range.Clear();
            // The kind that is chosen from the start goes first and the tested one is added after
            // it, so that the round also works when both are the same. Taking the tested one out
            // again after the wave leaves the choice empty for the next round.
            range.RemoveRegularEnemyFromWave("BugModel2AI");
            range.AddRegularEnemyToWave(kind);
            range.enemyNumSelector->SetIndex(0);
            range.CreateWave();
            range.RemoveRegularEnemyFromWave(kind);
            const std::vector<Ref<ZelvorActor>>& enemies = TheDirector().aliveEnemies;
            return enemies.empty() ? Vector3::Zero : enemies.front()->transform.Position();
        });
        ASSERT_EQ(ann.Ask(CountEnemies), 1) << kind;
        // It sets out for the player.
        EXPECT_TRUE(ann.Sees(
            [&] {
                // The list is asked first, as an enemy may be gone by then and front() needs one.
                // Being gone counts like having moved more than a metre.
                const std::vector<Ref<ZelvorActor>>& enemies = TheDirector().aliveEnemies;
                return enemies.empty() || Distance(enemies.front()->transform.Position(), before) > 1;
            },
            20))
            << kind;
        ann.game.Do(SlayAllEnemies);
        EXPECT_TRUE(ann.Sees([] { return CountEnemies() == 0; }, 5)) << kind;
    }
}

TEST(Range, CancelsAllThatIsStillToComeAndBeginsAnew) {
    Story story;
    Story::Player& ann = OnRange(story);
    ann.game.Do([] {
        // The third choice sends three, as the end of the test shows, but just one of them is
        // there at once. Clear therefore has to cancel two that are still to come, and eight
        // seconds give them time to appear if it does not.
        Hall::instance->spawner->enemyNumSelector->SetIndex(2);
        Hall::instance->spawner->CreateWave();
        EXPECT_EQ(CountEnemies(), 1);
        Hall::instance->spawner->Clear();
    });
    ASSERT_TRUE(ann.Plays("wait 8"));
    EXPECT_EQ(ann.Ask(CountEnemies), 0);
    ASSERT_TRUE(ann.Plays("press \"Let them come\" \n until count BugModel2AI is 3"));
}

TEST_P(HallByGear, HasAPanelThatNoShotPressesAndAButtonThatEndsTheFight) {
    Story story;
    Story::Player& ann = OnRange(story, GetParam());
    // A place on the selector, 150 of its own units to the side of its middle, where a click
    // chooses more. It is turned into a place in the world, because the script aims at coordinates
    // there.
    const Vector3 more = ann.Ask(
        [] { return Hall::instance->spawner->enemyNumSelector->transform.PointToWorld({150, 0, 0}); });
    const std::string shot = "click " + Plain(more.x) + "," + Plain(more.y) + "," + Plain(more.z);
    const auto chosen = [] { return Hall::instance->spawner->enemyNumSelector->Title(); };
    ASSERT_TRUE(ann.Plays(shot));
    EXPECT_EQ(ann.Ask(chosen), "8") << "between fights it is a panel";
    ASSERT_TRUE(ann.Plays("click Spawner/Button \n wait 0.5"));
    EXPECT_GT(ann.Ask(CountEnemies), 0);
    // Two shots, as the first alone might be lost for another reason. The choice has to stay at 8
    // while the fight is on, although the same click changed it before.
    ASSERT_TRUE(ann.Plays(shot + "\n" + shot));
    EXPECT_EQ(ann.Ask(chosen), "8");
    ASSERT_TRUE(ann.Plays(R"(
        walk "Range panel" 0.75
        look Spawner/Button
        mouse: tap G
        headset: touch Spawner/Button
        wait 1)"));
    EXPECT_EQ(ann.Ask(CountEnemies), 0) << "also with the hand still on the button";
    ASSERT_TRUE(ann.Plays("expect shown \"Let them come\""));
}

// Walks in through the door without the call that leads to the range at once, and has to find it
// just as ready. The five seconds at the end would show enemies of the wave that come late, or a
// player near the range being taken for one who has gone there.
TEST(Range, IsReadyForWhoeverWalksInAndItsEnemiesStayOutOfTheLessons) {
    Story story;
    Story::Player& ann = InHall(story, Gear::Mouse);
    ann.game.Do(Hall::OpenRangeDoor);
    ASSERT_TRUE(ann.Plays("patience 60 \n walk \"Range panel\" 3 \n press \"Let them come\" \n wait 1"));
    EXPECT_GT(ann.Ask(CountEnemies), 0);
    ann.game.Do([] { Hall::instance->OpenSection("moving"); });
    ASSERT_TRUE(ann.Plays("wait 5"));
    EXPECT_EQ(ann.Ask(CountEnemies), 0);
    EXPECT_EQ(ann.Ask([] { return Hall::instance->Section(); }), "moving");
}

// Without touching the number, two come. At first the drone is switched on and the alien off.
// Later the drone is switched off as well, which leaves nothing chosen.
TEST(Range, SendsWhatItsPanelShowsAsChosen) {
    Story story;
    Story::Player& ann = OnRange(story);
    EXPECT_TRUE(ann.Plays(R"(
        press Machines/Drone
        press Aliens/BugModel2AI
        press "Let them come"
        until count Drone is 2
        expect count BugModel2AI is 0)"));
    ann.game.Do([] { Hall::instance->spawner->Clear(); });
    EXPECT_TRUE(ann.Plays(R"(
        until shown "Let them come"
        press Machines/Drone
        press "Let them come"
        until count BugModel2AI is 2)"))
        << "With all switches off the first kind comes, or the button would seem broken.";
}

TEST(Range, IsLeftAtOnceHoweverLongOneWasThere) {
    Story story;
    Story::Player& ann = OnRange(story);
    // Sets how long the game has lasted instead of waiting for it, so that leaving is tried as
    // after a long stay.
    ann.game.Do([] { GameControllerBase::instance->gameDuration = 200; });
    EXPECT_TRUE(ann.Plays(R"(
        tap Escape
        wait 0.3
        press "Ways out/Leave"
        until scene is MainMenu)"));
}

TEST(Range, IsWhereTheFallenComeBackAndNoEnemyWaits) {
    Story story;
    Story::Player& ann = OnRange(story);
    ann.game.Do([] {
        Hall::instance->spawner->CreateWave();
        EXPECT_GT(CountEnemies(), 0);
        // The player falls far from the range, so that being within 8 m of it afterwards can only
        // come from the return.
        ZelvorPlayerController::instance->MovePlayerTo(FindByName("Station maps")->transform);
        ZelvorCharacter& me = *ZelvorCharacter::Local();
        me.TakeDamage(1000, DamageType::KillVolume, 0, me.object, me.object);
    });
    EXPECT_TRUE(ann.Plays("wait 1 \n patience 40 \n until distance Range < 8"));
    EXPECT_EQ(ann.Ask(CountEnemies), 0);
}

// ---- The panels

TEST(Hall, FitsItsPanelsInAllLanguages) {
    Story story;
    Story::Player& ann = InHall(story, Gear::Mouse);
    // Everything runs in a single call, so no frame of the hall comes between to set its own words
    // or start a step.
    ann.game.Do([] {
        Hall& hall = *Hall::instance;
        // The panel of the range and the note on lent guns are not shown all the time, so both are
        // switched on to be measured with the rest.
        hall.spawner->object.SetActive(true);
        hall.index->Get<TutorialIndexController>()->lentGuns->object.SetActive(true);
        // Counts down, so that the game is left in language 0 at the end.
        for (int language = 10; language >= 0; --language) {
            LocalizationManager::instance->SetLanguage(language);
            // Sets the number directly and not by SetStep, as the words of each step are wanted
            // but not its routine.
            for (hall.currentStep = 0; hall.currentStep < std::ssize(hall.steps); ++hall.currentStep) {
                const Ref<Text> words = hall.index->Get<TutorialIndexController>()->basicPanelText;
                words->SetText(hall.Words());
                EXPECT_THAT(Misfits(*hall.index), testing::IsEmpty()) << language << ": " << hall.Words();
            }
            hall.index->Get<TutorialIndexController>()->basicPanelText->SetText(
                LocalizationManager::GetText("HallDone"));
            EXPECT_THAT(Misfits(*hall.index), testing::IsEmpty()) << language << ": when all is done";
            EXPECT_THAT(Misfits(hall.spawner->object), testing::IsEmpty()) << language;
            EXPECT_THAT(Misfits(*FindByName("Range door")), testing::IsEmpty()) << language;
            TutorialIndexController& index = *hall.index->Get<TutorialIndexController>();
            index.pages->Open(1);
            for (const Ref<TutorialTipButton>& tip : index.advancedPanel->GetAllBelow<TutorialTipButton>()) {
                // The check mark takes up room as well, so each tip is measured with it.
                tip->tutorialCheck->SetActive(true);
                index.LoadTip(tip->object.Name());
                EXPECT_THAT(Misfits(*hall.index), testing::IsEmpty())
                    << language << ": " << tip->subtittlesText;
            }
            // Back to the first page, or the steps of the next language would be written on a page
            // that is not shown.
            index.pages->Open(0);
        }
        // The loop has left the number one past the last step, where the hall must not go on.
        hall.currentStep = 0;
    });
}

TEST(Hall, LeavesNothingBehindAfterTenVisits) {
    Story story;
    Story::Player& ann = InHall(story, Gear::Headset);
    std::size_t second = 0;
    for (int visit = 1; visit <= 10; ++visit) {
        ann.game.Do([] { Hall::instance->SetPracticeRangeMode(); });
        // Six seconds into a wave, the scene is left with enemies still about, which is when
        // something is most easily left behind.
        ASSERT_TRUE(ann.Plays("press \"Let them come\" \n wait 6"));
        ann.game.Do([] { Game::Current()->scenes.Load("Tutorial"); });
        // The scene has the same name before and after, so without the second of waiting the
        // condition could be met by the one that is being left.
        ASSERT_TRUE(ann.Plays(
            "wait 1 \n until scene is Tutorial \n until health > 0 \n until lesson is 0 \n wait 2"));
        const std::size_t count = ann.Ask([] { return FindAll<Component>(Inactive::Include).size(); });
        // What the first visit loads and keeps is in this count already. Visits 3 to 10 then have
        // to match it exactly, so that even one component more in each visit is noticed.
        if (visit == 2)
            second = count;
        if (visit > 2)
            EXPECT_EQ(count, second) << visit;
    }
}

}  // namespace
