/*
 * Plays whole matches in the desert with simulated players and checks how the hive founds nests,
 * attacks, defends, survives a change of master and ends the match. Conquer tests prepare the hive
 * first, through InConquer or through HostOf and PlantDesertHive, and then call Start. Code given
 * to Do, Ask or Sees works on the game of the player it is called on, so the same question can be
 * put to Ann and Bob and the answers compared. Between such calls story.peers.Run lets time pass
 * for everyone.
 */
#include "engine/network/Network.h"
#include "engine/objects/Create.h"
#include "engine/objects/Find.h"
#include "engine/panels/Text.h"
#include "game/actors/hive/AlienSpawner.h"
#include "game/actors/minerals/MineralSource.h"
#include "game/match/TestMatch.h"
#include "game/match/modes/GameControllerProtect.h"
#include "game/match/modes/SpawnerController.h"
#include "game/match/strategist/DebugCanvasController.h"
#include "game/match/strategist/Overmind.h"
#include "game/match/waves/Stragglers.h"
#include "game/scripted/Senses.h"
#include "game/units/TalvecAISystem.h"

namespace {

// Dereferences the instance unchecked, so call it only from code that runs in a game which already
// has an Overmind.
Overmind& TheHive() {
    return *Overmind::instance;
}

/// As the master and before the start: gives the desert what Conquer needs. The nests lie behind its northern
/// rocks, some 80 m from the gate.
void PlantDesertHive() {
    // The nests belong to the room and not to the player who creates them: the handover test needs
    // them to outlive the host who planted them.
    for (const Vector3 place : {Vector3{-15.4f, 0.9f, 64}, Vector3{15.4f, 1.1f, 64}})
        network->Create("SK_ScaramarSpawner", place, {}, OwnedBy::Room);
    for (const Vector3 place :
         {Vector3{0, 0.5f, 60}, Vector3{-47.5f, 2.4f, 35.7f}, Vector3{49.4f, 0.7f, 32.3f},
          Vector3{-56, 1.9f, 4}, Vector3{55.9f, 0.6f, 2.1f}})
        network->Create("Minerals", place, {}, OwnedBy::Room);
    TheDirector().waveInterval = 120;
}

/// Short waves, and a hive that thinks so many times as fast.
void Hurry(float times) {
    TheDirector().gameStartCoolDown = 0.2f;
    TheHive().waveTemplates = {WaveOfRunners(2, 0.2f)};
    // The loop goes over pointers so that the division reaches the hive's own fields: 6 cuts each
    // period to a sixth, 1 leaves it alone. Tests that want a fixed period set it after this call,
    // or it would be divided too.
    for (float* seconds : {&TheHive().strategyPeriod, &TheHive().attackPeriod, &TheHive().spawnerCheckTimer})
        *seconds /= times;
}

// Puts Ann straight into the desert, without the lobby, and leaves the match unstarted so that the
// caller can still change the hive's settings before Start.
Story::Player& InConquer(Story& story, float haste) {
    Story::Player& ann = InDesert(story, [](AppSettings& settings) {
        settings.SetGameConfig("Conquer");
        settings.difficulty = AppSettings::Difficulty::Normal;
    });
    story.peers.SetFrameRate(ann.game, 30);
    ann.game.Do([&] {
        PlantDesertHive();
        Hurry(haste);
    });
    story.peers.Run(0.1f);
    return ann;
}

// Waits for the main nest because the tests dereference mainBase right afterwards. A failed
// assertion leaves only this helper, not the test that called it.
void Start(Story::Player& player) {
    player.game.Do([] { TheHub().StartGameBase(); });
    ASSERT_TRUE(player.Sees([] { return bool(TheHive().mainBase); }));
}

/// What a good defender does. Larvae live on, and found nests.
void SlayAttackers() {
    // Walks a copy, so a death that takes an alien out of aliveEnemies cannot upset the loop.
    for (const Ref<ZelvorActor>& alien : std::vector(TheDirector().aliveEnemies))
        if (alien && !alien->IsDead && alien->actorNameId != ZelvorActor::ActorNameId::Larva)
            alien->ActorDeath();
}

/// All games but one come through the lobby, which knows nothing of a hive in the desert.
Story::Player& HostOf(Story& story, const std::string& mode) {
    Story::Player& ann = story.Add("Ann");
    EXPECT_TRUE(ann.Plays(Story::IntoOwnLobby));
    // The mode is chosen and passed to the room's properties while Ann is still in the lobby,
    // before Play takes her to the desert.
    ann.game.Do([&] {
        AppSettings::instance->SetGameConfig(mode);
        TheHub().SetRoomPropertiesFromConfig();
    });
    EXPECT_TRUE(ann.Plays("press Right/Play \n until scene is Desert \n until health > 0"));
    return ann;
}

TEST(Conquer, AgainstADefenderTheHiveTriplesItsNestsAndAttacksTwice) {
    // Also shortens the time limit below: 1800 / 6 gives the hive 300 seconds.
    constexpr float Haste = 6;
    Story story;
    Story::Player& ann = InConquer(story, Haste);
    int attacks = 0;
    ann.game.Do([&] {
        EXPECT_TRUE(FindAll<AlienSpawner>().empty()) << "They are hidden until the start";
        TheHive().nestHealth = 3000;
        TheDirector().WaveStartedEvent.Listen([&] { ++attacks; });
    });
    Start(ann);
    ann.game.Do([] {
        // Two nests were planted, yet one is left after the start even when inactive ones are
        // counted. It is the main nest and begins at level 2.
        EXPECT_EQ(FindAll<AlienSpawner>(Inactive::Include).size(), 1u);
        EXPECT_EQ(TheHive().mainBase->spawnerLevel, 2);
    });
    // The comma operator slays the attackers at each poll before the goals are tested. Larvae are
    // spared, as without them the hive could not get to three nests.
    EXPECT_TRUE(ann.Sees([&] { return SlayAttackers(), attacks >= 2 && TheHive().spawners.size() >= 3; },
                         1800 / Haste));
    story.peers.Run(1.5f);
    ann.game.Do([] {
        const int nests = static_cast<int>(TheHive().spawners.size());
        EXPECT_EQ(TheHub().GetCurrentAlertText(), std::to_string(nests) + " nests remaining");
        // A source counts as mined once it holds less than its maximum.
        EXPECT_GE(std::ranges::count_if(
                      FindAll<MineralSource>(),
                      [](const auto& spot) { return spot->currentResources < spot->maxResources; }),
                  3);
        EXPECT_TRUE(TheHive().mainBase->HasEnoughSentinels());
        // The nestHealth of 3000 set above shows only in nests of level 2; those of lower levels
        // have 1000.
        for (const Ref<AlienSpawner>& nest : TheHive().spawners)
            EXPECT_EQ(nest->CurrentHealth, nest->spawnerLevel == 2 ? 3000 : 1000);
    });
}

TEST(Conquer, WhoStaysAtHomeIsTriedAgainAndAgainUntilANestFalls) {
    Story story;
    Story::Player& ann = InConquer(story, 1);
    ann.game.Do([] {
        // Probes come every 4 seconds while regular attacks are put off far beyond the test's
        // length. With no guardians either, the aliens counted below are the probing ones.
        TheHive().probePeriod = 4;
        TheHive().attackPeriod = 1000;
        TheHive().additionalSpawners = 1;
        TheHive().guardians.clear();
    });
    Start(ann);
    // Holds for exactly two living aliens; larvae and the dead do not count.
    const auto areTwoOut = [] {
        return std::ranges::count_if(TheDirector().aliveEnemies, [](const Ref<ZelvorActor>& alien) {
                   return alien && !alien->IsDead && alien->actorNameId != ZelvorActor::ActorNameId::Larva;
               }) == 2;
    };
    EXPECT_TRUE(ann.Sees(areTwoOut, 15));
    ann.game.Do(SlayAttackers);
    EXPECT_TRUE(ann.Sees(areTwoOut, 10));
    ann.game.Do([] {
        SlayAttackers();
        TheHive().spawners.back()->ActorDeath();
    });
    // Its death may be avenged, but only at once.
    story.peers.Run(5);
    ann.game.Do(SlayAttackers);
    // Ten seconds would have room for two more probes at a period of 4, so silence means that the
    // fallen nest has stopped them.
    EXPECT_FALSE(ann.Sees(areTwoOut, 10));
}

TEST(Conquer, ApproachedItDefendsAndSendsALarvaWhateverItCosts) {
    Story story;
    Story::Player& ann = InConquer(story, 5);
    ann.game.Do([] {
        // With an empty purse and the regular nest check put off, a second nest can only come from
        // the larva sent in defence.
        TheHive().initialMinerals = 0;
        TheHive().spawnerCheckTimer = 1000;
        TheHive().waveTemplates = {WaveOfRunners(1, 2)};
        AppSettings::instance->GodMode = true;
    });
    Start(ann);
    ASSERT_TRUE(ann.Sees([] { return TheHive().currentThreatLevel == Overmind::Approached; }));
    EXPECT_TRUE(ann.Plays("wait 0.2 \n expect shown \"Threat Lvl:3\" \n walk 0,0,8"));
    // Compares addresses of objects: at least one alien must have Ann's own character as its
    // default target.
    EXPECT_TRUE(ann.Sees([] {
        return std::ranges::any_of(TheDirector().aliveEnemies, [](const Ref<ZelvorActor>& alien) {
            return alien &&
                   alien->talvecRef->defaultTargetTransform.Get() == &ZelvorCharacter::Local()->object;
        });
    }));
    EXPECT_TRUE(ann.Sees([] { return TheHive().spawners.size() == 2; }));
    ann.game.Do([] {
        // The hive began with nothing, so a purse below zero shows that it paid for the larva on
        // credit.
        EXPECT_LT(TheHive().resources, 0);
        EXPECT_NE(DebugCanvasController::instance->txtMessages->Get().find("DEFEND WAVE"), std::string::npos);
    });
}

TEST(Conquer, LarvaeGoOnHoweverLongNobodyFights) {
    Story story;
    Story::Player& ann = InConquer(story, 1);
    ann.game.Do([] {
        // The 6 seconds that pass below are twice this patience, long enough for a larva to be
        // treated as a straggler if larvae were not exempt.
        TheHub().object.Get<Stragglers>()->patience = 3;
        TheHive().spawnerCheckTimer = 1;
        TheHive().attackPeriod = 1000;
    });
    Start(ann);
    Ref<ZelvorActor> larva;
    ASSERT_TRUE(ann.Sees([&] {
        for (const Ref<ZelvorActor>& alien : TheDirector().aliveEnemies)
            larva = alien;
        return bool(larva);
    }));
    story.peers.Run(6);
    // A larva that was removed counts as dead too, hence the test for an empty reference.
    EXPECT_FALSE(ann.Ask([&] { return !larva || larva->IsDead; }));
}

TEST(Conquer, TheFallenComeBackWhereANestFellOnceNoOtherIsNear) {
    constexpr Vector3 FarNest{-56, 1.9f, 4};
    Story story;
    Story::Player& ann = InConquer(story, 1);
    ann.game.Do([&] {
        network->Create("SK_ScaramarSpawner", FarNest, {}, OwnedBy::Room);
        TheHive().additionalSpawners = 2;
        // Puts the start about 101 m from FarNest, so that a move of the spawn location to a
        // fallen nest is plain to see.
        TheHub().playerSpawnLocationsA = {CreateEmpty("Far start", {.position = Vector3{0, 1, -80}})};
    });
    Start(ann);
    // With true it finds the nest within 5 m of FarNest, with false the first one farther away.
    // The result is dereferenced unchecked, so such a nest must still be in the hive's list.
    const auto nestAt = [&](bool far) {
        return *std::ranges::find_if(TheHive().spawners, [&](const Ref<AlienSpawner>& nest) {
            return (Distance(nest->transform.Position(), FarNest) < 5) == far;
        });
    };
    const auto fromFarNest = [&] {
        return Distance(TheHub().playerSpawnLocationsA.front()->transform.Position(), FarNest);
    };
    story.peers.Run(1.1f);
    ann.game.Do([&] { Slay(*nestAt(false)); });
    story.peers.Run(1.1f);
    // The start is about 101 m from FarNest and the nearest other nest about 72 m, so more than 40
    // rules out a move to the far nest only.
    EXPECT_GT(ann.Ask(fromFarNest), 40) << "Another nest stands beside the fallen one";
    ann.game.Do([&] { Slay(*nestAt(true)); });
    story.peers.Run(1.1f);
    EXPECT_LT(ann.Ask(fromFarNest), 6);

    // Once a single nest is left, it must be the main one at level 2 and have a big alien at its
    // side.
    EXPECT_TRUE(ann.Sees(
        [] {
            return TheHive().mainBase->spawnerLevel == 2 &&
                   std::ranges::any_of(TheDirector().aliveEnemies, [](const Ref<ZelvorActor>& alien) {
                       return alien && alien->actorSize == ZelvorActor::ActorSize::Big;
                   });
        },
        5))
        << "The last nest has no guardian";
    ann.game.Do([] {
        // With this much in the purse, a refusal cannot be for want of resources.
        TheHive().resources = 1000000;
        EXPECT_FALSE(TheHive().CanSpawnSpawner({0, 0, -80})) << "A larva founds a nest after the last stand";
    });
}

TEST(Conquer, TheFallOfTheGateLosesAndLeavesNoCorruptor) {
    Story story;
    Story::Player& ann = InConquer(story, 1);
    // Hidden nests are included, because the timers are set before the start, when none of them is
    // active yet.
    ann.game.Do([] {
        for (const Ref<AlienSpawner>& nest : FindAll<AlienSpawner>(Inactive::Include))
            nest->corruptorTimer = 0.3f;
    });
    Start(ann);
    EXPECT_TRUE(ann.Sees([] { return TheDirector().CountAliveCorruptors() == 3; }, 125));
    story.peers.Run(1);
    ann.game.Do([] {
        // A second later the count must still be three, so the short timers do not breed
        // corruptors without end.
        EXPECT_EQ(TheDirector().CountAliveCorruptors(), 3);
        TheHub().warpGates.at(0)->TakeDamage(100000, DamageType::Melee, 0, TheHive().mainBase->object, {});
    });
    EXPECT_TRUE(ann.Sees([] { return !TheHub().IsRunning() && FindAll<TalvecAISystem>().empty(); }, 1));
    EXPECT_FALSE(ann.Ask([] { return TheHub().LastGameWon; }));
}

TEST(Conquer, ANewcomerTakesOverPurseAndBudsAndWinsWithTheLastNest) {
    Story story;
    Story::Player& ann = HostOf(story, "Conquer");
    ann.game.Do([] {
        PlantDesertHive();
        Hurry(10);
        // Without fighting units the hive is left to its larvae, and nothing disturbs the players
        // during the handover.
        TheHive().maxUnits = TheHive().maxAttackUnits = 0;
    });
    story.peers.Weather() = {.delay = 0.05f, .loss = 0.05f};
    Start(ann);
    ASSERT_TRUE(ann.Sees([] { return TheHive().spawners.size() == 2; }, 40));
    // No more larvae, so the set of nests stays at two while Bob joins and the games are compared.
    ann.game.Do([] { TheHive().maxLarvas = 0; });
    Story::Player& bob = story.Join("Bob", "Ann");
    // Ids in a set compare equal whatever order each game keeps its nests in.
    const auto idsOfNests = [] {
        std::set<int> ids;
        for (const Ref<AlienSpawner>& nest : TheHive().spawners)
            ids.insert(nest->id);
        return ids;
    };
    story.peers.Run(0.5f);
    EXPECT_EQ(bob.Ask(idsOfNests), ann.Ask(idsOfNests));
    const int purse = ann.Ask([] { return TheHive().resources; });
    const int main = ann.Ask([] { return TheHive().mainBase->id; });
    // Asked of Bob, so that the reference points to his copy of the nest and still serves after
    // Ann's game is removed.
    const Ref<AlienSpawner> bud =
        bob.Ask([] { return std::ranges::min(TheHive().spawners, {}, &AlienSpawner::spawnerLevel); });
    ASSERT_EQ(bud->spawnerLevel, 0);

    story.peers.Remove(ann.game);
    ASSERT_TRUE(bob.Sees([] { return network->Room().IsMaster(); }));
    bob.game.Do([&] {
        // The purse may have changed a little between the question to Ann and the takeover, hence
        // the tolerance of 20.
        EXPECT_NEAR(TheHive().resources, purse, 20);
        EXPECT_EQ(TheHive().mainBase->id, main);
        Slay(*TheHive().mainBase);
    });
    // The match goes on without the main nest, and the bud still grows from level 0 to 1 under the
    // new master.
    EXPECT_TRUE(bob.Sees([&] { return bud->spawnerLevel == 1; }, 11));
    bob.game.Do([] {
        EXPECT_TRUE(TheHub().IsRunning());
        for (const Ref<AlienSpawner>& nest : TheHive().spawners)
            Slay(*nest);
    });
    EXPECT_TRUE(bob.Sees([] { return TheHub().LastGameWon; }, 1));
}

TEST(Conquer, NewcomersComeBackWhereTheOthersDoThoughNothingIsLeftOfTheNestThere) {
    // Nearer to the last nest than the start, but not too near.
    constexpr Vector3 FarNest{-37, 1, 50};
    Story story;
    Story::Player& ann = HostOf(story, "Conquer");
    ann.game.Do([&] {
        PlantDesertHive();
        Hurry(1);
        network->Create("SK_ScaramarSpawner", FarNest, {}, OwnedBy::Room);
        TheHive().additionalSpawners = 2;
        // No larvae, units or guardians: nothing can found another nest or kill a player during
        // the long wait below.
        TheHive().maxLarvas = TheHive().maxUnits = TheHive().maxAttackUnits = 0;
        TheHive().guardians.clear();
    });
    Start(ann);
    story.peers.Run(1);
    std::vector<Ref<AlienSpawner>> fallen;
    ann.game.Do([&] {
        const auto distance = [&](const Ref<AlienSpawner>& nest) {
            return Distance(nest->transform.Position(), FarNest);
        };
        fallen = TheHive().spawners;
        ASSERT_EQ(fallen.size(), 3);
        // Sorted from nearest to farthest, so dropping the last entry spares the nest farthest
        // from FarNest and leaves the other two to be slain.
        std::ranges::sort(fallen, {}, distance);
        fallen.pop_back();
        for (const Ref<AlienSpawner>& nest : fallen)
            Slay(*nest);
    });
    const auto isThere = [](const Ref<AlienSpawner>& nest) { return bool(nest); };
    // Bob may join only when both fallen nests are gone as objects, so that he cannot learn the
    // place from their remains.
    ASSERT_TRUE(ann.Sees([&] { return std::ranges::none_of(fallen, isThere); }, 120));
    Story::Player& bob = story.Join("Bob", "Ann");
    story.peers.Run(1.5f);
    const auto start = [] { return TheHub().playerSpawnLocationsA.front()->transform.Position(); };
    EXPECT_LT(Distance(ann.Ask(start), FarNest), 6);
    EXPECT_LT(Distance(bob.Ask(start), FarNest), 6);
}

TEST(Conquer, TheLastNestPaysGuestsTooThoughTheMatchEndsWithIt) {
    Story story;
    Story::Player& ann = HostOf(story, "Conquer");
    ann.game.Do([] {
        PlantDesertHive();
        Hurry(1);
    });
    Story::Player& bob = story.Join("Bob", "Ann");
    Start(ann);
    story.peers.Run(1);
    const auto gathered = [] { return TheHub().Stats.GatheredResources; };
    // Taken before the nests fall, since the test compares what each player gains and not the
    // totals.
    const int ofAnn = ann.Ask(gathered), ofBob = bob.Ask(gathered);
    ann.game.Do([] {
        // Loops over a copy because the hive's list may change as its nests die.
        for (const Ref<AlienSpawner>& nest : std::vector(TheHive().spawners))
            Slay(*nest);
    });
    ASSERT_TRUE(bob.Sees([] { return TheHub().LastGameWon; }, 1));
    EXPECT_GT(ann.Ask(gathered), ofAnn);
    EXPECT_EQ(bob.Ask(gathered) - ofBob, ann.Ask(gathered) - ofAnn);
}

TEST(Protect, NestsBreedByTheClockAndALarvaReplacesALostOneAmongRocks) {
    Story story;
    Story::Player& ann = InDesert(story, [](AppSettings& settings) {
        settings.SetGameConfig("Protect");
        settings.difficulty = AppSettings::Difficulty::Normal;
    });
    Ref<SpawnerController> stage;
    int ends = 0;
    ann.game.Do([&] {
        stage = CreateEmpty("Stage")->Add<SpawnerController>();
        for (const float x : {-15.4f, 15.4f})
            stage->spawners.push_back(
                network->Create("SK_ScaramarSpawner", {x, 1, 62}, {}, OwnedBy::Room)->Get<AlienSpawner>());
        TheHive().possibleSpawnerDestinations = {CreateEmpty("Site", {.position = Vector3{0, 0, 45}})};
        TheHub().StageEnded.Listen([&] { ++ends; });
        TheDirector().externalSpawn = true;
        TheDirector().waves = {WaveOfRunners(1, 2)};
        TheDirector().waves[0].bossTypes = {{.enemyType = "Reaver"}};
        TheDirector().waves[0].bossesToSpawn = 1;
        Hurry(1);
        TheHive().spawnerCheckTimer = 0.1f;
        TheHub().StartGameBase();
    });
    const auto lives = [](ZelvorActor::ActorNameId kind) {
        return std::ranges::any_of(TheDirector().aliveEnemies, [&](const Ref<ZelvorActor>& one) {
            return one && one->actorNameId == kind;
        });
    };
    ASSERT_TRUE(ann.Sees([&] { return lives(ZelvorActor::ActorNameId::Bug); }, 10));
    ann.game.Do([&] {
        EXPECT_FALSE(lives(ZelvorActor::ActorNameId::Larva));
        // The wave's boss, a Reaver, is expected only after this nest has been raised to level 2.
        stage->spawners[1]->InitSpawnerL2();
    });
    EXPECT_TRUE(ann.Sees([&] { return lives(ZelvorActor::ActorNameId::Reaver); }, 12));

    ann.game.Do([&] {
        TheHive().spawnerCheckTimer = 100;
        Slay(*stage->spawners[0]);
    });
    story.peers.Run(60);
    ann.game.Do([&] {
        // The slain nest keeps its entry, so the size stays 2 until a larva founds a third. That
        // is why the indices 1 and 2 below name the living ones.
        EXPECT_EQ(stage->spawners.size(), 2) << "Newcomers need time for the last nest.";
        AppSettings::instance->difficulty = AppSettings::Difficulty::Hard;
    });
    ASSERT_TRUE(ann.Sees([] { return Senses::Reads("A grub is off to found a nest: shoot it"); }, 3));
    ASSERT_TRUE(ann.Sees([&] { return stage->spawners.size() == 3; }, 70));
    EXPECT_TRUE(ann.Sees([] { return Senses::Reads("A grub has founded a new nest"); }, 1));
    EXPECT_TRUE(ann.Sees([&] { return !lives(ZelvorActor::ActorNameId::Larva); }, 1));
    ann.game.Do([&] {
        // Three entries less the slain one. The stage must end exactly once, with the last of
        // these two.
        EXPECT_EQ(TheDirector().pendingSpawners, 2);
        Slay(*stage->spawners[1]);
        EXPECT_EQ(ends, 0);
        Slay(*stage->spawners[2]);
        EXPECT_EQ(ends, 1);
    });
}

}  // namespace
