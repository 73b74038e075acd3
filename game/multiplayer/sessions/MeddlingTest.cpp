/*
 * The guest in each of these tests makes calls that ordinary play would not make, and the test
 * then counts or compares what has come of them. Every player is a game of its own: Do acts in
 * one, Ask reads from one, and story.peers.Run lets time pass so that messages can arrive before
 * anything is read. Most counts are taken in the host's game, since what the sender's own game
 * shows does not prove what the others have. MaxSupply is set first where a test counts works,
 * because the expected numbers rest on it.
 */
#include "engine/network/NetworkView.h"
#include "engine/objects/Find.h"
#include "game/actors/upgrades/UpgradeController.h"
#include "game/command_ui/boards/InGameMenuUIController.h"
#include "game/match/GameControllerBase.h"
#include "game/multiplayer/replication/Properties.h"
#include "game/multiplayer/sessions/CorePhotonLauncher.h"
#include "game/multiplayer/sessions/SessionProperties.h"
#include "game/testing/Story.h"

TEST(Meddling, KeepsNoMatchFromBeginningAndRenamesNoRoom) {
    Story story;
    Story::Player &ann = story.Host("Ann"), &ben = story.Join("Ben", "Ann");
    const int hub = ann.Ask([] { return GameControllerBase::instance->object.Get<NetworkView>()->id; });
    // With 0.1 seconds for each call, the calls go on for 15 seconds.
    constexpr int Times = 150;
    int shown = 0;
    for (int time = 0; time < Times; ++time) {
        ben.game.Do([&] { network->Client().CallOthers(hub, "DisableStarButtonDelayNetworked", {}); });
        story.peers.Run(0.1f);
        shown += ann.Ask([] { return FindFirst<InGameMenuUIController>()->startButton->IsActiveSelf(); });
    }
    // At least one look must find the button hidden, or the calls would have had no effect and the
    // test would prove nothing. It must still be there in more than 100 of the 150 looks.
    EXPECT_LT(shown, Times);
    EXPECT_GT(shown, Times * 2 / 3);

    // A key that the room lacks is left out, so a key that appears later makes the tables differ
    // just as a changed value does.
    const auto listed = [] {
        ValueTable properties;
        for (const std::string& key : ListedKeys())
            if (const auto found = NetUtils::RoomProperties().find(key);
                found != NetUtils::RoomProperties().end())
                properties.insert(*found);
        return properties;
    };
    const ValueTable before = ann.Ask(listed);
    ben.game.Do([] {
        // Each key goes in a call of its own, so that the refusal of one cannot hide that another
        // was accepted.
        for (const std::string& key : ListedKeys())
            network->Client().SetRoomProperties({{key, "Nobody is here"}});
    });
    story.peers.Run(0.3f);
    EXPECT_EQ(ann.Ask(listed), before);
    // The sender's own copy has to agree as well, not just the host's.
    EXPECT_EQ(ben.Ask(listed), before);
    // But all may begin the match, and the list tells of it.
    ASSERT_TRUE(ben.Plays("press Start \n until state is GameInProgress"));
    story.peers.Run(0.3f);
    EXPECT_EQ(ben.Ask([] { return RoomKeys::GameState.Read(); }), GameState::GameInProgress);
}

TEST(Meddling, IsNotWhatAMasterHasBuiltForTheRoom) {
    Story story;
    Story::Player &ann = story.Host("Ann"), &ben = story.Join("Ben", "Ann");
    ann.game.Do([] {
        for (int tower = 0; tower < 3; ++tower)
            network->Create("Tower", {float(tower) * 6, 0, 0}, {}, OwnedBy::Room)
                ->Get<ZelvorActor>()
                ->teamId = 0;
    });
    // This is set in Ben's game, not in Ann's, since he is the master when the towers are counted.
    ben.game.Do([] { GameControllerBase::instance->MaxSupply = 0; });
    story.peers.Run(1);
    ann.game.Do([] { CorePhotonLauncher::LeaveSession(); });
    story.peers.Run(3);
    EXPECT_TRUE(ben.Ask([] { return network->Room().IsMaster(); }));
    // All three towers must outlast both the change of master and a supply of 0 in the new
    // master's game.
    EXPECT_EQ(ben.Ask([] {
        return std::ranges::count_if(FindAll<ZelvorActor>(), [](const Ref<ZelvorActor>& actor) {
            return actor->object.Name() == "Tower(Clone)";
        });
    }),
              3);
}

/// Of which a player can have 50, at that supply. Units come in crates, too, and take none then.
struct Work {
    // Names what is created, and also the test case. Created objects bear it with "(Clone)"
    // behind.
    const char* name;
    // Goes into the host's MaxSupply before anything is created.
    float maxSupply;
};

class MeddlingWith : public testing::TestWithParam<Work> {};

TEST_P(MeddlingWith, BringsNobodyAnArmyWithoutEnd) {
    const auto& [kind, maxSupply] = GetParam();
    const auto countAll = [name = std::string(kind) + "(Clone)"] {
        return int(std::ranges::count_if(FindAll<ZelvorActor>(), [&](const Ref<ZelvorActor>& actor) {
            return actor->object.Name() == name;
        }));
    };
    Story story;
    Story::Player &ann = story.Host("Ann"), &ben = story.Join("Ben", "Ann");
    for (Story::Player* player : {&ann, &ben})
        story.peers.SetFrameRate(player->game, 20);
    ann.game.Do([&] { GameControllerBase::instance->MaxSupply = maxSupply; });
    // Honest stays below the limit of 50, so that the first count shows that nothing is taken from
    // a player who keeps to it.
    constexpr int Honest = 40, Most = 50, Visits = 3;
    const auto create = [&](int count) {
        ben.game.Do([&] {
            // Rows of 20, 4 apart, with 6 between the rows: number 45 stands at x = 20, z = 12.
            for (int i = 0; i < count; ++i)
                network->Create(kind, {float(i % 20) * 4, 0, float(i / 20) * 6}, {});
        });
        story.peers.Run(2.5f);
    };
    create(Honest);
    EXPECT_EQ(ann.Ask(countAll), Honest);
    for (int visit = 0; visit < Visits; ++visit) {
        create(Most);
        // On the first visit the 40 from before and these 50 must come down to 50. Later visits
        // add 50 to what was left behind, of which at most 100 remain: Ben sees 50, 100 and 150.
        EXPECT_EQ(ben.Ask(countAll), std::min(visit, 2) * Most + Most);
        ben.game.Do([] { CorePhotonLauncher::LeaveSession(); });
        ASSERT_TRUE(ben.Plays("until scene is MainMenu"));
        story.peers.Run(1.5f);
        // After he has left, the host keeps 50, then 100, and still 100 after the third visit.
        EXPECT_EQ(ann.Ask(countAll), std::min(visit + 1, 2) * Most);
        // The next round creates things in Ben's game, so he must be back in the level first; if
        // he isn't, the test ends here.
        ASSERT_TRUE(
            ben.Plays("press \"Join a game\" \n press Ann \n until scene is Desert \n until health > 0"));
    }
}

// The last argument ends each test's name with "Tank" or "Tower" instead of a number. Such names
// must be unique and hold no spaces.
INSTANTIATE_TEST_SUITE_P(Works, MeddlingWith, testing::Values(Work{"Tank", 0}, Work{"Tower", 25}),
                         [](const auto& test) { return test.param.name; });

TEST(Meddling, GivesNobodySoManyWorksThatTheyLoseTheirOwn) {
    Story story;
    Story::Player &ann = story.Host("Ann"), &ben = story.Join("Ben", "Ann"), &cy = story.Join("Cy", "Ann");
    for (Story::Player* player : {&ann, &ben, &cy})
        story.peers.SetFrameRate(player->game, 20);
    ann.game.Do([] { GameControllerBase::instance->MaxSupply = 0; });
    constexpr int Most = 50;
    for (Story::Player* heir : {&ann, &cy}) {
        // Asked in the heir's own game, where Me is the heir and not Ben.
        const int owner = heir->Ask([] { return network->Room().Me().number; });
        ben.game.Do([&] {
            // Twice the limit for each heir, 200 tanks in all, each given away as soon as it is
            // created.
            for (int i = 0; i < 2 * Most; ++i)
                network->Create("Tank", {float(i % 20) * 4, 0, float(i / 20) * 6}, {})
                    ->Get<NetworkView>()
                    ->SetOwner(owner);
        });
        story.peers.Run(2.5f);
    }
    const auto countTanks = [] {
        return std::ranges::count_if(FindAll<ZelvorActor>(), [](const Ref<ZelvorActor>& actor) {
            return actor->object.Name() == "Tank(Clone)";
        });
    };
    // Of all these only 50 may remain, as if Ben had kept them.
    EXPECT_EQ(ann.Ask(countTanks), Most);
    // Cy's own tank must be added to the 50, so what was given to Cy has used up nothing of Cy's.
    // At z = 40 it stands clear of the others, whose last row is at 24.
    cy.game.Do([] { network->Create("Tank", {0, 0, 40}, {}); });
    story.peers.Run(2.5f);
    EXPECT_EQ(ann.Ask(countTanks), Most + 1);
}

TEST(Meddling, TurnsNoBunkersThatWereLeftBehindIntoTowersWithoutEnd) {
    constexpr int Most = 4, Visits = 4;
    const auto countAll = [] {
        return int(std::ranges::count_if(FindAll<ZelvorActor>(), [](const Ref<ZelvorActor>& actor) {
            // The beginning of the name is enough here, so a bunker counts under a longer name
            // too. The upgrade below takes only those named exactly "Bunker(Clone)".
            return !actor->IsDead && actor->object.Name().starts_with("Bunker");
        }));
    };
    Story story;
    Story::Player &ann = story.Host("Ann"), &ben = story.Join("Ben", "Ann");
    for (Story::Player* player : {&ann, &ben})
        story.peers.SetFrameRate(player->game, 20);
    ann.game.Do([] { GameControllerBase::instance->MaxSupply = Most / 2; });
    for (int visit = 0; visit < Visits; ++visit) {
        ben.game.Do([&] {
            // Each visit has a row of its own, 8 behind the last, so that new bunkers don't stand
            // on old ones.
            for (int i = 0; i < Most; ++i)
                network->Create("Bunker", {float(i) * 8, 0, float(visit) * 8}, {});
        });
        story.peers.Run(1.5f);
        ben.game.Do([] { CorePhotonLauncher::LeaveSession(); });
        ASSERT_TRUE(ben.Plays("until scene is MainMenu"));
        ASSERT_TRUE(
            ben.Plays("press \"Join a game\" \n press Ann \n until scene is Desert \n until health > 0"));
        // Ben has left and come back by now, so he upgrades bunkers that were built before he
        // left.
        ben.game.Do([] {
            for (const Ref<UpgradeController>& bunker : FindAll<UpgradeController>())
                if (bunker->object.Name() == "Bunker(Clone)")
                    bunker->Upgrade("CannonTower");
        });
        story.peers.Run(12);
        // Four visits build 16 bunkers, of which 4 to 8 may stand after each. The lower bound
        // keeps an empty level from passing.
        EXPECT_GE(ann.Ask(countAll), Most);
        EXPECT_LE(ann.Ask(countAll), 2 * Most);
    }
}
