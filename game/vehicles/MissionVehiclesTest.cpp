/*
 * Plays missions with a simulated player to check the vehicles that stand in them. The first test
 * is one long ride, from boarding through steering, shooting, damage and repair to getting off,
 * run for each vehicle with mouse and with headset. Each stage starts from what the last one left,
 * so steps that the rest depends on are asserted, while plain observations are only expected. The
 * second test looks at a ship's ramp and an artifact in the mountains, without a ride.
 */
#include "engine/objects/Find.h"
#include "engine/panels/Bar.h"
#include "engine/panels/Box.h"
#include "engine/panels/Text.h"
#include "engine/physics/Physics.h"
#include "game/command_ui/hud/HudNumbers.h"
#include "game/match/GameControllerBase.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/tutorials/ControlHint.h"
#include "game/units/Targets.h"
#include "game/units/testing/Riding.h"
#include "game/vehicles/ZelvorVehicle.h"
#include "game/vehicles/ships/RideableDropshipVFXController.h"

namespace {

/// The vehicles that stand in missions, each with the key that sets it moving.
struct Ride {
    std::string level, key;
};

using RideInGear = std::tuple<Ride, Story::Gear>;

// GoogleTest wants names that are unique and made of letters, digits and underscores. The level
// and the gear together give that, as in DesertProtectByMouse.
std::string NameOfRide(const testing::TestParamInfo<RideInGear>& test) {
    return std::get<Ride>(test.param).level +
           (std::get<Story::Gear>(test.param) == Story::Gear::Mouse ? "ByMouse" : "InHeadset");
}

class MissionVehicle : public testing::TestWithParam<RideInGear> {};

// Four rides with two kinds of gear make eight tests. A level listed twice would give two tests
// the same name.
INSTANTIATE_TEST_SUITE_P(, MissionVehicle,
                         testing::Combine(testing::Values(Ride{"DesertProtect", "W"},
                                                          Ride{"SnowProtect", "W"}, Ride{"ZephyrCore", "W"},
                                                          Ride{"PerovskiteMountains", "Space"}),
                                          testing::Values(Story::Gear::Mouse, Story::Gear::Headset)),
                         NameOfRide);

TEST_P(MissionVehicle, IsBoardedFightsAndIsLeft) {
    const auto& [ride, gear] = GetParam();
    Story story;
    Story::Player& ann = story.Add("Ann", gear, ride.level);
    Riding rider(story, ann);
    ann.game.Do([&, level = ride.level] { AppSettings::instance->PrepareSoloMatch(level); });
    ASSERT_TRUE(ann.Plays("until health > 0 \n wait 4 \n press Start \n until state is GameInProgress"));

    SceneObject& vehicle = *ann.Ask([] { return Ref<SceneObject>(FindFirst<ZelvorVehicle>()->object); });
    // Asked anew at each use, since the vehicle moves during the test.
    const auto place = [&] { return ann.Ask([&] { return vehicle.transform.Position(); }); };
    // Turns a point in the vehicle's own space into one on the ground. The ray starts 9 above it
    // and reaches 30 down, so it finds ground up to 21 below the point; the place asked for must
    // have ground in that span.
    const auto ahead = [&](Vector3 way) {
        return ann.Ask([&] {
            const Vector3 above = vehicle.transform.PointToWorld(way) + Vector3::Up * 9;
            return physics->Ray(above, -Vector3::Up, 30, LayersNamed({"Ground"}))->point;
        });
    };
    ASSERT_TRUE(ann.Plays("walk " + Riding::Words(place()) + " 9"));
    ASSERT_TRUE(rider.TeleportsOnto(vehicle));
    ASSERT_TRUE(ann.Ask([&] { return vehicle.Get<VehicleSeats>()->IsDrivenHere(); }));
    // The short wait gives the hint time to follow the step just taken.
    const auto hint = [&] {
        EXPECT_TRUE(ann.Plays("wait 0.2"));
        return ann.Ask([] { return ControlHint::Shown(); });
    };
    using Controls::Deed;
    // With the handles still free, a headset player is told to grip.
    EXPECT_EQ(hint(), gear == Story::Gear::Headset ? Deed::Grip : Deed::None);
    ASSERT_TRUE(rider.TakesHandles(vehicle));
    // A ship rises first. At a screen all keys are listed.
    const bool isTaught = gear == Story::Gear::Headset, flies = ride.key == "Space";
    EXPECT_EQ(hint(), !isTaught ? Deed::None : flies ? Deed::Turn : Deed::Walk);

    const auto coversScreens = [] {
        return FindFirst<HudNumbers>()->health->object.IsActive() || Senses::Reads("Let go; hold to leave");
    };
    if (gear == Story::Gear::Mouse) {
        EXPECT_TRUE(ann.Ask(coversScreens));
        // Looking down lets CockpitPanel::IsRead answer yes, and what the HUD lays over the window
        // has to give way.
        ASSERT_TRUE(ann.Plays("look ~0,0.9,2 \n wait 0.2"));
        EXPECT_FALSE(ann.Ask(coversScreens)) << "One looks at those of the cabin.";
        ASSERT_TRUE(ann.Plays("look ~0,1.7,9 \n tap Escape \n wait 0.2"));
        EXPECT_EQ(ann.Ask([] {
            return FindFirst<HudNumbers>()->healthBar->object.Parent()->Get<Box>()->Offset().y;
        }),
                  0)
            << "Higher up it would stick out from under the menu.";
        // The second tap closes the menu again, so that the steering below reaches the vehicle.
        ASSERT_TRUE(ann.Plays("tap Escape \n wait 0.2"));
    }

    const Vector3 start = place();
    ASSERT_TRUE(rider.Steers(ride.key, 1.5f));
    EXPECT_GT(Distance(place(), start), 2);
    // Once the first deed is done, the hint moves on to the other: from turning to walking for a
    // ship, the other way round on the ground.
    EXPECT_EQ(hint(), !isTaught ? Deed::None : flies ? Deed::Walk : Deed::Turn);
    // The place is worked out after the drive, so the target stands before the vehicle where it is
    // now.
    const Ref<ZelvorActor> alien = rider.Dummy(ahead({2, 0, 12}), 50);
    ASSERT_TRUE(rider.PointsGunAt(ann.Ask([&] { return alien->GetPreferredTargetPoint(); })));
    ASSERT_TRUE(ann.Plays("tap " + rider.Trigger(Side::Right) + " 0.8 \n wait 0.4"));
    EXPECT_TRUE(alien->IsDead);

    ZelvorActor& hull = *vehicle.Get<ZelvorActor>();
    // The first target is dead by now, so another one serves as the enemy and as the source of the
    // damage.
    const Ref<ZelvorActor> biter = rider.Dummy(ahead({2, 0, 12}), 50);
    const auto isPrey = [&] {
        return ann.Ask([&] { return IsEnemyOf(*Cast<TalvecAISystem>(*biter), hull); });
    };
    EXPECT_TRUE(isPrey());
    // Nine tenths of the full health, when taken whole, leave a tenth at most. That is below the
    // fifth at which the cabin shows its text about ejecting, for which the script waits next.
    ann.game.Do(
        [&] { hull.TakeDamage(hull.StartingHealth * 9 / 10, DamageType::Bullet, 0, biter->object, {}); });
    // Read after the hit, so that only the repair can account for a higher share later.
    const float health = hull.HealthShare();
    ASSERT_TRUE(ann.Plays("until shown Eject"));
    ASSERT_TRUE(rider.LetsGo());
    ASSERT_TRUE(ann.Plays("press Upkeep/Repair \n wait 0.2"));
    EXPECT_GT(hull.HealthShare(), health);

    ASSERT_TRUE(rider.GetsOff());
    EXPECT_FALSE(vehicle.Get<VehicleSeats>()->Driver());
    // The same unit was prey while it was driven; left without a driver, it must no longer draw
    // enemies.
    EXPECT_FALSE(isPrey()) << "It has to be there when it is needed.";
    EXPECT_TRUE(ann.Plays("expect health > 0"));
}

/// What else the mountains have for who looks around.
TEST(Mountains, HaveAShipWhoseRampOpensFromOutsideAndAnArtifactOnTheRidge) {
    // The player comes on foot and uses the switch outside, so the door has to open without anyone
    // in the seat.
    Story story;
    Story::Player& ann = story.Add("Ann", Story::Gear::Headset, "PerovskiteMountains");
    ann.game.Do([] { AppSettings::instance->PrepareSoloMatch("PerovskiteMountains"); });
    ASSERT_TRUE(ann.Plays("until health > 0 \n wait 4 \n press Start \n until state is GameInProgress"));
    ASSERT_TRUE(ann.Plays("walk \"Right switch\" 0.7 \n press \"Right switch/Face\" \n wait 1"));
    EXPECT_TRUE(ann.Ask([] { return FindFirst<RideableDropshipVFXController>()->doorOpened; }));

    // The ship would take her there.
    ann.game.Do([] {
        const Vector3 artifact = FindByName("AlienArtifact 1")->transform.Position();
        // She is set down 1.5 to the side and walks the rest, so that the artifact is recovered by
        // coming near and not by the jump.
        ZelvorPlayerController::instance->transform.SetPosition(artifact + Vector3{1.5f, 0, 0});
    });
    ASSERT_TRUE(ann.Plays("wait 1 \n walk \"AlienArtifact 1\" 0.3 \n wait 0.5"));
    EXPECT_TRUE(ann.Ask([] { return GameControllerBase::instance->recoveredArtifact.recovered; }));
}

}  // namespace
