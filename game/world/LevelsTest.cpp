/*
 * Enters levels as a lone player and probes them while the game runs. The names of the written
 * levels are gathered from the content folder, and each becomes a case of Level, which puts it
 * through the shared checks of TestLevel.h. The tests after it each hold one level to something of
 * its own, such as a ladder, a door, railings or slopes. All of them start with Enter, and their
 * checks run inside Do or Ask, where the player's game is the current one.
 */
#include <fstream>

#include "engine/physics/CapsuleMover.h"
#include "engine/text/Strings.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/movement/RigTravel.h"
#include "game/testing/Story.h"
#include "game/world/LevelPlan.h"
#include "game/world/TestLevel.h"
#include "game/world/map/EditorDoorController.h"

namespace {

// Runs while the tests are being registered, before there is a Story, so it opens the content
// itself. A level joins the suite by naming the component in its text; the file is searched, not
// parsed, and one that can't be read counts as empty and is left out.
std::vector<std::string> WrittenLevels() {
    std::vector<std::string> names;
    const Content content(CONTENT_FOLDER);
    for (const auto& [name, file] : content.Scenes()) {
        if (name.find('/') != std::string::npos)
            continue;
        std::ifstream stream(file);
        if (std::string(std::istreambuf_iterator<char>(stream), {}).find("\"LevelPlan\"") !=
            std::string::npos)
            names.push_back(name);
    }
    return names;
}

Story::Player& Enter(Story& story, const std::string& level, Story::Gear gear = Story::Gear::Mouse) {
    story.desert = "Desert";
    Story::Player& player = story.Add("Ann", gear, level);
    player.game.Do([&] {
        AppSettings::instance->PrepareSoloMatch(level);
        // On the easier ones, a lone player is spared some gates.
        AppSettings::instance->difficulty = AppSettings::Difficulty::Hard;
    });
    // The checks need a player who has arrived, so the script waits for health first.
    EXPECT_TRUE(player.Plays("until health > 0"));
    return player;
}

// Reads the waves at each difficulty, passes them through PlayableWaves and expects the same JSON
// as before, so that nothing had to be changed to make them playable. The difficulty stays at
// Insane afterwards, for whatever is checked next in the same game.
void ExpectWavesThatNeedNoMending(const WaveFiles& files) {
    using enum AppSettings::Difficulty;
    if (files.waveConfigJsonNormal.IsNone())
        return;
    for (const AppSettings::Difficulty difficulty : {Easy, Normal, Hard, Insane}) {
        AppSettings::instance->difficulty = difficulty;
        const WaveManagerConfig written = files.ReadWaves().value();
        const std::vector<std::string>& kinds = GameControllerBase::instance->waveManager->enemyKinds;
        EXPECT_EQ(WaveManagerConfig::ToJSON(written),
                  WaveManagerConfig::ToJSON({PlayableWaves(written.waves, kinds), written.Difficulty}));
    }
}

/// By who stands at the base. Far off, nobody notices.
void ExpectAttackersToAppearUnseen(const StageConfig& stage) {
    // A sight line starts 4 metres away from the eyes, or the base itself would count as cover.
    // For a point 60 metres off, the ray covers the remaining 56; beyond 75 none is cast.
    constexpr float Noticed = 75, BesideBase = 4;
    const Vector3 eyes = stage.mainBase->transform.Position() + Vector3::Up * 1.7f;
    for (const AttackGroup& group : stage.attackGroups)
        for (const Ref<SceneObject>& point : group.spawnPoint) {
            // Aimed a metre above the spawn point, at the body of who appears there and not at its
            // feet.
            const Vector3 way = point->transform.Position() + Vector3::Up - eyes;
            EXPECT_TRUE(way.Length() > Noticed ||
                        physics->Ray(eyes + way.Normalized() * BesideBase, way.Normalized(),
                                     way.Length() - BesideBase, LayersNamed({"Ground", "Default"}),
                                     Triggers::Skip))
                << ToldWithPlace(*point) << " is seen from " << ToldWithPlace(*stage.mainBase);
        }
}

class Level : public testing::TestWithParam<std::string> {};

TEST_P(Level, IsSound) {
    Story story;
    Enter(story, GetParam()).game.Do([] {
        const GameControllerBase& hub = *GameControllerBase::instance;
        ExpectStagesToBePlayable();
        // Starts of both sides are measured against the first one of side A, so together these
        // ways also show that the sides can reach each other.
        for (const auto* side : {&hub.playerSpawnLocationsA, &hub.playerSpawnLocationsB}) {
            EXPECT_GE(side->size(), 8u);
            for (const Ref<SceneObject>& start : *side)
                if (!IsAboard(*start))
                    ExpectWay(*start, *hub.playerSpawnLocationsA.at(0));
        }
        // Rooms have walls.
        if (FindByPath("/Ground"))
            ExpectNobodyToLeave(FindFirst<LevelPlan>()->size);
        // Each holder is optional: a level without one skips its checks. Props and pieces have to
        // stand more exactly than the default of ExpectNoneToOverhang asks, within 1 and 0.6
        // metres.
        for (const char* path : {"/Props", "/Litter", "/Pieces", "/Deposits"})
            if (const Ref<SceneObject> holder = FindByPath(path)) {
                ExpectNoneToFloat(*holder);
                ExpectThickThingsToBeSolid(*holder);
            }
        if (const Ref<SceneObject> pieces = FindByPath("/Pieces")) {
            ExpectNoneToOverhang(*pieces, 0.6f);
            ExpectFlatFeetToRest(*pieces);
        }
        for (const char* path : {"/Pieces", "/Aloft"})
            if (const Ref<SceneObject> holder = FindByPath(path))
                ExpectPavementToBeFirm(*holder);
        if (const Ref<SceneObject> rocks = FindByPath("/Props"))
            ExpectNoneToOverhang(*rocks, 1);
        if (const Ref<SceneObject> plants = FindByPath("/Litter"))
            ExpectNoneToGrowInWalls(*plants);
        for (const Ref<StageConfig>& stage : FindAll<StageConfig>(Inactive::Include)) {
            // This changes the difficulty, so checks that depend on it belong before this loop.
            ExpectWavesThatNeedNoMending(*stage);
            ExpectAttackersToAppearUnseen(*stage);
        }
    });
}

// Names of tests may hold only letters, digits and underscores, so dashes are replaced. Two levels
// that differ in nothing else would clash.
INSTANTIATE_TEST_SUITE_P(Each, Level, testing::ValuesIn(WrittenLevels()),
                         [](const auto& level) { return Replaced(level.param, "-", "_"); });

TEST(Desert, ItsWatchtowerIsClimbedAndLeftAgain) {
    constexpr float GalleryHeight = 16;
    Story story;
    Story::Player& ann = Enter(story, "Desert");
    // It takes along whoever comes near.
    const auto stepsOnto = [&](const std::string& end) {
        // The place is asked from the game and then written into the script as text, since the
        // script runs outside of Ask.
        const Vector3 ring = ann.Ask([&] { return FindByName(end)->transform.Position(); });
        const std::string place =
            std::to_string(ring.x) + "," + std::to_string(ring.y) + "," + std::to_string(ring.z);
        return ann.Plays("walk " + place + " 1.3 \n look " + place + " \n tap W 0.3 \n wait 0.5");
    };
    // Asserted, since the height of somebody who never got to the ladder would tell nothing.
    ASSERT_TRUE(stepsOnto("Ladder foot"));
    EXPECT_GT(ann.Ask([] { return Senses::Feet().y; }), GalleryHeight);
    ASSERT_TRUE(stepsOnto("Ladder head"));
    EXPECT_LT(ann.Ask([] { return Senses::Feet().y; }), 1);
}

TEST(Tutorial, ItsStationsAndItsRangeHaveWays) {
    Story story;
    Story::Player& ann = Enter(story, "Tutorial");
    ann.game.Do([] {
        const SceneObject& start = *GameControllerBase::instance->playerSpawnLocationsA.at(0);
        for (const char* name : {"moving", "weapons", "alien", "reloading", "shield", "building", "orders",
                                 "crate", "jet pack", "maps"}) {
            const std::string station = "/Station " + std::string(name);
            ExpectWay(start, *FindByPath(station));
            ExpectWay(start, *FindByPath(station + "/Guide"));
            // What is built or fought there has its room; only a jump leads onto the ledge.
            const Vector3 deed = FindByPath(station + "/Deed")->transform.Position();
            // Holds both ways: a deed on the ground, at y = 0, must be reachable, and one on the
            // ledge, at y = 3, must not be, or the jump would be needless.
            EXPECT_EQ(LeadsTo(start.transform.Position(), deed), deed.y < 1) << station;
        }
        // The attackers of the range may be large, so their ways are asked for that kind.
        for (int number = 1; number <= 8; ++number)
            ExpectWay(*FindByPath("/Range spawn " + std::to_string(number)), *FindByPath("/Range"), "Large");
        FindByName("Range door")->Get<EditorDoorController>()->OpenDoor();
    });
    // The door needs time to move, and the game runs on only outside of Do; the way through it is
    // asked after that.
    story.peers.Run(3);
    ann.game.Do(
        [] { ExpectWay(*GameControllerBase::instance->playerSpawnLocationsA.at(0), *FindByPath("/Range")); });
}

// Kills stand for arrival: the script gets through only when at least two have fallen.
TEST(DesertIntro, ItsFirstWaveReachesThePlayer) {
    Story story;
    ASSERT_TRUE(Enter(story, "DesertIntro").Plays(R"(
        wait 4
        press Start
        draw
        patience 120
        fight until kills >= 2)"));
}

TEST(DesertIntro, ItsRailingsHoldWhoRunsIntoThem) {
    constexpr float Frame = 0.05f, Pace = 11.5f, HalfLength = 5.8f, Railing = 1.6f;
    Story story;
    Enter(story, "DesertIntro").game.Do([] {
        CapsuleMover& mover = *ZelvorPlayerController::instance->object.Get<CapsuleMover>();
        // Whether a runner leaves the walk sideways. One who gets out at an end is fine, and that
        // is asked first, so that whatever happens beyond the end doesn't count against the
        // railing.
        const auto runsOut = [&](const Transform& walk, float from, float turn) {
            mover.transform.SetPosition(walk.PointToWorld({0, 0.3f, from}));
            // A step is 0.575 metres ahead and 0.1 down, which keeps the runner on the floor. In
            // the second that is run it makes about 11.5 metres, nearly the whole length of 11.6.
            const Vector3 stride =
                (Quaternion::Euler(0, turn, 0) * Vector3::Forward * Pace - Vector3::Up * 2) * Frame;
            for (float time = 0; time < 1; time += Frame) {
                mover.Move(stride);
                const Vector3 at = walk.PointToLocal(mover.transform.Position());
                if (std::abs(at.z) > HalfLength)
                    return false;
                if (std::abs(at.x) > Railing)
                    return true;
            }
            return false;
        };
        int walks = 0;
        // Stops at the first number that is missing. Each walk is tried from 12 places in 12
        // directions, 144 runs in all.
        for (; const Ref<SceneObject> walk = FindByName("Catwalk " + std::to_string(walks + 1)); ++walks)
            for (float from = -5.5f; from < HalfLength; ++from)
                for (float turn = 0; turn < 360; turn += 30)
                    EXPECT_FALSE(runsOut(walk->transform, from, turn))
                        << walk->Path() << " from " << from << " to " << turn;
        // Without this, renamed walks would let the test pass with nothing tried.
        EXPECT_EQ(walks, 7);
    });
}

/// Where somebody ends who walks that way for so long, whatever is in the way.
Vector3 WalkAhead(Vector3 from, Vector3 way, float seconds, Story::Gear gear) {
    constexpr float Frame = 1 / 72.0f, Pace = 4, Fall = 2;
    ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    // The start is moved onto walkable ground within 3 metres; where there is none, value() throws
    // and the test fails.
    RigTravel::StandAt(rig, Paths::instance->NearestPoint(from, 3).value());
    for (float time = 0; time < seconds; time += Frame) {
        // The way has to be of length one, or the pace isn't 4 metres a second.
        const Vector3 stride = way * (Pace * Frame);
        // The two kinds of gear move by different code, so a slope may stop one and not the other.
        // The capsule is pressed down here to stay on the ground.
        if (gear == Story::Gear::Headset)
            RigTravel::Walk(rig, stride);
        else
            rig.object.Get<CapsuleMover>()->Move(stride - Vector3::Up * (Fall * Frame));
    }
    return RigTravel::Feet(rig);
}

TEST(FirstBattle, NoBankStopsWhoHeadsStraightForTheLastBeacon) {
    for (const Story::Gear gear : {Story::Gear::Headset, Story::Gear::Mouse}) {
        Story story;
        Enter(story, "f0f2e17e-c61c-4277-a6c1-40ea7f5a2d8d", gear).game.Do([&] {
            // Up from the far side of the gap, and from the terrace.
            for (float x = -1; x <= 7; x += 0.5f)
                EXPECT_GT(WalkAhead({x, 4.5f, 26}, Vector3::Forward, 2.5f, gear).z, 34.5f) << "from " << x;
            for (float x = -13; x <= -9; x += 0.5f)
                EXPECT_GT(WalkAhead({x, 9.5f, 47}, Vector3::Forward, 3.5f, gear).z, 59) << "from " << x;
        });
    }
}

TEST(SnowHill, NoSnowStopsWhoLeavesTheWayAroundIt) {
    constexpr float Ring = 53, Knees = 0.5f, Reach = 1.5f;
    // How level ground is at 45 and 60 degrees: between them one can't climb it, and doesn't see why.
    constexpr float Climbed = 0.707f, Wall = 0.5f;
    for (const Story::Gear gear : {Story::Gear::Headset, Story::Gear::Mouse}) {
        Story story;
        Enter(story, "SnowHill", gear).game.Do([&] {
            // From 90 places on the ring, somebody walks 16 metres inward and somebody else 16
            // outward.
            for (int turn = 0; turn < 360; turn += 4)
                for (const float side : {-1, 1}) {
                    const Vector3 out = Quaternion::Euler(0, float(turn), 0) * Vector3::Forward;
                    const Vector3 end = WalkAhead(out * Ring, out * side, 4, gear);
                    // Looks on in the direction of the walk, from knee height where it ended.
                    // Being stopped is no failure by itself: only ground between the two slopes
                    // is, not a steeper wall or another object.
                    const auto met = physics->Ray(end + Vector3::Up * Knees, out * side, Reach);
                    EXPECT_FALSE(met && met->object->Name() == "Ground" && met->normal.y < Climbed &&
                                 met->normal.y > Wall)
                        << "at " << end.x << ", " << end.z;
                }
        });
    }
}

}  // namespace
