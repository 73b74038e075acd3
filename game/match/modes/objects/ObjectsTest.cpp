/*
 * Plays whole levels in a simulated game to test the bridge, the lift, the drawn ways, the ways
 * for tanks and the capture button. A Story runs the peers and a Story::Player acts through Plays,
 * while Ask and Do reach into that player's own game, so values are fetched there before the test
 * compares them. TankTrip adds a driver who steers by keys along the ways of kind "Large". Plays,
 * Sees and story.peers.Run let time pass, so the order of the steps and their seconds matter.
 */
#include "engine/effects/WorldLine.h"
#include "engine/paths/Paths.h"
#include "game/actors/visuals/Floating.h"
#include "game/interaction/buttons/PushableControl.h"
#include "game/match/modes/SpawnerController.h"
#include "game/match/modes/TestModes.h"
#include "game/match/modes/objects/BaseActivator.h"
#include "game/match/modes/objects/DrawnWay.h"
#include "game/match/modes/objects/ZelvorBridge.h"
#include "game/match/modes/objects/ZelvorElevator.h"
#include "game/units/testing/Riding.h"

namespace {

float HeightOfFeet() {
    return Senses::Feet().y;
}

/// Straight ahead: the ways know nothing of bridge and lift.
std::string StrideToward(Vector3 point, float seconds) {
    // The look goes 1.7 above the point, about the height of eyes, so that the walker looks ahead
    // and not down at the ground.
    return "look " + AsThing(point + Vector3::Up * 1.7f) + "\n tap W " + std::to_string(seconds) + "\n";
}

TEST(Shortcuts, TheBridgeCarriesForFiveSecondsAndTheLiftGoesBothWays) {
    Story story;
    Story::Player& ann = AloneIn(story, "DesertProtectVuxo", GameType::Protect);
    const Ref<ZelvorBridge> bridge = ann.Ask([] { return FindFirst<ZelvorBridge>(); });
    const auto onBridge = [&](float z) {
        return ann.Ask([&] { return bridge->transform.PointToWorld({0, 0, z}); });
    };
    PutAt(ann, onBridge(-6.5f));
    // The second press comes while the bridge is out, so it must be refused and must not start the
    // countdown again.
    ASSERT_TRUE(
        ann.Plays("wait 0.3 \n look Near/Button \n tap G \n wait 0.4 \n tap G \n expect shown LOCKED!"));
    // With the 0.4 seconds since the first press, this walk ends after about 4 of the 5 seconds,
    // while the bridge still carries.
    ASSERT_TRUE(ann.Plays(StrideToward(onBridge(20), 3.5f)));
    EXPECT_GT(ann.Ask([&] { return bridge->transform.PointToLocal(Senses::Feet()).z; }), 4.3f);
    EXPECT_NEAR(ann.Ask(HeightOfFeet), onBridge(0).y, 0.3f);
    // The text comes when the bridge begins to go in. The second after it outlasts the 0.6 seconds
    // of sliding, so nothing is left to stand on in the middle.
    ASSERT_TRUE(ann.Plays("until shown \"Press the button\" \n wait 1"));
    PutAt(ann, onBridge(0));
    EXPECT_TRUE(ann.Sees([&] { return HeightOfFeet() < bridge->transform.Position().y - 3; }, 2));

    const Ref<ZelvorElevator> lift = ann.Ask([] { return FindFirst<ZelvorElevator>(); });
    const Vector3 foot = ann.Ask([&] { return lift->transform.Position(); });
    const Vector3 top = ann.Ask([&] { return lift->ElevatorTopFloor->transform.Position(); });
    const Vector3 ahead = ann.Ask([&] { return lift->transform.Forward(); });
    PutAt(ann, foot - ahead * 5);
    ASSERT_TRUE(ann.Plays("wait 0.5 \n" + StrideToward(foot, 2.5f) +
                          "look Bottom/Console/Button \n tap G \n wait 0.3"));
    // The ride is a single move and no journey, so 0.3 seconds after the press the feet are
    // already on the other floor.
    EXPECT_NEAR(ann.Ask(HeightOfFeet), top.y, 0.4f);
    ASSERT_TRUE(ann.Plays("look Top/Console/Button \n tap G \n wait 0.5"));
    EXPECT_NEAR(ann.Ask(HeightOfFeet), foot.y, 0.4f);
    ASSERT_TRUE(
        ann.Plays("look Bottom/Console/Button \n tap G \n wait 0.8 \n" + StrideToward(top + ahead * 30, 4)));
    // The dot product counts only what was walked straight out of the lift; drifting sideways adds
    // nothing.
    EXPECT_GT(Dot(ann.Ask(Senses::Feet) - top, ahead), 8);
    EXPECT_NEAR(ann.Ask(HeightOfFeet), top.y, 1);
}

TEST(DrawnWays, LeadADriverOnlyWhereATankFits) {
    Story story;
    Story::Player& ann = AloneIn(story, "DesertProtect", GameType::Protect);
    constexpr Vector3 BetweenCrystalsAndRock{26, 0.9f, 21};
    const auto leadsThroughGap = [&] {
        return std::ranges::any_of(FindFirst<DrawnWay>()->pathTrail->points, [&](Vector3 point) {
            return Distance(point, BetweenCrystalsAndRock) < 2.5f;
        });
    };
    ann.game.Do([] {
        SceneObject& tank = *FindByName("RideableTank 1");
        tank.transform.SetPosition({14, 0.3f, 0});
        ZelvorPlayerController::instance->transform.SetPosition({14, 0.3f, 3});
        // Show takes any object as its base, so an empty one does for a goal beyond the gap.
        SceneObject& goal = *CreateEmpty("Goal", {.position = Vector3{50, 2, 60}});
        FindFirst<DrawnWay>()->Show({.base = goal});
    });
    EXPECT_TRUE(ann.Sees(leadsThroughGap, 3));
    ann.game.Do([] {
        ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
        // Puts the player on the tank by its fields, without the ride there. They are set before
        // OnTeleportCompleted, so that whatever answers to it finds a driver.
        rig.currentVehicle = FindByName("RideableTank 1");
        rig.isOnVehicle = true;
        rig.OnTeleportCompleted();
    });
    story.peers.Run(2.5f);
    EXPECT_FALSE(ann.Ask(leadsThroughGap));
    const auto trail = [] { return FindFirst<DrawnWay>()->pathTrail->points; };
    const std::vector<Vector3> before = ann.Ask(trail);
    // Corners 14 to 16 are read below, so a short trail has to end the test here.
    ASSERT_GT(before.size(), 30u);

    // Somebody walks between two turrets, and a tank would jam there.
    const Vector3 middle = before[15], along = (before[16] - before[14]).Flat().Normalized();
    // The cross product is level and square to the trail. The turrets thus stand 4.6 apart with
    // the trail running through the middle between them.
    ann.game.Do([&] {
        for (const float aside : {-2.3f, 2.3f})
            network->Create("Turret", middle + Cross(Vector3::Up, along) * aside, Quaternion::Identity);
    });
    story.peers.Run(2.5f);
    const std::vector<Vector3> after = ann.Ask(trail);
    // An empty trail would pass the loop below without a single check.
    EXPECT_GT(after.size(), 30u);
    for (const Vector3 point : after)
        EXPECT_GT(Distance(point, middle), 2) << "It leads between them.";

    const Vector3 betweenRibs{1, -1.2f, -24};
    // The same spot has a way for walkers within 2, but none for "Large", which shows that the two
    // kinds are really kept apart.
    EXPECT_TRUE(ann.Ask([&] { return Paths::instance->NearestPoint(betweenRibs, 2); }));
    EXPECT_FALSE(ann.Ask([&] { return Paths::instance->NearestPoint(betweenRibs, 2, "Large"); }));
}

// Empty for a stage without a controller, so a caller that loops over it then checks no nest at
// all.
std::vector<Vector3> NestsOf(int stage) {
    std::vector<Vector3> places;
    if (const Ref<SpawnerController> hive = SpawnerController::OfStage(stage))
        for (const Ref<AlienSpawner>& nest : hive->spawners)
            places.push_back(nest->transform.Position());
    return places;
}

/// Follows the ways for tanks as a driver who looks a few metres ahead, and backs up a little when told to.
class TankTrip {
public:
    // Sets the match going by hand and gives the hull so much health that it outlasts the trip.
    // The tank has to be found before PutAt, which places the player 8 in front of it, from where
    // Riding gets on and takes the handles. A constructor can't use ASSERT_TRUE, so a failed mount
    // is noted and the trip goes on.
    TankTrip(Story& story, const std::string& level)
        : story(story), ann(AloneIn(story, level, GameType::Protect)) {
        ann.game.Do([&] {
            AppSettings::instance->gameState = GameState::GameInProgress;
            tank = FindByName("RideableTank 1");
            ZelvorActor& hull = *tank->Get<ZelvorActor>();
            hull.CurrentHealth = hull.StartingHealth = 1'000'000;
        });
        PutAt(ann, ann.Ask([&] { return tank->transform.PointToWorld({0, 0, 8}); }));
        Riding rider{story, ann};
        EXPECT_TRUE(rider.TeleportsOnto(*tank));
        EXPECT_TRUE(rider.TakesHandles(*tank));
    }

    // Drives in steps of 0.1 seconds and looks for the way anew from wherever the tank is by then,
    // so a push or a detour corrects itself. It fails without a way, after 8 seconds on one spot,
    // or after 60 seconds in all.
    testing::AssertionResult GetsTo(Vector3 goal, float nearness = 5) {
        constexpr float Step = 0.1f, Patience = 8, Jam = 1.5f, BackUp = 0.8f;
        Vector3 last;
        float still = 0;
        for (float seconds = 0; seconds < 60; seconds += Step) {
            const Vector3 here = ann.Ask([&] { return tank->transform.Position(); });
            const Path way = ann.Ask([&] { return Paths::instance->Find(here, goal, "Large"); });
            if (way.status == PathStatus::None)
                return testing::AssertionFailure() << "No way leads on from " << AsThing(here);
            // Measured to the end of the way and without height, because the goal itself, such as
            // a nest, may lie beside the ways or above them.
            if (Distance(here.Flat(), way.corners.back().Flat()) < nearness) {
                Holds("");
                return testing::AssertionSuccess();
            }
            // Counts the seconds since the tank was last more than 3 away from the place noted in
            // last. That place moves only when the count starts again, so turning in small circles
            // counts as standing still.
            still = Distance(here, last) > 3 ? 0 : still + Step;
            if (still == 0)
                last = here;
            if (still > Patience)
                return testing::AssertionFailure() << "It is stuck at " << AsThing(here);
            const float aside = ann.Ask([&] {
                return SignedAngle(tank->transform.Forward(), (Ahead(way) - here).Flat(), Vector3::Up);
            });
            // Within 5 degrees it drives straight on, or it would swing from side to side at each
            // step.
            const std::string turn = aside > 5 ? "D" : aside < -5 ? "A" : "";
            // Jam and BackUp make a cycle of 2.3 seconds: at a still of 1.6 it backs up, from 2.3
            // it tries forward again, and from 3.8 it backs up once more. That gives it three
            // tries before Patience runs out. With more than 40 degrees to turn it holds only the
            // turning key, so as not to drive off the way.
            Holds(std::fmod(still, Jam + BackUp) > Jam ? "S" : std::abs(aside) < 40 ? "W" + turn : turn);
            story.peers.Run(Step);
        }
        return testing::AssertionFailure() << "It takes too long";
    }

    Story& story;
    Story::Player& ann;

private:
    // Finds the point 5 along the way, measured around its corners. With a first leg of 3 and a
    // second of 4, reach falls to 2 and the point lies 2 into the second leg. A shorter way gives
    // its last corner, so there has to be at least one.
    static Vector3 Ahead(const Path& way) {
        float reach = 5;
        for (std::size_t next = 1; next < way.corners.size(); ++next) {
            const Vector3 from = way.corners[next - 1], to = way.corners[next];
            if (Distance(from, to) > reach)
                return from + (to - from).Normalized() * reach;
            reach -= Distance(from, to);
        }
        return way.corners.back();
    }
    // Changes the held keys to exactly these. The exchange stores the new ones while the loop goes
    // through the old: from "WD" to "W" it releases D, and then holds W once more. An empty string
    // releases everything.
    void Holds(const std::string& keys) {
        std::string steps;
        for (const char key : std::exchange(held, keys))
            if (keys.find(key) == keys.npos)
                steps += std::string("release ") + key + "\n";
        for (const char key : keys)
            steps += std::string("hold ") + key + "\n";
        EXPECT_TRUE(ann.Plays(steps));
    }

    Ref<SceneObject> tank;
    std::string held;
};

TEST(DrawnWays, BeginInViewOfADriverWhoMakesStraightForTheSign) {
    Story story;
    TankTrip trip(story, "DesertProtect");
    // From here a way that is too narrow for a tank leads toward the next base.
    constexpr Vector3 BeforeGap{21, 0.5f, -131};
    // The tank faces the base in a straight line, as a driver would who makes for the sign,
    // whatever way the trail takes.
    trip.ann.game.Do([&] {
        const Vector3 base = BeforeBase(1);
        SceneObject& tank = *FindByName("RideableTank 1");
        tank.transform.SetPlace(BeforeGap, Quaternion::Look((base - BeforeGap).Flat()));
        FindFirst<DrawnWay>()->Show({.base = MatchMode::played->stages[1]->mainBase});
    });
    // Some point of the trail has to lie between 7 and 20 away and less than 22 degrees aside of
    // the gaze. What is nearer than 7 doesn't count as seen from the tank.
    const auto isSeen = [] {
        constexpr float Hidden = 7, Far = 20, Aside = 22;
        return std::ranges::any_of(FindFirst<DrawnWay>()->pathTrail->points, [&](Vector3 point) {
            const float distance = Distance(point, Senses::Feet());
            return distance > Hidden && distance < Far && std::abs(BearingOf(point, Senses::Eyes())) < Aside;
        });
    };
    EXPECT_TRUE(trip.ann.Sees(isSeen, 1));
}

TEST(DrawnWays, LeadWhoIsToDriveToTheTankFirst) {
    Story story;
    Story::Player& ann = story.Add("Ann", Story::Gear::Mouse, "DesertProtect");
    ann.game.Do([] { AppSettings::instance->PrepareSoloMatch("DesertProtect"); });
    ASSERT_TRUE(ann.Plays("until health > 0 \n wait 8 \n press Start \n until state is GameInProgress"));
    // Infinite without a trail, so that a missing one passes neither the check for less than 5 nor
    // the later one, which asks for a finite distance.
    const auto toTank = [] {
        const std::vector<Vector3>& trail = FindFirst<DrawnWay>()->pathTrail->points;
        const Vector3 tank = FindByName("RideableTank 1")->transform.Position();
        return trail.empty() ? INFINITY : Distance(trail.back(), tank);
    };
    ann.game.Do([] {
        for (const float aside : {-9, 9})
            network->Create("Turret", Senses::Feet() + Vector3::Right * aside, Quaternion::Identity);
    });
    ASSERT_TRUE(ann.Plays("patience 60 \n until shown \"Drive the tank to the nests\""));
    EXPECT_TRUE(ann.Sees([&] { return toTank() < 5; }, 4));
    PutAt(ann, ann.Ask([] { return FindByName("RideableTank 1")->transform.PointToWorld({0, 0, 8}); }));
    ASSERT_TRUE(Riding(story, ann).TeleportsOnto(*ann.Ask([] { return FindByName("RideableTank 1"); })));
    // Once the player drives, the trail must end far from the tank, which means that it leads on
    // to another goal.
    EXPECT_TRUE(ann.Sees([&] { return toTank() > 30 && toTank() < INFINITY; }, 4));
}

class WaysForTanks : public testing::TestWithParam<std::string> {};

INSTANTIATE_TEST_SUITE_P(, WaysForTanks, testing::Values("DesertProtect", "SnowProtect"));

// One trip goes through all stages: to each base, from there to each of its nests and back. The
// next base is thus reached from the one before, which tests the ways between them as well.
TEST_P(WaysForTanks, LeadFromEachBaseToItsNestsAndOn) {
    Story story;
    TankTrip trip(story, GetParam());
    constexpr float InRange = 12;
    for (int stage = 0; stage < trip.ann.Ask([] { return int(MatchMode::played->stages.size()); }); ++stage) {
        const Vector3 base = trip.ann.Ask([&] { return BeforeBase(stage); });
        ASSERT_TRUE(trip.GetsTo(base)) << "Base " << stage;
        for (const Vector3 nest : trip.ann.Ask([&] { return NestsOf(stage); })) {
            // Coming within 12 of a nest is enough, while a base has to be reached within the
            // usual 5.
            ASSERT_TRUE(trip.GetsTo(nest, InRange))
                << "From base " << stage << " to its nest at " << AsThing(nest);
            ASSERT_TRUE(trip.GetsTo(base)) << "Back to base " << stage << " from " << AsThing(nest);
        }
    }
}

TEST(CaptureButton, YieldsToAHandButNotBeforeTheStart) {
    Story story;
    Story::Player& ann = story.Add("Ann", Story::Gear::Headset, "Icefield");
    ann.game.Do([] {
        AppSettings::instance->PrepareSoloMatch("Icefield");
        AppSettings::instance->fillPvPWithBots = false;
    });
    ASSERT_TRUE(ann.Plays("until health > 0"));
    // The first round pushes the button before the start, and the base must still belong to
    // nobody, which is -1. StartGameBase at its end opens the match, so the same push gives the
    // base to team 0 in the second round.
    for (const int owner : {-1, 0}) {
        const Vector3 button = ann.Ask([] {
            const Transform& post =
                MatchMode::played->stages[0]->mainBase->FindChild("DominationPush")->transform;
            return post.Position() + post.Forward() * 0.6f;
        });
        PutAt(ann, button);
        ASSERT_TRUE(
            ann.Plays("look DominationPush/Button \n reach DominationPush/Button \n hand right 0.2,-0.2,0 \n "
                      "wait 0.4"));
        EXPECT_EQ(ann.Ask([] { return TheMode<BasesMode>().OwnerOf(0); }), owner);
        ann.game.Do([] { TheHub().StartGameBase(); });
    }
    // It rests while the gate is one's own.
    const auto post = [] { return MatchMode::played->stages[0]->mainBase->GetBelow<BaseActivator>(); };
    const auto works = [&] { return post()->button->IsOn(); };
    EXPECT_FALSE(ann.Ask(works));
    // Once the other side has taken the base, there is something to win back, and the button must
    // work again.
    ann.game.Do([&] { post()->BotActivate(1); });
    EXPECT_TRUE(ann.Sees(works, 1));
}

TEST(DrawnWay, EndsWithItsSegmentThoughTheGroundLeadsAside) {
    Story story;
    InDesert(story).game.Do([] {
        // Far beyond the ground every point is left out, or drawn back to the same edge.
        const std::vector<Vector3> points = DrawnWay::ProcessPathWayPoints({{0, 0, 5}, {0, 0, 400}}, 1);
        ASSERT_GT(points.size(), 20u);
        // The segment is 395 long, so points lie more than about a metre apart on average. Its end
        // must be met exactly, not just nearly.
        EXPECT_LT(points.size(), 400u);
        EXPECT_EQ(points.back(), Vector3(0, 0, 400));
        EXPECT_TRUE(DrawnWay::ProcessPathWayPoints({}, 0).empty());
    });
}

TEST(DrawnWay, BeginsAnewWhereItsWalkerComesBack) {
    constexpr float Beside = 3;
    Story story;
    Story::Player& ann = AloneIn(story, "DesertProtect", GameType::Protect);
    // The trail starts within 3 of the feet. Without the check for an empty one, front would have
    // nothing to return.
    const auto beginsHere = [&] {
        const std::vector<Vector3>& trail = FindFirst<DrawnWay>()->pathTrail->points;
        return !trail.empty() && Distance(trail.front(), Senses::Feet()) < Beside;
    };
    const Vector3 comeback = ann.Ask([] { return BeforeBase(0); });
    ann.game.Do([] { FindFirst<DrawnWay>()->Show({.base = MatchMode::played->stages[1]->mainBase}); });
    ASSERT_TRUE(ann.Sees(beginsHere, 1));
    // Far from the old trail, it has to be drawn anew from the feet.
    PutAt(ann, ann.Ask([] { return BeforeBase(2); }));
    EXPECT_TRUE(ann.Sees(beginsHere, 2));
    // Who follows it sees it lie still.
    const Vector3 end = ann.Ask([] { return FindFirst<DrawnWay>()->pathTrail->points.back(); });
    // Standing on the trail's own end is like having followed it, so for 2 seconds it must not
    // begin anew there.
    PutAt(ann, end);
    EXPECT_FALSE(ann.Sees(beginsHere, 2));
    PutAt(ann, comeback);
    EXPECT_TRUE(ann.Sees(beginsHere, 2));
}

}  // namespace
