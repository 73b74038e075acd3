/*
 * Checks that battles stay the same in several networked games that run side by side over a line
 * with delay and loss. The fixture gathers the living units of a game by id, so that a unit can be
 * compared with its copies elsewhere. The tests cover damage that must not multiply with the
 * number of watchers, drift and traffic while players come and go, and kills that must be counted
 * once.
 */
#include "game/actors/LivingActors.h"
#include "game/match/TestMatch.h"
#include "game/multiplayer/replication/Properties.h"
#include "game/vehicles_ai/testing/Arena.h"

namespace {

class Armies : public Arena {
protected:
    Armies() { peers.Weather() = {.delay = 0.05f, .loss = 0.05f}; }

    // The list is read inside Do, so it is the one of the given game and not of whichever ran
    // last.
    static std::map<int, Ref<ZelvorActor>> LivingIn(TestGame& peer) {
        std::map<int, Ref<ZelvorActor>> living;
        peer.Do([&] {
            for (const Ref<ZelvorActor>& actor : livingActors->All())
                living[actor->id] = actor;
        });
        return living;
    }
    /// Of any unit from its copy.
    static float WidestGap(TestGame& owner, TestGame& other) {
        float widest = 0;
        const auto copies = LivingIn(other);
        // A unit that has no copy in the other game is passed over, so a missing copy does not
        // show here. Without a single match the gap is 0.
        for (const auto& [id, actor] : LivingIn(owner))
            if (const auto copy = copies.find(id); copy != copies.end())
                widest = std::max(widest, Apart(*copy->second, actor->transform.Position()));
        return widest;
    }
    static std::map<int, std::pair<int, int>> HealthAndKillsIn(TestGame& peer) {
        std::map<int, std::pair<int, int>> all;
        for (const auto& [id, actor] : LivingIn(peer))
            all[id] = {actor->CurrentHealth, actor->actorKills};
        return all;
    }
};

// One bite costs 10 plus the bonus of half, so 15, and three cost 45. Were each of the three games
// to subtract its own bite, the gate would lose 135.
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
    // Gives the last bite time to arrive before the loss is read.
    peers.Run(0.5f);
    EXPECT_EQ(Lost(*gate), 3 * 15);
}

TEST_F(Armies, AllSeeOneBattleThroughAJoinerAndANewMaster) {
    TestGame &bob = Join("Bob"), &cat = Join("Cat");
    peers.SetFrameRate(bob, 72);
    peers.SetFrameRate(cat, 120);
    game.Do([] { network->Create("Small skirmish", {}, Quaternion::Identity, OwnedBy::Room); });

    float widest = 0;
    // Samples four times a second and keeps the largest gap in widest, which all the calls share,
    // so one bad moment in any phase fails the test at the end.
    const auto watch = [&](float seconds, TestGame& owner, const std::vector<TestGame*>& others) {
        for (float spent = 0; spent < seconds; spent += 0.25f) {
            peers.Run(0.25f);
            for (TestGame* other : others)
                widest = std::max(widest, WidestGap(owner, *other));
        }
    };
    watch(6, game, {&bob, &cat});
    const std::size_t strength = LivingIn(game).size();
    TestGame& dan = Join("Dan");
    peers.Run(0.5f);
    watch(2, game, {&bob, &cat, &dan});
    const std::size_t bytesBefore = peers.BytesReceived(dan);
    peers.Remove(game);
    // The first game has gone, so from here Bob's units are the ones that the copies are measured
    // against.
    watch(6, bob, {&cat, &dan});
    // Bytes that Dan received in the six seconds, per second and unit. The count began after he
    // had joined, so what a newcomer is told is not in it.
    const float bytesPerUnit =
        static_cast<float>(peers.BytesReceived(dan) - bytesBefore) / 6 / static_cast<float>(strength);

    // Set in all three remaining games. The three seconds after it let messages still under way
    // arrive before health and kills are compared.
    for (TestGame* peer : {&bob, &cat, &dan})
        for (const auto& [id, actor] : LivingIn(*peer))
            actor->talvecRef->isPosessed = true;
    peers.Run(3);
    EXPECT_LT(LivingIn(bob).size(), strength - 5);
    // The maps are compared whole, so a unit that lives in only one of the games fails this too.
    EXPECT_EQ(HealthAndKillsIn(cat), HealthAndKillsIn(bob));
    EXPECT_EQ(HealthAndKillsIn(dan), HealthAndKillsIn(bob));
    EXPECT_LT(widest, 3);
    EXPECT_LT(bytesPerUnit * 300, 80000);
    std::cout << "Copies were up to " << widest << " m apart; 300 units would cost " << bytesPerUnit * 0.3f
              << " kB/s\n";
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
    // Read now, because the reference is empty once the bug has died.
    const int points = bug->killPoints;
    ASSERT_TRUE(ann.Sees([&] { return !bug; }));
    bob.game.Do([&] {
        EXPECT_EQ(PlayerKeys::Kills.Of(network->Room().Me()), 1);
        EXPECT_EQ(PlayerKeys::Score.Of(network->Room().Me()), points);
    });

    story.peers.Remove(bob.game);
    bug = sendBug();
    EXPECT_TRUE(ann.Sees([&] { return !bug; }));
    // One kill from before Bob left and one from after, both counted on the same droid.
    EXPECT_EQ(ann.Ask([&] { return ZelvorActor::Find(droidId)->actorKills; }), 2);
}

}  // namespace
