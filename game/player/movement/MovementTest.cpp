/*
 * Plays scripted input into a running game and checks where the player's feet, head or hands end
 * up, for walking, turning, teleporting, flying, climbing and the giant's view. Tests build a
 * fresh Yard or Story, change settings through Choose or game.Do, and run input with Plays, which
 * finishes the script before the test goes on. Where something has to be watched midway, Begins
 * starts the script and Sees checks a condition until it holds or its seconds run out. Sticks and
 * buttons keep their state from one script to the next, so the order of the Plays calls matters
 * and many tests rely on a control that is still held. Ask reads a value from within the player's
 * game.
 */
#include <gtest/gtest.h>

#include <bit>

#include "engine/content/Content.h"
#include "engine/content/Templates.h"
#include "engine/data/Preferences.h"
#include "engine/effects/WorldLine.h"
#include "engine/input/Input.h"
#include "engine/maths/Numbers.h"
#include "engine/network/Network.h"
#include "engine/objects/Create.h"
#include "engine/panels/Box.h"
#include "engine/panels/Canvas.h"
#include "engine/panels/Scroll.h"
#include "engine/paths/Agent.h"
#include "engine/paths/Paths.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/RigidBody.h"
#include "engine/scenery/Vignette.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/match/GameControllerBase.h"
#include "game/player/PersonalInventoryController.h"
#include "game/player/movement/ArcLook.h"
#include "game/player/movement/ArcTeleporter.h"
#include "game/player/movement/JetPack.h"
#include "game/player/movement/JetPackController.h"
#include "game/player/movement/RigTravel.h"
#include "game/player/movement/TeleportSnapPoint.h"
#include "game/player/movement/VRLocomotionSwitcher.h"
#include "game/player/movement/VRSmooth.h"
#include "game/scripted/Senses.h"
#include "game/testing/Yard.h"
#include "game/weapons/guns/VRGunHandler.h"

namespace {

// Has the form that Choose takes, so it can be passed as it stands or called from a longer
// callback that sets more.
void ChooseTeleporting(AppSettings& settings) {
    settings.locomotionType = AppSettings::LocomotionType::Teleport;
}

// The head is 0.8 m beside the middle of the rig throughout, so the feet, which are reckoned under
// the head, would swing aside if turning went about the rig's middle instead.
TEST(Movement, SticksWalkUpToTheEdgeAndTurnAboutTheHead) {
    Yard yard;
    yard.Choose([](AppSettings& settings) { settings.alwaysRun = false; });
    ASSERT_TRUE(yard.Plays("head 0.8,1.7,0 \n stick left 0.07 1 \n wait 1 \n stick left 0 0"));
    EXPECT_NEAR(yard.Feet().z, 4, 0.15f);
    // The sideways part of the push has to be ignored: 0.07 of a walk of 4 m would have been a
    // drift of 0.28 m.
    EXPECT_NEAR(yard.Feet().x, 0.8f, 0.01f);
    // At the 4 m/s just seen, 2.2 s more would lead to about 12.8, so a stop near 11.5 shows that
    // the edge has held the walker.
    ASSERT_TRUE(yard.Plays("stick left 0 1 \n wait 2.2 \n stick left 0 0"));
    const Vector3 edge = yard.Feet();
    EXPECT_NEAR(edge.z, 11.5f, 0.5f);

    // The stick stays pushed for the whole wait, and still turns the player by one step of 45
    // degrees.
    ASSERT_TRUE(yard.Plays("stick right 1 0 \n wait 0.5"));
    EXPECT_NEAR(yard.Heading(), 45, 0.1f) << "one snap for each push";
    // Back to rest, a push to the right gives 90, and the push to the left that follows without a
    // rest in between gives 45 again.
    ASSERT_TRUE(yard.Plays(
        "stick right 0 0 \n wait 0.1 \n stick right 1 0 \n wait 0.1 \n stick right -1 0 \n wait 0.1"));
    EXPECT_NEAR(yard.Heading(), 45, 0.1f);
    EXPECT_LT(Distance(yard.Feet(), edge), 0.01f);

    // The stick is still held to the left from the script before, so the smooth turn starts
    // without a new push and goes from 45 to about -50, some 95 degrees in 0.72 s.
    yard.Choose([](AppSettings& settings) { settings.turnMode = AppSettings::TurnMode::Smooth; });
    ASSERT_TRUE(yard.Plays("wait 0.72 \n stick right 0 0 \n wait 0.3"));
    EXPECT_NEAR(yard.Heading(), -50, 12);
}

/// A panel before the player, with more on it than fits in.
Ref<Scroll> PutList() {
    // The panel holds the list and the list holds the rows, so callers close or open the whole
    // through the parent of the returned scroll's object.
    const Ref<SceneObject> panel = CreateEmpty("Panel", {.position = Vector3{0, 1.3f, 5}});
    const Ref<SceneObject> list = CreateEmpty("List", {.parent = panel});
    // With the panel's scale of 0.003 the rows come to 3 m by 27 m, far more than the panel shows
    // at once.
    CreateEmpty("Rows", {.parent = list})->Add<Box>()->SetSize({1000, 9000});
    const Ref<Scroll> scroll = list->Add<Scroll>();
    panel->Add<Canvas>();
    panel->transform.SetLocalScale(Vector3::One * 0.003f);
    return scroll;
}

// What a held stick does is settled by where it was pushed: begun over the list it scrolls and
// goes on moving nobody, begun elsewhere it walks and goes on walking. The stick therefore stays
// down while the panel is closed and opened.
TEST(Movement, AStickThatScrollsAListMovesNobodyUntilItIsBack) {
    Yard yard;
    // The left stick is the one that walks, so the left hand has to be the one that works the list
    // for the two uses to compete.
    yard.Choose([](AppSettings& settings) { settings.mainHand = AppSettings::MainHand::Left; });
    const Ref<Scroll> list = yard.player.Ask(PutList);
    ASSERT_TRUE(yard.Plays("hand left -0.2,-0.4,0.3 0,0,0 \n wait 0.1 \n stick left 0 -1 \n wait 0.5"));
    EXPECT_GT(yard.player.Ask([&] { return list->Position(); }), 0.05f);
    EXPECT_LT(yard.Feet().Length(), 0.01f);
    yard.player.game.Do([&] { list->object.Parent()->SetActive(false); });
    ASSERT_TRUE(yard.Plays("wait 0.3"));
    EXPECT_LT(yard.Feet().Length(), 0.01f) << "the panel has closed under the hand";

    // A worn one rests a little beside its middle.
    ASSERT_TRUE(yard.Plays("stick left 0 -0.1 \n wait 0.1 \n stick left 0 -1 \n wait 0.2"));
    // Taken while the walk backwards is still under way, as the base for the check after the panel
    // has come back.
    const float start = yard.Feet().z;
    EXPECT_LT(start, -0.5f);
    yard.player.game.Do([&] { list->object.Parent()->SetActive(true); });
    ASSERT_TRUE(yard.Plays("wait 0.2"));
    EXPECT_LT(yard.Feet().z, start - 0.5f) << "whoever walks past a list walks on";
}

// The same push is made with the panel open and with it closed. The second try shows that it is
// the list, and not the aim or the settings, that keeps the arc away.
TEST(Movement, AStickThatScrollsAListOpensNoArc) {
    Yard yard;
    yard.Choose([](AppSettings& settings) { settings.joystickTeleport = true; });
    const Ref<Scroll> list = yard.player.Ask(PutList);
    const auto opens = [&](bool isListed) {
        yard.player.game.Do([&] { list->object.Parent()->SetActive(isListed); });
        EXPECT_TRUE(yard.Plays("hand right 0.2,-0.4,0.3 0,0,0 \n wait 0.1 \n stick right 0 1 \n wait 0.2"));
        // Has to be asked while the stick is still pushed, since the next script lets go of it.
        const bool isOpen = yard.player.Ask([] { return FindFirst<ArcTeleporter>()->teleportActive(); });
        // Back to rest, so that the next call begins with a new push and not with one that belongs
        // to the list.
        EXPECT_TRUE(yard.Plays("stick right 0 0 \n wait 0.1"));
        return isOpen;
    };
    EXPECT_FALSE(opens(true));
    EXPECT_TRUE(opens(false));
}

// An edge holds a walker for a while and then gives way. The stick is never let go in this test,
// so it still pushes forward once the player has been put on the tower.
TEST(Movement, WhoKeepsPushingAtAnEdgeDropsFromIt) {
    Yard yard;
    ASSERT_TRUE(yard.Plays("stick left 0 1 \n wait 5"));
    EXPECT_LT(yard.Feet().y, -1);
    EXPECT_GT(yard.Feet().z, 12);

    // But not from a building, on whose roof one has a reason to be.
    yard.player.game.Do([] {
        // The box is 2 m high around a middle at 4, so its top is at 5, where the player is put
        // below.
        const Ref<SceneObject> tower = CreateEmpty("Tower", {.position = Vector3{0, 4, 0}});
        // LayersNamed gives a mask with a bit per layer, while an object's layer is an index.
        // Counting the zeros below the one bit turns the first into the second: a mask of 8 would
        // give 3.
        tower->layer = std::countr_zero(LayersNamed({"Alive"}));
        tower->Add<BoxCollider>()->SetSize({3, 2, 3});
        RigTravel::StandAt(Yard::Rig(), {0, 5, 0});
    });
    // The edge of the roof is 1.5 m ahead, so three seconds of pushing would be ample to walk off
    // it.
    ASSERT_TRUE(yard.Plays("wait 3"));
    EXPECT_NEAR(yard.Feet().y, 5, 0.1f);
}

// A smaller rate turns faster. The degrees are those of a whole second, and the stick is held for
// half of one, so 120 is checked as a turn of 60.
TEST(Movement, TurnsAsFastAsThePlayerHasChosen) {
    Yard yard;
    for (const auto& [rate, degrees] : {std::pair{0.01f, 60.0f}, {0.0025f, 120.0f}, {0.00125f, 170.0f}}) {
        yard.Choose([&](AppSettings& settings) {
            settings.turnMode = AppSettings::TurnMode::Smooth;
            settings.turnRate = rate;
        });
        const float before = yard.Heading();
        ASSERT_TRUE(yard.Plays("stick right 1 0 \n wait 0.5 \n stick right 0 0 \n wait 0.2"));
        // Headings can be negative, so the difference is wrapped into 0 to 360. The turns add up
        // to about 30, 90 and 175; if the last came out as -179, then -179 - 90 = -269 would wrap
        // to the true 91.
        EXPECT_NEAR(::Repeat(yard.Heading() - before, 360), degrees / 2, 6) << rate;
    }
}

TEST(Movement, ASoftStartGetsOneGoingGently) {
    // Walks in a yard of its own at each call, so that the distances compared start from the same
    // spot and from rest.
    const auto wayIn = [](bool isSoft, const std::string& seconds) {
        Yard yard;
        yard.Choose([&](AppSettings& settings) { settings.softStart = isSoft; });
        EXPECT_TRUE(yard.Plays("stick left 0 1 \n wait " + seconds + " \n stick left 0 0"));
        return yard.Feet().z;
    };
    // With a speed that grows evenly over half a second, the way after 0.25 s would be a quarter
    // of that at full speed, which leaves some room below the limit of 0.4.
    EXPECT_LT(wayIn(true, "0.25"), wayIn(false, "0.25") * 0.4f);
    // Such a start loses half of half a second at the full 6.76 m/s, which is 6.76 / 4 = 1.69 m. A
    // larger gap after 1.2 s would mean that the walker is still slower.
    EXPECT_NEAR(wayIn(false, "1.2") - wayIn(true, "1.2"), 6.76f / 4, 0.3f)
        << "it is as fast half a second later";
}

TEST(Movement, TeleportsBringTheHeadToNearGroundAndCostEnergy) {
    for (const auto type : {AppSettings::TeleportType::Instantaneous, AppSettings::TeleportType::Dash}) {
        Yard yard;
        yard.Choose([&](AppSettings& settings) {
            ChooseTeleporting(settings);
            settings.teleportType = type;
        });
        // The stick would make some sick.
        ASSERT_TRUE(yard.Plays("stick left 0 1 \n wait 0.5 \n stick left 0 0"));
        EXPECT_LT(yard.Feet().Length(), 0.01f);
        // The head is moved aside first: the place that has to reach the marker is the one under
        // the head, not the middle of the rig.
        ASSERT_TRUE(
            yard.Plays("head 0.8,1.7,0 \n hand right 0.2,-0.4,0.3 10,-120,0 \n hold RightUpper \n wait 0.2"));
        // Read while the button is held and the arc is shown, because the later checks compare the
        // feet with the place that was promised.
        const Vector3 marker = yard.PlaceOf("Marker");
        EXPECT_GT(Distance(marker, yard.Feet()), 4);
        ASSERT_TRUE(yard.Plays("release RightUpper \n wait 0.3"));
        EXPECT_LT(Distance(marker, yard.Feet()), 0.1f);
        // The energy is exactly 1 - 0.15 even 0.3 s after the release, so refilling hasn't begun
        // by then; after that it must be complete within half a second.
        EXPECT_FLOAT_EQ(yard.player.Ask([] { return AppSettings::instance->teleportEnergy; }), 0.85f);
        EXPECT_TRUE(yard.player.Sees([] { return AppSettings::instance->teleportEnergy == 1; }, 0.5f));

        // The hand now points slightly upwards, so the arc comes down out of range and the feet
        // have to stay where the first teleport put them.
        ASSERT_TRUE(yard.Plays("hand right 0.2,-0.4,0.3 -8,90,0 \n tap RightUpper 0.3 \n wait 0.3"));
        EXPECT_LT(Distance(marker, yard.Feet()), 0.1f) << "that is too far";
        yard.player.game.Do([] { Game::Current()->clock.scale = 0; });
        ASSERT_TRUE(yard.Plays("hand right 0.2,-0.4,0.3 10,-120,0 \n tap RightUpper 0.3 \n wait 0.3"));
        // The clock runs again before the feet are checked, so that a teleport which the pause had
        // merely put off would show as well.
        yard.player.game.Do([] { Game::Current()->clock.scale = 1; });
        ASSERT_TRUE(yard.Plays("wait 0.3"));
        EXPECT_LT(Distance(marker, yard.Feet()), 0.1f) << "nobody travels in a pause";
    }
}

// The ledge appears while the button is held, so the arc was aimed at free ground, and it is the
// letting go that has to be refused.
TEST(Movement, NoTeleportPutsTheHeadIntoRock) {
    Yard yard;
    yard.Choose(ChooseTeleporting);
    const std::string aims = "hand right 0.2,-0.4,0.3 10,-120,0 \n hold RightUpper \n wait 0.2";
    ASSERT_TRUE(yard.Plays(aims));
    const Vector3 marker = yard.PlaceOf("Marker");
    yard.player.game.Do([&] {
        // One would look out of its top.
        const Ref<SceneObject> ledge = CreateEmpty("Ledge", {.position = marker + Vector3::Up * 1.5f});
        ledge->layer = std::countr_zero(LayersNamed({"Ground"}));
        // It reaches from 1.3 to 1.7 m above the marker, which leaves room for the feet but not
        // for a standing player's head.
        ledge->Add<BoxCollider>()->SetSize({3, 0.4f, 3});
    });
    // Besides the feet staying put, the player has to be told why, or this script doesn't succeed.
    ASSERT_TRUE(yard.Plays("wait 0.7 \n release RightUpper \n until shown \"No room here\" \n wait 0.3"));
    EXPECT_LT(yard.Feet().Length(), 0.01f);
}

TEST(Movement, WhoseArcLeadsNowhereLearnsWhy) {
    // The reason depends on the settings as well as on the aim: the same 10,-120,0 reads as a
    // disabled jet pack when flies is false and as too low an aim when it is true.
    struct Case {
        std::string hand, reason;
        bool teleports, flies;
    };
    for (const Case& it : {Case{"10,-120,0", "Jet pack disabled", false, false},
                           {"-60,180,0", "Jet pack disabled", false, false},
                           {"10,-120,0", "Aim higher", false, true},
                           {"-30,-120,0", "Out of reach", true, true}}) {
        Yard yard;
        yard.Choose([&](AppSettings& settings) {
            if (it.teleports)
                ChooseTeleporting(settings);
            // Set for each case in a new yard, so that no case inherits the state of the one
            // before.
            Yard::Rig().jetPackDisabled = !it.flies;
        });
        EXPECT_TRUE(yard.Plays("hand right 0.2,-0.4,0.3 " + it.hand +
                               " \n tap RightUpper 0.3 \n until shown \"" + it.reason + "\""))
            << it.hand;
    }

    // Who has got somewhere isn't told off for letting go.
    Yard yard;
    // Holding for 0.9 s takes off while the button is down, and it stays down through the flight
    // and the landing.
    ASSERT_TRUE(yard.Plays("hand right 0.1,-0.3,0.3 -70,0,0 \n hold RightUpper \n wait 0.9"));
    ASSERT_TRUE(yard.player.Sees([] { return !Yard::Rig().isJumping; }, 8));
    // The hand points at the ground when the button is let go, an aim that would earn the message
    // asked for below if this hold hadn't been spent on a flight.
    ASSERT_TRUE(yard.Plays("hand right 0.1,-0.3,0.3 20,0,0 \n release RightUpper \n wait 0.3"));
    EXPECT_FALSE(yard.player.Ask([] { return Senses::Reads("Aim higher"); }));
}

// The hands are turned 40 degrees to either side, so the direction of the arc alone tells which of
// them it starts from.
TEST(Movement, TheArcStartsFromTheHandWhoseControlIsHeld) {
    Yard yard;
    yard.Choose([](AppSettings& settings) {
        settings.mainHand = AppSettings::MainHand::Left;
        settings.swapControlsInLeftHandedMode = settings.joystickTeleport = true;
    });
    // With the left hand as the main one and the controls swapped, the button on the right and the
    // stick on the left both open the arc, each from its own side.
    for (const auto& [holds, side] :
         {std::pair{"hold RightUpper", Side::Right}, {"stick left 0 1", Side::Left}}) {
        ASSERT_TRUE(yard.Plays("hand right 0.2,-0.4,0.3 0,40,0 \n hand left -0.2,-0.4,0.3 0,-40,0 \n " +
                               std::string(holds) + " \n wait 0.2"));
        const float turn = yard.player.Ask([] {
            return SignedAngle(Vector3::Forward, FindFirst<ArcTeleporter>()->ArcDirection, Vector3::Up);
        });
        EXPECT_NEAR(turn, side == Side::Right ? 40 : -40, 2) << holds;
        // Lets go of both controls, whichever was held, so that the second case doesn't begin with
        // the first one's arc.
        ASSERT_TRUE(yard.Plays("release RightUpper \n stick left 0 0 \n wait 0.2"));
    }
}

// On such a controller the stick's position is the place of the thumb on the pad. Pressing at its
// upper end aims the arc and has to leave the magazine in; pressing in its middle takes it out.
TEST(Movement, APadThatAimsTheArcLeavesMagazinesToItsMiddle) {
    Story story;
    Story::Player& ann = story.Alone(Story::Gear::Headset);
    ann.game.Do([] {
        input->headset.controllers = {"htc/vive_controller", "htc/vive_controller"};
        AppSettings::instance->preferredReloadMethod = AppSettings::PreferredReloadMethod::Manual;
        Yard::Rig().inventoryController->FitReloading();
    });
    // Needs a gun in the right hand, since the held item is used without a check; it is therefore
    // asked after the script has drawn one.
    const auto isLoaded = [] {
        return bool(Yard::Rig().RightHand->heldItem->object.Get<VRGunHandler>()->magazine);
    };
    ASSERT_TRUE(ann.Plays("wait 1 \n draw \n wait 0.5 \n stick right 0 1 \n hold RightStick \n wait 0.2"));
    EXPECT_TRUE(ann.Ask([] { return FindFirst<ArcTeleporter>()->teleportActive(); }));
    EXPECT_TRUE(ann.Ask(isLoaded));
    // The pad is let go and the position returns to 0,0 before the tap, which makes this the press
    // in the middle.
    ASSERT_TRUE(ann.Plays("release RightStick \n stick right 0 0 \n wait 0.1 \n tap RightStick"));
    EXPECT_FALSE(ann.Ask(isLoaded));
}

// Teleporting isn't chosen here. The first arc ends on plain ground and must move nobody, while
// the second ends at the snap point and has to take the player there.
TEST(Movement, WalkersTeleportOnlyToSnapPointsAndTakeLadders) {
    Yard yard;
    ASSERT_TRUE(yard.Plays("hand right 0.2,-0.4,0.3 10,120,0 \n tap RightUpper 0.3 \n wait 0.1"));
    EXPECT_LT(yard.Feet().Length(), 0.2f);
    ASSERT_TRUE(yard.Plays("hand right 0,-0.4,0.3 -8,-60,0 \n tap RightUpper 0.3 \n wait 0.1"));
    EXPECT_LT(Distance(yard.Feet(), yard.PlaceOf("Lookout")), 0.1f);

    // A new yard, because the player of the first one is by now standing on the lookout.
    Yard other;
    ASSERT_TRUE(
        other.Plays("look 6.2,1.7,2 \n stick left 0 0.5 \n until distance Top < 1 \n stick left 0 0"));
    EXPECT_NEAR(other.Feet().y, 4, 0.2f);
}

// The two flights differ in nothing but where the hands are held after the launch, so the gain in
// distance comes from the spread arms.
TEST(Movement, SpreadArmsGlideFurtherOverTheRavine) {
    const auto flight = [](const std::string& hands) {
        Yard yard;
        yard.Choose([](AppSettings& settings) { settings.jetPackMode = AppSettings::JetPackMode::Tunnel; });
        // A hold of 0.5 s is too short to launch and one of 0.8 s is enough, which the next two
        // scripts show in turn.
        EXPECT_TRUE(yard.Plays("hand right 0.1,-0.3,0.3 -45,0,0 \n tap RightUpper 0.5 \n wait 0.5"));
        EXPECT_LT(yard.Feet().Length(), 0.2f) << "the arc was not held for long enough";
        EXPECT_TRUE(yard.Plays("tap RightUpper 0.8 \n" + hands));
        // The view is narrowed in flight in this mode, and the check after the walk shows that it
        // is wholly open again by then.
        EXPECT_GT(yard.player.Ask([] { return FindFirst<Vignette>()->Strength(); }), 0.9f);
        EXPECT_TRUE(yard.player.Sees([] { return !Yard::Rig().isJumping; }, 8));
        const Vector3 landed = yard.Feet();
        EXPECT_NEAR(landed.y, 0, 0.2f);
        // Walking after the landing shows that the flight has handed the player back to the stick
        // on the far side.
        EXPECT_TRUE(yard.Plays("stick left 0 1 \n wait 0.5"));
        EXPECT_GT(yard.Feet().z, landed.z + 2) << "it walks on from there";
        EXPECT_EQ(yard.player.Ask([] { return FindFirst<Vignette>()->Strength(); }), 0);
        return landed.z;
    };
    const float thrown = flight("hand left 0,-0.3,0.3");
    EXPECT_NEAR(thrown, 23.3f, 0.7f);
    // The hands are now 1.4 m apart, and that has to carry the player at least 8 m beyond the
    // first landing.
    EXPECT_GT(flight("hand left -0.7,-0.3,0 \n hand right 0.7,-0.3,0"), thrown + 8);
}

// Places a box that stands on the height 0 with its front at near. PutCliff(11, 5) puts the middle
// at 0,2.5,21, so that the cliff reaches from 11 to 31 ahead and its top is at 5. It looks up
// layers in the current game and so has to run within game.Do.
void PutCliff(float near, float height, const std::string& layer = "Ground") {
    constexpr float Deep = 20;
    const Ref<SceneObject> cliff =
        CreateEmpty("Cliff", {.position = Vector3{0, height / 2, near + Deep / 2}});
    cliff->layer = Game::Current()->content.Layer(layer);
    cliff->Add<BoxCollider>()->SetSize({40, height, Deep});
}

// The end of the drawn arc is compared with the landing for cliffs that can be mounted and for one
// that can't, both with mouse and keys and in a headset.
TEST(Movement, TheArcOfAFlightEndsWhereThatLands) {
    // The last but one is a little too high for the feet, but not for the hands.
    for (const Story::Gear gear : {Story::Gear::Mouse, Story::Gear::Headset})
        for (const float height : {1.0f, 5.0f, 9.6f, 30.0f}) {
            SCOPED_TRACE(height);
            Yard yard(gear);
            yard.player.game.Do([&] { PutCliff(11, height); });
            ASSERT_TRUE(yard.Plays(gear == Story::Gear::Mouse
                                       ? "look ~0,17,10 \n hold MouseRight \n wait 0.5"
                                       : "hand right 0.1,-0.3,0.3 -60,0,0 \n hold RightUpper \n wait 0.5"));
            // Read after half a second of holding, before the launch. The last point of the first
            // line is the place that the arc promises.
            const Vector3 end = yard.player.Ask(
                [] { return RigTravel::TeleporterOf(Yard::Rig())->look->lines.front()->points.back(); });
            // The button is still held from the script, so the flight begins by itself within the
            // second allowed here.
            ASSERT_TRUE(yard.player.Sees([] { return Yard::Rig().isJumping; }, 1));
            ASSERT_TRUE(yard.player.Sees([] { return !Yard::Rig().isJumping; }, 8));
            EXPECT_LT(Distance(yard.Feet(), end), 0.5f);
            // The cliff of 30 m is out of reach, so the player ends at its foot at 0; the one of
            // 9.6 m still counts as mounted.
            EXPECT_NEAR(yard.Feet().y, height > 10 ? 0 : height, 0.1f);
        }
}

// The hand swings through 120 degrees while the button is held, so the arc differs from one moment
// to the next and the last one shown is the one that the flight has to follow.
TEST(Movement, AFlightGoesWhereTheArcHasShownItAlsoFromAMovingHand) {
    Yard yard;
    // So steeply that it ends within the yard, whichever way.
    yard.player.Begins(
        "hand right 0.1,-0.3,0.3 -75,-60,0 \n wait 0.1 \n hold RightUpper \n "
        "hand right 0.1,-0.3,0.3 -75,60,0 0.74");
    Vector3 end;
    // Sees looks at the arc again and again as the script goes on. The end is overwritten until
    // the flight begins, and so it keeps the last point shown before the launch.
    ASSERT_TRUE(yard.player.Sees(
        [&] {
            const auto& shown = RigTravel::TeleporterOf(Yard::Rig())->look->lines.front()->points;
            if (!Yard::Rig().isJumping && !shown.empty())
                end = shown.back();
            return Yard::Rig().isJumping;
        },
        2));
    // The hand may still be moving after the launch, and the rest of the script is played out
    // before the landing is awaited.
    ASSERT_TRUE(yard.player.Finishes());
    ASSERT_TRUE(yard.player.Sees([] { return !Yard::Rig().isJumping; }, 8));
    EXPECT_LT(Distance(yard.Feet(), end), 0.1f);
}

// The cliff and the aim are those with which a flight reaches a top of 5 m when the layer is
// Ground. Here the layer alone is different, and the flight has to be refused with a reason.
TEST(Movement, NoArcPromisesAFlightOntoRockThatOnlyKeysWalkOn) {
    Yard yard;
    yard.player.game.Do([] { PutCliff(11, 5, "Default"); });
    ASSERT_TRUE(
        yard.Plays("hand right 0.1,-0.3,0.3 -60,0,0 \n tap RightUpper 0.3 \n until shown "
                   "\"Nowhere to land there\""));
    // A full second is longer than the hold of 0.8 s that launches elsewhere, so staying put means
    // that the flight was refused and not that the tap was too short.
    ASSERT_TRUE(yard.Plays("tap RightUpper 1 \n wait 0.3"));
    EXPECT_LT(yard.Feet().Length(), 0.1f);
}

// The near face of the wall is 0.31 m before the feet: its middle is 1 m further on and it is 2 m
// thick. Up to a height of 40 there is no way over it.
TEST(Movement, WhoTakesOffAtAnUnseenWallStaysBeforeIt) {
    Yard yard;
    constexpr float Away = 0.31f;
    yard.player.game.Do([] {
        const Ref<SceneObject> wall = CreateEmpty("Border", {.position = Vector3{0, 0, Away + 1}});
        wall->layer = Game::Current()->content.Layer("Ignore Raycast");
        wall->Add<BoxCollider>()->SetSize({40, 80, 2});
    });
    ASSERT_TRUE(yard.Plays("hand right 0.1,-0.3,0.3 -75,0,0 \n tap RightUpper 0.8"));
    // Proves that the flight has really begun; without this, a launch that was refused would pass
    // the last check too.
    EXPECT_TRUE(yard.player.Sees([] { return Yard::Rig().transform.Position().y > 3; }, 2));
    ASSERT_TRUE(yard.Plays("wait 3"));
    EXPECT_LT(yard.Feet().z, Away);
}

// The ground goes on and rises behind the wall, so a landing that looked for the nearest ground
// could choose a place on the wrong side.
TEST(Movement, WhoComesDownAtAnUnseenWallIsNotPulledOntoTheGroundBehindIt) {
    for (const Story::Gear gear : {Story::Gear::Mouse, Story::Gear::Headset}) {
        Yard yard(gear);
        constexpr float Away = 6, Shoulder = 0.2f;
        yard.player.game.Do([] {
            const Ref<SceneObject> wall = CreateEmpty("Border", {.position = Vector3{0, 0, Away + 1}});
            wall->layer = Game::Current()->content.Layer("Ignore Raycast");
            wall->Add<BoxCollider>()->SetSize({40, 80, 2});
            // The pitch of -30 lifts the far end, so the slope passes under the wall and is higher
            // behind it than before it.
            const Ref<SceneObject> slope = CreateEmpty(
                "Slope", {.position = Vector3{0, 0, Away}, .rotation = Quaternion::Euler(-30, 0, 0)});
            slope->layer = Game::Current()->content.Layer("Ground");
            slope->Add<BoxCollider>()->SetSize({40, 1, 30});
            // The start is 0.2 m before the wall's near face, which is at Away.
            RigTravel::StandAt(Yard::Rig(), {0, 0.5f, Away - Shoulder});
            // Launches without the controls: Fall puts the rig into flight, and the direction is
            // set before the impulse that uses it. With 3 up for 1 forward the player goes mostly
            // upwards and comes down close to the wall.
            FindFirst<JetPack>()->Fall();
            RigTravel::TeleporterOf(Yard::Rig())->ArcDirection = Vector3{0, 3, 1};
            FindFirst<JetPack>()->AddImpulse(15);
        });
        ASSERT_TRUE(yard.player.Sees([] { return !Yard::Rig().isJumping; }, 8));
        // Landing somewhere far back would also keep the player inside, so the feet have to be
        // within the last metre before the wall.
        EXPECT_GT(yard.Feet().z, Away - 1);
        EXPECT_LT(yard.Feet().z, Away);
    }
}

/// In a headset, a few metres before the border of a flat level, and faces that.
struct AtBorder {
    explicit AtBorder(float away) {
        EXPECT_TRUE(ann.Plays("until health > 0 \n wait 0.5"));
        ann.game.Do([&] {
            // Onto flat ground.
            const Ref<SceneObject> border = FindByName("Border");
            // Draws the border in to a fifth of its width and depth, so that its walls stand where
            // the ground is flat.
            border->transform.SetLocalScale({0.2f, 1, 0.2f});
            // Of the walls around the level, the one that lies wholly on the positive side of x is
            // wanted, and the low end of its bounds is its inner face. The walls that run along x
            // reach to both sides of 0 and are passed over.
            for (const Ref<Collider>& wall : border->GetAll<Collider>())
                if (wall->WorldBounds().low.x > 0)
                    edge = wall->WorldBounds().low.x;
            // A turn of 90 degrees faces along positive x, straight at that wall, so forward aims
            // in these tests lead out of the level.
            RigTravel::StandFacing(Yard::Rig(), {edge - away, 0, 0}, Quaternion::Euler(0, 90, 0));
        });
    }
    /// The way of the feet from there to the border.
    float Away() {
        // Positive as long as the feet are inside the level, and negative once they are past its
        // border.
        return edge - ann.Ask([] { return RigTravel::Feet(Yard::Rig()).x; });
    }

    // Has to stay above ann, whose initialiser already adds a player to it: members are
    // initialised in the order of their declaration.
    Story story;
    Story::Player& ann = story.Add("Ann", Story::Gear::Headset, "trials/outpost");
    float edge = 0;
};

TEST(Movement, NoTeleportLeadsOutOfALevel) {
    // Whoever walks reaches the ground with the arc only from a deck.
    for (const bool isOnDeck : {true, false}) {
        SCOPED_TRACE(isOnDeck);
        AtBorder place(6);
        // Whoever isn't on a deck gets the teleporting setting and returns early. The other one
        // keeps walking as the way to move and is put onto a tower made at the feet.
        place.ann.game.Do([&] {
            if (!isOnDeck)
                return ChooseTeleporting(*AppSettings::instance);
            const Vector3 feet = RigTravel::Feet(Yard::Rig());
            for (const auto& point :
                 network->Create("BunkerTower", feet, {})->GetAllBelow<TeleportSnapPoint>())
                RigTravel::StandAt(Yard::Rig(), point->teleportPoint->transform.Position());
        });
        // Taken after the player has been moved, because standing on the deck may have changed the
        // distance to the border.
        const float before = place.Away();
        const std::string goes = " \n tap RightUpper 0.3 \n wait 0.3";
        // A nearly level aim leads beyond the border 6 m away, and the feet have to stay where
        // they are.
        ASSERT_TRUE(place.ann.Plays(
            (isOnDeck ? "hand right 0.2,-0.4,0.3 0,0,0" : "hand right 0.2,-0.4,0.3 5,0,0") + goes));
        EXPECT_NEAR(place.Away(), before, 0.1f);
        // The steep aim ends inside. It shows that teleporting works from this spot, so the
        // refusal before was due to the border.
        ASSERT_TRUE(place.ann.Plays("hand right 0.2,-0.4,0.3 50,0,0" + goes));
        EXPECT_LT(place.Away(), before - 0.5f);
        EXPECT_GT(place.Away(), 0);
    }
}

// The head is moved 0.9 m forward once the flight has begun, with the border 0.5 m away.
// Unhindered, that alone would put the player 0.4 m outside.
TEST(Movement, NobodyLeansOutOfALevelInFlight) {
    AtBorder place(0.5f);
    ASSERT_TRUE(place.ann.Plays("hand right 0.1,-0.3,0.3 -75,0,0 \n tap RightUpper 0.8 \n head 0,1.7,0.9"));
    ASSERT_TRUE(place.ann.Sees([] { return !Yard::Rig().isJumping; }, 8));
    EXPECT_GT(place.Away(), 0);
}

TEST(Movement, AFlightBetweenSteepRocksEnds) {
    for (const Story::Gear gear : {Story::Gear::Mouse, Story::Gear::Headset}) {
        Yard yard(gear);
        yard.player.game.Do([] {
            // Each rock is 6 m thick and is shifted by 3 m against its own up, so that its upper
            // face passes through 0,6,0. Tilted by 65 degrees to either side, the two form a steep
            // cleft with its bottom there.
            for (const float side : {-1.0f, 1.0f}) {
                const Quaternion turn = Quaternion::Euler(0, 0, side * 65);
                const Ref<SceneObject> rock =
                    CreateEmpty("Rock", {.position = Vector3{0, 6, 0} - turn.Up() * 3.0f, .rotation = turn});
                rock->Add<BoxCollider>()->SetSize({20, 6, 20});
            }
            // Starts 2 m above the bottom of the cleft and falls into it.
            Yard::Rig().transform.SetPosition({0, 8, 0});
            FindFirst<JetPack>()->Fall();
        });
        EXPECT_TRUE(yard.player.Sees([] { return !Yard::Rig().isJumping; }, 6));
        // Only keys get out of there.
        EXPECT_EQ(yard.Feet().y > 4, gear == Story::Gear::Mouse) << yard.Feet().y;
    }
}

TEST(Movement, NoFlightLandsWhereThereIsNoRoomToStand) {
    Yard yard(Story::Gear::Mouse);
    yard.player.game.Do([] {
        // Makes a block from its lower to its upper height, from 2 to 8 m ahead. Both calls use
        // the same place, so the gap between them is from 20.8 to 22.
        const auto block = [](float low, float high) {
            CreateEmpty("Rock", {.position = Vector3{0, (low + high) / 2, 5}})
                ->Add<BoxCollider>()
                ->SetSize({20, high - low, 6});
        };
        // A ledge, and a roof above it that leaves 1.2 m.
        block(20, 20.8f);
        block(22, 24);
        // The throw starts 2 m before the gap at about the height of the ledge and goes level, so
        // it leads right at the place that is too low to stand in.
        Yard::Rig().transform.SetPosition({0, 20.6f, 0});
        FindFirst<JetPack>()->Fall();
        RigTravel::TeleporterOf(Yard::Rig())->ArcDirection = Vector3::Forward;
        FindFirst<JetPack>()->AddImpulse(12);
    });
    EXPECT_TRUE(yard.player.Sees([] { return !Yard::Rig().isJumping; }, 6));
    // The ledge is refused, and the player has to come all the way down instead of hanging on
    // there.
    EXPECT_LT(yard.Feet().y, 2);
}

TEST(Movement, NoFlightPutsTheEyesIntoARoof) {
    Yard yard(Story::Gear::Mouse);
    constexpr float Underside = 6;
    yard.player.game.Do([] {
        // The roof is 2 m thick around a middle 1 m above Underside, so its lower face is exactly
        // at that height.
        CreateEmpty("Roof", {.position = Vector3{0, Underside + 1, 0}})
            ->Add<BoxCollider>()
            ->SetSize({60, 2, 60});
        FindFirst<JetPack>()->Fall();
        RigTravel::TeleporterOf(Yard::Rig())->ArcDirection = Vector3{0, 3, 1};
        FindFirst<JetPack>()->AddImpulse(12);
    });
    // Gathered by the condition below at each look during the flight, since the height after the
    // landing would say nothing about the top of it.
    float highest = 0;
    EXPECT_TRUE(yard.player.Sees(
        [&] {
            highest = std::max(highest, Yard::Rig().centerEyeAnchor->transform.Position().y);
            return !Yard::Rig().isJumping;
        },
        6));
    // Shows that the flight did get up to the roof. Without this lower bound, a weak throw would
    // pass the next check without having tested it.
    EXPECT_GT(highest, Underside - 0.3f);
    EXPECT_LT(highest, Underside);
}

TEST(Movement, NoFlightLeavesALevelFromBetweenItsRocksAndItsEdgeNorByLeaningIntoThat) {
    constexpr float Edge = 90;
    for (const Story::Gear gear : {Story::Gear::Mouse, Story::Gear::Headset}) {
        SCOPED_TRACE(int(gear));
        Story story;
        Story::Player& ann = story.Add("Ann", gear, "PerovskiteMountains");
        ASSERT_TRUE(ann.Plays("until health > 0 \n wait 1"));
        // In a headset the rig is also shifted by 0.3 m towards the edge, as for someone who leans
        // that way; with a mouse there is nothing to lean.
        const float lean = gear == Story::Gear::Headset ? 0.3f : 0;
        for (const auto& [z, turn] : {std::pair(155.0f, -95.0f), std::pair(168.0f, -108.0f)}) {
            ann.game.Do([&] {
                // Looks for ground to stand on 0.1 m inside the edge, which is at x = -90. Where
                // it is found right there, the lean of 0.3 m starts the headset's flight 0.2 m
                // beyond the edge.
                const std::optional<Vector3> ground = Paths::instance->NearestPoint({0.1f - Edge, 0, z}, 30);
                ASSERT_TRUE(ground);
                RigTravel::StandAt(Yard::Rig(), *ground);
                Yard::Rig().transform.SetPosition(Yard::Rig().transform.Position() - Vector3{lean, 0, 0});
                FindFirst<JetPack>()->Fall();
                // A turn of -90 would face straight out along negative x, so both throws go
                // steeply up and outwards, 5 and 18 degrees off that line.
                RigTravel::TeleporterOf(Yard::Rig())->ArcDirection =
                    Quaternion::Euler(-70, turn, 0).Forward();
                FindFirst<JetPack>()->AddImpulse(17);
            });
            EXPECT_TRUE(ann.Sees([] { return !Yard::Rig().isJumping; }, 10));
            EXPECT_GE(ann.Ask([] { return RigTravel::Feet(Yard::Rig()).x; }), -Edge) << z;
        }
    }
}

// Being shut in has to end after a few refused attempts, and how many depends on the layer: three
// among rocks on Default, one among rocks on Ground.
TEST(Movement, AnAttemptToFlyFreesWhoIsHeldByRocksAtOnceWhenItIsRefused) {
    for (const auto& [layer, attempts] : {std::pair("Default", 3), std::pair("Ground", 1)}) {
        SCOPED_TRACE(layer);
        Yard yard(Story::Gear::Mouse);
        const Vector3 place = yard.Feet() + Vector3::Up * 4;
        yard.player.game.Do([&] {
            const auto block = [&](Vector3 shift, Vector3 size) {
                const Ref<SceneObject> rock = CreateEmpty("Rock", {.position = place + shift});
                rock->layer = Game::Current()->content.Layer(layer);
                rock->Add<BoxCollider>()->SetSize(size);
            };
            // Floor, ceiling and four walls make a closed cell around the player. Walls 1 m thick
            // and centred 1 m away leave 0.5 m to each side, and the floor and ceiling leave 2 m
            // of height.
            block({0, -0.5f, 0}, {3, 1, 3});
            block({0, 2.5f, 0}, {3, 1, 3});
            for (const float side : {-1.0f, 1.0f}) {
                block({side, 1, 0}, {1, 2, 3});
                block({0, 1, side}, {3, 2, 1});
            }
            RigTravel::StandAt(Yard::Rig(), place);
        });
        for (int attempt = 0; attempt < attempts; ++attempt) {
            // Checked before each attempt, so being freed sooner than expected fails as well.
            EXPECT_LT(Distance(yard.Feet(), place), 0.5f);
            ASSERT_TRUE(yard.Plays("look ~0,12,10 \n tap MouseRight 1 \n wait 2"));
        }
        // The cell is 4 m above the first place of the feet, so 3 m lower means that the player is
        // back near the ground.
        EXPECT_LT(yard.Feet().y, place.y - 3);
    }
}

// Uses the same aim and hold as the closed cell, but with room around the player. A refused
// attempt here is an ordinary one and must not throw the player off the rock.
TEST(Movement, WhoAimsAtAWallFromARockInACourtStaysOnIt) {
    Yard yard(Story::Gear::Mouse);
    const Vector3 place = yard.Feet() + Vector3::Up * 4;
    yard.player.game.Do([&] {
        const auto block = [&](Vector3 shift, Vector3 size) {
            const Ref<SceneObject> rock = CreateEmpty("Rock", {.position = place + shift});
            rock->layer = Game::Current()->content.Layer("Ground");
            rock->Add<BoxCollider>()->SetSize(size);
        };
        block({0, -0.5f, 0}, {3, 1, 3});
        // The walls stand 5 m away and reach from 1 m below the feet to 7 m above them, with no
        // roof, so the player isn't held by them.
        for (const float side : {-5.0f, 5.0f}) {
            block({side, 3, 0}, {1, 8, 11});
            block({0, 3, side}, {11, 8, 1});
        }
        RigTravel::StandAt(Yard::Rig(), place);
    });
    ASSERT_TRUE(yard.Plays("look ~0,12,10 \n tap MouseRight 1 \n wait 2"));
    EXPECT_LT(Distance(yard.Feet(), place), 0.5f);
}

// The hand swings, the player runs and turns and a flight is launched, all at once, with the steps
// made by hand to fix the frame rate.
TEST(Movement, HeldThingsStayInTheHandWhileRunningAndFlyingAtAnyFrameRate) {
    for (const int rate : {30, 90, 144}) {
        Yard yard;
        ASSERT_TRUE(yard.Plays("reach Cube right \n hold RightGrip \n wait 0.2 \n hand right 0.3,-0.2,0.4"));
        yard.player.Begins(R"(
            stick left -0.6 0.8
            hand right -0.3,0.1,0.5 -30,-60,40 0.3
            stick right 1 0
            hand right 0.3,-0.2,0.3 -50,-45,0 0.3
            tap RightUpper 0.8
            hand right 0.6,0,0.1 0,40,0 0.3
            wait 2.5)");
        float worst = 0, highest = 0;
        // The distance is measured after every single step, so a thing that lags for one frame
        // shows even if it catches up in the next.
        while (yard.player.scripted->IsBusy()) {
            yard.player.game.Get().Step(1.0f / rate);
            worst = std::max(worst, Distance(yard.PlaceOf("Cube"), yard.PlaceOf("Right hand")));
            highest = std::max(highest, yard.Feet().y);
        }
        // Makes sure that the flight took place, for the small distance would prove little if the
        // player had stayed on the ground.
        EXPECT_GT(highest, 4) << rate;
        EXPECT_LT(worst, 0.02f) << rate;
    }
}

TEST(Movement, OthersSeeAFlightAndItsDustAndWhoFallsOutOfTheWorldDies) {
    Story story;
    Story::Player& ann = story.Host("Ann", Story::Gear::Headset);
    Story::Player& bob = story.Join("Bob", "Ann");
    // Evaluated in the watcher's game: it looks for a pack up in the air whose first rocket is
    // lit, which the one on the ground doesn't fulfil.
    const auto burns = [] {
        return std::ranges::any_of(FindAll<JetPackController>(), [](const Ref<JetPackController>& pack) {
            return pack->rockets.front()->IsActive() && pack->transform.Position().y > 4;
        });
    };
    const std::string launch = "hand right 0.1,-0.3,0.3 -80,0,0 \n tap RightUpper 0.8";
    ASSERT_TRUE(ann.Plays("wait 1 \n" + launch));
    EXPECT_TRUE(bob.Sees(burns, 2));
    // The dust has to appear in the other player's game with the landing, and to be gone again
    // within three seconds.
    EXPECT_TRUE(bob.Sees([] { return bool(FindByName("SandImpactEffect(Clone)")); }, 6));
    EXPECT_TRUE(bob.Sees([] { return !FindByName("SandImpactEffect(Clone)"); }, 3));

    ASSERT_TRUE(ann.Plays(launch + "\n wait 1"));
    // Raises the lower limit to 1 m above the flying player, who is then below it at once without
    // having to fall anywhere.
    ann.game.Do(
        [] { GameControllerBase::instance->lowerHeightLimit = Yard::Rig().transform.Position().y + 1; });
    EXPECT_TRUE(ann.Sees([] { return Yard::Rig().myCharacter->IsDead && !Yard::Rig().isJumping; }, 1));
}

// All the cases aim backwards at the same ground and differ in how the arc is set up and worked,
// so one set of checks serves them.
TEST(Movement, EveryKindOfArcTakesThePlayerAhead) {
    using Arc = ArcTeleporter;
    struct Case {
        const char* name;
        std::function<void(Arc&)> setUp;
        std::string script;
    };
    // In the third case the hand jerks away 0.2 s before the button is let go, and the place aimed
    // at before that still has to count.
    const Case cases[] = {
        {"by stick", [](Arc&) { AppSettings::instance->joystickTeleport = true; },
         "stick right 0 1 \n wait 0.2 \n stick right 0 0"},
        {"thrown", [](Arc& arc) { arc.arcImplementation = Arc::ArcImplementation::PHYSICS_ARC; },
         "tap RightUpper 0.2"},
        {"slipped off just before", [](Arc&) {},
         "hold RightUpper \n wait 0.2 \n hand right 0.2,-0.4,0.3 -40,180,0 0.01 \n wait 0.2 \n release "
         "RightUpper"},
        {"two buttons",
         [](Arc& arc) {
             // One button shows the arc and another one travels: the grip is mapped to showing,
             // and the tap follows while it is held.
             arc.controlScheme = Arc::ControlScheme::TWO_BUTTON_MODE;
             arc.object.Get<VRInput>()->VRActions.push_back({VRInput::Keys::GRIP_OCULUS, "SHOW"});
         },
         "hold RightGrip \n wait 0.1 \n tap RightUpper"},
        {"projectile and fade",
         [](Arc& arc) {
             arc.firingMode = Arc::FiringMode::PROJECTILE;
             arc.transition = Arc::Transition::FADE;
             arc.teleportProjectilePrefab = Template("Loose thing");
             // Changes the template itself, before anything is fired from it.
             Template("Loose thing")->Get<RigidBody>()->SetMass(4);
         },
         "tap RightUpper 0.5"},
    };
    for (const Case& one : cases) {
        Yard yard;
        yard.Choose(ChooseTeleporting);
        yard.player.game.Do([&] { one.setUp(*FindFirst<Arc>()); });
        ASSERT_TRUE(yard.Plays("hand right 0.2,-0.4,0.3 10,180,0 \n" + one.script + "\n wait 0.7"));
        // The turn of 180 degrees aims behind the player, so getting ahead along the arc means a
        // negative z.
        EXPECT_LT(yard.Feet().z, -2.5f) << one.name;
        EXPECT_NEAR(yard.Feet().y, 0, 0.01f) << one.name;
        // A fade has to have cleared by now; the cases without one hold this anyway.
        EXPECT_EQ(yard.player.Ask([] { return FindFirst<Vignette>()->darkness; }), 0) << one.name;
    }
}

// Two short taps make a small jump, but do nothing until it has been unlocked and enabled. The
// same script is played before and after to show the difference.
TEST(Movement, SmallJumpsNeedResearchAndWhoIsStuckGetsBack) {
    Yard yard;
    const std::string twice =
        "hand right 0.1,-0.3,0.3 -60,180,0 \n tap RightUpper 0.05 \n wait 0.05 \n tap RightUpper 0.05 \n "
        "wait 2";
    ASSERT_TRUE(yard.Plays(twice));
    EXPECT_LT(yard.Feet().Length(), 0.1f);
    yard.Choose([](AppSettings& settings) {
        settings.unlockedTech.push_back(4);
        FindFirst<JetPack>()->EnableSmallJump();
    });
    ASSERT_TRUE(yard.Plays(twice));
    EXPECT_NEAR(yard.Feet().z, -7.7f, 0.8f);

    yard.player.game.Do([] { Yard::Rig().failedLanding = true; });
    // The hand is lowered towards the ground, so that the taps below don't start another jump.
    ASSERT_TRUE(yard.Plays("hand right 0.1,-0.3,0.3 20,0,0"));
    // The place is checked before each tap, so the first four must leave the player there, and the
    // fifth has to bring the player back to the start.
    for (int opening = 1; opening <= 5; ++opening) {
        EXPECT_LT(yard.Feet().z, -6) << opening;
        ASSERT_TRUE(yard.Plays("tap RightUpper \n wait 0.4"));
    }
    EXPECT_LT(yard.Feet().Length(), 0.1f);
}

TEST(Movement, NeitherTheFrozenNorTheDeadTakeOff) {
    Story story;
    Story::Player& ann = story.Alone(Story::Gear::Headset);
    // Asks right after the second tap, before a jump could have ended, so the result tells whether
    // this attempt has begun one.
    const auto takesOff = [&] {
        EXPECT_TRUE(ann.Plays("tap RightUpper 0.05 \n wait 0.05 \n tap RightUpper 0.05"));
        return ann.Ask([] { return Yard::Rig().isJumping; });
    };
    ann.game.Do([] {
        AppSettings::instance->unlockedTech.push_back(4);
        FindFirst<JetPack>()->EnableSmallJump();
    });
    ASSERT_TRUE(ann.Plays("wait 1 \n hand right 0.1,-0.3,0.3 -70,0,0"));
    // Shows first that the taps do work with this aim; the refusals below would mean nothing
    // otherwise.
    ASSERT_TRUE(takesOff());
    ASSERT_TRUE(ann.Sees([] { return !Yard::Rig().isJumping; }, 4));

    ann.game.Do([] { Yard::Rig().jetPackDisabled = true; });
    EXPECT_FALSE(ann.Ask([] { return FindFirst<JetPack>()->CanJump(); })) << "The arc would promise it.";
    // The jet pack is allowed again before movement is stopped, so that being frozen is the one
    // remaining reason to refuse.
    ann.game.Do([] {
        Yard::Rig().jetPackDisabled = false;
        Yard::Rig().movementEnabled = false;
    });
    EXPECT_FALSE(takesOff());
    ASSERT_TRUE(ann.Sees([] { return !Yard::Rig().isJumping; }, 4));

    // A ghost may walk about, but nothing would ever land it.
    ann.game.Do([] {
        ZelvorCharacter& me = *Yard::Rig().myCharacter;
        me.TakeDamage(10000, DamageType::KillVolume, 0, me.object, me.object);
        // Movement is enabled again after the death, so that the refusal comes from being dead and
        // not from being frozen.
        Yard::Rig().movementEnabled = true;
    });
    EXPECT_FALSE(takesOff());
}

// The length of the push decides: 0.4 s opens the arc, which fetches the cube it points at, while
// 0.1 s makes a small jump.
TEST(Movement, AFlickOfTheStickJumpsAndTheArcFetchesThings) {
    Yard yard;
    yard.Choose([](AppSettings& settings) {
        settings.joystickTeleport = true;
        settings.unlockedTech.push_back(4);
        FindFirst<JetPack>()->EnableSmallJump();
        // The arc has to be allowed to pick things up and also to hit the layer Default, in
        // addition to the ones it already has.
        FindFirst<ArcTeleporter>()->canPickupItems = true;
        FindFirst<ArcTeleporter>()->raycastLayer.push_back("Default");
    });
    ASSERT_TRUE(yard.Plays(
        "hand right 0.2,-0.3,0.5 90,0,0 \n stick right 0 1 \n wait 0.4 \n stick right 0 0 \n wait 0.2"));
    EXPECT_EQ(yard.Held(), "Cube");
    ASSERT_TRUE(yard.Plays(
        "hand right 0.1,-0.3,0.3 -60,180,0 \n stick right 0 1 \n wait 0.1 \n stick right 0 0 \n wait 2"));
    // The same distance as with two quick taps of the button at this aim, so the flick starts the
    // same jump.
    EXPECT_NEAR(yard.Feet().z, -7.7f, 0.8f);
}

TEST(Movement, AnActionSwitchesBetweenArcAndWalkingAndIsRemembered) {
    Yard yard;
    yard.player.game.Do([] {
        SceneObject& hand = Yard::Rig().RightHand->object;
        hand.Add<VRLocomotionSwitcher>();
        hand.Get<VRInput>()->VRActions.push_back({VRInput::Keys::GRIP_OCULUS, "SWITCH"});
    });
    // The first press changes to walking and the second one back to the arc. At each of them, one
    // of the two components has to be enabled, the other one not, and the preference has to hold 1
    // or 0 accordingly.
    for (const bool walks : {true, false}) {
        ASSERT_TRUE(yard.Plays("wait 0.1 \n tap RightGrip"));
        yard.player.game.Do([&] {
            EXPECT_EQ(FindFirst<VRLocomotionSwitcher>()->object.Get<VRSmooth>()->IsEnabled(), walks);
            EXPECT_EQ(Yard::Rig().RightHand->object.Get<ArcTeleporter>()->IsEnabled(), !walks);
            EXPECT_EQ(Game::Current()->preferences.GetInt("LocoType"), int(walks));
        });
    }
}

TEST(Movement, WhoLandsBesideTheBakedGroundWalksBackButNotOverAnEdge) {
    Yard yard;
    yard.player.game.Do([] {
        // The block reaches from -22 to -12 with its top at 0, so the player starts 2 m from its
        // far end.
        Create(*Template("Ground block"), {.position = Vector3{0, -0.5f, -17}})
            ->transform.SetLocalScale({4, 1, 10});
        RigTravel::StandAt(Yard::Rig(), {0, 0, -20});
    });
    ASSERT_TRUE(yard.Plays("stick left 0 -1 \n wait 1"));
    // A second of walking would lead well past the end of the block, so stopping at -22 shows that
    // its edge holds the player.
    EXPECT_NEAR(yard.Feet().z, -22, 0.1f);
    ASSERT_TRUE(yard.Plays("stick left 0 1 \n wait 3"));
    // The block ends at -12, so the player has walked from it onto the ground of the yard.
    EXPECT_GT(yard.Feet().z, -11);
}

TEST(Movement, TheEyesFollowAStepWithinAMoment) {
    Yard yard;
    yard.player.game.Do([] {
        // The tops are at 0 and 0.3 and the blocks meet at -17, which makes a step of 0.3 m, 1 m
        // ahead of the start.
        for (const Vector3 place : {Vector3{0, -0.5f, -20}, {0, -0.2f, -14}})
            Create(*Template("Ground block"), {.position = place})->transform.SetLocalScale({4, 1, 6});
        RigTravel::StandAt(Yard::Rig(), {0, 0, -18});
    });
    float last = 1.7f, fastest = 0;
    // Notes the height of the eyes at each look and keeps the largest change between two of them.
    // The exchange stores the new height and hands back the previous one.
    const auto rises = [&] {
        const float eyes = Yard::Rig().centerEyeAnchor->transform.Position().y;
        fastest = std::max(fastest, std::abs(eyes - std::exchange(last, eyes)));
        return Yard::Rig().transform.Position().y > 0.2f;
    };
    yard.player.Begins("stick left 0 1 \n wait 0.6 \n stick left 0 0");
    ASSERT_TRUE(yard.player.Sees(rises, 2));
    // The rig is already more than 0.2 m up, while the eyes are still less than that above their
    // first 1.7, so they follow smoothly.
    EXPECT_LT(last, 1.9f);
    // Also where the match is paused right then.
    yard.player.game.Do([] { Game::Current()->clock.scale = 0; });
    (void)yard.player.Sees([&] { return !rises(); }, 0.2f);
    // The condition above stays false while the rig is up, so it goes on noting heights for its
    // 0.2 s. The eyes have to arrive at 1.7 + 0.3 although the clock stands still.
    EXPECT_NEAR(last, 2, 0.01f);
    // Half of the step is the most that the eyes may move between two looks; a jump straight to
    // the new height would be 0.3.
    EXPECT_LT(fastest, 0.15f);
}

TEST(Movement, SnapPointsServeTheirTeamAndDeathEndsADashOrAFlightOnTheGround) {
    Story story;
    Story::Player& ann = story.Alone(Story::Gear::Headset);
    const auto feet = [] { return RigTravel::Feet(Yard::Rig()); };
    const auto die = [] {
        ZelvorCharacter& me = *Yard::Rig().myCharacter;
        me.TakeDamage(10000, DamageType::KillVolume, 0, me.object, me.object);
    };
    ASSERT_TRUE(ann.Plays("wait 1 \n hand right 0.2,-0.4,0.3 -6,90,0 \n hold RightUpper \n wait 0.1"));
    const Vector3 start = ann.Ask(feet);
    const Ref<TeleportSnapPoint> point = ann.Ask([] {
        AppSettings::instance->teleportType = AppSettings::TeleportType::Dash;
        // Long enough for the checks that follow a death by 1 and 1.2 s to come before the player
        // is brought back.
        AppSettings::instance->playerRespawnDelay = 2.5f;
        // The snap point is put exactly where the held arc ends, so the same aim can be used for
        // both teams.
        const Vector3 end = FindFirst<ArcTeleporter>()->ArcHit.point;
        return Create(*Template("Teleport point"), {.position = end})->Get<TeleportSnapPoint>();
    });
    point->NeutralStructure = false;
    point->Team = 1;
    ASSERT_TRUE(ann.Plays("wait 0.1 \n release RightUpper \n wait 0.6"));
    EXPECT_LT(Distance(ann.Ask(feet), start), 0.1f) << "it is a rival's";

    point->Team = 0;
    // Death comes 0.05 s after the button is let go, in the middle of the dash. The feet then have
    // to be well away from the start and also well short of the point.
    ASSERT_TRUE(ann.Plays("tap RightUpper 0.2 \n wait 0.05"));
    ann.game.Do(die);
    ASSERT_TRUE(ann.Plays("wait 1"));
    EXPECT_GT(Distance(ann.Ask(feet), start), 1);
    EXPECT_GT(ann.Ask([&] { return Distance(feet(), point->transform.Position()); }), 2);

    ASSERT_TRUE(
        ann.Plays("until health > 0 \n hand right 0.1,-0.3,0.3 -80,0,0 \n tap RightUpper 0.8 \n wait 0.8"));
    // Makes sure that the second death happens high up in a flight.
    EXPECT_GT(ann.Ask(feet).y, 5);
    ann.game.Do(die);
    ASSERT_TRUE(ann.Plays("wait 1.2"));
    // Dead or not, the player has to have come down to about the height of the start.
    EXPECT_NEAR(ann.Ask(feet).y, start.y, 0.7f);
}

TEST(Movement, ClimbersFallOnlyWhenBothHandsLetGo) {
    Yard yard;
    yard.player.game.Do([] {
        // Hands that have held on to the world as a giant's climb all the same.
        Yard::Rig().SetEditorClimber(true);
        Yard::Rig().SetEditorClimber(false);
        Yard::Rig().climbingEnabled = true;
    });
    ASSERT_TRUE(yard.Plays(R"(
        hand left -0.2,0.4,0
        hold LeftGrip 0.09
        wait 0.1
        hand left -0.2,-0.5,0
        hold RightGrip
        wait 0.1
        release LeftGrip
        wait 0.5)"));
    // The left hand pulls from 0.4 down to -0.5, which lifts the body by 0.9. The right one has
    // taken hold before the left lets go, so the height is kept.
    EXPECT_NEAR(yard.Feet().y, 0.9f, 0.02f);
    ASSERT_TRUE(yard.Plays("release RightGrip \n wait 0.8"));
    EXPECT_NEAR(yard.Feet().y, 0, 0.02f);
}

// A short press teleports to the snap point and a long one flies, so the second part starts from
// the lookout.
TEST(Movement, MouseAndKeysFlyAndTeleport) {
    Yard yard(Story::Gear::Mouse);
    ASSERT_TRUE(yard.Plays("look -10,3,6 \n tap MouseRight 0.3 \n wait 0.5"));
    EXPECT_LT(Distance(yard.Feet(), yard.PlaceOf("Lookout")), 0.2f);
    ASSERT_TRUE(yard.Plays("look -10,14,16 \n tap MouseRight 0.8"));
    EXPECT_TRUE(yard.player.Sees([] { return !Yard::Rig().isJumping; }, 8));
    const Vector3 landed = yard.Feet();
    EXPECT_GT(landed.z, 25);
    ASSERT_TRUE(yard.Plays("tap W 0.5"));
    // The keys have to work again right after the landing.
    EXPECT_GT(yard.Feet().z, landed.z + 2);
    EXPECT_NEAR(yard.Feet().y, 0, 0.1f);
}

TEST(Movement, TheGiantDragsScalesAndTurnsTheWorldAndReturnsToItsSpot) {
    Story story;
    Story::Player& ann = story.Alone(Story::Gear::Headset);
    // These read the world's coordinates afresh at each call. A giant's tracked movements are
    // multiplied by this size there.
    const auto size = [&] { return ann.Ask([] { return Yard::Rig().transform.LocalScale().x; }); };
    const auto head = [&] {
        return ann.Ask([] { return Yard::Rig().centerEyeAnchor->transform.Position(); });
    };
    const auto hand = [&] {
        return ann.Ask([] { return Yard::Rig().leftHandAnchor->transform.Position(); });
    };
    const auto span = [&] {
        return ann.Ask([] { return Yard::Rig().rightHandAnchor->transform.Position(); }) - hand();
    };
    ann.game.Do([] { AppSettings::instance->minmapShowsTacticalView = true; });
    ASSERT_TRUE(ann.Plays("wait 1.5"));
    // Kept from before the view is changed, since leaving it has to bring the head back here.
    const Vector3 spot = head();
    ASSERT_TRUE(ann.Plays("tap LeftUpper \n wait 0.5 \n hand left -0.2,-0.4,0.5 \n hand right 0.2,-0.4,0.3"));
    ASSERT_EQ(size(), 20);
    ASSERT_TRUE(ann.Ask([] { return Yard::Rig().HoldsMultitool(); }));

    const Vector3 gripped = hand(), before = head();
    // The hand is drawn back by 0.2 m, which at a size of 20 is 4 m. The gripped place stays under
    // the hand, so it is the head that moves by that much.
    ASSERT_TRUE(ann.Plays("hold LeftGrip \n wait 0.1 \n hand left -0.2,-0.4,0.3 0,0,0 0.3 \n wait 0.1"));
    EXPECT_LT(Distance(hand(), gripped), 0.05f);
    EXPECT_NEAR(Distance(head(), before), 4, 0.1f);

    // The hands go from 0.4 to 0.8 m apart and the giant shrinks, though to 15 and not in inverse
    // proportion to 10.
    ASSERT_TRUE(ann.Plays("hold RightGrip \n wait 0.1 \n hand right 0.6,-0.4,0.3 0,0,0 0.3 \n wait 0.1"));
    EXPECT_NEAR(size(), 15, 0.1f);
    const Vector3 line = span();
    // Seen from the body, the line between the hands turns by about 34 degrees, from 0.8,0 to
    // 0.6,0.4. In the world it has to keep its direction, because both hands hold on to their
    // places.
    ASSERT_TRUE(ann.Plays("hand right 0.4,-0.4,0.7 0,0,0 0.3 \n wait 0.1"));
    EXPECT_LT(Angle(span(), line), 1) << "the world turns with the hands";

    ASSERT_TRUE(ann.Plays("release LeftGrip \n release RightGrip \n wait 0.1 \n tap LeftUpper \n wait 0.5"));
    EXPECT_EQ(size(), 1);
    EXPECT_LT(Distance(head(), spot), 0.3f);
}

}  // namespace
