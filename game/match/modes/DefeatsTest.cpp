/*
 * Plays matches that are lost in different ways, and checks the reason given at the end or the
 * advice that follows. Each test builds a `Story`, puts one or two players into a level, and
 * arranges the defeat from inside a player's game with `Do`, `Ask` and `Sees`, while `Plays` runs
 * scripts of input and expectations. Steps on which the rest depends are mostly asserted, so a
 * match that never started isn't mistaken for a wrong ending.
 */
#include "game/actors/StartCountdown.h"
#include "game/actors/ZelvorStructure.h"
#include "game/actors/turrets/VRTurretController.h"
#include "game/match/modes/TestModes.h"
#include "game/match/modes/objects/BaseActivator.h"
#include "game/match/results/DefeatAdvice.h"
#include "game/menu/multiplayer/RulesPicker.h"
#include "game/units/aliens/EnemyVolumeSpawner.h"
#include "game/world/generator/DungeonGenerator.h"
#include "game/world/generator/DungeonRoom.h"

namespace {

/// Nobody defends, and the first wave's runners come for that, and bite very hard.
void LetRunnersAt(Ref<SceneObject> prey) {
    // The turrets go first, as they would shoot the runners before these reach their prey.
    for (const Ref<VRTurretController>& guard : FindAll<VRTurretController>())
        network->Destroy(guard->object);
    Wave wave = WaveOfRunners(3, 0.1f);
    wave.damageBonus = 400;
    // The stages and the director get the same single wave, so no other enemies come from either
    // list. An empty `prey` leaves the attack groups without a preferred target.
    for (const Ref<StageConfig>& stage : MatchMode::played->stages) {
        stage->waves = {wave};
        stage->attackGroups = {{.spawnPoint = {PlaceBefore(*stage->mainBase)}, .preferredTarget = prey}};
    }
    TheDirector().waves = {wave};
}

TEST(Defeat, ByTheGateTheCollectorOrTheLastBase) {
    struct Case {
        const char* level;
        GameType mode;
        const char* reason;
    };
    for (const Case& it : {Case{"SnowRescue", GameType::Protect, "Your base has been destroyed"},
                           Case{"SnowProtect", GameType::Protect, "Your collector has been destroyed"},
                           Case{"SnowHill", GameType::Domination, "Your last base has fallen"}}) {
        SCOPED_TRACE(it.level);
        Story story;
        Story::Player& ann = AloneIn(story, it.level, it.mode);
        // Has to happen before Start is pressed, so that the match begins with these waves.
        ann.game.Do([] {
            LetRunnersAt(TheDirector().target);
            // The escort is slowed down only where the mode has one; the check lets all three
            // levels share this step.
            if (const auto escort = GameControllerProtect::Escort())
                escort->actorToProtect->Get<TalvecAISystem>()->WalkSpeed = 1;
        });
        ASSERT_TRUE(ann.Plays("press Start \n patience 40"));
        // What one should do is no longer to capture others.
        if (it.mode == GameType::Domination)
            ASSERT_TRUE(ann.Plays("until shown \"Defend the base\""));
        EXPECT_TRUE(EndsWith(ann, false, it.reason));
        // `reason` is a `const char*`, so one side is made a string to compare the words and not
        // the addresses.
        if (it.reason == std::string("Your collector has been destroyed"))
            EXPECT_TRUE(ann.Plays("expect shown \"Stay beside the collector\""));
    }
}

TEST(Defeat, IsFollowedByAdviceThatFitsWhatTheModeAsks) {
    // Ends the match as lost at once, for the modes where the manner of the defeat doesn't matter
    // to the advice.
    const auto fall = [] { TheHub().SetGameEnded(false); };
    const auto loseCollector = [] {
        ZelvorActor& collector = *ZelvorActor::Of(TheMode<GameControllerProtect>().actorToProtect);
        // Exactly the health that is left, so one blow is enough whatever the collector's
        // strength.
        collector.TakeDamage(collector.CurrentHealth, {}, 0, CreateEmpty("Attacker"), {});
    };
    struct Case {
        const char* level;
        GameType mode;
        void (*lose)();
        const char* advice;
    };
    for (const Case& it :
         {Case{"Derelict", GameType::Roguelite, fall, "Spend it on turrets and troops"},
          Case{"ZephyrTemple", GameType::Survival, fall, "Don’t stop on the way to a beacon"},
          // It stands at the base, from which the players have to go away.
          Case{"DesertProtect", GameType::Protect, loseCollector, "You built no turrets"}}) {
        SCOPED_TRACE(it.level);
        Story story;
        Story::Player& ann = AloneIn(story, it.level, it.mode);
        ann.game.Do([] { TheHub().StartGameBase(); });
        ASSERT_TRUE(ann.Plays("until state is GameInProgress \n wait 1"));
        ann.game.Do(it.lose);
        EXPECT_TRUE(ann.Plays("patience 30 \n until shown \"" + std::string(it.advice) + "\""));
    }
}

TEST(Defeat, InTheWreckIsPutDownToWhatWasMissingInTheLastRoom) {
    Story story;
    Story::Player& ann = AloneIn(story, "Derelict", GameType::Roguelite);
    ann.game.Do([] { TheHub().StartGameBase(); });
    ASSERT_TRUE(ann.Plays("until state is GameInProgress \n wait 1"));
    // Every ambush is cut down to one wave of a single runner, so that rooms can be cleared
    // quickly.
    ann.game.Do([] {
        for (const Ref<EnemyVolumeSpawner>& ambush : FindFirst<DungeonGenerator>()->ambushes)
            ambush->waves = {WaveOfRunners(1, 0.1f)};
    });
    // The purse is emptied each time, so that unspent minerals can't decide the advice.
    const auto expectAdvice = [&](const char* words) {
        ann.game.Do([&] {
            TheHub().purse.minerals = 0;
            EXPECT_THAT(DefeatAdvice(""), testing::HasSubstr(words));
        });
    };
    const auto enter = [&](std::size_t room) {
        ann.game.Do([&] {
            const SceneObject& lair = *FindFirst<DungeonGenerator>()->Rooms().at(room)->spawnPoints.front();
            ZelvorPlayerController::instance->MovePlayerToPosition(lair.transform.Position().Flat());
        });
    };
    // The comma slays first and then looks at the counter, so enemies that appear between two
    // looks are caught by the next one.
    const auto hasCleared = [] { return SlayAllEnemies(), TheDirector().pendingToKill == 0; };
    expectAdvice("Each room closes behind you");

    enter(1);
    ASSERT_TRUE(ann.Sees([] { return FindFirst<DungeonGenerator>()->ambushes[1]->spawning; }));
    EXPECT_TRUE(ann.Ask([] { return TheDirector().leavesRewards; }));
    ASSERT_TRUE(ann.Sees(hasCleared));
    // The same room fills again after it was cleared. From then on `leavesRewards` is off, and the
    // advice changes to moving on.
    ASSERT_TRUE(ann.Sees([] { return FindFirst<DungeonGenerator>()->ambushes[1]->HasComeAgain(); }, 40));
    EXPECT_FALSE(ann.Ask([] { return TheDirector().leavesRewards; })) << "staying doesn't pay";
    expectAdvice("Move on once a room is empty");
    ASSERT_TRUE(ann.Sees(hasCleared));

    // A new room has to turn the rewards on again, although the last one left them off.
    enter(9);
    ASSERT_TRUE(ann.Sees([] { return FindFirst<DungeonGenerator>()->ambushes[9]->spawning; }));
    EXPECT_TRUE(ann.Ask([] { return TheDirector().leavesRewards; }));
    expectAdvice("You left a supply crate closed");
}

TEST(Defeat, ByThePayloadsClock) {
    Story story;
    Story::Player& ann = AloneIn(story, "DesertProtectVuxo", GameType::Protect, [](AppSettings&) {
        TheHub().object.Get<GameControllerProtect>()->payloadBombTimer = 3;
    });
    // Without waves, only the payload's clock can end this match.
    ann.game.Do(HoldBackWaves);
    // Waiting 3.5 seconds outlasts the clock of 3, so a match that is still waiting shows that the
    // clock doesn't run before the start.
    ASSERT_TRUE(ann.Plays(R"(
        walk Payload 1.2
        look Payload
        wait 3.5
        tap G
        expect state is WaitingToStart)"));
    ann.game.Do([] { TheHub().StartGameBase(); });
    EXPECT_TRUE(EndsWith(ann, false, "Your payload exploded"));
    ann.game.Do([] {
        // The duration is that of the clock alone: the seconds spent waiting beforehand don't
        // count.
        EXPECT_NEAR(TheHub().gameDuration, 3, 0.2f);
        EXPECT_TRUE(ZelvorPlayerController::instance->teleportEnabled);
    });
}

TEST(Defeat, ByTheOneLifeOfSurvival) {
    Story story;
    Story::Player& ann = HostIn(story, "WorldBuilder", GameType::Survival, SampleMap(11));
    // No prey is named, and the player does nothing after Start, so the runners bring the health
    // down to zero.
    ann.game.Do([] { LetRunnersAt({}); });
    ASSERT_TRUE(ann.Plays("press Start \n until health <= 0"));
    EXPECT_TRUE(EndsWith(ann, false, "The whole team has fallen"));
}

TEST(Defeat, IsNothingToFearInTheLobbyOfAMatchWithOneLife) {
    Story story;
    Story::Player& ann = story.Add("Ann");
    ASSERT_TRUE(ann.Plays("press \"Custom game\" \n press Head/Access right"));
    ann.game.Do([] { FindFirst<RulesPicker>()->Choose(GameType::Survival); });
    ASSERT_TRUE(ann.Plays("press Right/Play \n until scene is Lobby \n until health > 0 \n wait 1"));
    // Makes sure the rule with one life has reached the lobby; otherwise the return below would
    // prove nothing.
    ASSERT_EQ(ann.Ask([] { return AppSettings::instance->gameType; }), GameType::Survival);
    ann.game.Do([] { ZelvorCharacter::Local()->ActorDeath(); });
    EXPECT_TRUE(ann.Sees([] { return !ZelvorCharacter::Local()->IsDead; }, 15));
}

TEST(Defeat, ByTheLastLifeOfAllAndNotWhileSomebodyWillReturn) {
    Story story;
    Story::Player& ann = HostIn(story, "Desert", GameType::Defense);
    Story::Player& ben = JoinIn(story, "Ben", "Desert");
    // Both peers get the same limit, before the match starts.
    for (Story::Player* player : {&ann, &ben})
        player->game.Do([] {
            TheHub().hasRespawnLimit = true;
            TheHub().respawnLimit = 2;
            HoldBackWaves();
        });
    const auto fall = [](Story::Player& player) {
        player.game.Do([] {
            ZelvorCharacter& self = *ZelvorCharacter::Local();
            self.TakeDamage(1000, DamageType::KillVolume, 0, self.object, self.object);
        });
    };
    ASSERT_TRUE(ann.Plays("press Start \n wait 1"));
    // With a limit of 2, Ben's first fall still lets him return, and his second, below, is his
    // last. Ann has fallen once by then, so the match must go on while both lie on the ground. Her
    // own second fall leaves nobody to return, and ends it.
    fall(ben);
    ASSERT_TRUE(ben.Plays("until health <= 0 \n until health > 0"));
    fall(ann);
    fall(ben);
    ASSERT_TRUE(ann.Plays("wait 1.5 \n expect state is GameInProgress \n until health > 0"));
    fall(ann);
    EXPECT_TRUE(EndsWith(ann, false, "The whole team has fallen"));
}

TEST(Defeat, ByTheClockOfSupremacyWithEqualTens) {
    Story story;
    Story::Player& ann = AloneIn(story, "Icefield", GameType::Supremacy, [](AppSettings& settings) {
        settings.durationType = DurationType::FixedTime;
        settings.GameDuration = 0.06f;
    });
    ASSERT_TRUE(ann.Plays("press Start \n until state is GameInProgress"));
    // The gates are taken only once the countdown to the start is over.
    ASSERT_TRUE(ann.Sees([] { return !AreCountedDownToStart(); }));
    ann.game.Do([] {
        const auto botTakes = [](int gate, int team) {
            MatchMode::played->stages[gate]->mainBase->GetBelow<BaseActivator>()->BotActivate(team);
        };
        // All for the rivals, and two taken back: their countdown has to stop.
        for (const int gate : {0, 1, 2, 3, 4})
            botTakes(gate, 1);
        // Five captures for team 1 make the set complete, which starts the countdown that the next
        // captures have to stop.
        EXPECT_TRUE(TheMode<BasesMode>().allBasesOn());
        // Gate 1 is named twice: the second request comes from its owner's side and must change
        // nothing.
        for (const int gate : {0, 1, 1})
            botTakes(gate, 0);
        // Team 7 is no side of this mode, so gate 2 stays with team 1, and the counts are 2 and 3.
        botTakes(2, 7);
        EXPECT_EQ(TheMode<BasesMode>().CountOf(0), 2);
        EXPECT_EQ(TheMode<BasesMode>().CountOf(1), 3);
    });
    EXPECT_TRUE(EndsWith(ann, false, "Time is up"));
    ann.game.Do([] {
        // In the ratio of the gates held, 2 to 3, three times over. Both scores lie below ten, so
        // their tens are equal although 9 is more than 6.
        EXPECT_EQ(TheMode<GameControllerSupremacy>().timeScoreTeam1, 6);
        EXPECT_EQ(TheMode<GameControllerSupremacy>().timeScoreTeam2, 9);
    });
}

}  // namespace
