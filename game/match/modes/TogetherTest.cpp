/*
 * Plays matches with two or three players over a bad line and checks that shared state survives
 * joining and leaving. A Party starts the match with Ann as host and Ben as guest. LetCidJoin
 * brings in a third player, ExpectAgreement compares the three games, and LeaveCidAlone removes
 * the first two, so that Cid must carry the match on as master. State to be compared is squeezed
 * into one string, so a single equality covers it. A Party holds its waves back from the start, so
 * tests that need them release them or set their own.
 */
#include "engine/content/Templates.h"
#include "engine/objects/Create.h"
#include "engine/panels/Text.h"
#include "game/actors/LivingActors.h"
#include "game/actors/ZelvorStructure.h"
#include "game/actors/hive/AlienSpawner.h"
#include "game/command_ui/hud/PlayerHUDController.h"
#include "game/interaction/VRInteractableItem.h"
#include "game/match/modes/SnowRescueController.h"
#include "game/match/modes/TestModes.h"
#include "game/match/modes/objects/ZelvorPayload.h"

namespace {

/// Ann and Ben have begun a match over a bad line, and no wave comes. Cid joins when the story says so.
struct Party {
    // The story is already built when HostIn runs, because members are initialised in the order of
    // their declaration and story stands first. With ann declared above it, HostIn would get an
    // object that doesn't exist yet.
    Party(const char* level, GameType mode, const std::string& map = "")
        : level(level), ann(HostIn(story, level, mode, map)) {
        // The bad line begins after Ann has hosted and before Ben joins, so his joining already
        // goes through the delay and the loss.
        story.peers.Weather() = {.delay = 0.1f, .loss = 0.05f};
        ben = &JoinIn(story, "Ben", level);
        ann.game.Do(HoldBackWaves);
        EXPECT_TRUE(ann.Plays("press Start"));
        EXPECT_TRUE(ben->Plays("until state is GameInProgress \n wait 0.3"));
    }

    // Cid comes into a match that is already running. His game holds its waves back too, since it
    // may be the one that runs them once the others have gone. The run of 1 gives the state of the
    // match time to reach him before a test compares anything.
    Story::Player& LetCidJoin() {
        cid = &JoinIn(story, "Cid", level);
        cid->game.Do(HoldBackWaves);
        story.peers.Run(1);
        return *cid;
    }
    /// What that says on all three.
    void ExpectAgreement(const std::function<std::string()>& view) {
        // Ann's game is the yardstick for the other two. cid is null until LetCidJoin has been
        // called, so that call has to come first.
        EXPECT_EQ(ben->Ask(view), ann.Ask(view));
        EXPECT_EQ(cid->Ask(view), ann.Ask(view));
    }
    // Ann leaves first, so Ben is still in the room when its host goes; after him Cid must be the
    // master. Whatever a test wants to know from Ann or Ben has to be asked before this.
    void LeaveCidAlone() {
        story.peers.Remove(ann.game);
        story.peers.Remove(ben->game);
        EXPECT_TRUE(cid->Plays("until players is 1 \n expect master"));
    }

    Story story;
    const char* level;
    Story::Player& ann;
    Story::Player *ben = nullptr, *cid = nullptr;
};

// Puts the current stage, its task and the visibility of the bases into one string, which for two
// stages ends like "hidden shown". A difference in one of them fails the comparison, and the
// failure prints both versions.
std::string StagesAsSeen() {
    const StagedMode& mode = TheMode<StagedMode>();
    std::string seen = std::to_string(mode.currentLevel) + " " + mode.Task();
    for (const Ref<StageConfig>& stage : mode.stages)
        seen += stage->mainBase->IsActive() ? " shown" : " hidden";
    return seen;
}

// Gives the health left and the health at the start together, as in "750 of 1875", so that a
// comparison covers the maximum as well as the damage.
std::string CollectorsHealth() {
    const ZelvorActor& collector = *TheMode<GameControllerProtect>().actorToProtect->Get<ZelvorActor>();
    return std::to_string(collector.CurrentHealth) + " of " + std::to_string(collector.StartingHealth);
}

// Sets two records of a gate side by side: the owner the mode keeps and the team on the gate's
// actor. A gate may read "0 0 alive", and if the two drift apart in one game, its string no longer
// matches. MatchMode::played must be set, as its stages are walked.
std::string GatesAsSeen() {
    std::string seen = std::to_string(FindAll<AlienSpawner>().size()) + " nests";
    for (int index = 0; const Ref<StageConfig>& stage : MatchMode::played->stages) {
        const ZelvorActor& gate = *stage->mainBase->Get<ZelvorActor>();
        seen += ", " + std::to_string(TheMode<BasesMode>().OwnerOf(index++)) + " " +
                std::to_string(gate.teamId) + (gate.IsDead ? " dead" : " alive");
    }
    return seen;
}

// Puts the player before the gate, plays the steps that CaptureOf gives, and waits up to 2 for the
// mode to name the player's team as owner. An ASSERT here leaves just this function, so callers
// wrap it in ASSERT_NO_FATAL_FAILURE to stop as well.
void Captures(Story::Player& player, int gate) {
    PutAt(player, player.Ask([&] { return BeforeBase(gate); }));
    ASSERT_TRUE(player.Plays("wait 0.5" + player.Ask([&] { return CaptureOf(gate); }) + "tap G"));
    ASSERT_TRUE(player.Sees([&] { return TheMode<BasesMode>().OwnerOf(gate) == TheHub().MyTeam(); }, 2));
}

TEST(Together, WhatStandsAtABaseLeftBehindTakesNobodysSupply) {
    Party party("DesertProtect", GameType::Protect);
    const auto supply = [] { return ZelvorPlayerController::instance->currentSupply; };
    for (Story::Player* player : {&party.ann, party.ben})
        player->game.Do([] {
            // Two things at two bases make four, and at 2 apiece they cost a player 8. The supply
            // is added by hand next to actorSupply, so that what is taken matches what can be
            // given back.
            constexpr float Each = 2;
            for (const char* thing : {"Turret", "CombatDroid"})
                for (const int base : {0, 1}) {
                    network->Create(thing, BeforeBase(base), {})->Get<ZelvorActor>()->actorSupply = Each;
                    ZelvorPlayerController::instance->currentSupply += Each;
                }
        });
    party.story.peers.Run(1);
    EXPECT_EQ(party.ben->Ask(supply), 8);
    // As on a map whose last base has not come.
    party.ben->game.Do([] { TheMode<StagedMode>().stages.back()->mainBase = nullptr; });
    // The stage is ended in Ann's game, yet Ben's supply must fall as well, although the last base
    // is null in his game.
    party.ann.game.Do([] { TheHub().StageEnded.Raise(); });
    party.story.peers.Run(1);
    // Units can follow, and one turret waits there already.
    EXPECT_EQ(party.ann.Ask(supply), 6);
    // 8 less 2 is 6: the turret at base 0 gives its share back, while both droids and the turret
    // at base 1 keep theirs.
    EXPECT_EQ(party.ben->Ask(supply), 6);
    party.ann.game.Do([] {
        // Ben's structures stand in Ann's game too, so the owner's number picks out hers. One
        // turret of hers is left, which takes 6 down to 4; a second refund for the turret at base
        // 0 would end at 2.
        for (const Ref<ZelvorActor>& actor : livingActors->All())
            if (actor->object.Get<ZelvorStructure>() && actor->ownerId == network->Room().Me().number)
                actor->ActorDeath();
    });
    EXPECT_EQ(party.ann.Ask(supply), 4) << "Each gives back what it takes, once";
}

TEST(Together, AGuestReadsOfNestsOnlyWhenTheLastOneHasFallen) {
    Party party("DesertProtect", GameType::Protect);
    std::vector<std::string> news;
    party.ben->game.Do([&] {
        // The main message is noted at the moment the event is raised in Ben's game, which ties
        // the wording to the event that brought it.
        TheDirector().WaveClearedEvent.Listen(
            [&] { news.push_back(PlayerHUDController::Current()->mainMessage->Get()); });
    });
    party.ann.game.Do([] {
        // Four waves are set though three clearings are awaited, so that none of the three is the
        // end of the last wave.
        TheDirector().waves.assign(4, WaveOfRunners(1, 0));
        ReleaseWaves();
    });
    // The last one's death reaches him together with the news.
    ASSERT_TRUE(party.ben->Sees(
        [&] {
            party.ann.game.Do([] {
                // This check runs again and again, so a flat 0.3 would keep winding the countdown
                // up and the next wave would not come. std::min shortens a long countdown and lets
                // one below 0.3 run out.
                TheDirector().waveCountdown = std::min(TheDirector().waveCountdown, 0.3f);
                SlayAllEnemies();
            });
            return news.size() == 3;
        },
        30));
    EXPECT_THAT(news, testing::Each("ENEMIES CLEARED"));
    party.ann.game.Do([] {
        // With one nest pending, a single report of a destroyed nest brings the count to none, and
        // no real nest has to be fought for it.
        TheDirector().pendingSpawners = 1;
        TheDirector().OnAlienSpawnerDestroyed();
    });
    ASSERT_TRUE(party.ben->Sees([&] { return news.size() == 4; }, 2));
    EXPECT_EQ(news.back(), "The nests here are destroyed");
}

TEST(Together, ANewcomerFinishesAnEscortFromItsCheckpoint) {
    Party party("SnowProtect", GameType::Protect);
    // A rest of 12 leaves time for Cid to join and for the others to go while the checkpoint still
    // holds, which is asked again once he is alone.
    party.ann.game.Do([] { TheMode<StagedMode>().escortCheckpointTime = 12; });
    ASSERT_TRUE(party.ann.Sees([] { return TheMode<StagedMode>().isAtCheckPoint; }, 60));
    int starts = 0;
    // Counting begins after the real start, so starts stays at 0 unless Cid's joining makes Ann's
    // game begin afresh.
    party.ann.game.Do([&] { TheHub().GameStarted.Listen([&] { ++starts; }); });
    Story::Player& cid = party.LetCidJoin();
    EXPECT_EQ(starts, 0);
    party.ExpectAgreement(StagesAsSeen);
    const auto rest = [] { return TheMode<StagedMode>().checkPointTimer; };
    // The timer runs on in both games and news of it comes late over the bad line, hence the slack
    // of 1.5.
    EXPECT_NEAR(cid.Ask(rest), party.ann.Ask(rest), 1.5f);
    EXPECT_LT(cid.Ask([] { return Distance(Senses::Feet(), BeforeBase(1)); }), 20);

    party.LeaveCidAlone();
    ASSERT_TRUE(cid.Ask([] { return TheMode<StagedMode>().isAtCheckPoint; }));
    ASSERT_TRUE(cid.Sees([] { return TheMode<StagedMode>().IsLastStage(); }, 120));
    PutAt(cid, cid.Ask([] { return BeforeBase(3); }));
    // His waves have been held back since he joined, so he has to let them go himself before there
    // is a last fight to win.
    cid.game.Do(ReleaseWaves);
    ASSERT_TRUE(cid.Plays("fight until state is GameEnded"));
    EXPECT_TRUE(EndsWith(cid, true, "The last base has held"));
}

// The collector has 625 health a head: 1250 with two players, 1875 with three and 625 with one.
// When the number of players changes, the share of health that is left stays the same.
TEST(Together, TheCollectorIsAsToughAsItsPlayersAreMany) {
    Party party("SnowProtect", GameType::Protect);
    EXPECT_EQ(party.ann.Ask(CollectorsHealth), "1250 of 1250");
    party.ann.game.Do([] {
        ZelvorActor& collector = *TheMode<GameControllerProtect>().actorToProtect->Get<ZelvorActor>();
        collector.CurrentHealth = 500;
        // Writing CurrentHealth changes Ann's copy; ShareState then passes it on, so that the
        // other games can be held against hers.
        collector.ShareState();
    });
    Story::Player& cid = party.LetCidJoin();
    party.ExpectAgreement(CollectorsHealth);
    // 500 of 1250 is a share of 0.4, and 0.4 of 1875 is 750.
    EXPECT_EQ(cid.Ask(CollectorsHealth), "750 of 1875");
    party.LeaveCidAlone();
    // The same share of 0.4 makes 250 of 625, now worked out with Cid as master.
    EXPECT_EQ(cid.Ask(CollectorsHealth), "250 of 625");
}

TEST(Together, ThePayloadChangesHandsAndKeepsItsClock) {
    Party party("DesertProtectVuxo", GameType::Protect);
    const auto place = [] { return FindFirst<ZelvorPayload>()->transform.Position(); };
    const Vector3 start = party.ann.Ask(place);
    // The steps go within reach, look at the payload and tap G to pick it up; the same key puts it
    // down again. The last wait gives the others time to learn of it.
    const std::string takes = "walk Payload 1.2 \n look Payload \n wait 0.1 \n tap G \n wait 0.5 \n";
    ASSERT_TRUE(party.ben->Plays(takes + "walk " + AsThing(start + Vector3{14, 0, 0}) + "\n wait 1"));
    EXPECT_GT(Distance(party.ann.Ask(place), start), 10);
    // What another carries can't be taken, so no sign may ask for it.
    EXPECT_EQ(party.ann.Ask([] { return FindFirst<ZelvorPayload>()->signText->Get(); }), "Defend");
    ASSERT_TRUE(party.ann.Plays(takes));
    // Carrying the payload turns teleporting off, as the check on Cid shows below. That it is
    // still on here tells that Ann's tap has taken nothing from Ben.
    EXPECT_TRUE(party.ann.Ask([] { return ZelvorPlayerController::instance->teleportEnabled; }));

    Story::Player& cid = party.LetCidJoin();
    EXPECT_LT(Distance(cid.Ask(place), party.ben->Ask(place)), 1);
    const auto clock = [] { return FindFirst<ZelvorPayload>()->countDownTimer; };
    // The clock has to be read while Ann is still there. The slack of 2 in the check below covers
    // the time that the leaving itself takes.
    const float left = party.ann.Ask(clock);
    party.LeaveCidAlone();
    ASSERT_TRUE(cid.Plays("wait 2"));
    EXPECT_NEAR(cid.Ask(clock), left - 2, 2);
    ASSERT_TRUE(cid.Plays(takes));
    EXPECT_FALSE(cid.Ask([] { return ZelvorPlayerController::instance->teleportEnabled; }));
    ASSERT_TRUE(cid.Plays("tap G \n wait 0.2"));
    cid.game.Do([] {
        // Now a player who moves by teleporting picks it up. FPSMode has to be off at the moment
        // the event is raised, as that is when the pickup is dealt with, and is set back to true
        // straight after.
        AppSettings& settings = *AppSettings::instance;
        settings.locomotionType = AppSettings::LocomotionType::Teleport;
        settings.FPSMode = false;
        FindFirst<ZelvorPayload>()->interactable->pickupEvent.Raise();
        settings.FPSMode = true;
        EXPECT_TRUE(ZelvorPlayerController::instance->teleportEnabled) << "or they couldn't move at all";
    });
}

TEST(Together, ThePayloadFallsWhereItsBearerLeavesTheRoom) {
    Party party("DesertProtectVuxo", GameType::Protect);
    const auto place = [] { return FindFirst<ZelvorPayload>()->transform.Position(); };
    const std::string takes = "walk Payload 1.2 \n look Payload \n wait 0.1 \n tap G \n wait 0.5 \n";
    // Ann picks it up and drops it first, so that dropped is measured with the payload at rest,
    // and Ben's 14 are counted from there.
    ASSERT_TRUE(party.ann.Plays(takes + "tap G \n wait 4"));
    const Vector3 dropped = party.ann.Ask(place);
    ASSERT_TRUE(party.ben->Plays(takes + "walk " + AsThing(dropped + Vector3{14, 0, 0}) + "\n wait 1"));
    const Vector3 carried = party.ann.Ask(place);
    EXPECT_GT(Distance(carried, dropped), 10);

    // Ben's game goes while he still carries the payload, so Ann's has to take it over and let it
    // fall.
    party.story.peers.Remove(party.ben->game);
    ASSERT_TRUE(party.ann.Plays("until players is 1 \n wait 4"));
    // Flat leaves the height out: this check asks whether it stayed near the place where he
    // carried it, and the next one whether it sank by more than 0.3.
    EXPECT_LT(Distance(party.ann.Ask(place).Flat(), carried.Flat()), 2);
    EXPECT_LT(party.ann.Ask(place).y, carried.y - 0.3f) << "It hangs in the air";
}

/// As a changed game does it, which neither grips it nor brings it back.
void SinkPayload(Story::Player& stranger, float depth) {
    // The payload's own behaviour is switched off before the move, so that the stranger's game
    // can't put it right. Taking ownership comes next, which makes his position count for the
    // others, and then it goes straight down by depth.
    stranger.game.Do([&] {
        ZelvorPayload& payload = *FindFirst<ZelvorPayload>();
        payload.SetEnabled(false);
        EXPECT_TRUE(payload.object.Get<NetworkView>()->SetOwner(network->Room().Me().number));
        payload.transform.SetPosition(payload.transform.Position() - Vector3::Up * depth);
    });
}

TEST(Together, ThePayloadComesBackFromWhereAStrangerHasSunkIt) {
    const auto place = [] { return FindFirst<ZelvorPayload>()->transform.Position(); };
    // A depth of 300 puts it far out of the level, and 2 just below its place. In the third round
    // the repair falls to somebody who joined after the sinking and has not seen the payload where
    // it belongs.
    for (const auto& [depth, isLeftToNewcomer] :
         {std::pair{2.0f, false}, std::pair{300.0f, false}, std::pair{300.0f, true}}) {
        SCOPED_TRACE(std::to_string(depth) + (isLeftToNewcomer ? ", for a newcomer" : ""));
        Party party("DesertProtectVuxo", GameType::Protect);
        party.story.peers.Run(2);
        const Vector3 start = party.ann.Ask(place);
        SinkPayload(*party.ben, depth);
        party.story.peers.Run(1);
        EXPECT_NEAR(party.ann.Ask(place).y, start.y - depth, 0.1f);
        // Just one branch is evaluated, so Cid joins in the newcomer's round alone. He comes after
        // the sinking but before Ann is removed, so he is there to inherit the match.
        Story::Player& heir = isLeftToNewcomer ? party.LetCidJoin() : party.ann;
        if (isLeftToNewcomer)
            party.story.peers.Remove(party.ann.game);
        party.story.peers.Remove(party.ben->game);
        ASSERT_TRUE(heir.Plays("until players is 1 \n wait 5"));
        EXPECT_NEAR(heir.Ask(place).y, start.y, 0.5f);
        // It may have come to the heir's own feet.
        ASSERT_TRUE(heir.Plays("walk " + AsThing(start) +
                               "\n walk Payload 1.2 \n look Payload \n wait 0.1 \n tap G \n wait 0.5"));
        EXPECT_TRUE(heir.Ask([] { return FindFirst<ZelvorPayload>()->IsCarried(); }));
    }
}

TEST(Together, ThePayloadStaysWhereAMapPutsIt) {
    Party party("WorldBuilder", GameType::Protect, SampleMap(4));
    const auto place = [] { return FindFirst<ZelvorPayload>()->transform.Position(); };
    const Vector3 start = party.ann.Ask(place);
    EXPECT_GT(start.y, party.ann.Ask([] { return BeforeBase(0); }).y + 1) << "It came down on the gate";
    // On some maps the players begin on a rock, and have to fly to it.
    party.ben->game.Do([] {
        for (const Ref<SceneObject>& rock : TheHub().playerSpawnLocationsA)
            rock->transform.SetPosition({0, 500, 0});
    });
    party.story.peers.Remove(party.ann.game);
    ASSERT_TRUE(party.ben->Plays("until players is 1 \n wait 5"));
    EXPECT_LT(Distance(party.ben->Ask(place).Flat(), start.Flat()), 0.5f);
    const std::string payload = AsThing(party.ben->Ask(place));
    // She has gone, so Ben carries it 13 away, drops it and waits 6. More than 10 from the start
    // at the end means that a dropped payload stays where it was put down.
    ASSERT_TRUE(party.ben->Plays("walk " + payload + " 1.2 \n look " + payload + "\n wait 0.1 \n tap G \n" +
                                 "walk " + AsThing(start + Vector3{13, 0, 0}) + "\n tap G \n wait 6"));
    EXPECT_GT(Distance(party.ben->Ask(place), start), 10) << "It went back to where it came in";
}

TEST(Together, SurvivalWaitsNeitherForItsDeadNorForEverForOthers) {
    Party party("WorldBuilder", GameType::Survival, SampleMap(11));
    Story::Player &ann = party.ann, &ben = *party.ben;
    // The stage is captured by value, because the function handed back outlives this call and its
    // parameter.
    const auto stageIs = [](int stage) {
        return [=] { return TheMode<StagedMode>().currentLevel == stage; };
    };
    // Ann stands 3 to one side of the base and Ben 3 to the other, so that they gather without
    // sharing one spot.
    const auto gatherAt = [&](int stage) {
        for (Story::Player* player : {&ann, &ben})
            PutAt(*player,
                  player->Ask([&] { return BeforeBase(stage); }) + Vector3{player == &ann ? 3.0f : -3, 0, 0});
    };
    ben.game.Do([] {
        ZelvorCharacter& me = *ZelvorCharacter::Local();
        me.TakeDamage(1000, DamageType::KillVolume, 0, me.object, me.object);
    });
    party.story.peers.Run(1);
    PutAt(ann, ann.Ask([] { return BeforeBase(1); }));
    // Ben is dead, so Ann alone must be enough to begin the stage within 2.
    ASSERT_TRUE(ann.Sees(stageIs(1), 2));
    ann.game.Do([] {
        for (const Ref<ZelvorCharacter>& player : TheHub().players)
            if (player->IsDead)
                player->ReviveActor();
        TheMode<GameControllerSurvival>().extractionShipTimer = 12;
    });
    // Ben stands still where he fell.
    ASSERT_TRUE(ann.Sees([] { return TheMode<StagedMode>().waitingForPlayers; }, 10));
    EXPECT_EQ(ben.Ask([] { return TheHub().LivesLeft(); }), 1) << "It was the last, and goes on.";
    const Vector3 second = ann.Ask([] { return BeforeBase(2); });
    PutAt(ann, second);
    // While Ben is missing the stage must not change within 25, but it must within the 8 after
    // that, so the wait ends between 25 and 33.
    EXPECT_FALSE(ann.Sees(stageIs(2), 25));
    ASSERT_TRUE(ann.Sees(stageIs(2), 8));
    party.story.peers.Run(0.5f);
    // Ben has not walked, so finding him within 15 of the base means that he was brought along.
    EXPECT_LT(Distance(ben.Ask(Senses::Feet), second), 15);
    for (int stage = 3; stage < ann.Ask([] { return TheMode<StagedMode>().CountStages(); }); ++stage) {
        party.story.peers.Run(0.5f);
        gatherAt(stage);
        ASSERT_TRUE(ann.Sees(stageIs(stage), 5)) << stage;
    }

    Story::Player& cid = party.LetCidJoin();
    party.ExpectAgreement(StagesAsSeen);
    party.LeaveCidAlone();
    ASSERT_TRUE(
        cid.Plays("expect shown \"Hold out for the ship\" \n until count ExtractionShip is 1 \n walk "
                  "ExtractionShip 11"));
    EXPECT_TRUE(EndsWith(cid, true, "Everybody is aboard"));
}

TEST(Together, ANewcomerHoldsAllGatesOfDomination) {
    Party party("SnowHill", GameType::Domination);
    // So that the nests don't hold the story up.
    party.ann.game.Do([] {
        for (const Ref<AlienSpawner>& nest : FindAll<AlienSpawner>())
            Slay(*nest);
    });
    // From afar, for another team, and beyond the gates.
    party.ben->game.Do([] {
        // The master has to refuse these requests. The count of 1 below is the gate that team 0
        // holds already; winning gate 2 would make it 2, and giving gate 0 away would make it 0.
        for (const auto [gate, team] : {std::pair(2, 0), {0, 1}, {9, 0}, {-1, -1}})
            TheHub().object.Get<NetworkView>()->Call(To::Master, "AskForBase", {gate, team});
    });
    party.story.peers.Run(0.5f);
    EXPECT_EQ(party.ann.Ask([] { return TheMode<BasesMode>().CountOf(0); }), 1);
    for (const int gate : {1, 2, 3})
        ASSERT_NO_FATAL_FAILURE(Captures(gate == 2 ? party.ann : *party.ben, gate));

    // A gate that falls is the aliens' again, and ends the countdown.
    party.ann.game.Do([] {
        EXPECT_NEAR(TheMode<BasesMode>().allBasesOnTimer, 180, 2);
        ZelvorActor& gate = *MatchMode::played->stages[0]->mainBase->Get<ZelvorActor>();
        gate.TakeDamage(100000, DamageType::KillVolume, 0, gate.object, {});
    });
    ASSERT_TRUE(party.ben->Plays("until shown \"BASE LOST\" \n wait 0.3"));
    EXPECT_FALSE(party.ben->Ask([] { return TheMode<BasesMode>().allBasesOn(); }));
    Story::Player& cid = party.LetCidJoin();
    party.ExpectAgreement(GatesAsSeen);
    ASSERT_NO_FATAL_FAILURE(Captures(cid, 0));

    // Ann's countdown is cut to 4, and the run of 1 lets that reach Cid before he is alone. If he
    // began again from 180, it would far outlast his patience of 5.
    party.ann.game.Do([] { TheMode<BasesMode>().allBasesOnTimer = 4; });
    party.story.peers.Run(1);
    party.LeaveCidAlone();
    ASSERT_TRUE(cid.Plays("patience 5"));
    EXPECT_TRUE(EndsWith(cid, true, "All bases are yours!"));
}

TEST(Together, ANewcomerWhoseMapIsStillBeingBuiltFindsTheGatesAsTheyAre) {
    Party party("SnowHill", GameType::Domination);
    ASSERT_NO_FATAL_FAILURE(Captures(party.ann, 1));
    // Cid is added by hand and not through LetCidJoin, because the listener below must be in place
    // before his scene loads. party.cid stays null, so ExpectAgreement can't be used in this test.
    Story::Player& cid = party.story.Add("Cid");
    // As a map holds its modes until it stands.
    Ref<MatchMode> held;
    cid.game.Do([&] {
        Game::Current()->scenes.Loaded.Listen([&](const Scene& scene, SceneMode) {
            if (scene.Name() != "SnowHill")
                return;
            held = GameControllerBase::instance->object.Get<GameControllerDomination>();
            // With the mode switched off, MatchMode::played stays empty while Cid is already in
            // the match. held keeps the mode at hand, so that it can be switched on later and has
            // to catch up with the gates.
            held->SetEnabled(false);
        });
    });
    ASSERT_TRUE(cid.Plays(
        "press \"Join a game\" \n press Ann \n until scene is SnowHill \n until health > 0 \n wait 2"));
    cid.game.Do([&] {
        EXPECT_FALSE(MatchMode::played);
        held->SetEnabled(true);
    });
    party.story.peers.Run(1);
    EXPECT_EQ(cid.Ask(GatesAsSeen), party.ann.Ask(GatesAsSeen));
}

TEST(Together, ANewcomerGoesOnWithTheScoresOfSupremacy) {
    Party party("Icefield", GameType::Supremacy);
    // Nothing counts until they have been counted down to the start.
    party.ann.game.Do([] { TheDirector().gameStartCoolDown = 0; });
    // Ben plays for the rivals here, as Ann's notice on the next line shows, so gate 0 earns them
    // points before Cid has come.
    ASSERT_NO_FATAL_FAILURE(Captures(*party.ben, 0));
    ASSERT_TRUE(party.ann.Plays("until shown \"The enemy took base A\""));
    for (const int gate : {1, 2, 3, 4})
        ASSERT_NO_FATAL_FAILURE(Captures(party.ann, gate));
    Story::Player& cid = party.LetCidJoin();
    ASSERT_EQ(cid.Ask(GameControllerBase::MyTeam), 0);
    party.ExpectAgreement(GatesAsSeen);
    const auto rivalScore = [] { return TheMode<GameControllerSupremacy>().timeScoreTeam2; };
    EXPECT_GT(cid.Ask(rivalScore), 3);
    EXPECT_NEAR(cid.Ask(rivalScore), party.ann.Ask(rivalScore), 1);

    // Gate 0 is the one still missing: with it, the team of Ann and Cid holds gates 0 to 4.
    ASSERT_NO_FATAL_FAILURE(Captures(cid, 0));
    party.story.peers.Run(3);
    party.LeaveCidAlone();
    ASSERT_TRUE(cid.Plays("patience 9"));
    EXPECT_TRUE(EndsWith(cid, true, "Your team has held all bases"));
}

TEST(Together, ANewcomerConquersTheHive) {
    Party party("PerovskiteMountains", GameType::Conquer);
    party.ann.game.Do(SlayAllNestsButTheMain);
    Story::Player& cid = party.LetCidJoin();
    // Compares how many nests are left and which is the main one. The id is used because the two
    // games hold different objects for the same nest.
    party.ExpectAgreement([] {
        return std::to_string(Overmind::instance->spawners.size()) + " " +
               std::to_string(Overmind::instance->mainBase->id);
    });
    EXPECT_GT(party.ben->Ask([] { return TheHub().Stats.GatheredResources; }), 0);
    EXPECT_EQ(cid.Ask([] { return TheHub().Stats.GatheredResources; }), 0) << "Cid is paid for old nests";
    party.LeaveCidAlone();
    const Vector3 nest = cid.Ask([] { return Overmind::instance->mainBase->transform.Position(); });
    ASSERT_TRUE(cid.Plays(RunTo(nest, 14) + "fight until state is GameEnded"));
    EXPECT_TRUE(EndsWith(cid, true, "The last nest is destroyed"));
}

TEST(Together, ANewcomerFindsTheRescueAsFarAsItHasCome) {
    Party party("SnowRescue", GameType::Protect);
    Story::Player& ann = party.ann;
    ann.game.Do([] {
        MatchMode::played->stages.back()->waves.assign(4, WaveOfRunners(1, 0));
        ReleaseWaves();
    });
    for (int stage = 1; stage <= 3; ++stage) {
        // The comma operator slays whatever is alive at each check and then compares the stage, so
        // waves are cleared as soon as they appear.
        ASSERT_TRUE(ann.Sees([&] { return SlayAllEnemies(), TheMode<StagedMode>().currentLevel == stage; }));
        PutAt(ann, ann.Ask([&] { return BeforeBase(stage); }));
    }
    ASSERT_TRUE(ann.Sees([] {
        SlayAllEnemies();
        // A countdown of 0 hurries the waves on until index 2 is reached; 1000 then keeps the next
        // one away while Cid joins and the others leave.
        TheDirector().waveCountdown = TheDirector().currentWaveIndex == 2 ? 1e3f : 0;
        return TheDirector().currentWaveIndex == 2;
    }));
    Story::Player& cid = party.LetCidJoin();
    party.ExpectAgreement([] { return TheDirector().target->Name(); });
    EXPECT_TRUE(cid.Plays("expect count \"Rescue post 2\" is 1 \n expect count \"Rescue post\" is 0"));

    // A group that still waits is as vital for the new master.
    party.LeaveCidAlone();
    cid.game.Do([] {
        ZelvorActor& last = *FindFirst<SnowRescueController>()->stage4Targets.back()->Get<ZelvorActor>();
        last.TakeDamage(100000, DamageType::KillVolume, 0, last.object, {});
    });
    EXPECT_TRUE(EndsWith(cid, false, "A group has fallen"));
}

TEST(Together, ANewMasterGoesOnWithTheNestsOfAStage) {
    const auto prolong = [] { MatchMode::played->stages[0]->waves.assign(3, WaveOfRunners(1, 0)); };
    const auto nestsAsSeen = [] {
        return std::to_string(TheDirector().pendingSpawners) + " of " +
               std::to_string(FindAll<AlienSpawner>().size());
    };
    Party party("DesertProtect", GameType::Protect);
    party.ann.game.Do([&] {
        prolong();
        // The stage and the director hold waves of their own, so both are given the same list.
        TheDirector().waves = MatchMode::played->stages[0]->waves;
        ReleaseWaves();
    });
    ASSERT_TRUE(party.ann.Sees([] { return TheDirector().pendingSpawners == 2; }));
    // Two nests are pending and one is slain, so Cid has to come in to a count of 1 and not to the
    // 2 the stage had before.
    party.ann.game.Do([] { Slay(*FindFirst<AlienSpawner>()); });
    Story::Player& cid = party.LetCidJoin();
    party.ExpectAgreement(nestsAsSeen);

    party.LeaveCidAlone();
    cid.game.Do([] {
        TheDirector().waves.assign(3, WaveOfRunners(1, 0));
        // The listener has to be there before the enemies are slain, or the clearing could pass
        // unheard and the countdown would run its full length.
        TheDirector().WaveClearedEvent.Listen([] { TheDirector().waveCountdown = 0.3f; });
        SlayAllEnemies();
    });
    ASSERT_TRUE(
        cid.Sees([] { return TheDirector().currentWaveIndex == 1 && !TheDirector().aliveEnemies.empty(); }));
    EXPECT_EQ(cid.Ask([] { return TheDirector().pendingSpawners; }), 1) << "The next wave has woken another";
    cid.game.Do([] {
        for (const Ref<AlienSpawner>& nest : FindAll<AlienSpawner>())
            if (!nest->IsDead)
                Slay(*nest);
    });
    party.story.peers.Run(1);
    EXPECT_EQ(cid.Ask([] { return TheMode<StagedMode>().currentLevel; }), 1);
}

TEST(Together, ANewcomerGetsAllSectionsAndNoGuestEndsTheMatch) {
    Party party("trials/sections", GameType::Protect);
    party.ann.game.Do(ReleaseWaves);
    ASSERT_TRUE(party.ann.Plays("fight until shown \"Go to next point\""));
    Story::Player& cid = party.LetCidJoin();
    // Cid has come in at the next base, which begins its stage.
    ASSERT_TRUE(cid.Sees([] { return !TheMode<StagedMode>().waitingForPlayers; }, 3));
    party.ExpectAgreement(StagesAsSeen);
    party.ExpectAgreement([] { return AsThing(BeforeBase(1)); });

    cid.game.Do([] {
        // Cid is a guest, so these calls in his game must leave the match running in Ann's, which
        // is checked after a wait of 1.
        TheHub().SetGameEnded(true);
        TheHub().SetGameEnded(false);
        TheHub().SetGameEndedTeams(0);
    });
    ASSERT_TRUE(party.ann.Plays("wait 1 \n expect state is GameInProgress"));
    const Vector3 exit = cid.Ask(Senses::Feet);
    for (Story::Player* player : {&party.ann, &cid})
        player->game.Do([&] {
            // The volume is made in Ann's and Cid's games at the spot where Cid stands, so he is
            // inside it at once and has no way to walk.
            Create(*Template("End volume"), {.position = exit})->transform.SetLocalScale({3, 5, 3});
        });
    EXPECT_TRUE(party.ann.Sees([] { return TheHub().LastGameWon; }, 4));
}

}  // namespace
