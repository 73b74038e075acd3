/*
 * Plays matches of the various modes from Start to the end board and checks that they end with the
 * right result and words. Script strings drive a player, Ask and game.Do run code inside that
 * player's game, and Sees waits for a condition to come true. FightOnToLastStage takes a staged
 * match up to its last stage, which the caller then has to win. Other tests look at the payload at
 * rest and in trouble, the omens before a wave, the gates at the start, and who leads when time is
 * up. Waves and timers are held back or shortened where a story would otherwise drag on.
 */
#include "engine/content/Content.h"
#include "engine/effects/WorldLine.h"
#include "engine/network/Network.h"
#include "engine/objects/Create.h"
#include "engine/panels/Bar.h"
#include "engine/panels/Text.h"
#include "engine/paths/Paths.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/RigidBody.h"
#include "engine/sound/SoundSource.h"
#include "game/actors/LivingActors.h"
#include "game/actors/hive/AlienSentinel.h"
#include "game/actors/hive/AlienSpawner.h"
#include "game/actors/rewards/LandedDropship.h"
#include "game/command_ui/hud/GuardedRows.h"
#include "game/command_ui/hud/HudNumbers.h"
#include "game/command_ui/hud/MainObjectiveAttackAlert.h"
#include "game/command_ui/hud/PlayerHUDController.h"
#include "game/foundation/language/LocalizationUIText.h"
#include "game/foundation/sound/SoundManager.h"
#include "game/match/modes/GameControllerCTF.h"
#include "game/match/modes/SnowRescueController.h"
#include "game/match/modes/StartingPlaces.h"
#include "game/match/modes/TestModes.h"
#include "game/match/modes/objects/Beacon.h"
#include "game/match/modes/objects/DrawnWay.h"
#include "game/match/modes/objects/ZelvorPayload.h"
#include "game/match/waves/WaveOmens.h"
#include "game/multiplayer/replication/Properties.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/movement/RigTravel.h"
#include "game/tutorials/LessonLine.h"
#include "game/vehicles/ships/ExtractionShipController.h"

namespace {

// The loops below call this in their condition, so the count is asked afresh on every round and
// one that grows during play is followed.
int StagesOf(Story::Player& player) {
    return player.Ask([] { return TheMode<StagedMode>().CountStages(); });
}

/// Of what one can lose the match with, as the HUD tells it.
float WeakestShown() {
    // Inactive::Include finds the numbers even while they are hidden. The front row is taken as
    // the weakest, and its bar gives a share, such as 0.75 after the loss of a quarter. rows must
    // not be empty.
    const auto guarded = FindFirst<HudNumbers>(Inactive::Include)->object.Get<GuardedRows>();
    return guarded->rows.front()->FindChild("Bar")->Get<Bar>()->Value();
}

/// Clears stage after stage, and walks along the drawn way, until the last has begun.
void FightOnToLastStage(Story::Player& ann) {
    // Stage 0 is under way when a match starts, so the count begins at 1. With three stages it
    // goes round twice and returns with the last one begun but not yet won. The ASSERTs leave just
    // this function, so callers wrap it in ASSERT_NO_FATAL_FAILURE.
    for (int stage = 1; stage < StagesOf(ann); ++stage) {
        SCOPED_TRACE(stage);
        ASSERT_TRUE(ann.Plays("fight until shown \"Go to next point\" \n wait 0.5"));
        const Vector3 goal = ann.Ask([&] { return BeforeBase(stage); });
        ann.game.Do([&] {
            EXPECT_EQ(TheMode<StagedMode>().currentLevel, stage);
            // The new stage is current already, so the base that was just held is the one at stage
            // - 1, and it must be gone by now.
            EXPECT_FALSE(MatchMode::played->stages[stage - 1]->mainBase->IsActive());
            const std::vector<Vector3>& trail = FindFirst<DrawnWay>()->pathTrail->points;
            // This has to come before back() is read, which an empty trail doesn't have. An ASSERT
            // in here ends the lambda alone, but the failure is still recorded.
            ASSERT_GT(trail.size(), 20u);
            EXPECT_LT(Distance(trail.back(), goal), 2);
            // Neither the start button nor the end of a pause brings the waves before the players.
            TheHub().StartGameBase();
            EXPECT_EQ(TheDirector().state, WaveManager::Spawnstate::WaitingToStart);
        });
        ASSERT_TRUE(ann.Plays(RunTo(goal, 2)));
        // Perhaps on to the first nest.
        const auto leadsElsewhere = [&] {
            const std::vector<Vector3>& trail = FindFirst<DrawnWay>()->pathTrail->points;
            return trail.empty() || Distance(trail.back(), goal) > 2;
        };
        // Arriving must change the way within 1: it either vanishes or ends more than 2 from the
        // base she has just reached.
        ASSERT_TRUE(ann.Sees(leadsElsewhere, 1));
    }
}

TEST(Victory, ProtectGoesFromBaseToBase) {
    Story story;
    Story::Player& ann = AloneIn(story, "DesertProtect", GameType::Protect);
    ASSERT_TRUE(ann.Plays("press Start"));
    ASSERT_NO_FATAL_FAILURE(FightOnToLastStage(ann));
    EXPECT_EQ(ann.Ask([] { return *GameControllerBase::checkpoint; }), 2);
    ASSERT_TRUE(ann.Plays("fight until state is GameEnded"));
    EXPECT_TRUE(EndsWith(ann, true, "The last nest is destroyed"));
}

TEST(Victory, DynamicStagesEndWithTheFinalOne) {
    Story story;
    Story::Player& ann = AloneIn(story, "trials/sections", GameType::Protect);
    ASSERT_TRUE(ann.Plays("press Start"));
    ASSERT_NO_FATAL_FAILURE(FightOnToLastStage(ann));
    ASSERT_TRUE(
        ann.Plays("fight until state is GameEnded \n expect place-of \"/Last section\" is 0,-0.5,100"));
    EXPECT_TRUE(EndsWith(ann, true, "The last base has held"));
}

TEST(Victory, TheRescueSendsOffGroupAfterGroup) {
    Story story;
    Story::Player& ann = AloneIn(story, "SnowRescue", GameType::Protect);
    std::vector<Ref<SceneObject>> targets;
    float shownHealth = 1;
    ann.game.Do([&] {
        // Four waves, because the last three of them go for the three groups, as the comparison at
        // the end of the test checks.
        MatchMode::played->stages.back()->waves.assign(4, WaveOfRunners(1, 0));
        // A countdown of 0.3 after a clearing brings the next wave almost at once, so the story
        // doesn't sit through the pauses.
        TheDirector().WaveClearedEvent.Listen([] { TheDirector().waveCountdown = 0.3f; });
        TheDirector().WaveStartedEvent.Listen([&] {
            // The targets are noted as the waves start, so their order can be held against the
            // order of the groups when the match is over.
            targets.push_back(TheDirector().target);
            const std::vector<Ref<SceneObject>>& groups = FindFirst<SnowRescueController>()->stage4Targets;
            if (targets.back() == groups[0]) {
                // Nobody needs the gate any more, but all groups.
                ZelvorActor& gate = *MatchMode::played->stages.back()->mainBase->Get<ZelvorActor>();
                SoundSource& announcer = *SoundManager::instance->announcer;
                // The announcer is silenced first, so that a voice heard after the blow can't be
                // left over from before it.
                announcer.Stop();
                gate.TakeDamage(1, DamageType::KillVolume, 0, gate.object, {});
                EXPECT_FALSE(MainObjectiveAttackAlert::CallsForHelp(gate.object));
                EXPECT_FALSE(announcer.IsPlaying()) << announcer.Clip().name;
                // The gate is felled outright while the match goes on. If that still lost the
                // match, the victory awaited below would not come.
                gate.TakeDamage(100000, DamageType::KillVolume, 0, gate.object, {});
                ZelvorActor& last = *groups[2]->Get<ZelvorActor>();
                // A quarter of the last group's health goes, which leaves 0.75. The HUD is read
                // when the wave for groups[1] starts, and must then show this group, the weakest,
                // and not the one under attack.
                last.TakeDamage(last.StartingHealth / 4, DamageType::KillVolume, 0, last.object, {});
                EXPECT_TRUE(MainObjectiveAttackAlert::CallsForHelp(last.object));
            } else if (targets.back() == groups[1])
                shownHealth = WeakestShown();
        });
    });
    // They begin in the hold of a ship, and walk out over its ramp.
    ASSERT_TRUE(ann.Plays(R"(
        expect count "Rescue post" is 0
        expect distance "Hold 1" < 1
        press Start
        walk "Start 1" 2)"));
    ASSERT_NO_FATAL_FAILURE(FightOnToLastStage(ann));
    ASSERT_TRUE(ann.Plays("fight until state is GameEnded"));
    // The last ship is seen to leave, before the end board hides it.
    const auto height = [] {
        return FindFirst<SnowRescueController>()->stage4Dropships.back()->transform.Position().y;
    };
    // The height is taken when the match has just ended and again after the message and a wait of
    // 7, so a rise of more than 2 is the ship leaving.
    const float pad = ann.Ask(height);
    ASSERT_TRUE(ann.Plays(R"(
        until shown "Everybody is aboard"
        expect shown "Total score" is 0
        wait 7
        expect shown "Total score" is 0)"));
    EXPECT_GT(ann.Ask(height), pad + 2);
    EXPECT_TRUE(EndsWith(ann, true, "Everybody is aboard"));
    EXPECT_NEAR(shownHealth, 0.75f, 0.01f);
    ann.game.Do([&] {
        const SnowRescueController& rescue = *FindFirst<SnowRescueController>();
        // Counting from the end leaves out the targets of earlier waves. The three that remain
        // must be the groups in their own order.
        EXPECT_EQ(std::vector(targets.end() - 3, targets.end()), rescue.stage4Targets);
        for (const Ref<SceneObject>& group : rescue.stage4Targets)
            EXPECT_FALSE(group->IsActive()) << group->Name();
        EXPECT_FALSE(rescue.dropship->object.IsActive());
        EXPECT_TRUE(FindByName("Left shelter(Clone)"));
    });
}

TEST(Victory, ThePayloadIsCarriedByMouseAndKeys) {
    Story story;
    Story::Player& ann = AloneIn(story, "DesertProtectVuxo", GameType::Protect);
    const auto mayFly = [] { return !ZelvorPlayerController::instance->jetPackDisabled; };
    ann.game.Do([] {
        // A rest of 100 is far longer than the story stays at a checkpoint, so it is carrying the
        // payload on that ends it, and not the timer.
        TheMode<StagedMode>().escortCheckpointTime = 100;
        TheMode<GameControllerProtect>().escortCheckpointAllowEnemies = true;
        // Who carries it can't shoot.
        HoldBackWaves();
    });
    // Waits for the trail and doesn't look just once, since the way may be drawn a little after
    // its goal has changed. An empty trail counts as not there yet.
    const auto trailEndsAt = [&](const Vector3& place) {
        return ann.Sees([&] {
            const std::vector<Vector3>& trail = TheMode<StagedMode>().way->pathTrail->points;
            return !trail.empty() && Distance(trail.back(), place) < 2;
        });
    };
    ASSERT_TRUE(ann.Plays("press Start \n until shown \"Take the payload\""));
    EXPECT_TRUE(trailEndsAt(ann.Ask([] { return FindByName("Payload")->transform.Position(); })));
    const auto isToldToTurn = [] { return FindFirst<LessonLine>()->arrow->IsActive(); };
    // She looks at the payload first and then away from it, so that the arrow is seen both off and
    // on. An arrow stuck in one state would pass one of the two checks, but not both.
    ASSERT_TRUE(ann.Plays("look Payload \n wait 0.2"));
    EXPECT_FALSE(ann.Ask(isToldToTurn));
    ASSERT_TRUE(ann.Plays("look ~0,0,-9 \n wait 0.2"));
    EXPECT_TRUE(ann.Ask(isToldToTurn));
    ASSERT_TRUE(ann.Plays("walk Payload 1.2 \n look Payload/Sign/Panel \n wait 0.1 \n tap G"));
    EXPECT_FALSE(ann.Ask(mayFly));
    EXPECT_TRUE(trailEndsAt(ann.Ask([] { return BeforeBase(1); })));
    // Health is cut to 5, so that the full share of 1 asked for after the last stage shows that
    // she was healed on the way.
    ann.game.Do([] { ZelvorCharacter::Local()->CurrentHealth = 5; });
    for (int stage = 1; stage < StagesOf(ann); ++stage) {
        SCOPED_TRACE(stage);
        const Vector3 base =
            ann.Ask([&] { return MatchMode::played->stages[stage]->mainBase->transform.Position(); });
        // The run ends before the base, and the walk then brings the payload to within 4.2 of the
        // base itself. That must begin the stage within 1.
        ASSERT_TRUE(
            ann.Plays(RunTo(ann.Ask([&] { return BeforeBase(stage); })) + "walk " + AsThing(base) + " 4.2"));
        ASSERT_TRUE(ann.Sees([&] { return TheMode<StagedMode>().currentLevel == stage; }, 1));
        // The rest is long, but carrying it off ends that.
        if (stage == StagesOf(ann) - 1)
            break;
        ASSERT_TRUE(ann.Plays("wait 0.5 \n expect shown Recharging"));
        ann.game.Do([] {
            const ZelvorPayload& payload = *FindFirst<ZelvorPayload>();
            EXPECT_EQ(payload.countDownTimer, payload.stageTimer) << "It recharges, though aliens come.";
        });
    }
    EXPECT_TRUE(ann.Ask(mayFly));
    EXPECT_EQ(ann.Ask([] { return ZelvorCharacter::Local()->HealthShare(); }), 1);
    // The payload has been delivered and her hands are free again, so the waves held back at the
    // start may come.
    ann.game.Do(ReleaseWaves);
    ASSERT_TRUE(ann.Plays("expect count Payload is 0 \n fight until state is GameEnded \n wait 6"));
    EXPECT_GT(ann.Ask([] { return FindByName("Rocket")->transform.LocalPosition().y; }), 50);
    EXPECT_TRUE(EndsWith(ann, true, "The last base has held"));
}

TEST(Payload, LiesStillWhereItCanBeFetched) {
    Story story;
    Story::Player& ann = AloneIn(story, "DesertProtectVuxo", GameType::Protect);
    ann.game.Do(HoldBackWaves);
    const std::string takes = "walk Payload 1.2 \n look Payload \n wait 0.1 \n tap G \n wait 0.2 \n";
    // She picks it up and drops it again, so that it has been carried once, and the wait of 3 lets
    // it come to rest before its place is measured.
    ASSERT_TRUE(ann.Plays("press Start \n" + takes + "tap G \n wait 3"));
    const auto isCarried = [] { return FindFirst<ZelvorPayload>()->IsCarried(); };
    EXPECT_FALSE(ann.Ask(isCarried));
    const auto place = [] { return FindFirst<ZelvorPayload>()->transform.Position(); };
    const Vector3 dropped = ann.Ask(place);
    // At a speed of 9 a loose body would slide or fly well away in the wait of 1 that follows. A
    // shift below 0.1 means that the push had no effect.
    const auto push = [] { FindFirst<ZelvorPayload>()->object.Get<RigidBody>()->SetVelocity({9, 4, 0}); };
    ann.game.Do(push);
    ASSERT_TRUE(ann.Plays("wait 1"));
    EXPECT_LT(Distance(ann.Ask(place), dropped), 0.1);

    // Fallen out of the level, it comes back to where it was carried last.
    ASSERT_TRUE(ann.Plays(takes + "tap G"));
    ann.game.Do([] { FindFirst<ZelvorPayload>()->transform.SetPosition({0, -60, 0}); });
    ASSERT_TRUE(ann.Plays("wait 8"));
    const Vector3 returned = ann.Ask(place);
    EXPECT_LT(Distance(returned, dropped), 3);
    ann.game.Do(push);
    ASSERT_TRUE(ann.Plays("wait 1"));
    EXPECT_LT(Distance(ann.Ask(place), returned), 0.1) << "it may lie on a brink";
    // Lying still is not enough: it must also have come back to a place she can walk to, so she
    // picks it up once more.
    ASSERT_TRUE(ann.Plays(takes));
    EXPECT_TRUE(ann.Ask(isCarried));
}

TEST(Payload, ItsBearerGetsOutFromBetweenRocks) {
    Story story;
    Story::Player& ann = AloneIn(story, "DesertProtectVuxo", GameType::Protect);
    ann.game.Do(HoldBackWaves);
    ASSERT_TRUE(
        ann.Plays("press Start \n walk Payload 1.2 \n look Payload \n wait 0.1 \n tap G \n wait 0.5"));
    const auto feet = [] { return RigTravel::Feet(*ZelvorPlayerController::instance); };
    const Vector3 before = ann.Ask(feet);
    ann.game.Do([&] {
        // A shaft, five metres long.
        const Vector3 floor = before + Vector3::Up * 15;
        const auto block = [&](Vector3 shift, Vector3 size) {
            const Ref<SceneObject> rock = CreateEmpty("Rock", {.position = floor + shift});
            rock->layer = Game::Current()->content.Layer("Ground");
            rock->Add<BoxCollider>()->SetSize(size);
        };
        // The floor's centre is at -0.5 and it is 1 thick, so its top is level with floor. Side
        // walls at 1.5 that are 1 thick leave a gap of 2, and ends at -1 and 5 leave the five
        // metres from -0.5 to 4.5. Carrying the payload keeps the jet pack off, so she can't fly
        // out.
        block({0, -0.5f, 2}, {4, 1, 8});
        for (const float side : {-1.5f, 1.5f})
            block({side, 3, 2}, {1, 6, 8});
        for (const float end : {-1.0f, 5.0f})
            block({0, 3, end}, {4, 6, 1});
        RigTravel::StandAt(*ZelvorPlayerController::instance, floor);
    });
    ASSERT_TRUE(ann.Plays("wait 2"));
    // After 2 she must still be up there, so nobody is moved at the first moment of standing
    // still. After 4 more she must be back near her old place, with the payload still in hand.
    EXPECT_GT(ann.Ask(feet).y, before.y + 14);
    ASSERT_TRUE(ann.Plays("wait 4"));
    EXPECT_LT(Distance(ann.Ask(feet), before), 2);
    EXPECT_TRUE(ann.Ask([] { return FindFirst<ZelvorPayload>()->IsCarried(); }));
}

TEST(Victory, DominationByMouseAndKeys) {
    Story story;
    Story::Player& ann = AloneIn(story, "SnowHill", GameType::Domination);
    ASSERT_TRUE(ann.Plays(R"(
        press Start
        until shown "Capture all bases"
        expect count SK_ScaramarSpawner is 1
        fight until kills >= 1)"));
    // Played alone, this map has two gates, which is why capturing gate 1 completes the set
    // further down.
    EXPECT_EQ(ann.Ask([] { return MatchMode::played->stages.size(); }), 2u);
    ann.game.Do([] {
        ZelvorActor& gate = *ZelvorActor::Of(MatchMode::played->stages[0]->mainBase);
        // A scratch of 1 is enough to call for defence. When no more blows follow, the message has
        // to go back to capturing.
        gate.TakeDamage(1, DamageType::KillVolume, 0, gate.object, {});
    });
    ASSERT_TRUE(ann.Plays(R"(
        until shown "Defend the base"
        until shown "Capture all bases")"));
    // So that the gate's guards don't hold the story up.
    ann.game.Do([] {
        for (const Ref<AlienSentinel>& guard : FindAll<AlienSentinel>())
            Slay(*guard);
    });
    ASSERT_TRUE(ann.Plays(RunTo(ann.Ask([] { return BeforeBase(1); }), 8) +
                          "fight until health-of SK_ScaramarSpawner <= 0"));
    ASSERT_TRUE(ann.Plays(ann.Ask([] { return CaptureOf(1); }) + "expect shown \"All bases are yours!\""));
    ann.game.Do([] {
        GameControllerDomination& mode = TheMode<GameControllerDomination>();
        // Holding both bases has started a countdown of 120. It is checked before the last line of
        // this block cuts it to 2 to spare the wait.
        EXPECT_NEAR(mode.allBasesOnTimer, 120, 1);
        EXPECT_EQ(TheHub().GetCurrentAlertText(), "Captured bases 2/2");
        // With the second base the pause between waves becomes waveIntervals[1]. A countdown
        // within 1 of that value shows that the pause has begun anew with the capture.
        EXPECT_EQ(TheDirector().waveInterval, mode.waveIntervals[1]);
        EXPECT_NEAR(TheDirector().waveCountdown, mode.waveIntervals[1], 1) << "No wave has come for them.";
        mode.allBasesOnTimer = 2;
    });
    EXPECT_TRUE(EndsWith(ann, true, "All bases are yours!"));
}

TEST(Victory, SupremacyByHoldingAllBases) {
    Story story;
    Story::Player& ann = AloneIn(story, "Icefield", GameType::Supremacy);
    ASSERT_TRUE(ann.Plays("press Start"));
    // The rivals' camp is guarded, and this is no story of a fight.
    ann.game.Do([] { ZelvorCharacter::Local()->isIndestructible = true; });
    // Gate 4 comes last, because it lies nearest to the rivals' guns, which matter for the check
    // on where she would come back.
    for (const int gate : {3, 1, 0, 2, 4}) {
        ASSERT_TRUE(ann.Plays(ann.Ask([&] { return CaptureOf(gate); })));
        ASSERT_EQ(ann.Ask([&] { return TheMode<BasesMode>().OwnerOf(gate); }), 0) << gate;
    }
    ann.game.Do([] {
        const auto comeback = [] {
            return TheHub()
                .GetPlayerSpawnTransform(0, ZelvorCharacter::Local()->object)
                ->transform.Position();
        };
        EXPECT_NE(comeback(), BeforeBase(4)) << "That is before the rivals' guns.";
        // Guns within 80 of gate 4 that aren't of team 0 are slain. Nothing else changes between
        // the two checks, so it is their absence that makes gate 4 the place to come back to.
        for (const Ref<ZelvorActor>& gun : livingActors->OthersWithin(0, BeforeBase(4), 80))
            Slay(*gun);
        EXPECT_EQ(comeback(), BeforeBase(4));
    });
    EXPECT_TRUE(EndsWith(ann, true, "Your team has held all bases"));
    // Five captured gates at 250 minerals make 1250. It is a lower bound, so whatever else the
    // match pays does no harm here.
    EXPECT_GE(ann.Ask([] { return AppSettings::instance->totalMinerals; }), 5 * 250);
    EXPECT_GE(ann.Ask([] { return AppSettings::instance->totalExpPoints; }), 250);
    EXPECT_GT(ann.Ask([] { return TheMode<GameControllerSupremacy>().ScoreOf(0); }), 3);
}

TEST(Victory, TheCollectorIsEscortedToTheLastBase) {
    Story story;
    Story::Player& ann = AloneIn(story, "SnowProtect", GameType::Protect);
    ASSERT_TRUE(ann.Plays("press Start \n until shown \"Escort the collector\" \n fight until kills >= 1"));
    // One kill proves that waves come. They are then held back, so that the escort depends on the
    // collector's way alone, and released again for the last stage, which has to be won by
    // fighting.
    ann.game.Do(HoldBackWaves);
    ASSERT_TRUE(ann.Plays(RunTo(ann.Ask([] { return BeforeBase(3); }), 8)));
    ASSERT_TRUE(ann.Sees([] { return TheMode<StagedMode>().IsLastStage(); }, 90));
    ann.game.Do(ReleaseWaves);
    ASSERT_TRUE(ann.Plays("until shown \"Defend the collector\" \n fight until state is GameEnded"));
    EXPECT_TRUE(EndsWith(ann, true, "The last base has held"));
}

TEST(Victory, SurvivalEndsAboardTheShip) {
    Story story;
    Story::Player& ann = AloneIn(story, "ZephyrTemple", GameType::Survival);
    ASSERT_TRUE(ann.Plays("press Start \n until shown \"Gather at the beacon\" \n fight until kills >= 1"));
    ann.game.Do(HoldBackWaves);
    for (int stage = 1; stage < StagesOf(ann); ++stage) {
        ASSERT_TRUE(ann.Plays("until shown \"Gather at the beacon\""));
        // The radar points where the display sends one.
        EXPECT_TRUE(
            ann.Ask([&] { return TheHub().MainObjective == TheMode<StagedMode>().stages[stage]->mainBase; }));
        ASSERT_TRUE(ann.Plays(RunTo(ann.Ask([&] { return BeforeBase(stage); }), 10)));
        ASSERT_TRUE(ann.Sees([&] { return TheMode<StagedMode>().currentLevel == stage; }, 1)) << stage;
        // Each stage begins with its own first wave.
        EXPECT_EQ(ann.Ask([] { return TheDirector().state; }), WaveManager::Spawnstate::GameStarting);
        // The swarm waits where somebody fell.
        const Vector3 comeback = ann.Ask([] { return StartingPlace(0, 0)->transform.Position(); });
        EXPECT_GT(Distance(comeback, ann.Ask([&] { return BeforeBase(stage); })), 30) << stage;
        // The next one calls only when this beacon has been held.
        if (stage + 1 < StagesOf(ann)) {
            EXPECT_TRUE(ann.Plays("until shown \"Hold out for the next beacon\""));
            // Its ring is for gathering, and they have gathered.
            EXPECT_TRUE(ann.Ask([] {
                // A beacon that has no ring passes, so the check fails just on a ring that exists
                // and is still shown.
                return std::ranges::none_of(FindAll<Beacon>(), [](const Ref<Beacon>& beacon) {
                    return beacon->survivalRadius && beacon->survivalRadius->IsActive();
                });
            }));
        }
    }
    // Standing at it wins nothing until it has opened.
    ASSERT_TRUE(ann.Plays(R"(
        until shown "Time to extraction: 00:0"
        until count ExtractionShip is 1
        wait 1)"));
    ann.game.Do([] {
        // Also whoever looks the other way learns that it comes, and where.
        const PlayerHUDController& hud = *ZelvorPlayerController::instance->HUD;
        EXPECT_TRUE(hud.WaveClearPanel->IsActive());
        EXPECT_EQ(hud.mainMessage->Get(), "Gather at the ship");
        const std::vector<Vector3>& trail = FindFirst<DrawnWay>()->pathTrail->points;
        // An empty trail has no back(), so this is an ASSERT and stands before the distance is
        // taken.
        ASSERT_FALSE(trail.empty());
        SceneObject& ship = TheMode<GameControllerSurvival>().extractionShip->object;
        EXPECT_LT(Distance(trail.back(), ship.FindChild("Exit")->transform.Position()), 2.5f);
    });
    ASSERT_TRUE(ann.Plays(R"(
        wait 7
        expect state is GameInProgress
        expect count ShipLocalizator is 0)"));
    EXPECT_TRUE(EndsWith(ann, true, "You are aboard"));
    // Both halves are needed: the ship must be higher than 15, and she must be within 10 of it, or
    // it would have flown off without her.
    EXPECT_TRUE(ann.Sees([] {
        const Vector3 ship = TheMode<GameControllerSurvival>().extractionShip->hull->transform.Position();
        const Vector3 player = RigTravel::Feet(*ZelvorPlayerController::instance);
        return ship.y > 15 && Distance(ship, player) < 10;
    })) << "They fly home";
}

TEST(Victory, ConquerEndsWithTheLastNest) {
    Story story;
    Story::Player& ann = AloneIn(story, "PerovskiteMountains", GameType::Conquer);
    ASSERT_TRUE(ann.Plays("press Start \n until shown \"nests remaining\""));
    ann.game.Do(SlayAllNestsButTheMain);
    ASSERT_TRUE(ann.Plays("until shown \"1 nest remaining\""));
    const Vector3 nest = ann.Ask([] { return Overmind::instance->mainBase->transform.Position(); });
    // It goes there again after a death.
    ASSERT_TRUE(ann.Plays(RunTo(nest, 14) + "play shooter"));
    ann.game.Do([] {
        const Ref<ZelvorCharacter> me = ZelvorCharacter::Local();
        // If she has fallen already, a further blow would prove nothing, so it is left out.
        if (me->IsDead)
            return;
        me->TakeDamage(1000, DamageType::KillVolume, 0, me->object, me->object);
        EXPECT_FALSE(me->IsDead) << "The last aliens spoil no victory.";
    });
    EXPECT_TRUE(ann.Plays(
        "wait 3 \n expect shown \"Total score\" is 0 \n expect shown \"The last nest is destroyed\""))
        << "It should be seen to burst.";
    EXPECT_TRUE(EndsWith(ann, true, "The last nest is destroyed"));
}

TEST(Victory, TheWarEndsWithAFinaleForAll) {
    Story story;
    Story::Player& ann = HostIn(story, "ZephyrCore", GameType::Conquer);
    Story::Player& ben = JoinIn(story, "Ben", "ZephyrCore");
    ASSERT_TRUE(ann.Plays("press Start \n until shown \"nests remaining\" \n until count enemy > 0"));
    ann.game.Do([] {
        // The loop walks a copy of the list, since a slain nest may be taken out of the original,
        // which would upset the loop.
        for (const Ref<AlienSpawner>& nest : std::vector(Overmind::instance->spawners))
            Slay(*nest);
    });
    const auto isAboard = [] { return ZelvorCharacter::Local()->isInVehicle; };
    for (Story::Player* player : {&ann, &ben})
        EXPECT_TRUE(player->Plays("until state is GameEnded"));
    // The finale is checked in its order: after 1 there are still enemies, within a patience of 7
    // they are gone while both players are still on foot, and within 14 after that both are
    // aboard.
    EXPECT_TRUE(ann.Plays("wait 1 \n expect count enemy > 0"));
    for (Story::Player* player : {&ann, &ben})
        EXPECT_TRUE(player->Plays("patience 7 \n until count enemy is 0"));
    for (Story::Player* player : {&ann, &ben}) {
        EXPECT_TRUE(player->Ask([] { return FindByPath("/Finale/Sunrise")->IsActive(); }));
        EXPECT_FALSE(player->Ask(isAboard));
    }
    // The light fells those near it at once, long before the ship leaves.
    for (Story::Player* player : {&ann, &ben})
        EXPECT_TRUE(player->Sees(isAboard, 14));
    EXPECT_TRUE(ann.Plays("wait 6 \n expect shown \"Total score\" is 0"));
    EXPECT_TRUE(EndsWith(ann, true, "The last nest is destroyed"));
    EXPECT_TRUE(EndsWith(ben, true, "The last nest is destroyed"));
}

TEST(Omens, StandAtTheTunnelOfTheNextWaveUntilItComes) {
    // Being constexpr, the index can be used in the lambdas below without being captured.
    constexpr int Tunnel = 4;
    Story story;
    Story::Player& ann = AloneIn(story, "SnowCaves", GameType::Defense);
    ann.game.Do([] {
        Wave& first = TheDirector().waves.front();
        // With the override on, the main attack of the first wave goes to tunnel 4, so the test
        // knows which omen to watch. The countdown of 3 leaves room to look after 1, before the
        // wave has come.
        first.mainAttackOverride = true;
        first.mainAttackIndex = Tunnel;
        TheDirector().gameStartCoolDown = 3;
    });
    const auto isShown = [] { return TheHub().object.Get<WaveOmens>()->omens[Tunnel]->IsActive(); };
    EXPECT_FALSE(ann.Ask(isShown));
    ASSERT_TRUE(ann.Plays("press Start \n wait 1"));
    EXPECT_TRUE(ann.Ask(isShown));
    EXPECT_EQ(ann.Ask([] {
        const SceneObject& omen = *TheHub().object.Get<WaveOmens>()->omens[Tunnel];
        return omen.GetBelow<LocalizationUIText>(Inactive::Include)->object.Get<Text>()->Get();
    }),
              "Main attack");
    ASSERT_TRUE(ann.Plays("until count enemy > 0"));
    EXPECT_FALSE(ann.Ask(isShown));
}

TEST(Victory, BothSidesBeginWithAWholeGateAndTheSameWays) {
    Story story;
    AloneIn(story, "Quarry", GameType::CaptureTheFlag).game.Do([] {
        const GameControllerCTF& mode = *TheHub().object.Get<GameControllerCTF>();
        for (const int side : {0, 1}) {
            // The first check holds the gate's health against what the mode prescribes, the second
            // against its full 100. A gate that began with the right health but a wrong maximum
            // would fail the second.
            EXPECT_EQ(ZelvorActor::Of(mode.GateOf(side))->CurrentHealth, mode.gateHealth);
            EXPECT_EQ(mode.HealthOfGate(side), 100);
        }
        // In Supremacy a gate stands here, nearer to one side than to the other.
        EXPECT_TRUE(Paths::instance->NearestPoint({4.4f, 0, -2.2f}, 0.5f));
    });
}

TEST(Victory, TheRivalGateIsShotDown) {
    Story story;
    Story::Player& ann = AloneIn(story, "Quarry", GameType::CaptureTheFlag);
    ASSERT_TRUE(ann.Plays("press Start \n until shown \"Destroy the rival gate\""));
    const Vector3 gate = ann.Ask([] { return PlaceBefore(*TheHub().MainObjective)->transform.Position(); });
    // Shooting down a whole gate takes long, hence the patience of 300.
    ASSERT_TRUE(ann.Plays(RunTo(gate, 3) + "patience 300 \n fight until state is GameEnded"));
    EXPECT_TRUE(EndsWith(ann, true, "The rival gate has fallen"));
    EXPECT_GT(ann.Ask([] { return AppSettings::instance->totalExpPoints; }), 0) << "The gate earns points.";
    // That bar is for one's own.
    EXPECT_EQ(ann.Ask(WeakestShown), 1);
}

TEST(Victory, TheRightSideLeadsAlsoWhenItsBestPlayerWhoWasTheMasterHasLeft) {
    // Hers is the first side.
    struct Case {
        // Her kills stay at 5 and her score at 500 throughout, set before she leaves, so myKills
        // and myScore are to be read against these two numbers.
        GameType mode;
        int herPoints, myPoints, myKills, myScore;
        bool iLead;
    };
    using enum GameType;
    const Case cases[] = {{Supremacy, 57, 51, 9, 900, false},    {Supremacy, 51, 57, 0, 0, true},
                          {Supremacy, 51, 51, 0, 501, false},    {Supremacy, 0, 0, 9, 499, false},
                          {TeamDeathMatch, 0, 0, 4, 900, false}, {TeamDeathMatch, 0, 0, 6, 0, true},
                          {TeamDeathMatch, 0, 0, 5, 501, false}, {TeamDeathMatch, 0, 0, 5, 500, false}};
    Story story;
    Story::Player& ann = HostIn(story, "Icefield", Supremacy);
    Story::Player& ben = JoinIn(story, "Ben", "Icefield");
    ASSERT_EQ(ben.Ask(GameControllerBase::MyTeam), 1);
    ann.game.Do(
        [] { network->Client().SetMyProperties({PlayerKeys::Kills.Is(5), PlayerKeys::Score.Is(500)}); });
    // Her kills and score have to reach Ben before she is removed, for they must still count when
    // she is gone.
    story.peers.Run(0.5f);
    story.peers.Remove(ann.game);
    ASSERT_TRUE(ben.Sees([] { return network->Room().IsMaster(); }));
    // The fields count from 1 and the teams from 0, so timeScoreTeam1 belongs to Ann's team 0 and
    // timeScoreTeam2 to Ben's team 1.
    const auto setPoints = [](int hers, int mine) {
        TheMode<GameControllerSupremacy>().timeScoreTeam1 = hers;
        TheMode<GameControllerSupremacy>().timeScoreTeam2 = mine;
    };
    ben.game.Do([&] {
        // The mode in play is kept here, because the deathmatch cases run with none in place. It
        // is put back after each case, as the ending played below needs it too.
        const Ref<MatchMode> gates = MatchMode::played;
        for (const Case& it : cases) {
            setPoints(it.herPoints, it.myPoints);
            AppSettings::instance->gameType = it.mode;
            MatchMode::played = it.mode == Supremacy ? gates : nullptr;
            network->Client().SetMyProperties(
                {PlayerKeys::Kills.Is(it.myKills), PlayerKeys::Score.Is(it.myScore)});
            // The distance from the first element is the number of the case in the table, counted
            // from 0.
            EXPECT_EQ(TheHub().LeadingTeam() == 1, it.iLead) << "case " << &it - cases;
            MatchMode::played = gates;
        }
        AppSettings::instance->gameType = Supremacy;
    });
    ASSERT_TRUE(ben.Plays("press Start \n wait 1"));
    // After the bare comparisons comes a real ending: at 51 to 57 with 0.5 left, Ben must win,
    // although he has taken over from a master of the other side.
    ben.game.Do([&] {
        setPoints(51, 57);
        AppSettings::instance->durationType = DurationType::FixedTime;
        TheDirector().gameCountDown = 0.5f;
    });
    EXPECT_TRUE(EndsWith(ben, true, "Time is up"));
}

TEST(Victory, InBothDeathmatchesTheKillerLeadsWhenTimeIsUp) {
    for (const GameType mode : {GameType::DeathMatch, GameType::TeamDeathMatch}) {
        SCOPED_TRACE(std::string(NameOf(mode)));
        Story story;
        Story::Player& ann = HostIn(story, "Quarry", mode);
        Story::Player& ben = JoinIn(story, "Ben", "Quarry");
        ASSERT_TRUE(ann.Plays("press Start \n wait 1 \n expect count WarpGate is 0"));
        // Ben is put 8 ahead of Ann in the direction she faces, so that she finds him at once.
        const Vector3 prey = ann.Ask([] { return Senses::Feet() + Senses::Facing().Forward() * 8; });
        PutAt(ben, prey);
        ASSERT_TRUE(ann.Plays("fight until kills >= 1"));
        ann.game.Do([] {
            // The clock is shortened after the kill, so that time can't run out while the two are
            // still level. The one kill is what separates winner and loser in both modes.
            AppSettings::instance->durationType = DurationType::FixedTime;
            TheDirector().gameCountDown = 1.5f;
        });
        EXPECT_TRUE(EndsWith(ann, true, "Time is up"));
        EXPECT_TRUE(EndsWith(ben, false, "Time is up"));
    }
}

}  // namespace
