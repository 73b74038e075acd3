/*
 * Plays one offline round of the flag game in a single story, moving two players by hand and
 * reading the red flag's z to see where it is. Each step builds on the last: capture, death,
 * return, score, and finally calibration.
 */
#include "engine/network/Network.h"
#include "engine/objects/Find.h"
#include "game/multiplayer/replication/Properties.h"
#include "game/spares/flags/Flag.h"
#include "game/testing/Story.h"

namespace {

TEST(Flags, AreTakenDroppedRestoredAndScoredOnce) {
    Story story;
    Story::Player& ann = story.Add("Ann", Story::Gear::Mouse, "trials/flags");
    Ref<ZelvorPlayer> blue, red;
    ann.game.Do([&] {
        network->PlayOffline();
        blue = network->Create("Team player", {8, 0, 0}, {})->Get<ZelvorPlayer>();
        red = network->Create("Team player", {-8, 0, 0}, {})->Get<ZelvorPlayer>();
    });
    story.peers.Run(0.2f);
    ann.game.Do([&] { red->playerTeam = ZelvorPlayer::Team::B; });
    // The run after each move gives contacts and frames time to act on it.
    const auto goes = [&](Ref<ZelvorPlayer> player, Vector3 place) {
        ann.game.Do([&] { player->transform.SetPosition(place); });
        story.peers.Run(0.2f);
    };
    const auto redFlag = [&] {
        return ann.Ask([] { return FindByName("Red flag")->transform.Position().z; });
    };

    goes(blue, {0, 0, 20});
    goes(blue, {0, 0, 5});
    EXPECT_NEAR(redFlag(), 5, 0.1f);
    EXPECT_TRUE(ann.Plays("expect shown \"Red flag captured\""));
    // The flag must stay at 5 although its dead carrier moves on to another place.
    ann.game.Do([&] { blue->Health = 0; });
    goes(blue, {8, 0, 0});
    EXPECT_NEAR(redFlag(), 5, 0.1f);
    // Red touches its own flag 15 away from its place at 20, which sends it home.
    goes(red, {0, 0, 5});
    EXPECT_NEAR(redFlag(), 20, 0.1f);

    ann.game.Do([&] { blue->Health = 100; });
    goes(blue, {0, 0, 20});
    goes(blue, {1, 0, -20});
    EXPECT_NEAR(redFlag(), 20, 0.1f);
    // One delivery must count once, and the other side's count must still be unset.
    EXPECT_EQ(ann.Ask([] { return RoomKeys::TeamAPoints.Read(); }), 1);
    EXPECT_FALSE(ann.Ask([] { return RoomKeys::TeamBPoints.Read(); }));

    ASSERT_TRUE(ann.Plays("tap Enter"));
    EXPECT_LT(ann.Ask([] { return Distance(Senses::Feet().Flat(), Vector3(-3, 0, -5)); }), 0.3f);
}

}  // namespace
