/*
 * Plays whole matches on simulated peers and checks how waves start, overlap, wait, end and
 * outlast their host. A Story holds the peers; Do and Ask run code inside the game of one player,
 * while Sees lets time pass until its condition holds or its seconds are over. The tests usually
 * set short countdowns and small waves on the director, start the match through the hub, and then
 * kill, move or remove units to force the case in question. Two tests need no match at all: one
 * compares the wave files of the difficulties, the other draws spawn points directly.
 */
#include <gmock/gmock.h>

#include <filesystem>
#include <map>
#include <set>

#include "engine/content/Content.h"
#include "engine/content/Templates.h"
#include "engine/data/DataFolder.h"
#include "engine/network/Network.h"
#include "engine/objects/Create.h"
#include "engine/objects/Find.h"
#include "engine/paths/Agent.h"
#include "game/actors/rewards/Dropship.h"
#include "game/actors/rewards/DropshipCaller.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/match/modes/TestModes.h"
#include "game/match/waves/Onslaught.h"
#include "game/match/waves/Stragglers.h"
#include "game/match/waves/WavePace.h"
#include "game/spares/pools/PoolManager.h"
#include "game/units/TalvecAISystem.h"

namespace {

using State = WaveManager::Spawnstate;

// GoesOn means that the match had not ended when the test stopped watching.
enum class Outcome { WonEarly, WonOnTime, GoesOn };

// In waves, an "e" stands for a rest that only the test itself has ended. In "e0e1e2" it had to
// start every wave by hand.
struct Course {
    WaveTrigger trigger;
    DurationType duration;
    /// The first waves that start, by their indices.
    std::string waves;
    Outcome outcome;
};

// GoogleTest finds this function by its argument and PrintToStringParamName makes the name of the
// test from it, so it may print only letters, digits and underscores.
void PrintTo(const Course& course, std::ostream* out) {
    *out << NameOf(course.trigger) << NameOf(course.duration);
}

class Courses : public testing::TestWithParam<Course> {};

// Three triggers are crossed with three durations. After the last wave, an endless match on clear
// begins again at 0, hence "01201", while one by the clock goes back only to 1, hence "01212".
INSTANTIATE_TEST_SUITE_P(
    Waves, Courses,
    testing::Values(Course{WaveTrigger::OnClear, DurationType::FixedWaves, "012", Outcome::WonEarly},
                    Course{WaveTrigger::OnClear, DurationType::FixedTime, "012", Outcome::WonOnTime},
                    Course{WaveTrigger::OnClear, DurationType::Endless, "01201", Outcome::GoesOn},
                    Course{WaveTrigger::FixedInterval, DurationType::FixedWaves, "012", Outcome::WonEarly},
                    Course{WaveTrigger::FixedInterval, DurationType::FixedTime, "01212", Outcome::WonOnTime},
                    Course{WaveTrigger::FixedInterval, DurationType::Endless, "01212", Outcome::GoesOn},
                    Course{WaveTrigger::External, DurationType::FixedWaves, "e0e1e2", Outcome::WonEarly},
                    Course{WaveTrigger::External, DurationType::FixedTime, "e0e1e2", Outcome::WonOnTime},
                    Course{WaveTrigger::External, DurationType::Endless, "e0e1e2", Outcome::GoesOn}),
    testing::PrintToStringParamName());

TEST_P(Courses, TriggerAndDurationDecideWhatFollows) {
    constexpr float SecondsOfMatch = 2;
    const Course& course = GetParam();
    Story story;
    std::string started;
    Story::Player& ann = InDesert(story, [&](AppSettings& settings) {
        settings.waveTrigger = course.trigger;
        settings.durationType = course.duration;
        // The setting is in minutes. SecondsOfMatch is a float, so the division keeps its
        // fraction.
        settings.GameDuration = SecondsOfMatch / 60;
    });
    ann.game.Do([&] {
        TheDirector().waves.assign(3, WaveOfRunners(2, 0.03f));
        TheDirector().WaveStartedEvent.Listen(
            [&] { started += std::to_string(TheDirector().currentWaveIndex); });
        TheHub().StartGameBase();
    });

    int idleFrames = 0;
    const bool hasEnded = ann.Sees(
        [&] {
            WaveManager& director = TheDirector();
            SlayAllEnemies();
            // Once nobody is left to kill, the pause is cut to at most 0.1 seconds; otherwise five
            // waves would not fit into a match of 2 seconds.
            if (director.pendingToKill == 0)
                director.waveCountdown = std::min(director.waveCountdown, 0.1f);
            const bool rests = director.state == State::GameStarting || director.state == State::CoolDown;
            idleFrames = rests && director.waveCountdown <= 0 ? idleFrames + 1 : 0;
            // A director that rests with its countdown used up for more than 3 frames won't start
            // the wave by itself. The few frames spare one that is just about to.
            if (idleFrames > 3) {
                started += "e";
                // This comes first, because SpawnWave adds to the counters instead of setting
                // them.
                director.ResetEnemyCounters();
                director.SetGameSpawning();
                director.Start(director.SpawnWave(director.CurrentWave()));
            }
            // The watching stops with the match, or 0.3 seconds after its planned end.
            return !GameControllerBase::IsRunning();
        },
        SecondsOfMatch + 0.3f);

    // A course of five entries repeats, and how many more waves fit in is left open, so only its
    // beginning is compared. The others must match to the end, which makes a fourth wave a
    // failure.
    const bool repeats = course.waves.size() == 5;
    EXPECT_EQ(repeats ? started.substr(0, 5) : started, course.waves);
    ann.game.Do([&] {
        // An end within the last 0.1 seconds counts as on time.
        const bool isOnTime = TheHub().gameDuration > SecondsOfMatch - 0.1f;
        EXPECT_EQ(!hasEnded  ? Outcome::GoesOn
                  : isOnTime ? Outcome::WonOnTime
                             : Outcome::WonEarly,
                  course.outcome);
        // In these courses a match that ends is a won one, so both values must agree.
        EXPECT_EQ(TheHub().LastGameWon, hasEnded);
    });
}

TEST(Waves, KeepThePaceOfTheirLevelUnlessTheMatchIsHard) {
    // The columns are the expected seconds before the first wave and between waves. Easy takes
    // both from WavePace, Normal only the pause, and Hard keeps the director's own two.
    for (const auto& [difficulty, start, pause] : {std::tuple{AppSettings::Difficulty::Easy, 20, 8},
                                                   {AppSettings::Difficulty::Normal, 5, 8},
                                                   {AppSettings::Difficulty::Hard, 5, 15}}) {
        Story story;
        Story::Player& ann =
            InDesert(story, [&](AppSettings& settings) { settings.difficulty = difficulty; });
        ann.game.Do([] { TheHub().object.Add<WavePace>(); });
        // WavePace starts to listen in its first frame, so one has to pass before the match
        // starts.
        story.peers.Run(0.1f);
        ann.game.Do([&] {
            TheDirector().gameStartCoolDown = 5;
            TheDirector().waves.assign(2, WaveOfRunners(1, 0.02f));
            TheHub().StartGameBase();
            // Compared in the same step as the start, before any of the countdown has run off.
            EXPECT_EQ(TheDirector().waveCountdown, start);
            TheDirector().waveCountdown = 0;
        });
        ASSERT_TRUE(ann.Sees([] {
            SlayAllEnemies();
            return TheDirector().state == State::CoolDown;
        }));
        // The countdown already runs when the state is noticed, hence the tolerance.
        EXPECT_NEAR(ann.Ask([] { return TheDirector().waveCountdown; }), pause, 0.5f);
    }
}

TEST(Waves, ByTheClockTheyOverlapUpToTheCapAndTheLastKillWins) {
    Story story;
    Story::Player& ann =
        InDesert(story, [](AppSettings& settings) { settings.waveTrigger = WaveTrigger::FixedInterval; });
    ann.game.Do([] {
        WaveManager& director = TheDirector();
        director.waves.assign(3, WaveOfRunners(3, 0.02f));
        director.gameStartCoolDown = 0;
        director.waveInterval = 0.3f;
        // Three waves of 3 would make 9. The third finds only 7 - 6 = 1 place free, so 7 come in
        // all.
        director.maxAliveEnemies = 7;
        TheHub().StartGameBase();
    });
    ASSERT_TRUE(ann.Sees([] { return TheDirector().state == State::WaveSpawnCompleted; }));
    ann.game.Do([] {
        EXPECT_EQ(TheDirector().aliveEnemies.size(), 7u);
        // No wave waits for one that vanishes, nor for one that has changed sides.
        network->Destroy(TheDirector().aliveEnemies[0]->object);
        TheDirector().AddCapturedEnemy(*TheDirector().aliveEnemies[1]);
        // One has been destroyed and one captured; with these four slain, only the last of the
        // seven still keeps the match going.
        for (int enemy = 2; enemy < 6; ++enemy)
            Slay(*TheDirector().aliveEnemies[enemy]);
    });
    // This gives the director time to end the match too early, if it were to.
    story.peers.Run(0.1f);
    ASSERT_TRUE(ann.Ask(GameControllerBase::IsRunning));
    ann.game.Do([] { Slay(*TheDirector().aliveEnemies.back()); });
    // The win has to follow from the last kill at once, not from some later timeout.
    EXPECT_TRUE(ann.Sees([] { return TheHub().LastGameWon; }, 0.1f));
}

TEST(Waves, TheRestWaitsWhileTooManyLive) {
    Story story;
    Story::Player& ann = InDesert(story);
    ann.game.Do([] {
        TheDirector().waves = {WaveOfRunners(3, 0)};
        TheDirector().gameStartCoolDown = 0;
        TheHub().StartGameBase();
    });
    ASSERT_TRUE(ann.Sees([] { return !TheDirector().aliveEnemies.empty(); }, 1));
    const int left = ann.Ask([] {
        // One stands for all of them.
        TheDirector().aliveEnemies.resize(WaveSpawner::MostLivingEnemies, TheDirector().aliveEnemies[0]);
        return TheDirector().enemiesLeftToSpawn;
    });
    // If none were left to spawn, the wait below would prove nothing.
    ASSERT_GT(left, 0);
    // Half a second is ample, as this wave has no gap between its enemies.
    EXPECT_FALSE(ann.Sees([&] { return TheDirector().enemiesLeftToSpawn < left; }, 0.5f));
    // Back below the limit, the sleeping routine must go on by itself and bring the rest.
    ann.game.Do([] { TheDirector().aliveEnemies.resize(1); });
    EXPECT_TRUE(ann.Sees([] { return TheDirector().enemiesLeftToSpawn == 0; }, 0.5f));
}

TEST(Waves, EnemiesOfThePoolFightLikeAllOthers) {
    constexpr float UntilItIsFull = 0.5f;
    Story story;
    Story::Player& ann = InDesert(story);
    ann.game.Do([] {
        // The pool has a size of 1 but the wave needs two, so both must appear even when the pool
        // can't provide for each.
        CreateEmpty("Pools")->Add<PoolManager>()->pools = {
            {.tag = "BugModel2AI", .prefab = Template("BugModel2AI"), .size = 1}};
        TheDirector().useSpawnPool = true;
        TheDirector().waves = {WaveOfRunners(2, 0)};
        // The first wave waits half a second, so that the pool is ready before it is asked.
        TheDirector().gameStartCoolDown = UntilItIsFull;
        TheHub().StartGameBase();
    });
    ASSERT_TRUE(ann.Sees([] { return TheDirector().aliveEnemies.size() == 2; }, 2 * UntilItIsFull));
    // Both must count as killed, wherever they came from, or the match would not be won.
    ann.game.Do(SlayAllEnemies);
    EXPECT_TRUE(ann.Sees([] { return TheHub().LastGameWon; }, 0.5f));
}

TEST(Waves, ABomberWaitsForACrowdOfAliensThatIsAlone) {
    Story story;
    Story::Player& ann = InDesert(story);
    const auto crowdAt = [&](Vector3 place) {
        ann.game.Do([=] {
            // Four aliens stand in a row, one unit apart, and are created without the director's
            // spawner.
            for (int alien = 0; alien < 4; ++alien)
                network->Create("BugModel2AI", place + Vector3::Right * float(alien), {}, OwnedBy::Room);
        });
    };
    const auto isBombed = [] { return bool(FindFirst<Dropship>()); };
    const Vector3 besideAnn = ann.Ask([] { return ZelvorCharacter::Local()->transform.Position(); });
    // Far enough from Ann that the second crowd has no player near it.
    const Vector3 alone = besideAnn + Vector3::Forward * 60;
    ann.game.Do([&] {
        DropshipCaller& ships = *TheHub().object.Get<DropshipCaller>();
        ships.eagleSpawnPoint = ships.dropShipSpawnPoint;
        // Both places get a drop point, so a missing point can't be what keeps the bomber away
        // from the first crowd.
        for (const Vector3 place : {besideAnn, alone}) {
            ships.eagleDropPoints.push_back(CreateEmpty("Strike"));
            ships.eagleDropPoints.back()->transform.SetPosition(place);
        }
        TheDirector().callEagle = true;
        // With so short a period, two seconds hold many chances. Silence then means that the
        // bomber refuses, not that its turn has not come.
        TheDirector().eaglePeriod = 0.1f;
        TheHub().StartGameBase();
    });
    crowdAt(besideAnn);
    // The crowd beside Ann stays where it is, so the bomber seen later can only be due to the
    // second one.
    EXPECT_FALSE(ann.Sees(isBombed, 2));
    crowdAt(alone);
    EXPECT_TRUE(ann.Sees(isBombed, 2));
}

TEST(Waves, BeginnersFearForTheirBaseOnceAndGetHelp) {
    using enum AppSettings::Difficulty;
    for (const AppSettings::Difficulty difficulty : {Easy, Normal}) {
        Story story;
        Story::Player& ann =
            InDesert(story, [&](AppSettings& settings) { settings.difficulty = difficulty; });
        ann.game.Do([] {
            // Brings the onslaught forward, so that it falls within the seconds watched.
            TheHub().object.Get<Onslaught>()->after = 1;
            TheDirector().gameStartCoolDown = 0.1f;
            TheDirector().waves = {WaveOfRunners(1, 1)};
            TheHub().StartGameBase();
        });
        const auto isInNeed = [] {
            const Ref<ZelvorActor> base = Onslaught::Base();
            return base && base->HealthShare() < 0.5f;
        };
        // On Easy the base must drop below half its health within 40 seconds. On Normal the whole
        // 40 must pass without that, and the case ends there.
        ASSERT_EQ(ann.Sees(isInNeed, 40), difficulty == Easy);
        if (difficulty != Easy)
            continue;
        EXPECT_TRUE(ann.Plays("until count CombatDroid > 0"));
        // What the swarm leaves behind holds up no wave.
        EXPECT_TRUE(ann.Sees([] { return TheDirector().aliveEnemies.size() <= 1; }, 40));
        // The base has been in need but the match is not lost.
        EXPECT_TRUE(ann.Ask(GameControllerBase::IsRunning));
        // Being out of need means that the health is back at half or more.
        EXPECT_TRUE(ann.Sees([&] { return !isInNeed(); }, 40));
    }
}

TEST(Waves, TheSwarmComesOnceAlsoForNewcomersAndTheirNextHost) {
    Story story;
    Story::Player& ann = HostIn(story, "SnowHill", GameType::Defense);
    // These values are set on the component of one peer only, so each player who may become master
    // needs the call for himself.
    const auto hurry = [] {
        const Ref<Onslaught> fright = TheHub().object.Get<Onslaught>();
        fright->SetEnabled(true);
        fright->after = 1;
        fright->lasts = 2;
        fright->swarm = {"Hunter"};
    };
    const auto isTold = [] { return Senses::Reads(LocalizationManager::GetText("SwarmBreaksOut")); };
    ann.game.Do([&] {
        hurry();
        // It goes on for as long as the story.
        TheDirector().waves = {WaveOfRunners(9, 100)};
    });
    ASSERT_TRUE(ann.Plays("press Start \n until state is GameInProgress"));
    // The message must first appear and then vanish, so that any later sight of it would be a
    // second swarm.
    ASSERT_TRUE(ann.Sees(isTold));
    ASSERT_TRUE(ann.Sees([&] { return !isTold(); }, 60));
    Story::Player& ben = JoinIn(story, "Ben", "SnowHill");
    // With the same short delay, a second swarm would show itself well within the seconds watched.
    ben.game.Do(hurry);
    EXPECT_FALSE(ben.Sees(isTold, 10));
    // Ben takes over the match here, and his copy must know that the swarm has already been.
    story.peers.Remove(ann.game);
    EXPECT_FALSE(ben.Sees(isTold, 20));
    // Without this, the silence could also mean that the match had stopped or that Ben had not
    // become master.
    EXPECT_TRUE(ben.Plays("expect master \n expect state is GameInProgress"));
}

TEST(Waves, EndThoughSomeOfThemAreLost) {
    // One only shifts about, the other goes far, but meets nobody.
    for (const float step : {2.0f, 20.0f}) {
        SCOPED_TRACE(step);
        Story story;
        Story::Player& ann = InDesert(story);
        ann.game.Do([&] {
            // The wide pacing is tested with a patience of 10; the narrow one keeps the default.
            if (step > 10)
                TheHub().object.Get<Stragglers>()->patience = 10;
            TheDirector().gameStartCoolDown = 0.1f;
            TheDirector().waves = {WaveOfRunners(1, 1), WaveOfRunners(1, 1)};
            TheHub().StartGameBase();
        });
        ASSERT_TRUE(ann.Sees([] { return !TheDirector().aliveEnemies.empty(); }, 5));
        const Ref<TalvecAISystem> alien =
            ann.Ask([] { return TheDirector().aliveEnemies.front()->talvecRef; });
        const Vector3 place = ann.Ask([&] {
            // Without speed of its own, the alien moves only by the warps below.
            alien->RunSpeed = alien->WalkSpeed = 0;
            return alien->transform.Position();
        });
        int seconds = 0;
        for (; seconds < 70 && ann.Ask([&] { return alien && !alien->IsDead; }); ++seconds) {
            // In even seconds it stands at its place and in odd ones a step to the right: 0, 20,
            // 0, 20 for the far one.
            ann.game.Do([&] { alien->m_NavMeshAgent->Warp(place + Vector3::Right * (seconds % 2 * step)); });
            story.peers.Run(1);
        }
        // The bounds follow the two patiences. The loop ends at 70 at the latest, so an alien that
        // is never given up fails here.
        EXPECT_LT(seconds, step > 10 ? 15 : 65);
        // The loss must count like a kill, or the second wave would not begin.
        EXPECT_TRUE(ann.Sees([] { return TheDirector().currentWaveIndex == 1; }, 2));
    }
}

TEST(Waves, EndWithoutTheirHostThoughSomePaceWhereNobodyGoes) {
    Story story;
    Story::Player &ann = HostIn(story, "SnowProtect", GameType::Protect),
                  &ben = JoinIn(story, "Ben", "SnowProtect");
    // Both games get the same settings, since Ben's must go on with them after Ann has left.
    for (Story::Player* player : {&ann, &ben})
        player->game.Do([] {
            AppSettings::instance->difficulty = AppSettings::Difficulty::Hard;
            TheHub().object.Get<Stragglers>()->patience = 20;
            // Stages that are not active yet are changed too, so a later one brings no larger
            // waves.
            for (const Ref<StageConfig>& stage : FindAll<StageConfig>(Inactive::Include))
                stage->waves.assign(2, WaveOfRunners(1, 0.2f));
        });
    ASSERT_TRUE(ann.Plays("press Start \n until count enemy >= 2"));

    std::map<int, Vector3> places;
    int seconds = 0;
    const auto pace = [&] {
        constexpr float Step = 10;
        for (const Ref<ZelvorActor>& alien : TheDirector().aliveEnemies) {
            // The first call stores where an alien stood and later ones return the stored place,
            // so it paces about one spot however often it is warped.
            const Vector3 place = places.try_emplace(alien->id, alien->transform.Position()).first->second;
            alien->talvecRef->RunSpeed = alien->talvecRef->WalkSpeed = 0;
            // It shifts by 10 each second, so it never looks stuck, yet gets no nearer to anyone.
            alien->talvecRef->m_NavMeshAgent->Warp(place + Vector3::Right * (seconds % 2 * Step));
        }
    };
    // Only the game of the present master moves the aliens.
    const auto passASecond = [&](Story::Player& master) {
        master.game.Do(pace);
        story.peers.Run(1);
        ++seconds;
    };
    // Ten seconds are half the patience, so no alien may be given up before the host leaves.
    while (seconds < 10)
        passASecond(ann);
    story.peers.Remove(ann.game);
    // The counter runs on across the change of host, so the bounds below hold for both masters
    // together.
    while (seconds < 50 && ben.Ask([] { return TheDirector().currentWaveIndex == 0; }))
        passASecond(ben);
    // An earlier end would mean that the patience of 20 was ignored; 50 would mean that the new
    // master never gives anyone up.
    EXPECT_GT(seconds, 20);
    EXPECT_LT(seconds, 50);
}

TEST(Waves, GoOnWithWhatALargeBombHasLeftBehind) {
    Story story;
    Story::Player& ann = InDesert(story);
    ann.game.Do([] {
        TheDirector().gameStartCoolDown = 0.1f;
        TheDirector().waves = {{.enemyTypes = {"BugBombL2"}, .enemiesToSpawn = 1}, WaveOfRunners(1, 1)};
        TheHub().StartGameBase();
    });
    // This returns a copy of the list, so the caller's loop or index is not disturbed by changes
    // in the game.
    const auto bombs = [] { return TheDirector().aliveEnemies; };
    ASSERT_TRUE(ann.Sees([&] { return bombs().size() == 1; }, 5));
    const Vector3 goal = ann.Ask([&] {
        // Read before the kill, as the goal of the bomb is what its offspring must head for.
        const Vector3 wanted = bombs().front()->talvecRef->defaultTargetPosition;
        Slay(*bombs().front());
        return wanted;
    });
    // The dead bomb has to leave two living aliens that count for the wave.
    ASSERT_TRUE(ann.Sees([&] { return bombs().size() == 2; }, 2));
    const auto way = [&] { return Distance(bombs().front()->transform.Position(), goal); };
    const float before = ann.Ask(way);
    // It has 15 seconds to come 15 metres nearer to the goal of the bomb.
    EXPECT_TRUE(ann.Sees([&] { return way() < before - 15; }, 15)) << "It has stayed where it was born";
}

TEST(Waves, SpareForAMomentWhoHasComeBack) {
    Story story;
    Story::Player& ann = InDesert(story);
    ann.game.Do([] {
        TheDirector().gameStartCoolDown = 0.1f;
        TheDirector().waves = {WaveOfRunners(3, 0.1f)};
        TheHub().StartGameBase();
    });
    ASSERT_TRUE(ann.Sees([] { return TheDirector().aliveEnemies.size() == 3; }, 5));
    const auto isHurt = [] { return ZelvorCharacter::Local()->HealthShare() < 1; };
    // Strikes Ann in the name of an alien, so the test need not wait until one hits her by itself.
    const auto bite = [] {
        const ZelvorActor& alien = *TheDirector().aliveEnemies.front();
        ZelvorCharacter::Local()->TakeDamage(10, DamageType::Melee, 0, alien.object, alien.object);
    };
    ann.game.Do([&] {
        ZelvorCharacter::Local()->ActorRespawn();
        // The aliens are put close to her, so their own attacks are tested as well as the one made
        // by hand.
        for (const Ref<ZelvorActor>& alien : TheDirector().aliveEnemies)
            alien->talvecRef->m_NavMeshAgent->Warp(ZelvorCharacter::Local()->transform.Position() +
                                                   Vector3{2, 0, 2});
        bite();
    });
    // This counts from the respawn, and covers the bite made in the same step.
    EXPECT_FALSE(ann.Sees(isHurt, 5));
    // Seven seconds after the respawn the protection must be over, and the same bite must hurt.
    story.peers.Run(2);
    ann.game.Do(bite);
    EXPECT_TRUE(ann.Sees(isHurt, 1));
}

TEST(Waves, AStrangersFileIsMadePlayable) {
    Story story;
    Story::Player& ann = InDesert(story, [](AppSettings& settings) {
        // In a custom match the waves come from the file written below.
        settings.difficulty = AppSettings::Difficulty::Custom;
        Game::Current()->files.Write("Desert.txt", R"({ "waves": [
            { "enemyTypes": ["WarpGate", "Player rig"], "enemiesToSpawn": 5 },
            { "enemyTypes": ["Insect"], "enemiesToSpawn": -4, "bossesToSpawn": 3 },
            { "enemyTypes": ["../x", "BugModel2AI"], "enemiesToSpawn": 2000000000, "hpBonus": -50,
              "secondsBetweenEnemies": 1e30, "mainAttackOverride": true, "mainAttackIndex": 77 } ] })");
    });
    ann.game.Do([] {
        WaveManager& director = TheDirector();
        // The four texts are cut off, no object, without waves, and with a wave that names no
        // kinds. Whether they fail to parse or are turned down by LoadConfig, the waves from the
        // file must stay.
        for (const char* text : {"{", "[]", R"({"waves": []})", R"({"waves": [{"enemiesToSpawn": 3}]})"})
            if (const auto config = WaveManagerConfig::LoadFromJSON(text))
                director.LoadConfig(*config);
        // Three waves were written, and one of them has been dropped.
        ASSERT_EQ(director.waves.size(), 2u);
        // The path-like name is gone, while the known kind beside it stays.
        EXPECT_THAT(director.waves[1].enemyTypes, testing::ElementsAre("BugModel2AI"));
        // The two thousand million have been cut to the cap, and in the next line the gap of 1e30
        // to 120 seconds.
        EXPECT_EQ(director.waves[1].enemiesToSpawn, 1000);
        EXPECT_EQ(director.waves[1].secondsBetweenEnemies, 120);
        director.gameStartCoolDown = 0;
        TheHub().StartGameBase();
    });
    // The first wave is empty, and holds nothing up.
    ASSERT_TRUE(ann.Sees([] { return TheDirector().state == State::CoolDown; }, 1));
    // Skips the pause before the second wave.
    ann.game.Do([] { TheDirector().waveCountdown = 0; });
    ASSERT_TRUE(ann.Sees([] { return !TheDirector().aliveEnemies.empty(); }, 1));
    // The bonus of -50 would make the health negative, so the least that InitEnemyAI allows is
    // left. That an alien has come at all shows that group 77 did no harm.
    EXPECT_EQ(ann.Ask([] { return TheDirector().aliveEnemies[0]->CurrentHealth; }), 1);
}

void ExpectNoneToBeHarder(const WaveManagerConfig& easier, const WaveManagerConfig& harder) {
    // Waves are compared by their index. A fatal failure leaves this function, so the loop can't
    // read past the shorter list.
    ASSERT_EQ(easier.waves.size(), harder.waves.size());
    for (std::size_t i = 0; i < easier.waves.size(); ++i) {
        const Wave &one = easier.waves[i], &other = harder.waves[i];
        SCOPED_TRACE(one.name + " at " + easier.Difficulty + " and " + harder.Difficulty);
        EXPECT_LE(one.enemiesToSpawn, other.enemiesToSpawn);
        EXPECT_LE(one.bossesToSpawn, other.bossesToSpawn);
        // The other way round than its neighbours, because a longer gap makes a wave easier.
        EXPECT_GE(one.secondsBetweenEnemies, other.secondsBetweenEnemies);
        EXPECT_LE(one.hpBonus, other.hpBonus);
        EXPECT_LE(one.damageBonus, other.damageBonus);
    }
}

TEST(Waves, NoneIsHarderThanAtTheNextDifficulty) {
    const Content content(CONTENT_FOLDER);
    const auto read = [&](const std::string& stem, const char* difficulty) {
        const TextAsset file{"waves/" + stem + difficulty + ".json"};
        // If the text gives no config, value() throws, and the test fails instead of passing over
        // the file.
        return WaveManagerConfig::LoadFromJSON(content.ReadText(file)).value();
    };
    const std::string easy = "easy.json";
    for (const auto& entry : std::filesystem::directory_iterator(CONTENT_FOLDER "/texts/waves")) {
        const std::string name = entry.path().filename();
        // Only the easy files lead the loop; the other three are read by way of the stem. From
        // "abc_easy.json" the stem is "abc_", to which read adds a difficulty and the ending.
        if (!name.ends_with(easy))
            continue;
        SCOPED_TRACE(name);
        const std::string stem = name.substr(0, name.size() - easy.size());
        const WaveManagerConfig normal = read(stem, "normal"), hard = read(stem, "hard");
        // Neighbours are enough: if each is no harder than the next, easy is no harder than insane
        // either.
        ExpectNoneToBeHarder(read(stem, "easy"), normal);
        ExpectNoneToBeHarder(normal, hard);
        ExpectNoneToBeHarder(hard, read(stem, "insane"));
    }
}

TEST(Waves, AnEvenOneComesFromEachPointInTurn) {
    Story story;
    InDesert(story).game.Do([] {
        AttackGroup group{.hasSpawnPointRestrictions = true};
        for (int number = 0; number < 3; ++number)
            group.spawnPoint.push_back(CreateEmpty("Point"));
        // A set drops repeats, so its size is 3 only if each draw gave another point.
        std::set<SceneObject*> used;
        for (int number = 0; number < 3; ++number)
            used.insert(group
                            .GetRandomSpawnPoint("Insect", {.secondsBetweenEnemies = 1, .isEvenSpawn = true},
                                                 ZelvorActor::ActorSize::Medium)
                            .Get());
        EXPECT_EQ(used.size(), 3u);
    });
}

TEST(Waves, APointTakesOnlyTheKindsOfItsTagAndRestsInAnEvenWave) {
    Story story;
    Story::Player& ann = InDesert(story);
    // The even spawn makes a point rest after use, which the third and fourth question below
    // depend on.
    const Wave wave{.secondsBetweenEnemies = 0.1f, .isEvenSpawn = true};
    AttackGroup group{.hasSpawnPointRestrictions = true};
    const auto pointFor = [&](const char* kind) {
        return ann.Ask([&] {
            const Ref<SceneObject> point =
                group.GetRandomSpawnPoint(kind, wave, ZelvorActor::ActorSize::Medium);
            // The tag tells which point was drawn, and "none" that there was none to draw.
            return point ? point->Tag() : "none";
        });
    };
    ann.game.Do([&] {
        group.spawnPoint = TheDirector().attackGroups[0].spawnPoint;
        // The group gets exactly three points, one for each of the tags below.
        group.spawnPoint.resize(3);
        group.spawnPoint[0]->SetTag("OnlyMelee");
        group.spawnPoint[1]->SetTag("NoTerrestrial");
        group.spawnPoint[2]->SetTag("Unheard of");
    });
    EXPECT_EQ(pointFor("Insect"), "NoTerrestrial");
    EXPECT_EQ(pointFor("BugModel2AI"), "OnlyMelee");
    // The only point for this kind was used two questions ago and still rests. The other two are
    // no substitute, not even the one with the unknown tag.
    EXPECT_EQ(pointFor("Insect"), "none");
    // A little more than three gaps of 0.1 seconds, one for each point; after that the point is
    // free again.
    story.peers.Run(0.35f);
    EXPECT_EQ(pointFor("Insect"), "NoTerrestrial");
}

}  // namespace
