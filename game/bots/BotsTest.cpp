/*
 * Lets bots play matches and judges them by what comes of it: deaths, purchases, damage and
 * places. A BotMatch sets up map, mode and bots, Play or Run lets time pass, and Do and Ask run
 * code inside one player's game, where instance and FindAll mean that game's own objects. Since
 * the bots roll dice, the limits are wide and tell working behaviour from none, not good from
 * better. The last test uses two peers of a Story instead, to hand a bot from one master to the
 * next.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <utility>

#include "engine/network/Network.h"
#include "game/actors/orders/ControllableActor.h"
#include "game/bots/BotFootwork.h"
#include "game/match/modes/GameControllerCTF.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/units/testing/BotMatch.h"
#include "game/weapons/guns/VRGunHandler.h"

namespace {

TEST(Bots, FightBuyAndComeBackOnBothSides) {
    BotMatch match("Quarry", "TeamDeathMatch");
    const auto places = [&] {
        return match.watcher.Ask([] {
            std::vector<Vector3> all;
            for (const Ref<BotController>& bot : FindAll<BotController>())
                all.push_back(bot->transform.Position());
            return all;
        });
    };
    // A second to settle, so that the starts are not taken while the bots are still being placed.
    match.Play(1);
    const std::vector<Vector3> starts = places();
    match.Play(3);
    // Bots have to move before the match begins too. Each is measured against its own start, so
    // one that stands still fails the test even if the others run.
    for (std::size_t bot = 0; bot < starts.size(); ++bot)
        EXPECT_GT(Distance(places()[bot], starts[bot]), 2) << "while players are counted down";
    match.Hurry();
    // The watcher's comrades are weaker than their rivals, and would win no fight in this time.
    match.watcher.game.Do([] {
        for (const Ref<BotController>& bot : FindAll<BotController>())
            bot->myCharacter->CurrentHealth = 30;
    });
    BotMatch::Outcome outcome = match.Play(60);
    // Both sides are checked apart, as a sum would also pass when one side does all the dying.
    EXPECT_GT(outcome.deaths[0], 0);
    EXPECT_GT(outcome.deaths[1], 0);
    EXPECT_GT(outcome.kills, 1);
    EXPECT_GT(outcome.returns, 0);
    EXPECT_GT(outcome.mostUnits, 0);
    // Catches a bot that got stuck somewhere, which the sums above would not show.
    EXPECT_LT(outcome.longestStill, 20);
}

/// Of the gate that has suffered more, and of the other.
std::pair<float, float> HealthOfGates(BotMatch& match) {
    return match.watcher.Ask([] {
        const GameControllerCTF& gates = *FindFirst<GameControllerCTF>();
        // The braces matter: from a list std::minmax returns values, while from two temporaries it
        // would return references to floats that are gone.
        return std::pair(std::minmax({gates.TeamABase->Get<ZelvorActor>()->HealthShare(),
                                      gates.TeamBBase->Get<ZelvorActor>()->HealthShare()}));
    });
}

TEST(Bots, LeaveTheGatesToPeopleAtFirst) {
    BotMatch match("Quarry", "CaptureTheFlag");
    EXPECT_GT(match.Play(150).kills, 0) << "They fight for the land between.";
    // A bullet meant for somebody before it may hit one.
    EXPECT_GT(HealthOfGates(match).first, 0.9f);
}

TEST(Bots, HurtTheGatesOfBothSidesLater) {
    BotMatch match("Quarry", "CaptureTheFlag");
    // The same 150 seconds as in the test before, but begun with gameDuration at 300, and that
    // alone has to turn the bots against the gates.
    match.watcher.game.Do([] { GameControllerBase::instance->gameDuration = 300; });
    match.Play(150);
    // The second is the healthier gate, so if it is hurt, both are.
    EXPECT_LT(HealthOfGates(match).second, 1);
}

TEST(Bots, ComeBackWhereNoRivalIsNear) {
    BotMatch match("Quarry", "TeamDeathMatch", 0);
    match.watcher.game.Do([] {
        constexpr float Near = 15;
        const GameControllerBase& hub = *GameControllerBase::instance;
        // The teams are 0 and 1, so this gives the other one.
        const int rivals = 1 - GameControllerBase::MyTeam();
        const Vector3 camp = hub.SpawnPointsOf(rivals).back()->transform.Position();
        ZelvorCharacter::Local()->transform.SetPosition(camp);
        // Asked fifty times, as a single answer might be far from the camp by luck.
        for (int time = 0; time < 50; ++time)
            EXPECT_GT(Distance(hub.GetPlayerSpawnTransform(rivals, nullptr)->transform.Position(), camp),
                      Near);
    });
}

TEST(Bots, RestAfterADeathButNeverAllAtOnce) {
    BotMatch match("Quarry", "DeathMatch", 2);
    match.watcher.game.Do([] {
        for (const Ref<BotController>& bot : FindAll<BotController>())
            bot->myCharacter->TakeDamage(1000, DamageType::KillVolume, 0, bot->object, bot->object);
    });
    const auto alive = [&] {
        return match.watcher.Ask([] {
            return std::ranges::count_if(FindAll<BotController>(),
                                         [](const auto& bot) { return !bot->myCharacter->IsDead; });
        });
    };
    EXPECT_EQ(alive(), 0);
    // Both died in the same moment, yet after eight seconds exactly one may be back: the rests
    // must differ.
    match.story.peers.Run(8);
    EXPECT_EQ(alive(), 1);
}

TEST(Bots, ShootAsWellAsTheDifficultySaysButNotBesidePeople) {
    BotMatch match("Quarry", "TeamDeathMatch", 3);
    match.watcher.game.Do([] {
        AppSettings::instance->difficulty = AppSettings::Difficulty::Insane;
        const int ours = GameControllerBase::MyTeam();
        // Compares two truths: bots beside the watcher need time to react, and their rivals at
        // this difficulty need none.
        for (const Ref<BotController>& bot : FindAll<BotController>())
            EXPECT_EQ(bot->Skill().reactionSeconds > 0, bot->myCharacter->teamId == ours);
        GameControllerBase::instance->gameDuration = 0;
        // Raised by hand, since the new difficulty must reach the bots' health when a match
        // starts.
        GameControllerBase::instance->GameStarted.Raise();
        for (const Ref<BotController>& bot : FindAll<BotController>())
            EXPECT_EQ(bot->myCharacter->CurrentHealth, bot->Skill().health);
    });
}

TEST(Bots, NoticeWhoIsBehindThemByTheirShotsAndSpareWhoArrives) {
    BotMatch match("Quarry", "TeamDeathMatch", 1);
    Ref<ZelvorCharacter> me;
    Ref<BotController> bot;
    match.watcher.game.Do([&] {
        me = ZelvorCharacter::Local();
        bot = FindFirst<BotController>();
        // Else it would go its way, and look about.
        bot->botTalvec->RunSpeed = 0;
        bot->object.Get<BotFootwork>()->SetEnabled(false);
        const Vector3 pit{-4, -3, -61};
        // It looks along -Right while the player is put 16 m along +Right, which is exactly behind
        // its back.
        bot->botTalvec->transform.SetRotation(Quaternion::Look(-Vector3::Right));
        bot->MoveBotToPosition(pit);
        ZelvorPlayerController::instance->MovePlayerToPosition(pit + Vector3::Right * 16);
    });
    const auto target = [&] {
        return match.watcher.Ask([&] { return bot->botTalvec->GetCurrentTargetActor(); });
    };
    match.story.peers.Run(6);
    EXPECT_FALSE(target());
    // One point of damage is enough to tell the bot who shoots, and hardly touches its health.
    match.watcher.game.Do(
        [&] { bot->myCharacter->TakeDamage(1, DamageType::Bullet, 0, me->object, me->object); });
    match.story.peers.Run(6);
    EXPECT_EQ(target().Get(), me.Get());
    // After six seconds under fire the player still lives, because shots at somebody who arrives
    // are set to pass beside.
    EXPECT_GT(me->CurrentHealth, 40);
    // A later time in the match ends the sparing, and the same six seconds now have to kill.
    match.watcher.game.Do([] { GameControllerBase::instance->gameDuration = 30; });
    match.story.peers.Run(6);
    EXPECT_TRUE(me->IsDead);
}

TEST(Bots, HaveTheirUnitsHurtWhoComesNearButNotWhoHasJustReturned) {
    BotMatch match("Quarry", "DeathMatch", 1);
    match.watcher.game.Do([] {
        const Ref<BotController> bot = FindFirst<BotController>();
        bot->MoveBotToPosition({-4, -3, -61});
        bot->object.Get<BotPurse>()->botCurrentResources = 1000;
    });
    match.Play(1);
    match.Hurry();
    // With the bot gone, its unit is what is left to hurt the player.
    match.watcher.game.Do([] { network->Destroy(FindFirst<BotController>()->object); });
    // By now it guards the place where it arrived.
    match.Play(3);
    const Ref<ZelvorCharacter> me = match.watcher.Ask([] { return ZelvorCharacter::Local(); });
    match.watcher.game.Do([&] {
        const Transform& droid = FindByName("CombatDroid(Clone)")->transform;
        // Both must be off, or the player would be neither seen nor hurt and the last check would
        // fail.
        me->isInvisible = me->isIndestructible = false;
        me->ActorRespawn();
        ZelvorPlayerController::instance->MovePlayerToPosition(droid.Position() + droid.Forward() * 14);
    });
    match.story.peers.Run(4);
    // Four seconds after the return nothing may have hit. The five that follow go past that grace.
    EXPECT_EQ(me->CurrentHealth, me->StartingHealth);
    match.story.peers.Run(5);
    EXPECT_LT(me->CurrentHealth, me->StartingHealth);
}

TEST(Bots, ANewcomerKnowsTheirUnitsAndGoesOnWithThemAsMaster) {
    Story story;
    Story::Player& ann = story.Host("Ann");
    ann.game.Do([] {
        AppSettings::instance->gameType = GameType::TeamDeathMatch;
        GameControllerBase::instance->AddBot();
    });
    story.peers.Run(2);
    int team = 0;
    ann.game.Do([&] {
        GameControllerBase::instance->StartGameBase();
        const Ref<BotController> bot = FindFirst<BotController>();
        team = bot->myCharacter->teamId;
        bot->object.Get<BotPurse>()->botCurrentResources = 5000;
        bot->object.Get<BotPurse>()->SpawnNewUnit("TRepeater");
        // The bot dies before Bob joins, so he has to learn from the join alone that it is dead
        // and where its gun lies.
        bot->myCharacter->TakeDamage(1000, DamageType::KillVolume, 0, bot->object, bot->object);
        EXPECT_TRUE(bot->myCharacter->IsDead);
    });
    Story::Player& bob = story.Join("Bob", "Ann");
    story.peers.Run(1.5f);
    for (Story::Player* player : {&ann, &bob})
        player->game.Do([] {
            const BotController& bot = *FindFirst<BotController>();
            ASSERT_TRUE(bot.myCharacter->IsDead);
            const Ref<VRGunHandler> gun = bot.object.GetBelow<VRGunHandler>(Inactive::Include);
            EXPECT_LT(gun->transform.Position().y - bot.transform.Position().y, 0.3f) << "it lies";
        });
    // Set in Bob's game, because he decides on the bot's return once he is master.
    bob.game.Do([] { FindFirst<BotController>()->skillBesidePeople.restSeconds = 0; });
    ann.game.Do([] {
        // The unit belongs to the bot, so the player on its side can't command it.
        EXPECT_FALSE(FindByName("TRepeater(Clone)")->Get<ControllableActor>()->acceptsOrders);
        network->Client().Disconnect();
    });
    ASSERT_TRUE(bob.Sees(
        [] { return network->Room().IsMaster() && !FindFirst<BotController>()->myCharacter->IsDead; }));
    story.peers.Run(1);
    bob.game.Do([&] {
        const Ref<BotController> bot = FindFirst<BotController>();
        EXPECT_EQ(bot->currentRespawnNumber, 1);
        // What the unit left of the 5000, with 30 of slack for what the bot earns on the way. A
        // new master that began with an empty purse would fail here.
        EXPECT_NEAR(bot->object.Get<BotPurse>()->botCurrentResources, 4780, 30);
        // Taking over must not create a second gun beside the one that was already mounted.
        EXPECT_EQ(bot->object.GetAllBelow<VRGunHandler>().size(), 1u);
        const Ref<ZelvorActor> unit = ZelvorActor::Of(FindByName("TRepeater(Clone)"));
        EXPECT_EQ(unit->teamId, team);
        EXPECT_EQ(unit->ownerBotId, bot->myCharacter->id);
    });
    EXPECT_TRUE(bob.Sees([] { return FindFirst<BotController>()->botTalvec->IsOn(); }, 5));
}

}  // namespace
