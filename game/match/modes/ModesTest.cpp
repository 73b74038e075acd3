/*
 * Plays whole matches with scripted players and checks what the modes make of them: where the
 * sides begin, what a stage or a captured gate changes, which errand is shown, and what a lost
 * match keeps. A `Story` holds the peers, and helpers such as `InDesert` and `AloneIn` bring a
 * player into a level, with a callback that may change settings before play. From then on `Do` and
 * `Ask` run code within that player's game, `Plays` carries out written steps, and `Sees` looks
 * again and again until something is true or its time is up. Hub, director and mode are reached
 * through globals, so they are read inside such calls. Time passes only between them, which is why
 * a change and its effect mostly stand in separate calls.
 */
#include "engine/content/Templates.h"
#include "engine/effects/WorldLine.h"
#include "engine/network/Network.h"
#include "engine/objects/Create.h"
#include "engine/objects/Find.h"
#include "engine/paths/Paths.h"
#include "game/actors/AskMatch.h"
#include "game/actors/StartCountdown.h"
#include "game/actors/ZelvorStructure.h"
#include "game/actors/hive/AlienSpawner.h"
#include "game/actors/minerals/CollectorAI.h"
#include "game/actors/minerals/MinerWayPoints.h"
#include "game/actors/minerals/MineralSource.h"
#include "game/actors/rewards/DropshipCaller.h"
#include "game/actors/rewards/DropshipParachute.h"
#include "game/actors/structures/WarpExtractorController.h"
#include "game/actors/turrets/VRTurretController.h"
#include "game/bots/BotController.h"
#include "game/command_ui/hud/MatchNews.h"
#include "game/command_ui/map/Blips.h"
#include "game/command_ui/map/RadarController.h"
#include "game/command_ui/menu/ContextualUIController.h"
#include "game/command_ui/placement/SpawnBlockedController.h"
#include "game/foundation/travel/CoreSceneLoader.h"
#include "game/foundation/utilities/FindIn.h"
#include "game/match/Comentator.h"
#include "game/match/modes/GameControllerCTF.h"
#include "game/match/modes/GameControllerConquer.h"
#include "game/match/modes/GameControllerProtect.h"
#include "game/match/modes/SpawnerController.h"
#include "game/match/modes/StageConfig.h"
#include "game/match/modes/StartingPlaces.h"
#include "game/match/modes/TestModes.h"
#include "game/match/modes/objects/DrawnWay.h"
#include "game/match/modes/objects/GateBeam.h"
#include "game/match/modes/objects/NestSign.h"
#include "game/multiplayer/replication/Properties.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/vehicles/ZelvorVehicle.h"

namespace {

// Distance over the ground from this player to the object at that path; flattening both takes out
// a difference in height. Neither the player nor the object is checked for, so both have to exist
// when this is asked.
float MetresFrom(const char* path) {
    return (ZelvorPlayerController::instance->transform.Position() - FindByPath(path)->transform.Position())
        .Flat()
        .Length();
}

/// In its words; none while this player has nothing to do elsewhere.
std::string PresentErrand() {
    // `played` is read without a check, so this may be asked only while a mode is played. A test
    // that reloads the level looks at `Played<T>()` first instead.
    const auto errand = MatchMode::played->Elsewhere();
    return errand ? errand->words : "";
}

/// In the desert before a fight for gates, with three bots that have found their places.
Story::Player& BesideBotsForGates(Story& story) {
    // The player belongs to the story, so the reference that is returned holds no longer than the
    // story does.
    Story::Player& player =
        InDesert(story, [](AppSettings& settings) { settings.SetGameConfig("CaptureTheFlag"); });
    // The count says only that three bots have joined. The 1.1 seconds after it give them time to
    // be put where they belong, which tests that measure places rely on.
    EXPECT_TRUE(player.Sees([] { return TheHub().BotCount() == 3; }));
    story.peers.Run(1.1f);
    return player;
}

// Ann is put on side 1, so the zones closed to her have to be those of side 0, and the fall of the
// main objective has to make side 1 the winner.
TEST(Modes, SidesStartApartAndTheFallOfABaseWinsForTheOther) {
    Story story;
    Story::Player& ann = BesideBotsForGates(story);
    ann.game.Do([] {
        EXPECT_EQ(TheHub().BotCount(), 3);
        // The order matters: the side is written to the player's properties, the hub then reads
        // the sides again, and only then does the match start and choose places by them. No frame
        // passes before the distance to B1 is measured, so she has to be there as soon as the
        // start returns.
        PlayerKeys::Team.Write(network->Room().Me(), 1);
        TheHub().RefreshPlayersTeamsBase();
        TheHub().StartGameBase();
        EXPECT_LT(MetresFrom("/Starts/B1"), 0.5f);
        // There is one zone for each starting place of side 0, and each lies below z = 20, so side
        // 1 has none around its own places.
        const auto forbidden = FindAll<SpawnBlockedController>();
        EXPECT_EQ(forbidden.size(), TheHub().SpawnPointsOf(0).size());
        for (const Ref<SpawnBlockedController>& zone : forbidden) {
            const Vector3 middle = zone->transform.Position();
            EXPECT_LT(middle.z, 20);
            // 4.5 metres aside and 0.6 of that up or down is 2.7 metres of height. A zone thus has
            // to close sloping ground as well, and not just the level of its middle.
            for (const float slope : {-0.6f, 0.6f})
                EXPECT_TRUE(SpawnBlockedController::At(middle + Vector3{4.5f, 4.5f * slope, 0})) << slope;
        }
        // An index outside the list is drawn to its nearer end: 99 gives the last place of the
        // side and -1 the first.
        EXPECT_EQ(StartingPlace(1, 99), TheHub().SpawnPointsOf(1).back());
        EXPECT_EQ(StartingPlace(1, -1), TheHub().SpawnPointsOf(1).front());
        EXPECT_EQ(TheHub().GetRespawnLimit(false), 30);
    });
    ASSERT_TRUE(ann.Plays("tap E \n wait 0.3"));
    ann.game.Do([] {
        // 1234 has four digits on purpose, because the panel is expected to write it with a
        // separator, as 1,234.
        TheHub().AddPlayerKill(network->Room().Me().number, 1234, false);
        ZelvorPlayerController::instance->contextualUIController->ShowQuickScorePanel(true);
    });
    ASSERT_TRUE(ann.Plays("wait 0.3 \n expect shown \"Your team\" \n expect shown 1,234"));
    ann.game.Do([] {
        // The line z = 20 parts the sides: who is beyond it must be of side 1, and who is of side
        // 1 must be beyond it. Comparing the two truths tests both directions at once.
        for (const Ref<ZelvorCharacter>& character : TheHub().players)
            EXPECT_EQ(character->transform.Position().z > 20, character->teamId == 1) << character->actorName;
        for (const Ref<BotController>& bot : FindAll<BotController>()) {
            const Vector3 place = bot->transform.Position();
            EXPECT_GT(Distance(place, ZelvorCharacter::Local()->transform.Position()), 1)
                << "inside the player";
        }
        EXPECT_TRUE(AreCountedDownToStart());
        Slay(*TheHub().MainObjective->Get<ZelvorActor>());
    });
    // The winner is read after half a second, as the fall of the objective may take some frames to
    // become the result of the match.
    story.peers.Run(0.5f);
    ann.game.Do([] {
        EXPECT_EQ(TheHub().WinnerTeam, 1);
        EXPECT_TRUE(TheHub().LastGameWon);
    });
}

// The match is started at three different moments after the second bot has come, so that a later
// one may arrive at various points of the start. Wherever it is put, it must be more than 12
// metres from the player's feet.
TEST(Modes, NoBotThatComesLateBeginsBesideARival) {
    constexpr float TooNear = 12;
    for (const float wait : {0.1f, 0.6f, 1.1f}) {
        Story story;
        Story::Player& ann = AloneIn(story, "Quarry", GameType::DeathMatch,
                                     [](AppSettings& settings) { settings.fillPvPWithBots = true; });
        const auto bots = [] { return FindAll<BotController>().size(); };
        ASSERT_TRUE(ann.Sees([&] { return bots() == 2; }, 9));
        ASSERT_TRUE(ann.Plays("wait " + std::to_string(wait) + " \n press Start"));
        // Eight looks, 0.3 seconds apart, cover 2.4 seconds after the start, enough for another
        // bot to come while they go on.
        for (int look = 0; look < 8; ++look) {
            story.peers.Run(0.3f);
            ann.game.Do([&] {
                for (const Ref<BotController>& bot : FindAll<BotController>()) {
                    // The bot is sent to a starting place anew before it is measured, so the
                    // distance judges the choice of the place and not where the bot has walked
                    // since. It also tries the choice many times over in one run.
                    FindFirst<GameControllerCTF>()->MoveBotToSpawnPos(*bot);
                    EXPECT_GT(Distance(bot->transform.Position(), Senses::Feet()), TooNear) << wait;
                }
            });
        }
        // Without this the test could pass having seen just the two bots from before the start.
        // More than two means that one did come late.
        EXPECT_GT(ann.Ask(bots), 2u);
    }
}

// A map built by a player has to keep rivals apart too, here by more than 20 metres between any
// two of the four characters: ann and three bots.
TEST(Modes, RivalsBeginApartAlsoOnAPlayersMap) {
    constexpr float TooNear = 20;
    Story story;
    Story::Player& ann = ReadyForWorlds(story);
    ASSERT_TRUE(
        EntersWorld(ann, "WorldBuilder", GameType::DeathMatch, "7c0e4d52-0000-4000-8000-000000000003"));
    // The bots are added one by one with two seconds between them, so that each has come in before
    // the next is asked for.
    for (int bot = 0; bot < 3; ++bot) {
        ann.game.Do([] { TheHub().AddBot(); });
        story.peers.Run(2);
    }
    ASSERT_TRUE(ann.Plays("press Start \n wait 0.3"));
    ann.game.Do([&] {
        const std::vector<Ref<ZelvorCharacter>> rivals = FindAll<ZelvorCharacter>();
        EXPECT_EQ(rivals.size(), 4u);
        // Each pair is measured in both orders, which costs nothing here; only the comparison of
        // one with itself has to be left out, since its distance is 0.
        for (const Ref<ZelvorCharacter>& one : rivals)
            for (const Ref<ZelvorCharacter>& other : rivals)
                if (one != other)
                    EXPECT_GT(Distance(one->transform.Position(), other->transform.Position()), TooNear);
    });
}

// Each row names a level, a mode and what has to stand there once the match runs. Quarry and
// Icefield both appear with two modes, so what the other mode needs must be gone: Quarry has 5
// gates and 4 turrets in Supremacy, but 2 gates and no turret in CaptureTheFlag.
TEST(Modes, TheHostMayChooseAnyOfTheFourForEachBattlefield) {
    constexpr struct {
        const char* level;
        GameType mode;
        size_t gates, turrets;
    } Choices[] = {{"Quarry", GameType::Supremacy, 5, 4},
                   {"Quarry", GameType::CaptureTheFlag, 2, 0},
                   {"Icefield", GameType::CaptureTheFlag, 2, 0},
                   {"Icefield", GameType::DeathMatch, 0, 0}};
    for (const auto& [level, mode, gates, turrets] : Choices) {
        SCOPED_TRACE(std::string(level) + ", " + std::string(NameOf(mode)));
        Story story;
        Story::Player& ann = AloneIn(story, level, mode);
        ASSERT_TRUE(ann.Plays("press Start \n wait 1"));
        ann.game.Do([&] {
            EXPECT_EQ(FindAll<WarpExtractorController>().size(), gates);
            EXPECT_EQ(FindAll<VRTurretController>().size(), turrets);
            const Comentator& announcer = *TheHub().object.Get<Comentator>();
            // With 5 gates there must be at least 5 clips for each side. More are allowed, as the
            // same announcer serves modes with fewer gates.
            EXPECT_GE(announcer.yourTeamCaptureClips.size(), gates) << "each has its voice";
            EXPECT_GE(announcer.rivalTeamCaptureClips.size(), gates);
            // A level may have no main objective. Where there is one it must be switched on,
            // except in DeathMatch, which allows it to be off.
            const Ref<SceneObject> goal = TheHub().MainObjective;
            EXPECT_TRUE(!goal || AppSettings::instance->gameType == GameType::DeathMatch || goal->IsActive());
        });
    }
}

// The clock is read at the moment the countdown has ended. Had it run during the countdown, it
// would already be short of the full length by more than the 0.2 seconds allowed here.
TEST(Modes, AMatchOfFixedLengthLastsItsMinutesFromTheEndOfTheCountdown) {
    Story story;
    Story::Player& ann = AloneIn(story, "Quarry", GameType::DeathMatch);
    ASSERT_TRUE(ann.Plays("press Start \n until shown \"Match started!\""));
    const float length = ann.Ask([] { return TheDirector().totalDurationMins * 60; });
    const auto left = [&] { return ann.Ask([] { return TheDirector().gameCountDown; }); };
    EXPECT_NEAR(left(), length, 0.2f);
    story.peers.Run(2);
    // Two seconds later both clocks must agree: the one that counts down has lost 2, and the one
    // that counts up says 00:02. The wider tolerance leaves room for the frames between the looks.
    EXPECT_NEAR(left(), length - 2, 0.3f);
    EXPECT_EQ(ann.Ask([] { return TheHub().GetGameDuration(); }), "00:02");
}

// The same shot is tried at three times: before the start is pressed, one second into the
// countdown, and just after the match has begun. Only the last may take health.
TEST(Modes, NobodyIsShotBeforeTheMatchHasBegun) {
    Story story;
    Story::Player& ann = AloneIn(story, "Quarry", GameType::DeathMatch,
                                 [](AppSettings& settings) { settings.fillPvPWithBots = true; });
    ASSERT_TRUE(ann.Sees([] { return !FindAll<BotController>().empty(); }, 9));
    // It deals 5 points for real and compares the health before and after within one call, so
    // nothing else can change it in between. The player is named as the source, and a shot that is
    // accepted leaves the bot hurt.
    const auto isHurt = [&] {
        return ann.Ask([] {
            ZelvorCharacter& bot = *FindFirst<BotController>()->myCharacter;
            const int before = bot.CurrentHealth;
            const Ref<SceneObject> self = ZelvorCharacter::Local()->object;
            bot.TakeDamage(5, DamageType::Bullet, 0, self, self);
            return bot.CurrentHealth < before;
        });
    };
    EXPECT_FALSE(isHurt());
    ASSERT_TRUE(ann.Plays("press Start \n wait 1"));
    EXPECT_FALSE(isHurt());
    ASSERT_TRUE(ann.Plays("until shown \"Match started!\" \n wait 0.2"));
    EXPECT_TRUE(isHurt());
}

// One player's last life must not end the match for the team: she gets the message while the state
// stays GameInProgress.
TEST(Modes, WhoHasNoLifeLeftIsToldThatTheTeamFightsOn) {
    Story story;
    Story::Player& ann = BesideBotsForGates(story);
    ann.game.Do([] {
        // The limit is written after the start, so that nothing the start sets can replace it.
        // With a limit of 1, the death below leaves her no further life.
        TheHub().StartGameBase();
        TheHub().respawnLimit = 1;
    });
    ASSERT_TRUE(ann.Plays("until shown \"Destroy the rival gate\""));
    ann.game.Do([] {
        ZelvorCharacter& self = *ZelvorCharacter::Local();
        self.TakeDamage(1000, DamageType::KillVolume, 0, self.object, self.object);
    });
    EXPECT_TRUE(ann.Plays("until shown \"Your team fights on\" \n expect state is GameInProgress"));
}

// Three gates are offered as targets, and the mode must keep one, make it the director's target
// and remove the others.
TEST(Modes, ConquerKeepsOneOfItsTargets) {
    Story story;
    std::vector<Ref<SceneObject>> candidates;
    Story::Player& ann = InDesert(story, [&](AppSettings& settings) {
        settings.SetGameConfig("Conquer");
        network->PlayOffline();
        // The gates are made and listed while the level is still being set up, so that the mode
        // finds all three when it chooses.
        for (const float x : {-8.0f, 8.0f, 16.0f})
            candidates.push_back(network->Create("WarpGate", {x, 0, 25}, {}, OwnedBy::Room));
        TheHub().object.Get<GameControllerConquer>()->possibleTargets = candidates;
    });
    ann.game.Do([&] {
        // The reference to a destroyed object turns false, so what is left in the list after this
        // are the gates that the mode has kept.
        std::erase_if(candidates, [](const Ref<SceneObject>& candidate) { return !candidate; });
        ASSERT_EQ(candidates.size(), 1u);
        EXPECT_EQ(TheDirector().target, candidates[0]);
        // The start is called twice on purpose: a repeated one must not add a second alert for the
        // same target.
        TheHub().StartGameBase();
        TheHub().StartGameBase();
        EXPECT_EQ(TheHub().activeAlerts.size(), 1u);
    });
}

// Five nests stand there, and the stage owns the last four. Of these, two are awake after the
// start, and the first nest is woken by hand as a leftover. Its fall must not count for the stage,
// and the end must be raised once, with the second of the stage's own.
TEST(Modes, AStageEndsOnceWithTheLastOfItsOwnNests) {
    Story story;
    std::vector<Ref<AlienSpawner>> nests;
    int ends = 0;
    Story::Player& ann = InDesert(story, [](AppSettings& settings) { settings.SetGameConfig("Protect"); });
    ann.game.Do([&] {
        TheHub().object.Get<GameControllerProtect>()->currentLevel = 1;
        for (const float x : {-24.0f, -12.0f, 0.0f, 12.0f, 24.0f})
            nests.push_back(
                network->Create("SK_ScaramarSpawner", {x, 0, 32}, {}, OwnedBy::Room)->Get<AlienSpawner>());
        // The stage's number has to equal the `currentLevel` set above, or the mode would not take
        // these nests for those of the present stage.
        SpawnerController& stage = *CreateEmpty("Stage")->Add<SpawnerController>();
        stage.stage = 1;
        stage.spawners.assign(nests.begin() + 1, nests.end());
        TheHub().StageEnded.Listen([&] { ++ends; });
        // The wait before the start is shortened before `StartGameBase`, so that the test soon
        // gets to the alert.
        TheDirector().gameStartCoolDown = 0.2f;
        TheHub().StartGameBase();
    });
    ASSERT_TRUE(ann.Sees([] { return !TheHub().activeAlerts.empty(); }));
    EXPECT_TRUE(ann.Sees([] { return FindFirst<NestSign>()->sign->IsActive(); }, 1));
    ann.game.Do([&] {
        EXPECT_EQ(TheHub().GetCurrentAlertText(), "2 nests remaining");
        // The first is left from the stage before.
        nests[0]->SetActiveSpawner();
        // Nests that are not awake drop out, and the order of the rest is kept. So the leftover is
        // slain first, while both of the stage's own still stand.
        std::erase_if(nests, [](const Ref<AlienSpawner>& nest) { return !nest->object.IsActive(); });
        ASSERT_EQ(nests.size(), 3u);
        for (const Ref<AlienSpawner>& nest : nests) {
            // Looked at before each blow: `ends` is 0 before the leftover, before the first own
            // nest and before the last one. Only after the third blow is it 1.
            EXPECT_EQ(ends, 0);
            Slay(*nest);
        }
        EXPECT_EQ(ends, 1);
        EXPECT_TRUE(TheHub().activeAlerts.empty());
    });
}

// The stage has one wave of its own and a file for Hard alone. The number of waves tells which
// source was used: more than one comes from the file, and exactly one is its own list, to which
// Insane falls back.
TEST(Modes, AStageWithoutAFileForTheDifficultyKeepsItsOwnWaves) {
    Story story;
    InDesert(story).game.Do([] {
        StageConfig& stage = *CreateEmpty("Stage")->Add<StageConfig>();
        stage.waves = {WaveOfRunners(3, 1)};
        stage.waveConfigJsonHard = TheDirector().waveConfigJsonHard;
        AppSettings::instance->difficulty = AppSettings::Difficulty::Hard;
        EXPECT_GT(stage.GetWavesByDifficulty().size(), 1u);
        AppSettings::instance->difficulty = AppSettings::Difficulty::Insane;
        EXPECT_EQ(stage.GetWavesByDifficulty().size(), 1u);
    });
}

// A crate that is called while the third stage is loaded, index 2, has to come down near one of
// that stage's own drop points.
TEST(Modes, CratesComeToWhereTheMatchIs) {
    constexpr int Stage = 2;
    constexpr float Drift = 20;
    Story story;
    Story::Player& ann = AloneIn(story, "ZephyrTemple", GameType::Survival);
    // They are dropped for who needs them, and that is she.
    PutAt(ann, ann.Ask([] { return BeforeBase(Stage); }));
    story.peers.Run(0.5f);
    ann.game.Do([] {
        TheMode<GameControllerSurvival>().NewtworkLoadStageConfigSurvival(Stage, false);
        TheHub().object.Get<DropshipCaller>()->CallDropShip();
    });
    ASSERT_TRUE(ann.Sees([] { return bool(FindFirst<DropshipParachute>()); }, 10));
    story.peers.Run(2);
    ann.game.Do([] {
        // Only the place on the ground is compared, since the crate may still hang in the air. It
        // may be up to 20 metres from the point, as it drifts.
        const Vector3 crate = FindFirst<DropshipParachute>()->transform.Position().Flat();
        EXPECT_TRUE(std::ranges::any_of(TheMode<GameControllerSurvival>().stages[Stage]->dropPoints,
                                        [&](const Ref<SceneObject>& point) {
                                            return Distance(point->transform.Position().Flat(), crate) <
                                                   Drift;
                                        }))
            << crate.x << ", " << crate.z;
    });
}

// The place to come back to must follow the gates that are held: at first the first gate, and once
// that has fallen the second, which was captured in the meantime.
TEST(Modes, WhoHasLostTheFirstGateComesBackAtAnother) {
    Story story;
    Story::Player& ann = AloneIn(story, "SnowHill", GameType::Domination);
    // It asks the hub where side 0 would come back and measures from there to the spot before that
    // gate. Nobody has to die for it, so it can be asked at each step.
    const auto metresFromGate = [&](int gate) {
        return ann.Ask([=] {
            const Ref<SceneObject> place =
                TheHub().GetPlayerSpawnTransform(0, ZelvorCharacter::Local()->object);
            return Distance(place->transform.Position(), BeforeBase(gate));
        });
    };
    ann.game.Do([] { TheHub().StartGameBase(); });
    story.peers.Run(0.5f);
    ann.game.Do([] {
        // The second gate is switched on for side 0 directly, without the fight for it. `basesOn`
        // is then 2, as the first gate counts from the beginning.
        GameControllerDomination& mode = TheMode<GameControllerDomination>();
        mode.BaseOn(*mode.stages[1]->mainBase->Get<ZelvorStructure>(), 0);
    });
    ASSERT_TRUE(ann.Sees([] { return TheMode<GameControllerDomination>().basesOn() == 2; }, 1));
    EXPECT_LT(metresFromGate(0), 15);
    ann.game.Do([] {
        // A million points are meant to bring the gate down in one blow, whatever its health is.
        // The count then drops from 2 to 1, and the second gate alone is left to come back to.
        ZelvorActor& first = *TheMode<GameControllerDomination>().stages[0]->mainBase->Get<ZelvorActor>();
        first.TakeDamage(1000000, DamageType::KillVolume, 0, first.object, {});
    });
    ASSERT_TRUE(ann.Sees([] { return TheMode<GameControllerDomination>().basesOn() == 1; }, 1));
    EXPECT_LT(metresFromGate(1), 1);
}

// The level is loaded with one difficulty and three presses move it far from there before the
// start. The stages must follow the later choice: from Easy to the right it takes 4 gates, from
// Insane to the left only 2.
TEST(Modes, TheDifficultyAtTheStartTellsHowManyGatesOneTakesAlone) {
    using enum AppSettings::Difficulty;
    for (const auto& [loaded, way, gates] : {std::tuple(Easy, "right", 4u), {Insane, "left", 2u}}) {
        SCOPED_TRACE(way);
        Story story;
        Story::Player& ann = AloneIn(story, "SnowHill", GameType::Domination,
                                     [&](AppSettings& settings) { settings.difficulty = loaded; });
        ASSERT_TRUE(ann.Plays("tap Escape \n wait 0.3"));
        for (int step = 0; step < 3; ++step)
            ASSERT_TRUE(ann.Plays(std::string("press Match/Difficulty ") + way + "\n wait 0.2"));
        ASSERT_TRUE(ann.Plays("press \"Match/Start the match\" \n wait 0.5"));
        EXPECT_EQ(ann.Ask([] { return MatchMode::played->stages.size(); }), gates);
        // One gate has no nest, so 4 gates come with 3 nests and 2 gates with 1. Those of the
        // gates that were dropped must be gone too.
        EXPECT_EQ(ann.Ask([] { return FindAll<AlienSpawner>().size(); }), gates - 1);
    }
}

// Base D is the stage with index 3, counted from A as 0. It is the nearest here, so the errand
// names it, and it is the one that is captured and then attacked below.
TEST(Modes, EachBaseIsOnTheRadarAndTheNearestTellsHowToTakeIt) {
    Story story;
    Story::Player& ann = AloneIn(story, "Icefield", GameType::Supremacy);
    ASSERT_TRUE(ann.Plays("press Start \n until shown \"Press the button to capture base D\""))
        << "It is behind her";
    // The letters are joined in the order in which the radar holds its blips, so comparing with
    // ABCDE checks their number and their order together.
    const auto letters = [] {
        std::string seen;
        for (const Blips::Blip& blip : FindFirst<RadarController>()->blipsRoot->Shown())
            seen += blip.letter;
        return seen;
    };
    EXPECT_TRUE(ann.Sees([&] { return letters() == "ABCDE"; }, 1)) << ann.Ask(letters);
    // `CaptureOf` gives the steps as text, made within her game, and `Plays` then carries them
    // out.
    ASSERT_TRUE(ann.Plays(ann.Ask([] { return CaptureOf(3); })));
    EXPECT_TRUE(ann.Sees([] { return !MatchMode::played->Elsewhere(); }, 1));
    EXPECT_TRUE(ann.Ask([] { return Senses::Reads("+250 minerals after the match"); }));
    // The prize is 250. Paid twice it would make at least 500, so anything below that leaves room
    // for what she has gathered otherwise, but not for a second payment.
    EXPECT_LT(ann.Ask([] { return TheHub().Stats.GatheredResources; }), 2 * 250) << "It is paid once.";

    ann.game.Do([] {
        // One point of damage is enough to make the gate count as attacked without bringing it
        // near its fall.
        ZelvorActor& gate = *ZelvorActor::Of(MatchMode::played->stages[3]->mainBase);
        gate.TakeDamage(1, {}, 0, CreateEmpty("Attacker"), {});
    });
    EXPECT_TRUE(ann.Sees(
        [] {
            const std::vector<Blips::Blip>& blips = FindFirst<RadarController>()->blipsRoot->Shown();
            // The blip is used without a check that it was found, which holds because all five
            // letters were seen before. Besides its colour, no other blip may stand at the same
            // place, or the alarm would cover the letter.
            const auto base = std::ranges::find(blips, "D", &Blips::Blip::letter);
            return base->colour == "warning" &&
                   std::ranges::count(blips, base->place, &Blips::Blip::place) == 1;
        },
        1))
        << "Its letter has to be read now";
}

// The beam is at its full width before the start and while a gate is still to be taken, at 0 once
// the second is on as well, and at full width again when that one has fallen.
TEST(Modes, TheBeamThatGatesFeedGoesOutWhileAllAreCaptured) {
    Story story;
    Story::Player& ann = AloneIn(story, "ZephyrShield", GameType::Domination);
    const auto width = [] {
        return FindFirst<GateBeam>()->object.FindChild("Core")->Get<WorldLine>()->endWidth;
    };
    const float full = ann.Ask(width);
    ann.game.Do([] { TheHub().StartGameBase(); });
    story.peers.Run(1);
    EXPECT_EQ(ann.Ask(width), full);
    ann.game.Do([] {
        GameControllerDomination& mode = TheMode<GameControllerDomination>();
        mode.BaseOn(*mode.stages[1]->mainBase->Get<ZelvorStructure>(), 0);
    });
    // Both ends are compared exactly, so the width has to reach 0 and later the very value it had
    // at first. Six seconds leave time for it to get there.
    ASSERT_TRUE(ann.Sees([&] { return width() == 0; }, 6));
    ann.game.Do([] {
        ZelvorActor& gate = *MatchMode::played->stages[1]->mainBase->Get<ZelvorActor>();
        gate.TakeDamage(1000000, DamageType::KillVolume, 0, gate.object, {});
    });
    EXPECT_TRUE(ann.Sees([&] { return width() == full; }, 6));
}

// One story goes through all five maps in turn, so each must also work after the one before it has
// been left. The steps of a row show that the mode found stages in the map: a task that can be
// fulfilled, or objects that have been put there.
TEST(Modes, MapsGiveThemTheirStages) {
    struct Case {
        int map;
        GameType mode;
        const char* steps;
    };
    using enum GameType;
    const Case cases[] = {
        {2, Protect, "fight until shown \"Go to next point\""},
        {3, Protect, "expect shown \"Escort the collector\" \n fight until shown Recharging"},
        {4, Protect, "expect shown \"Take the payload\" \n expect count PayloadBaseObject is 1"},
        {5, Domination, "fight until shown Capture \n expect count SK_ScaramarSpawner >= 1"},
        {10, Supremacy, "expect shown Capture \n expect count DominationPush >= 1"}};
    Story story;
    Story::Player& ann = ReadyForWorlds(story);
    for (const Case& it : cases) {
        SCOPED_TRACE(it.map);
        ASSERT_TRUE(EntersWorld(ann, "WorldBuilder", it.mode, SampleMap(it.map)));
        SettleIn(story, ann, "WorldBuilder");
        EXPECT_TRUE(ann.Plays(std::string("press Start \n wait 0.2 \n patience 40 \n") + it.steps));
        // Ways must not lead to within 2 metres of the second stage's gate. In a mode that is no
        // `BasesMode`, `Played` gives null and the answer is false, so the check then says nothing
        // about the map.
        EXPECT_FALSE(ann.Ask([] {
            const Ref<BasesMode> mode = MatchMode::Played<BasesMode>();
            return mode && Paths::instance->NearestPoint(mode->stages[1]->mainBase->transform.Position(), 2);
        })) << "One would walk into the foot of a dark gate";
    }
}

// The checkpoint is 2 both times. Normally the match goes on at index 2, the third stage, but with
// the Custom difficulty it begins at index 3 whatever the checkpoint says.
TEST(Modes, ALostProtectGoesOnAtItsThirdStageAndACustomOneBeginsAtTheLast) {
    for (const bool isCustom : {false, true}) {
        Story story;
        Story::Player& ann = AloneIn(story, "SnowProtect", GameType::Protect, [&](AppSettings& settings) {
            *GameControllerBase::checkpoint = 2;
            if (isCustom)
                settings.difficulty = AppSettings::Difficulty::Custom;
        });
        const int stage = isCustom ? 3 : 2;
        ASSERT_TRUE(ann.Plays("press Start"));
        ann.game.Do([&] {
            GameControllerProtect& mode = TheMode<GameControllerProtect>();
            // Index 9 is beyond the stages, so this call must change nothing. The checks after it
            // would show a wrong level, or a player or collector that has been moved.
            mode.NewtworkLoadStageConfig(9, false);
            EXPECT_EQ(mode.currentLevel, stage);
            EXPECT_LT(Distance(Senses::Feet(), BeforeBase(stage)), 15);
            EXPECT_LT(Distance(mode.actorToProtect->transform.Position(), BeforeBase(stage)), 15);
            EXPECT_EQ(AppSettings::instance->durationType,
                      isCustom ? DurationType::FixedWaves : DurationType::Endless);
            // The same stage once more, as a newcomer's arrival may bring it, leaves the match as it is.
            TheDirector().waves.clear();
            // The list was emptied just before as a mark: had the stage really been loaded again,
            // it would be filled once more.
            mode.NewtworkLoadStageConfig(stage, true);
            EXPECT_TRUE(TheDirector().waves.empty());
            EXPECT_TRUE(GameControllerBase::IsRunning());
        });
    }
}

// The tank must stand at the third base after a loss, at the same place for the host, for a
// newcomer and for who was in the room when the level was loaded again.
TEST(Modes, ATankWaitsAtTheBaseWhereALostMatchGoesOn) {
    constexpr int Resumed = 2;
    for (const char* level : {"DesertProtect", "SnowProtect"}) {
        SCOPED_TRACE(level);
        Story story;
        Story::Player& ann = HostIn(story, level, GameType::Protect);
        const auto tank = [] { return FindFirst<ZelvorVehicle>()->transform.Position(); };
        // A loss is imitated by what it leaves behind: the checkpoint is written first, because
        // the level reads it when it is loaded again.
        const auto loseAtThirdBase = [&] {
            ann.game.Do([&] {
                *GameControllerBase::checkpoint = Resumed;
                CoreSceneLoader::instance->ReloadCurrentLevel();
            });
            story.peers.Run(2);
            SettleIn(story, ann, level);
        };
        // The first line wants the tank within 40 metres of the base, the second wants this player
        // and the host to see it within 0.2 metres of each other. For the host herself only the
        // first can fail.
        const auto expectTankThere = [&](Story::Player& player) {
            EXPECT_LT(Distance(player.Ask(tank), ann.Ask([] { return BeforeBase(Resumed); })), 40);
            EXPECT_LT(Distance(player.Ask(tank), ann.Ask(tank)), 0.2f);
        };
        loseAtThirdBase();
        expectTankThere(ann);
        EXPECT_TRUE(ann.Ask([&] {
            // The way is sought for the size "Large", since one that a person could walk may be
            // too narrow for the tank. It has to exist for each place where a nest may rise.
            const auto isReached = [&](const Ref<SceneObject>& nest) {
                return Paths::instance->CanReach(tank(), nest->transform.Position(), "Large");
            };
            return std::ranges::all_of(MatchMode::played->stages[Resumed]->possibleSpawnerLocations,
                                       isReached);
        })) << "It is there to be driven to the nests.";

        // Ben first comes into a level that already runs, and then goes through a reload together
        // with the host. Those are two different ways for the tank's place to reach him.
        Story::Player& ben = JoinIn(story, "Ben", level);
        story.peers.Run(1);
        expectTankThere(ben);
        loseAtThirdBase();
        SettleIn(story, ben, level);
        story.peers.Run(1);
        expectTankThere(ann);
        expectTankThere(ben);
    }
}

// A checkpoint belongs to the difficulty it was reached with. One step to the right in the menu
// must lead back from stage 2 to stage 0, with the new difficulty kept.
TEST(Modes, AHarderDifficultyBeginsAtTheFirstBaseAlsoWhenChosenInTheLevel) {
    Story story;
    Story::Player& ann = AloneIn(story, "SnowProtect", GameType::Protect,
                                 [](AppSettings&) { *GameControllerBase::checkpoint = 2; });
    ASSERT_EQ(ann.Ask([] { return TheMode<GameControllerProtect>().currentLevel; }), 2);
    ASSERT_TRUE(ann.Plays("tap Escape \n wait 0.3 \n press Match/Difficulty right"));
    EXPECT_TRUE(ann.Sees([] {
        // The change loads the level again, so for a while there may be no mode or no character.
        // Both are looked for before the answer counts as true.
        const auto mode = MatchMode::Played<GameControllerProtect>();
        return mode && mode->currentLevel == 0 && ZelvorCharacter::Local();
    }));
    EXPECT_EQ(ann.Ask([] { return AppSettings::instance->difficulty; }), AppSettings::Difficulty::Normal);
}

// Before the start the collector may move less than 0.2 metres in six seconds, and after it more
// than 5 metres within twenty. It is tried at the first base and at a later one, where a lost
// match goes on.
TEST(Modes, TheCollectorWaitsForTheStart) {
    for (const auto& [level, stage] :
         {std::pair("SnowProtect", 0), {"SnowProtect", 2}, {"DesertProtect", 0}}) {
        SCOPED_TRACE(level + std::to_string(stage));
        Story story;
        Story::Player& ann = AloneIn(story, level, GameType::Protect,
                                     [&](AppSettings&) { *GameControllerBase::checkpoint = stage; });
        const auto place = [] { return FindFirst<CollectorAI>()->transform.Position(); };
        const Vector3 before = ann.Ask(place);
        story.peers.Run(6);
        EXPECT_LT(Distance(ann.Ask(place), before), 0.2f);
        ASSERT_TRUE(ann.Plays("press Start"));
        EXPECT_TRUE(ann.Sees([&] { return Distance(place(), before) > 5; }, 20));
    }
}

// Walks through the errands of the first stage: turrets come first, then the tank, then the nests,
// and whatever is badly hurt goes before these. `PresentErrand` is the call to somebody who looks
// elsewhere, while `TaskLine` is the task itself, so the two may differ at the same moment.
TEST(Modes, WhoLooksElsewhereIsCalledToTheNestsAndToWhatIsInDanger) {
    Story story;
    Story::Player& ann = AloneIn(story, "DesertProtect", GameType::Protect);
    EXPECT_EQ(ann.Ask(PresentErrand), "");
    ASSERT_TRUE(ann.Plays("press Start"));
    EXPECT_TRUE(ann.Sees([] { return PresentErrand() == "Build two turrets at the base  0 / 2"; }, 5));
    ASSERT_TRUE(ann.Sees([] { return TheDirector().pendingSpawners > 0; }, 40));
    EXPECT_EQ(ann.Ask(PresentErrand), "Build two turrets at the base  0 / 2")
        << "It would fall while everybody is at the nests";
    const auto buildTurret = [&](float aside, const char* kind = "Turret") {
        ann.game.Do([&] {
            const Vector3 base = MatchMode::played->stages[0]->mainBase->transform.Position();
            network->Create(kind, base + Vector3::Right * aside, Quaternion::Identity);
        });
    };
    const auto setPurse = [&](float minerals) { ann.game.Do([&] { TheHub().purse.minerals = minerals; }); };
    // Building is asked for only if she can pay or earns something. With 150 and no extractor the
    // task is the nests, with an extractor it is the turrets, without it the nests again, and with
    // 250 the turrets once more.
    setPurse(150);
    EXPECT_EQ(ann.Ask([] { return TaskLine(TheHub()); }), "Destroy the nests")
        << "She can't pay for one, and mines nothing.";
    const Ref<ZelvorStructure> extractor = ann.Ask([] {
        const Vector3 crystals = FindFirst<MineralSource>()->transform.Position();
        const Ref<ZelvorStructure> built =
            network->Create("MineralExtractor", crystals, {})->Get<ZelvorStructure>();
        // The extractor has to be set up for her own side, or it would not count as income of
        // hers.
        AskMatch::SetUpStructure(*built, GameControllerBase::MyTeam());
        return built;
    });
    EXPECT_EQ(ann.Ask([] { return TaskLine(TheHub()); }), "Build two turrets at the base  0 / 2");
    ann.game.Do([&] { network->Destroy(extractor->object); });
    EXPECT_EQ(ann.Ask([] { return TaskLine(TheHub()); }), "Destroy the nests");
    setPurse(250);
    // Metres to the right of the base, negative ones to the left. A turret at 60 does not count
    // for this base, one at 37 does and one at -9 does, so the limit lies between 37 and 60. The
    // SAM at -14 is near enough and still does not count.
    constexpr float AtTheNextDig = 60, AmongItsCrystals = 37, BesideTheGate = -9, BehindIt = -14;
    buildTurret(AtTheNextDig);
    buildTurret(BehindIt, "SAM");
    EXPECT_EQ(ann.Ask([] { return TaskLine(TheHub()); }), "Build two turrets at the base  0 / 2");
    buildTurret(AmongItsCrystals);
    EXPECT_EQ(ann.Ask([] { return TaskLine(TheHub()); }), "Build two turrets at the base  1 / 2");
    buildTurret(BesideTheGate);
    EXPECT_TRUE(ann.Sees([] { return PresentErrand() == "Drive the tank to the nests"; }, 2));
    EXPECT_EQ(ann.Ask([] { return TaskLine(TheHub()); }), "Destroy the nests");
    // Cliffs hide them, so a way on the ground leads there: first to what takes her there.
    const auto leadsTo = [](const SceneObject& goal) {
        const std::vector<Vector3>& way = TheMode<GameControllerProtect>().way->pathTrail->points;
        return !way.empty() && Distance(way.back(), goal.transform.Position()) < 8;
    };
    EXPECT_TRUE(ann.Sees([&] { return leadsTo(*FindByName("RideableTank 1")); }));
    // Takes a share of the health that the actor started with, in the name of an awake nest, so
    // that it counts as an attack by the aliens. A nest has to be awake for that.
    const auto hurt = [](const Ref<SceneObject>& guarded, float share) {
        ZelvorActor& actor = *ZelvorActor::Of(guarded);
        const Ref<AlienSpawner> nest = SpawnerController::OfPresentStage()->NearestAwake();
        actor.TakeDamage(static_cast<int>(actor.StartingHealth * share), {}, 0, nest->object, {});
    };
    // A tenth of the health changes nothing, but half of it on top calls her to the collector,
    // ahead of the tank.
    ann.game.Do([&] { hurt(TheMode<GameControllerProtect>().actorToProtect, 0.1f); });
    EXPECT_EQ(ann.Ask(PresentErrand), "Drive the tank to the nests") << "It can take that";
    ann.game.Do([&] { hurt(TheMode<GameControllerProtect>().actorToProtect, 0.5f); });
    EXPECT_EQ(ann.Ask(PresentErrand), "Defend the collector");
    // Without a tank to drive, the nests themselves become the errand. The six seconds let the
    // alarm about the collector pass, since it would still go first.
    ann.game.Do([] { FindByName("RideableTank 1")->SetActive(false); });
    ASSERT_TRUE(ann.Plays("wait 6"));
    EXPECT_EQ(ann.Ask(PresentErrand), "Destroy the nests");
    EXPECT_TRUE(
        ann.Sees([&] { return leadsTo(SpawnerController::OfPresentStage()->NearestAwake()->object); }));
    // She is put 9 metres above a nest and all turrets are removed. At the base that would bring
    // back the building, but who has got to the nests keeps the errand to destroy them.
    ann.game.Do([] {
        const Vector3 nest = SpawnerController::OfPresentStage()->NearestAwake()->transform.Position();
        ZelvorPlayerController::instance->transform.SetPosition(nest + Vector3::Up * 9);
        for (const Ref<VRTurretController>& turret : FindAll<VRTurretController>())
            network->Destroy(turret->object);
    });
    EXPECT_EQ(ann.Ask(PresentErrand), "Destroy the nests") << "Nobody is called back to build";
    std::vector<Ref<AlienSpawner>> nests =
        ann.Ask([] { return SpawnerController::OfPresentStage()->spawners; });
    // Only nests that are awake can be an errand. There must be more than one, or the loop below
    // could not tell the nearest from the only one.
    std::erase_if(nests, [](const Ref<AlienSpawner>& nest) { return !nest->object.IsActive(); });
    EXPECT_GT(nests.size(), 1u);
    for (const Ref<AlienSpawner>& nest : nests) {
        const Vector3 place = nest->transform.Position();
        ann.game.Do(
            [&] { ZelvorPlayerController::instance->transform.SetPosition(place + Vector3::Up * 9); });
        // The place has to be exactly that of the nest she was just put above, so the errand
        // changes its target as she moves from one to the next.
        EXPECT_TRUE(ann.Sees([&] { return MatchMode::played->Elsewhere()->place == place; }, 1))
            << "to the nearest";
    }
    // Half of the base's health is gone, and now both agree: the call and the task line name the
    // base, though the nests still stand.
    ann.game.Do([&] { hurt(MatchMode::played->stages[0]->mainBase, 0.5f); });
    EXPECT_EQ(ann.Ask(PresentErrand), "Defend the base");
    EXPECT_EQ(ann.Ask([] { return TaskLine(TheHub()); }), "Defend the base");
}

// While she is near the tank she is told to take it along. Once it is 90 metres away, only the way
// to the next point is left of the errand.
TEST(Modes, TheTankIsTakenAlongToTheNextBaseByWhoIsNearIt) {
    Story story;
    Story::Player& ann = AloneIn(story, "DesertProtect", GameType::Protect);
    ASSERT_TRUE(ann.Plays("press Start \n until state is GameInProgress \n wait 1"));
    // The end of the stage is raised by hand, which spares the test the fight against the nests.
    ann.game.Do([] { TheHub().StageEnded.Raise(); });
    EXPECT_TRUE(ann.Sees([] { return PresentErrand() == "Take the tank along"; }, 2));
    EXPECT_TRUE(ann.Ask([] {
        const Vector3 tank = FindByName("RideableTank 1")->transform.Position();
        // A way may be found that ends too early, so a status other than None is not enough. Its
        // last corner must also be within 15 metres of the next base.
        const Path way = Paths::instance->Find(tank, BeforeBase(1), "Large");
        return way.status != PathStatus::None && Distance(way.corners.back(), BeforeBase(1)) < 15;
    })) << "It gets there.";
    ann.game.Do([] {
        FindByName("RideableTank 1")
            ->transform.SetPosition(ZelvorPlayerController::instance->transform.Position() +
                                    Vector3::Right * 90);
    });
    EXPECT_TRUE(ann.Sees([] { return PresentErrand() == "Go to next point"; }, 2)) << ann.Ask(PresentErrand);
}

// The errand follows the state of things: none before the start, then two turrets, then the ship,
// and the nests once she is there. Meanwhile the task line already names the nests.
TEST(Modes, InConquerOneFortifiesTheBaseAndThenTakesTheShipThatStandsReady) {
    Story story;
    Story::Player& ann = AloneIn(story, "PerovskiteMountains", GameType::Conquer);
    EXPECT_EQ(ann.Ask(PresentErrand), "") << "It can't be flown yet";
    ASSERT_TRUE(ann.Plays("press Start \n until shown \"Build two turrets at the base\""));
    ann.game.Do([] {
        const Vector3 base = TheHub().MainObjective->transform.Position();
        for (const float aside : {-9.0f, 9.0f})
            network->Create("Turret", base + Vector3::Right * aside, Quaternion::Identity);
    });
    ASSERT_TRUE(ann.Plays("until shown \"Fly the ship to the nests\""));
    EXPECT_EQ(ann.Ask([] { return TaskLine(TheHub()); }), "Destroy the nests");

    // Only the flag is set, nobody really boards. While she is on a vehicle she needs no call to
    // one, and once she is off it the call returns.
    ann.game.Do([] { ZelvorPlayerController::instance->isOnVehicle = true; });
    EXPECT_EQ(ann.Ask(PresentErrand), "");
    ann.game.Do([] { ZelvorPlayerController::instance->isOnVehicle = false; });
    EXPECT_EQ(ann.Ask(PresentErrand), "Fly the ship to the nests");
    // Moves all vehicles up by that height and asks for the errand at once, before a frame could
    // bring them down. At 30 metres up none stands ready, so there is no errand; -30 undoes it.
    const auto lift = [](float height) {
        for (const Ref<ZelvorVehicle>& ship : FindAll<ZelvorVehicle>())
            ship->transform.SetPosition(ship->transform.Position() + Vector3::Up * height);
        return PresentErrand();
    };
    EXPECT_EQ(ann.Ask([&] { return lift(30); }), "") << "Somebody has jumped out of it";
    EXPECT_EQ(ann.Ask([&] { return lift(-30); }), "Fly the ship to the nests");
    ann.game.Do([] {
        const Vector3 nest = Overmind::instance->spawners.front()->transform.Position();
        ZelvorPlayerController::instance->transform.SetPosition(nest + Vector3::Up * 9);
    });
    EXPECT_EQ(ann.Ask(PresentErrand), "Destroy the nests") << "She is there";
}

// Two way points belong to the first leg and one to the next. The collector has to pass the two in
// order of distance, not of the list, and must leave the third alone. At the rest it is mended
// while the waves go on.
TEST(Modes, TheCollectorPassesItsWayPointsNearestFirstAndAliensMayIgnoreTheRestThatMendsIt) {
    Story story;
    std::vector<Ref<SceneObject>> points;
    Story::Player& ann = AloneIn(story, "SnowProtect", GameType::Protect, [&](AppSettings&) {
        GameControllerProtect& mode = *TheHub().object.Get<GameControllerProtect>();
        mode.escortCheckpointAllowEnemies = true;
        // The further one is listed first; the last is of another leg.
        for (const int stage : {1, 0, 2}) {
            const Vector3 place = mode.stages[stage]->playerSpawnPoints.back()->transform.Position();
            points.push_back(CreateEmpty("Way point", {.position = place}));
            // The comparison gives 0 or 1 as the leg: the points at stages 1 and 0 get leg 0, and
            // the one at stage 2 gets leg 1. So `points[0]` is the further one of leg 0 and
            // `points[2]` is the one of the other leg.
            points.back()->Add<MinerWayPoints>()->stage = stage == 2;
        }
    });
    std::vector<Ref<SceneObject>> goals;
    ASSERT_TRUE(ann.Plays("press Start"));
    ann.game.Do(HoldBackWaves);
    ann.game.Do([] { TheMode<StagedMode>().escortCheckpointTime = 8; });
    ASSERT_TRUE(ann.Sees(
        [&] {
            // The goal is noted at each look, once for each object, so the list keeps the order in
            // which the collector first headed for them.
            AddOnce(goals, FindFirst<CollectorAI>()->destination);
            return TheMode<StagedMode>().isAtCheckPoint;
        },
        60));
    ann.game.Do([&] {
        // Other goals, such as a base, are dropped, which leaves the way points. The further one
        // must be the last of them, and the point of the next leg must not occur.
        std::erase_if(goals, [](const Ref<SceneObject>& goal) { return !goal->Get<MinerWayPoints>(); });
        EXPECT_EQ(goals.back(), points[0]);
        EXPECT_FALSE(Contains(goals, points[2]));
        EXPECT_NE(TheDirector().state, WaveManager::Spawnstate::WaitingToStart);
        // Health is set to 1 as the rest begins, so what it has at the end was given by the rest:
        // about half of the full health. The rest lasts 8 seconds, and the wait for its end allows
        // 9.
        TheMode<GameControllerProtect>().actorToProtect->Get<ZelvorActor>()->CurrentHealth = 1;
    });
    ASSERT_TRUE(ann.Sees([] { return !TheMode<StagedMode>().isAtCheckPoint; }, 9));
    ann.game.Do([] {
        const ZelvorActor& collector = *TheMode<GameControllerProtect>().actorToProtect->Get<ZelvorActor>();
        EXPECT_NEAR(collector.HealthShare(), 0.5f, 0.05f);
    });
}

// Both volumes are tried in the same way, and `kills` chooses the template as well as what has to
// happen: the player's death or a won match.
TEST(Volumes, OneKillsAndOneWins) {
    for (const bool kills : {true, false}) {
        Story story;
        Story::Player& ann = InDesert(story);
        ann.game.Do([&] {
            Create(*Template(kills ? "Kill volume" : "End volume"), {.position = Vector3{-4, 1, 0}})
                ->transform.SetLocalScale({3, 4, 3});
            TheHub().StartGameBase();
        });
        // First she stays away from the volume, to show that it does nothing from a distance. Only
        // then does she walk into it, at x = -4.
        ASSERT_TRUE(ann.Plays("wait 2.3 \n expect health is 100 \n expect state is GameInProgress"));
        ASSERT_TRUE(ann.Plays("walk -4,0,0 1.8 \n hold W"));
        EXPECT_TRUE(
            ann.Sees([&] { return kills ? ZelvorCharacter::Local()->IsDead : TheHub().LastGameWon; }, 1));
    }
}

// The ship is called to the very spot where the player stands. She must neither be pressed into
// the ground nor be left beneath it.
TEST(ExtractionShip, LandsOnNobody) {
    Story story;
    Story::Player& ann = InDesert(story);
    const auto feet = [] { return ZelvorPlayerController::instance->transform.Position(); };
    const Vector3 before = ann.Ask(feet);
    ann.game.Do([&] { network->Create("ExtractionShip", before, {}, OwnedBy::Room); });
    // This looks for the full 12 seconds unless her feet sink by more than half a metre, which
    // would be the failure. Afterwards she must be more than 2 metres from where she stood, so she
    // has been moved aside.
    EXPECT_FALSE(ann.Sees([&] { return feet().y < before.y - 0.5f; }, 12));
    EXPECT_GT(Distance(ann.Ask(feet), before), 2);
}

}  // namespace
