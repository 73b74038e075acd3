/*
 * Lets bugs fight gates and droids while several games are connected, and checks that damage,
 * kills and points are counted once however many take part. The first test adds up single bites,
 * the second judges a larger battle by its totals, and the third follows one droid's kills beyond
 * the departure of the player who created it.
 */
#include "game/match/TestMatch.h"
#include "game/multiplayer/replication/Properties.h"
#include "game/units/testing/SharedBattle.h"

namespace {

class Armies : public Arena {
protected:
    Armies() { peers.Weather() = {.delay = 0.05f, .loss = 0.05f}; }
};

TEST_F(Armies, ABiteCostsTheSameHoweverManyWatch) {
    Join("Bob");
    Join("Cat");
    const Ref<ZelvorActor> gate = Spawn<ZelvorActor>("WarpGate", {});
    const Ref<TalvecAISystem> bug = Spawn("BugModel2AI", {0, 0, 8});
    bug->damageBonus = 0.5f;
    bug->MeleeAttacks = {{.MinDamage = 10}};
    int bites = 0;
    bug->OnDoDamageEvent.Listen([&] { ++bites; });
    ASSERT_TRUE(Sees([&] { return bites == 3; }));
    // The third bite has been dealt, but its damage may still be on its way over the slow line.
    peers.Run(0.5f);
    // A bite of 10 with a bonus of half costs 15, so three cost 45; if each watcher applied them
    // too, it would be more.
    EXPECT_EQ(Lost(*gate), 3 * 15);
}

TEST(ArmiesInARoom, AllSeeOneBattleThroughAJoinerAndANewMaster) {
    constexpr int Units = 36;
    const SharedBattle::Outcome outcome = SharedBattle().Fight(Units, 16);
    EXPECT_GT(outcome.deaths, 10);
    EXPECT_EQ(outcome.disputed, 0);
    EXPECT_LT(outcome.widestGap, 3.5f);
    // Traffic is scaled from 36 units to 300: 9000 bytes a second here would make 75000, and pass.
    EXPECT_LT(outcome.bytesASecond / Units * 300, 80000);
}

TEST(ArmiesInAMatch, AGuestsDroidScoresOnceAndFightsOnWhenTheGuestHasLeft) {
    Story story;
    Story::Player &ann = story.Host("Ann"), &bob = story.Join("Bob", "Ann");
    const auto sendBug = [&] {
        return ann.Ask([] {
            return network->Create("BugModel2AI", {0, 0, 30}, Quaternion::Identity, OwnedBy::Room)
                ->Get<TalvecAISystem>();
        });
    };
    ann.game.Do([] {
        TheDirector().externalSpawn = true;
        TheHub().StartGameBase();
    });
    const int droidId = bob.Ask([] {
        return network->Create("CombatDroid", {0, 0, 8}, Quaternion::Identity)->Get<ZelvorActor>()->id;
    });
    Ref<TalvecAISystem> bug = sendBug();
    // Read while the bug exists, since the reference is empty once it has fallen.
    const int points = bug->killPoints;
    ASSERT_TRUE(ann.Sees([&] { return !bug; }));
    bob.game.Do([&] {
        EXPECT_EQ(PlayerKeys::Kills.Of(network->Room().Me()), 1);
        EXPECT_EQ(PlayerKeys::Score.Of(network->Room().Me()), points);
    });

    story.peers.Remove(bob.game);
    bug = sendBug();
    EXPECT_TRUE(ann.Sees([&] { return !bug; }));
    // One kill from before Bob left and one from after: the droid and its count have both outlived
    // his game.
    EXPECT_EQ(ann.Ask([&] { return ZelvorActor::Find(droidId)->actorKills; }), 2);
}

}  // namespace
