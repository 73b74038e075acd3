#include "engine/network/NetworkView.h"
#include "engine/objects/Find.h"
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
    constexpr int Times = 150;
    int shown = 0;
    for (int time = 0; time < Times; ++time) {
        ben.game.Do([&] { network->Client().CallOthers(hub, "DisableStarButtonDelayNetworked", {}); });
        story.peers.Run(0.1f);
        shown += ann.Ask([] { return FindFirst<InGameMenuUIController>()->startButton->IsActiveSelf(); });
    }
    EXPECT_LT(shown, Times);
    EXPECT_GT(shown, Times * 2 / 3);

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
        for (const std::string& key : ListedKeys())
            network->Client().SetRoomProperties({{key, "Nobody is here"}});
    });
    story.peers.Run(0.3f);
    EXPECT_EQ(ann.Ask(listed), before);
    EXPECT_EQ(ben.Ask(listed), before);
    // But all may begin the match, and the list tells of it.
    ASSERT_TRUE(ben.Plays("press Start \n until state is GameInProgress"));
    story.peers.Run(0.3f);
    EXPECT_EQ(ben.Ask([] { return RoomKeys::GameState.Read(); }), GameState::GameInProgress);
}
