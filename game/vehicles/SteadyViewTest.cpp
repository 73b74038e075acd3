/*
 * Measures what a player with a headset sees when a vehicle is lost, crashes, stops or is left in
 * the air. The measure is the greatest speed of the eyes between two frames that are both bright,
 * so a fall is allowed as long as it happens in the dark. The tests bring the player up high, let
 * something go wrong, and then expect three things: hardly any visible movement, feet near the
 * ground, and a view that is bright again.
 */
#include "engine/objects/Create.h"
#include "engine/physics/BoxCollider.h"
#include "engine/scenery/Vignette.h"
#include "game/units/testing/Riding.h"
#include "game/vehicles/driving/FlightDrive.h"

namespace {

/// The fastest that the player's eyes are seen to move meanwhile, in metres a second: from one frame to the
/// next, unless one of the two is dark.
float FastestSeen(Story& story, Story::Player& player, float seconds) {
    // At 90 frames a second a limit of 0.1 metres a second allows about 1.1 millimetres from one
    // frame to the next.
    constexpr float Frame = 1 / 90.0f, Dark = 0.98f;
    const auto darkness = [] { return FindFirst<Vignette>()->darkness; };
    const auto eyes = [] { return Senses::Eyes().Position(); };
    float fastest = 0;
    // Runs at least one frame for any positive time: 0.001 gives one frame, 0.05 gives five.
    for (float time = 0; time < seconds; time += Frame) {
        const Vector3 place = player.Ask(eyes);
        const float before = player.Ask(darkness);
        story.peers.Run(Frame);
        // The darker of the two frames decides. A jump made between a bright and a dark frame does
        // not count, because the player never sees both ends of it.
        if (std::max(before, player.Ask(darkness)) < Dark)
            fastest = std::max(fastest, Distance(place, player.Ask(eyes)) / Frame);
    }
    // Checked at the end of every measurement, so staying dark cannot pass for a steady view. The
    // time given must therefore be long enough for the eyes to open again.
    EXPECT_EQ(player.Ask(darkness), 0) << "It should be bright again.";
    return fastest;
}

/// What falls and crashes do to the view of who wears a headset.
class SteadyView : public testing::Test {
protected:
    void SetUp() override {
        ASSERT_TRUE(ann.Plays("until health > 0 \n wait 0.7"));
        ann.game.Do([] { AppSettings::instance->gameState = GameState::GameInProgress; });
    }

    // The default for the one to blame is looked up anew at each call and in the current game, so
    // this has to be called from within the player's game.
    static void Kill(ZelvorActor& victim, Ref<SceneObject> by = FindByName("Land")) {
        victim.TakeDamage(99999, DamageType::KillVolume, 0, by, by);
    }
    float FastestWithin(float seconds) { return FastestSeen(story, ann, seconds); }
    float Height() {
        return ann.Ask([] { return Senses::Feet().y; });
    }

    Story story;
    // A single player without peers, in a scene of vehicles.
    Story::Player& ann = story.Add("Ann", Story::Gear::Headset, "gallery/vehicles");
    Riding rider{story, ann};
};

TEST_F(SteadyView, NobodyIsSeenToFallOutOfAShipThatIsShotDown) {
    // Somebody of the other side to be blamed for shooting the ship down.
    const Ref<ZelvorActor> alien = rider.Dummy({-30, 0, 40}, 100);
    // Two cases: one who has respawned this very moment outlives the wreck, one who has been about
    // for 8 seconds dies with it. Neither may see the fall from over 50 to the ground.
    for (const bool hasJustReturned : {true, false}) {
        SCOPED_TRACE(hasJustReturned);
        // The second ship gets a place of its own, away from where the first came down.
        const Vector3 place{0, 0, hasJustReturned ? -14.0f : -28.0f};
        SceneObject& ship = *ann.Ask([&] { return network->Create("RideableDropship", place, {}); });
        story.peers.Run(0.5f);
        ASSERT_TRUE(rider.TeleportsOnto(ship));
        ann.game.Do([&] { ship.transform.SetPosition(place + Vector3::Up * 50); });
        story.peers.Run(hasJustReturned ? 0.2f : 8);
        ASSERT_GT(Height(), 50);
        ann.game.Do([&] {
            if (hasJustReturned)
                ZelvorCharacter::Local()->ActorRespawn();
            Kill(*ship.Get<ZelvorActor>(), alien->object);
        });
        EXPECT_EQ(ann.Ask([] { return ZelvorCharacter::Local()->IsDead; }), !hasJustReturned);
        EXPECT_LT(FastestWithin(1), 0.1f);
        EXPECT_LT(Height(), 1);
    }
}

TEST_F(SteadyView, APilotWhoseNosePointsUpIsSetUprightInTheDark) {
    SceneObject& ship = *ann.Ask([] { return FindByName("Ship"); });
    ASSERT_TRUE(rider.TeleportsOnto(ship));
    ann.game.Do([&] {
        AppSettings::instance->defaultFlyingMode = FlyingMode::Spaceship;
        // Nose up by 40 degrees. The rig's upward axis then has a height of cos 40, about 0.77,
        // hence the check against 0.8 below.
        ship.transform.SetPlace({0, 50, -12}, Quaternion::Euler(-40, 0, 0));
    });
    story.peers.Run(0.2f);
    const auto rise = [&] {
        return ann.Ask([] { return ZelvorPlayerController::instance->transform.Up().y; });
    };
    ASSERT_LT(rise(), 0.8f);
    ann.game.Do([&] { Kill(*ship.Get<ZelvorActor>()); });
    // No time has run since the kill: the rig must be upright and the view fully dark within the
    // same step, or the player would see the world tip over.
    EXPECT_NEAR(rise(), 1, 1e-4f);
    EXPECT_EQ(ann.Ask([] { return FindFirst<Vignette>()->darkness; }), 1);
    EXPECT_LT(FastestWithin(1), 0.1f);
    EXPECT_LT(Height(), 1);
}

TEST_F(SteadyView, NobodyIsSeenToFallFromATowerThatGoes) {
    // A tower can go in two ways, taken out of the game or shot down, and both must bring the
    // player down unseen.
    for (const bool isRecycled : {true, false}) {
        SCOPED_TRACE(isRecycled);
        SceneObject& tower = *ann.Ask([] { return network->Create("Tower", {0, 0, -14}, {}); });
        story.peers.Run(0.5f);
        ASSERT_TRUE(rider.TeleportsOnto(tower));
        ASSERT_TRUE(rider.TakesHandles(tower));
        ASSERT_GT(Height(), 2);
        ann.game.Do([&] {
            if (isRecycled)
                network->Destroy(tower);
            else
                Kill(*tower.Get<ZelvorActor>());
        });
        EXPECT_LT(FastestWithin(1), 0.1f);
        EXPECT_LT(Height(), 1);
    }
}

TEST_F(SteadyView, WhoDiesInFlightSeesNoFallAndNeverStaysInTheDark) {
    const auto rig = [] { return Ref<ZelvorPlayerController>(ZelvorPlayerController::instance); };
    // Things that may cut into the fade after a death. Each is tried at three moments, which makes
    // fifteen cases.
    const std::map<std::string, std::function<void()>> meanwhile{
        {"nothing", [] {}},
        {"a friend helps", [&] { rig()->RevivePlayer(); }},
        {"the rig is hidden", [&] { rig()->object.SetActive(false); }},
        {"the headset is taken off", [] { AppSettings::instance->FPSMode = true; }},
        {"the game is paused", [] { Game::Current()->clock.scale = 0; }}};
    for (const auto& [name, happens] : meanwhile)
        for (const float after : {0.08f, 0.17f, 0.25f}) {
            SCOPED_TRACE(name + " after " + std::to_string(after));
            // Brings the player over 5 metres up by the jet of the hand, so that there is a fall
            // to hide.
            ASSERT_TRUE(
                ann.Plays("wait 0.5 \n hand right 0.1,-0.3,0.3 -80,0,0 \n"
                          "tap RightUpper 0.8 \n wait 0.8"));
            ASSERT_GT(Height(), 5);
            ann.game.Do([] { Kill(*ZelvorCharacter::Local()); });
            story.peers.Run(after);
            ann.game.Do(happens);
            story.peers.Run(0.02f);
            // The hidden rig comes back before the measurement. The pause and the missing headset
            // stay until after it, so the eyes have to open even while the clock stands still.
            ann.game.Do([&] { rig()->object.SetActive(true); });
            EXPECT_LT(FastestWithin(0.6f), 0.1f);
            // Undoes whatever happened and revives the player, so that the next case starts from
            // one who is alive.
            ann.game.Do([&] {
                Game::Current()->clock.scale = 1;
                AppSettings::instance->FPSMode = false;
                rig()->RevivePlayer();
            });
        }
}

TEST_F(SteadyView, WhoDiesInTheAirAgainWhileTheEyesOpenComesDownToo) {
    // Revives first, since one who is dead already could not die again, then puts the rig 20
    // metres up before the blow.
    const auto dieInTheAir = [] {
        ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
        rig.RevivePlayer();
        rig.transform.SetPosition({0, 20, -20});
        Kill(*rig.myCharacter);
    };
    for (const float after : {0.08f, 0.17f, 0.25f}) {
        SCOPED_TRACE(after);
        ann.game.Do(dieInTheAir);
        story.peers.Run(after);
        // The second death falls into the fade of the first. The rig is up in the air once more,
        // so having been brought down the first time does not help.
        ann.game.Do(dieInTheAir);
        EXPECT_LT(FastestWithin(0.8f), 0.1f);
        EXPECT_LT(Height(), 1);
    }
}

TEST_F(SteadyView, AShipComesToASoftStopBeforeRockAndWhenTheMatchIsOver) {
    SceneObject& ship = *ann.Ask([] { return FindByName("Ship"); });
    ASSERT_TRUE(rider.TeleportsOnto(ship));
    const std::function<void()> reasons[] = {
        [] {
            // The box is 2 thick around z = 21, so its near face stands at z = 20, the figure that
            // the last check starts from.
            CreateEmpty("Cliff", {.position = Vector3{0, 30, 21}})->Add<BoxCollider>()->SetSize({30, 60, 2});
        },
        [] { AppSettings::instance->gameState = GameState::GameEnded; }};
    // The cliff remains for the second round, where the end of the match is the reason to stop.
    // The ship starts again from z = -30 at full thrust.
    for (const auto& happens : reasons) {
        ann.game.Do([&] {
            ship.transform.SetPlace({0, 30, -30}, {});
            ship.Get<FlightDrive>()->thrust = 1;
        });
        story.peers.Run(0.5f);
        float pace = FastestWithin(0.05f), hardest = 0;
        EXPECT_NEAR(pace, 24, 0.1f);
        ann.game.Do(happens);
        // Measures frame by frame for two seconds. The pace may drop by less than 1 from one frame
        // to the next, so coming down from 24 has to be spread over more than 24 frames.
        for (int frame = 0; frame < 180; ++frame) {
            const float now = FastestWithin(0.001f);
            hardest = std::max(hardest, std::exchange(pace, now) - now);
        }
        EXPECT_EQ(pace, 0);
        EXPECT_LT(hardest, 1);
        EXPECT_LT(ann.Ask([&] { return ship.transform.Position().z; }), 20 - 8 + 0.1f);
    }
}

TEST(SteadyPassenger, SeesNoDiveAfterThePilotHasJumped) {
    Story story;
    Story::Player& ann = story.Host("Ann", Story::Gear::Headset);
    Story::Player& bob = story.Join("Bob", "Ann");
    Riding pilot(story, bob), passenger(story, ann);
    // The round that Ann outlives comes first, because the other leaves her dead, and the dead are
    // given no seat.
    for (const bool leavesInTheDark : {true, false}) {
        SCOPED_TRACE(leavesInTheDark);
        const int id = ann.Ask([] {
            return network->Create("RideableDropship", {-2, 0, 6}, {}, OwnedBy::Room)->Get<ZelvorActor>()->id;
        });
        story.peers.Run(0.5f);
        const auto shipOf = [&](Story::Player& player) -> SceneObject& {
            return *player.Ask([&] { return Ref<SceneObject>(ZelvorActor::Find(id)->object); });
        };
        ASSERT_TRUE(pilot.TeleportsOnto(shipOf(bob)));
        ASSERT_TRUE(passenger.TeleportsOnto(shipOf(ann)));
        ASSERT_TRUE(pilot.TakesHandles(shipOf(bob)));
        ASSERT_TRUE(pilot.Steers("Space", 5));
        ASSERT_TRUE(pilot.Steers("W", 0.5f));
        // Ordinary flight is the yardstick here: a passenger is used to this much movement, and
        // what follows may not look faster.
        const float flight = FastestSeen(story, ann, 0.5f);
        ASSERT_TRUE(pilot.GetsOff());
        if (leavesInTheDark) {
            const auto isDark = [] { return FindFirst<Vignette>()->darkness == 1; };
            ASSERT_TRUE(ann.Sees(isDark, 4));
            // A pause in the middle of the dark must give the view back, and the dark has to
            // return once the clock runs again, as the ship is still going down.
            ann.game.Do([] { Game::Current()->clock.scale = 0; });
            story.peers.Run(0.5f);
            EXPECT_EQ(ann.Ask([] { return FindFirst<Vignette>()->darkness; }), 0) << "The match is paused.";
            ann.game.Do([] { Game::Current()->clock.scale = 1; });
            ASSERT_TRUE(ann.Sees(isDark, 1));
            // Leaving while it is dark saves her; in the other round she stays aboard to the end
            // and dies.
            ann.game.Do(
                [] { ZelvorPlayerController::instance->GetOffVehicle(ZelvorCharacter::Local()->id); });
        }
        EXPECT_LE(FastestSeen(story, ann, 6), flight + 0.1f);
        ann.game.Do([&] {
            EXPECT_EQ(ZelvorCharacter::Local()->IsDead, !leavesInTheDark);
            EXPECT_LT(Senses::Feet().y, 1);
        });
    }
}

}  // namespace
