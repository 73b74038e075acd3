/*
 * Runs a game that is in a room while it measures three local services with different delays, and
 * checks how the two files merge, what is reported, and that the room is kept.
 */
#include "engine/network/Regions.h"

#include "engine/data/DataFolder.h"
#include "engine/network/testing/Probe.h"

namespace {

TEST(Regions, AreKnownFromBothFilesAndMeasuredBesideTheRoom) {
    ProbedPeers peers;
    peers.Write("regions.json", R"([{"name": "Far", "host": "far"}, {"name": "Near", "host": "old"},
                                    {"name": "Dead", "host": "dead"}, {"name": "Empty"}])");
    TestGame& game = peers.AddInRoom("Ann");
    LocalService far, near, dead;
    far.weather.delay = 0.1f;
    near.weather.delay = 0.02f;
    int reports = 0;
    game.Do([&] {
        // Replaces the content's "Near", whose host is "old". Were it not replaced, that host
        // would be dialled and lead to the dead service.
        game.Get().files.Write("regions.json", R"([{"name": "Near", "host": "near", "port": 7}])");
        network->dial = [&](const ServiceAddress& to) {
            EXPECT_EQ(to.port, to.host == "near" ? 7 : 5055);
            return (to.host == "far" ? far : to.host == "near" ? near : dead).Connect();
        };
        regions->Measured.Listen([&] { ++reports; });
        regions->Measure();
    });
    ASSERT_TRUE(peers.RunUntil(game, [&] {
        // The dead service is never stepped, so it can't answer, and measuring lasts until
        // patience with it runs out.
        far.Step(1 / 90.0);
        near.Step(1 / 90.0);
        return !regions->IsMeasuring();
    }));

    // Far and Near answer and Dead is given up; Empty has no host and isn't asked.
    EXPECT_EQ(reports, 3);
    // The echo has hung up after its answer.
    EXPECT_EQ(far.Host().ClientCount(), 0);
    game.Do([] {
        // A delay of 0.1 seconds each way makes 0.2 for the round trip.
        EXPECT_NEAR(regions->Find("Far")->roundTrip.value_or(0), 0.2f, 0.025f);
        EXPECT_FALSE(regions->Find("Dead")->roundTrip);
        EXPECT_EQ(regions->Nearest(), regions->Find("Near"));
        EXPECT_TRUE(network->Client().IsInRoom());
    });
}

}  // namespace
