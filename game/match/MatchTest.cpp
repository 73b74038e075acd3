/*
 * Plays matches between simulated games that share one network, and checks what master and guests
 * agree on: waves, kills, pauses, the end and what outlasts a player. A Story holds the games;
 * code given to `Do` or `Ask` runs inside one of them, so TheHub() and TheDirector() there mean
 * that player's own. `Sees` lets time pass until a condition holds, and `Run` for a given time. A
 * player is taken out with `Remove`, after which another must act as master. What has been asked
 * of one game is then compared with the state of the others.
 */
#include <set>

#include "engine/content/Content.h"
#include "engine/content/Templates.h"
#include "engine/network/Network.h"
#include "engine/objects/Create.h"
#include "engine/objects/Find.h"
#include "game/actors/ZelvorStructure.h"
#include "game/match/TestMatch.h"
#include "game/match/waves/WaveEnemy.h"
#include "game/multiplayer/replication/Properties.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/testing/WholeGame.h"
#include "game/units/TalvecAISystem.h"
#include "game/weapons/units/UnitsWeaponController.h"

namespace {

// Some messages come late and some not at all, so the tests that use it pass only if what matters
// arrives in the end.
constexpr NetworkWeather BadLine{.delay = 0.1f, .loss = 0.05f};

// Reads what the room holds about the local player, not the local statistics. -1 stands for a
// counter that was never written, which a real 0 must not be mistaken for.
int MyCounter(const PlayerKey<int>& key) {
    return key.Of(network->Room().Me()).value_or(-1);
}

/// Counts how often the hub's match ends for a player.
struct Ends {
    // The listener keeps `this`, so an Ends has to stay where it was made for as long as the match
    // is run. It counts from then on; earlier ends are missed.
    explicit Ends(Story::Player& player) {
        player.game.Do([this] { TheHub().GameEnded.Listen([this] { ++count; }); });
    }
    int count = 0;
};

// Two masters leave in mid-wave, and the third must still meet each enemy exactly once. Of 15
// runners and 1 brute Ann slays one herself, which leaves 15 for Ben to find, whoever spawned
// them.
TEST(Match, ANewcomerFinishesTheWaveWithExactlyItsEnemies) {
    constexpr int Runners = 15, Brutes = 1;
    Story story;
    story.peers.Weather() = BadLine;
    Story::Player& ann = story.Host("Ann");
    Story::Player& cid = story.Join("Cid", "Ann");
    int starts = 0;
    ann.game.Do([&] {
        Wave wave = WaveOfRunners(Runners, 1.5f);
        wave.bossTypes = {{"ArthromahreBoss"}};
        wave.bossesToSpawn = Brutes;
        wave.hpBonus = 0.5f;
        wave.damageBonus = 0.25f;
        TheDirector().waves = {wave};
        TheDirector().enemyMultiplierOverride = 1;
        TheDirector().gameStartCoolDown = 0;
        TheHub().GameStarted.Listen([&] { ++starts; });
        TheHub().StartGameBase();
    });
    // Two must be alive, since the second is slain and the first is kept: its health, damage and
    // target are compared in Ben's game further down.
    ASSERT_TRUE(ann.Sees([] { return TheDirector().aliveEnemies.size() > 1; }));
    ann.game.Do([] { Slay(*TheDirector().aliveEnemies[1]); });

    Story::Player& ben = story.Join("Ben", "Ann");
    ASSERT_TRUE(ben.Sees([] { return TheHub().startTime && !TheDirector().aliveEnemies.empty(); }, 2));
    // The wave was made up in Ann's game alone. Cid and Ben get the same list by hand, because
    // each of them goes on with the spawning once the master before has left.
    const std::vector<Wave> waves = ann.Ask([] { return TheDirector().waves; });
    const float seconds = ann.Ask([] { return TheHub().gameDuration; });
    const int bruteHealth = ann.Ask([] { return TheDirector().aliveEnemies[0]->StartingHealth; });
    cid.game.Do([&] { TheDirector().waves = waves; });
    ben.game.Do([&] {
        TheDirector().waves = waves;
        // The duration was read in Ann's game a moment earlier and came to Ben over a slow line,
        // so the two may differ a little.
        EXPECT_NEAR(TheHub().gameDuration, seconds, 0.8f);
        EXPECT_EQ(TheDirector().state, WaveManager::Spawnstate::Spawning);
        const TalvecAISystem& brute = *TheDirector().aliveEnemies[0]->talvecRef;
        EXPECT_EQ(brute.StartingHealth, bruteHealth);
        EXPECT_EQ(brute.damageBonus, 0.25f);
        EXPECT_EQ(brute.defaultTargetPosition, TheDirector().target->transform.Position());
    });
    // Ben's arrival in a running match must not raise the start a second time for Ann.
    EXPECT_EQ(starts, 1);

    // She leaves in the very frame of a spawn, with more to come, and so does her successor.
    const int left = ann.Ask([] { return TheDirector().enemiesLeftToSpawn; });
    // `Sees` returns as soon as the number has dropped, so Ann is removed right after a spawn.
    // With 10 left she goes at 9, and Cid must then get below 9, which takes at least one spawn of
    // his own.
    ASSERT_TRUE(ann.Sees([&] { return TheDirector().enemiesLeftToSpawn < left; }));
    ASSERT_GT(ann.Ask([] { return TheDirector().enemiesLeftToSpawn; }), 3);
    story.peers.Remove(ann.game);
    ASSERT_TRUE(
        cid.Sees([&] { return network->Room().IsMaster() && TheDirector().enemiesLeftToSpawn < left - 1; }));
    ASSERT_GT(cid.Ask([] { return TheDirector().enemiesLeftToSpawn; }), 1);
    story.peers.Remove(cid.game);

    const Ends ends(ben);
    std::set<int> slain;
    // The condition also does the work: at each look it notes who is alive and then slays them.
    // The ids are taken first, and the set counts an enemy once even if it is met at several
    // looks. Until Ben is master nothing is touched.
    ASSERT_TRUE(ben.Sees([&] {
        if (!network->Room().IsMaster())
            return false;
        for (const Ref<ZelvorActor>& enemy : TheDirector().aliveEnemies)
            slain.insert(enemy->id);
        SlayAllEnemies();
        return ends.count > 0;
    }));
    EXPECT_EQ(std::ssize(slain), Runners + Brutes - 1);
    ben.game.Do([&] {
        EXPECT_TRUE(TheHub().LastGameWon);
        // His published kills must match the enemies that he met, so none was credited twice or
        // lost on the line.
        EXPECT_EQ(MyCounter(PlayerKeys::Kills), std::ssize(slain));
    });
    EXPECT_TRUE(ben.Sees([] { return FindAll<WaveEnemy>().empty(); }, 0.1f));
}

// Ben is in the room but still loading when Ann goes, so he becomes master before he has a level.
// The wave with index 1 must still be completed, which shows as index 2.
TEST(Match, WhoIsLeftAloneWhileLoadingGoesOnWithTheWave) {
    Story story;
    story.peers.Weather() = BadLine;
    Story::Player& ann = story.Host("Ann");
    ann.game.Do([] {
        TheDirector().startOnWaveIndex = 1;
        TheDirector().gameStartCoolDown = 0;
        TheHub().StartGameBase();
    });
    Story::Player& ben = story.Add("Ben");
    ASSERT_TRUE(ben.Plays("press \"Join a game\" \n press Ann"));
    ASSERT_TRUE(ann.Sees([] { return network->Room().Players().size() == 2; }));
    // Taken before Ann leaves. Those already alive and those still to be spawned must together
    // come to this number in Ben's game.
    const int pending = ann.Ask([] { return TheDirector().pendingToKill; });
    ASSERT_GT(ann.Ask([] { return TheDirector().enemiesLeftToSpawn; }), 0);
    story.peers.Remove(ann.game);

    ASSERT_TRUE(ben.Plays("until scene is Desert \n until health > 0"));
    std::set<int> slain;
    constexpr float LongestWave = 60;
    const auto isOver = [&] {
        for (const Ref<ZelvorActor>& enemy : TheDirector().aliveEnemies)
            slain.insert(enemy->id);
        SlayAllEnemies();
        return TheDirector().currentWaveIndex == 2;
    };
    ASSERT_TRUE(ben.Sees(isOver, LongestWave));
    EXPECT_EQ(std::ssize(slain), pending);
}

// Guests may ask for a start, a credit, or the end, but one master decides. The steps build on
// each other: countdown, credits for deaths, pause, then an end that is reported while the master
// is leaving.
TEST(Match, TheMasterAlonePausesCountsAndEnds) {
    Story story;
    Story::Player& ann = story.Host("Ann");
    Story::Player& ben = story.Join("Ben", "Ann");
    Story::Player& cid = story.Join("Cid", "Ann");
    story.peers.Weather() = BadLine;
    const auto isPaused = [] { return Game::Current()->clock.scale == 0; };

    ben.game.Do([] { TheHub().StartGameBase(); });
    ASSERT_TRUE(ann.Sees([] { return TheDirector().waveCountdown < 4; }));
    ben.game.Do([] { TheHub().StartGameBase(); });
    // Among friends nobody earns by a player's death.
    const int killer = ben.Ask([] { return ZelvorCharacter::Local()->id; });
    // Makes the local player of the game it runs in report a death by Ben, with as many points as
    // the caller likes. Nobody is hurt, so the master may hold a different view of who is dead.
    const auto tellOfDeath = [&](int points) {
        ZelvorCharacter& fallen = *ZelvorCharacter::Local();
        fallen.KilledById = killer;
        fallen.killPoints = points;
        TheHub().AddPlayerAvatarKill(fallen);
    };
    cid.game.Do([&] { tellOfDeath(100); });
    story.peers.Run(1);
    // It stood below 4 and a second has passed. The bound of 3.1 leaves a little for the line, and
    // shows that Ben's second start has neither halted nor renewed the countdown.
    EXPECT_LT(ann.Ask([] { return TheDirector().waveCountdown; }), 3.1f);
    EXPECT_EQ(ben.Ask([] { return MyCounter(PlayerKeys::Score); }), 0);

    // Two who credit the same player at once, one of them with too much.
    ann.game.Do([&] {
        // Set in Ann's game alone, as it is the master's mode that decides whether a death earns
        // points.
        AppSettings::instance->gameType = GameType::DeathMatch;
        tellOfDeath(100);
    });
    // Nobody earns by one who still lives, nor twice by one death.
    ZelvorActor& fallen = *ann.Ask(
        [id = cid.Ask([] { return ZelvorCharacter::Local()->id; })] { return ZelvorActor::Find(id); });
    // Ann's copy of Cid is alive in the first pass, so his two reports bring nothing and Ben has
    // the 100 from Ann's. In the second pass it is dead, and both reports together bring 100 more:
    // 200, not 1000200.
    for (const bool isDead : {false, true}) {
        fallen.IsDead = isDead;
        fallen.diedAt = ann.Ask([] { return Game::Current()->clock.Now(); });
        cid.game.Do([&] {
            tellOfDeath(1000000);
            tellOfDeath(100);
        });
        story.peers.Run(2);
        EXPECT_EQ(ben.Ask([] { return MyCounter(PlayerKeys::Score); }), isDead ? 200 : 100);
    }
    // Nor does a guest by its own.
    story.peers.Run(1);
    // A new time of death makes it a new death, so the credit given for the last one cannot be the
    // reason why this one is refused.
    fallen.diedAt = ann.Ask([] { return Game::Current()->clock.Now(); });
    cid.game.Do([] {
        const int self = ZelvorCharacter::Local()->id;
        // Goes straight to the master instead of through AddPlayerAvatarKill, so that the refusal
        // has to come from the master.
        TheHub().object.Get<NetworkView>()->Call(To::Master, "CreditAvatarKill", {self, 100});
    });
    story.peers.Run(2);
    EXPECT_EQ(cid.Ask([] { return MyCounter(PlayerKeys::Score); }), 0);
    // Undoes the pretended death in Ann's copy, as the mode is set back further down, so that the
    // rest is played as an ordinary Defense match.
    fallen.IsDead = false;
    ann.game.Do([] {
        ZelvorCharacter& self = *ZelvorCharacter::Local();
        self.KilledById = self.id;
        TheHub().AddPlayerAvatarKill(self);
        EXPECT_EQ(MyCounter(PlayerKeys::Score), 0) << "by falling out of the level";
        AppSettings::instance->gameType = GameType::Defense;
    });

    ann.game.Do([] { TheHub().PauseGameBase(); });
    ASSERT_TRUE(cid.Sees(isPaused, 2));
    // The master leaves before it hears that the way out has been found, twice over.
    const Vector3 exit = cid.Ask(Senses::Feet);
    // The volume is put up in Ben's game alone, at Cid's feet. Ben's game thus notices the way out
    // by itself while Cid's reports it too.
    ben.game.Do(
        [&] { Create(*Template("End volume"), {.position = exit})->transform.SetLocalScale({1, 5, 1}); });
    const Ends bensEnds(ben), cidsEnds(cid);
    cid.game.Do([] {
        TheHub().SetGameEnded(true);
        TheHub().SetGameEnded(true);
        // A guest's call does not end the match on the spot: it still runs for Cid until a master
        // has confirmed it.
        EXPECT_TRUE(GameControllerBase::IsRunning());
    });
    story.peers.Remove(ann.game);
    ASSERT_TRUE(cid.Sees([&] { return cidsEnds.count > 0; }, 3));
    // Once the match is over, a late defeat and a new start from Ben must change neither the
    // result nor the number of ends.
    ben.game.Do([] {
        TheHub().SetGameEnded(false);
        TheHub().StartGameBase();
    });
    story.peers.Run(0.5f);
    EXPECT_EQ(bensEnds.count, 1);
    EXPECT_EQ(cidsEnds.count, 1);
    // Compared for equality, without tolerance: the end fixes one duration for both.
    EXPECT_EQ(ben.Ask([] { return TheHub().gameDuration; }), cid.Ask([] { return TheHub().gameDuration; }));
    for (Story::Player* player : {&ben, &cid})
        player->game.Do([&] {
            EXPECT_FALSE(isPaused());
            EXPECT_TRUE(TheHub().LastGameWon);
            EXPECT_EQ(AppSettings::instance->gameState, GameState::GameEnded);
        });
}

// Ann chooses in the menu, and Ben, who has touched nothing, must get the same difficulty and
// waves.
TEST(Match, ADifficultyChosenBeforeTheStartIsPlayedByAll) {
    Story story;
    Story::Player& ann = story.Host("Ann");
    Story::Player& ben = story.Join("Ben", "Ann");
    ben.game.Do([] { TheHub().purse.minerals -= 50; });
    ASSERT_TRUE(ann.Plays(R"(
        tap Escape
        press Match/Difficulty left
        until shown Easy
        wait 0.3)"));
    for (Story::Player* player : {&ann, &ben})
        player->game.Do([&] {
            EXPECT_EQ(AppSettings::instance->difficulty, AppSettings::Difficulty::Easy);
            // Ben had spent 50 of his 500 before the choice. It must not fill his purse again, so
            // he keeps 450.
            EXPECT_EQ(TheHub().purse.minerals, player == &ann ? 500 : 450);
            const std::string easy = Game::Current()->content.ReadText(TheDirector().waveConfigJsonEasy);
            // Both lists are written out by the same function with the same second field, so a
            // difference can only come from the waves.
            EXPECT_EQ(WaveManagerConfig::ToJSON({TheDirector().waves, ""}),
                      WaveManagerConfig::ToJSON({WaveManagerConfig::LoadFromJSON(easy)->waves, ""}));
        });
}

// Ben builds, tries to hand the gate to the aliens and leaves. Cid comes after that, so he knows
// the turret and the armed droid only from what the room has kept.
TEST(Match, WhatAGuestHasBuiltOutlastsItButTheGateIsNotItsToGiveAway) {
    Story story;
    Story::Player& ann = story.Host("Ann");
    Story::Player& ben = story.Join("Ben", "Ann");
    ben.game.Do([] {
        TheHub().purse.minerals = 1000;
        TheHub().SetStructureParameters(ZelvorActor::AlienTeam, TheHub().warpGates.front()->id);
    });
    ASSERT_TRUE(BuildsTurretAndDroid(ben));
    const auto droid = [] { return FindFirst<UnitsWeaponController>(); };
    ben.game.Do([&] { droid()->MountWeapon(UnitsWeaponController::WeaponType::AK5); });
    // Gives the mounted weapon time to reach the others before its owner is gone.
    story.peers.Run(0.3f);
    story.peers.Remove(ben.game);

    Story::Player& cid = story.Join("Cid", "Ann");
    for (Story::Player* player : {&ann, &cid})
        player->game.Do([&] {
            EXPECT_EQ(TheHub().warpGates.front()->teamId, 0);
            EXPECT_TRUE(FindByName("Turret(Clone)")->Get<ZelvorStructure>()->structureActive);
            EXPECT_TRUE(droid()->equippedWeapon);
        });

    // No gun of a droid that is gone floats where it was built.
    ann.game.Do([&] { network->Destroy(droid()->object); });
    EXPECT_TRUE(story.Join("Dan", "Ann").Plays("expect count AK5_HandGun_weapon2 is 0"));
}

// First the gate falls, which must end the match once; then the player goes to the lobby with an
// enemy still alive, which must not count as an end.
TEST(Match, TheFallOfTheGateLosesOnceAndLeavingWinsNothing) {
    for (const bool leaves : {false, true}) {
        Story story;
        Story::Player& ann = InDesert(story);
        const Ends ends(ann);
        ann.game.Do([] {
            TheDirector().waves = {WaveOfRunners(1, 0)};
            TheDirector().gameStartCoolDown = 0;
            TheHub().StartGameBase();
        });
        ASSERT_TRUE(ann.Sees([] { return !TheDirector().aliveEnemies.empty(); }));
        ann.game.Do([&] {
            if (leaves)
                return void(network->LoadScene("Lobby"));
            const Ref<ZelvorActor> gate = TheDirector().target->Get<ZelvorActor>();
            gate->TakeDamage(1000000, {}, 0, TheDirector().aliveEnemies[0]->object, {});
            // The deadly damage comes first, then the event is raised again by hand. `ends` must
            // still count 1.
            gate->DeathEvent.Raise();
            EXPECT_FALSE(TheHub().LastGameWon);
        });
        story.peers.Run(0.3f);
        EXPECT_EQ(ends.count, leaves ? 0 : 1);
    }
}

// The level is loaded directly, without a menu. Its gate must still be found by its id once the
// game is in a room.
TEST(Match, ActorsOfALevelThatWasThereBeforeItsRoomAreKnownInIt) {
    WholeGame game;
    game.Do([] { Game::Current()->scenes.Load("Desert"); });
    game.Run(1);
    game.Do([] {
        EXPECT_TRUE(network->Client().IsInRoom());
        const Ref<ZelvorStructure> gate = FindFirst<ZelvorStructure>();
        EXPECT_EQ(ZelvorActor::Find(gate->id), gate) << gate->object.Path();
    });
}

TEST(Match, WithoutStartingPlacesTheFallenComeBackWhereTheyFell) {
    Story story;
    InDesert(story).game.Do([] {
        TheHub().playerSpawnLocationsA.clear();
        const Ref<SceneObject> me = ZelvorCharacter::Local()->object;
        // With no places left the object passed in is handed back, so who asks still gets
        // somewhere to stand.
        EXPECT_EQ(TheHub().GetPlayerSpawnTransform(0, me), me);
        EXPECT_FALSE(TheHub().SearchNearestSpawnpoint(0, {}));
    });
}

TEST(Match, TheFallenComeBackAwayFromTheSwarm) {
    Story story;
    InDesert(story).game.Do([] {
        std::vector<Ref<SceneObject>>& places = TheHub().playerSpawnLocationsA;
        const auto comesBackAt = [&](const Ref<SceneObject>& place) {
            // A place picked at random could be the right one once by luck, hardly twenty times in
            // a row.
            for (int i = 0; i < 20; ++i)
                EXPECT_EQ(TheHub().GetPlayerSpawnTransform(0, ZelvorCharacter::Local()->object), place);
        };
        // Starts at 1: an Arack stands at each place but the first, which therefore has to be
        // chosen. The refuge added later, 18 units away from that one, must then be preferred to
        // it.
        for (std::size_t i = 1; i < places.size(); ++i)
            Create(*Template("Arack"), {.position = places[i]->transform.Position()});
        comesBackAt(places[0]);
        places.push_back(
            CreateEmpty("Refuge", {.position = places[0]->transform.Position() + Vector3{0, 0, 18}}));
        comesBackAt(places.back());
    });
}

TEST(Match, ACompanionThatFallsBringsNoSupplyBack) {
    Story story;
    Story::Player& ann =
        InDesert(story, [](AppSettings& settings) { settings.CompanionUnits = {"CombatDroid"}; });
    ASSERT_TRUE(ann.Plays("until count CombatDroid is 1"));
    ann.game.Do([] {
        // Set after the companion has arrived, so a refund on its death would show as a number
        // other than 3.
        ZelvorPlayerController::instance->currentSupply = 3;
        FindByName("CombatDroid(Clone)")
            ->Get<ZelvorActor>()
            ->TakeDamage(1000000, DamageType::KillVolume, 0, {}, {});
    });
    ASSERT_TRUE(ann.Plays("until count CombatDroid is 0"));
    EXPECT_EQ(ann.Ask([] { return ZelvorPlayerController::instance->currentSupply; }), 3);
}

TEST(Match, TheLeadingSideWinsWhenTimeIsUp) {
    struct Case {
        GameType mode;
        int myKills, myScore, botKills, botScore;
        bool iLead;
    };
    using enum GameType;
    // In a team match kills decide: 3 against 2 leads in spite of 100 points against 900. With 2
    // kills each my side does not lead, with more points or with fewer. In a deathmatch points
    // decide: 600 beats 500 although the kills are 1 to 5.
    const Case cases[] = {{TeamDeathMatch, 3, 100, 2, 900, true},
                          {TeamDeathMatch, 2, 500, 2, 100, false},
                          {TeamDeathMatch, 2, 100, 2, 500, false},
                          {DeathMatch, 1, 600, 5, 500, true},
                          {DeathMatch, 5, 400, 1, 500, false}};
    Story story;
    InDesert(story).game.Do([&] {
        for (const Case& it : cases) {
            AppSettings::instance->gameType = it.mode;
            network->Client().SetMyProperties(
                {PlayerKeys::Kills.Is(it.myKills), PlayerKeys::Score.Is(it.myScore)});
            network->Client().SetRoomProperties(
                {RoomKeys::BotCount.Is(1), BotKeys::Team.Is(1, it.mode == DeathMatch ? 9 : 1),
                 BotKeys::Kills.Is(1, it.botKills), BotKeys::Score.Is(1, it.botScore)});
            EXPECT_EQ(TheHub().LeadingTeam() == TheHub().MyTeam(), it.iLead) << "case " << &it - cases;
        }
        // The last case still holds, a deathmatch in which the bot of side 9 leads by 500 to 400.
        // The end is announced as won, yet the winner is taken from the scores.
        TheHub().StartGameBase();
        TheHub().SetGameEnded(true);
        EXPECT_EQ(TheHub().WinnerTeam, 9);
        EXPECT_FALSE(TheHub().LastGameWon);
    });
}

}  // namespace
