/*
 * Measures how many bytes eight peers in one lobby send and receive while they move and talk, and
 * fails when one of them goes over the limit. The dial function of each game is wrapped, so that
 * its connections count into that game's own entry. The games join one after another, and the
 * first creates the room and loads the scene. After a second to settle the counters are cleared
 * and the measured frames are played. The checks on characters and voices at the end make sure
 * that there was something to measure.
 */
#include <gtest/gtest.h>

#include "engine/content/Content.h"
#include "engine/network/Network.h"
#include "engine/network/testing/TestPeers.h"
#include "engine/objects/Find.h"
#include "engine/voice/VoiceChat.h"
#include "game/Classes.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/flat/FPSController.h"

namespace {

struct Traffic {
    std::size_t sent = 0, received = 0;
};

/// Counts what a line carries at the worst: with every message in a packet of its own.
class CountedLink : public Link {
public:
    CountedLink(std::unique_ptr<Link> line, Traffic& traffic) : line(std::move(line)), traffic(traffic) {}

    void Send(Delivery delivery, std::string_view message) override {
        // A message of 10 bytes counts as 48, with 38 for the headers.
        traffic.sent += message.size() + Headers;
        line->Send(delivery, message);
    }
    bool Receive(std::string& message) override {
        const bool hasCome = line->Receive(message);
        // When nothing has come, the string may still hold an earlier message, so its size counts
        // only on success.
        traffic.received += hasCome ? message.size() + Headers : 0;
        return hasCome;
    }
    std::optional<Ending> Ended() const override { return line->Ended(); }
    bool HangUp() override { return line->HangUp(); }

private:
    /// Of IP, UDP, and ENet's packet and command.
    static constexpr std::size_t Headers = 20 + 8 + 2 + 8;

    std::unique_ptr<Link> line;
    // Not owned: the test declares its counters before the peers, so that they outlive the links
    // that count into them.
    Traffic& traffic;
};

/// As in a headset, where nothing is ever at rest.
void Fidget(float time) {
    const ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    // The phase grows by 1 from part to part, so that the head and the hands don't sway in step.
    float phase = time;
    for (const Ref<SceneObject>& part :
         {Ref<SceneObject>(rig.object), rig.centerEyeAnchor, rig.leftHandAnchor, rig.rightHandAnchor}) {
        part->transform.SetLocalPosition(part->transform.LocalPosition() +
                                         Vector3::Right * (std::sin(++phase) / 200));
        part->transform.Turn({0, 0.5f, 0});
    }
}

TEST(Traffic, EightWhoMoveAndTalkInTheLobbyCostEachLessThan40KilobytesASecond) {
    constexpr int Seconds = 3, FrameRate = 90;
    std::array<Traffic, 8> traffic;
    TestPeers peers(AllClasses(), CONTENT_FOLDER);
    std::vector<TestGame*> games;
    for (Traffic& its : traffic) {
        TestGame& game = *games.emplace_back(&peers.Add());
        game.Do([&] {
            // The capture keeps the old function, since the assignment replaces the one it is read
            // from.
            network->dial = [dial = network->dial, &its](const ServiceAddress& address) {
                return std::make_unique<CountedLink>(dial(address), its);
            };
            voiceChat->openMicrophone = [] {
                return FileMicrophone(
                    Game::Current()->content.PathOf("sounds/voices/forces-under-attack.ogg"));
            };
            network->Connect({}, "test");
        });
        ASSERT_TRUE(peers.RunUntil(game, [] { return network->Client().IsConnected(); }));
        const bool isFirst = games.size() == 1;
        game.Do([&] { isFirst ? network->Client().CreateRoom("room") : network->Client().JoinRoom("room"); });
        ASSERT_TRUE(peers.RunUntil(game, [] { return network->Client().IsInRoom(); }));
        if (isFirst)
            game.Do([] { network->LoadScene("Lobby"); });
    }
    peers.Run(1);
    for (TestGame* game : games)
        game->Do([] {
            AppSettings::instance->FPSMode = false;
            FindFirst<FPSController>()->object.SetActive(false);
        });

    // Leaves out what joining and loading have cost. The array is cleared in place, so the links'
    // references to its entries stay good.
    traffic = {};
    for (int frame = 0; frame < Seconds * FrameRate; ++frame) {
        for (TestGame* game : games)
            game->Do([&] { Fidget(static_cast<float>(frame) / FrameRate); });
        peers.Run(1.0f / FrameRate);
    }

    games.back()->Do([] {
        EXPECT_EQ(FindAll<ZelvorCharacter>().size(), 8u);
        // The last game is the eighth player itself, so it listens for 1 to 7.
        for (int other = 1; other < 8; ++other)
            EXPECT_TRUE(voiceChat->SoundOf(other)) << "player " << other << " is not heard";
    });
    // Both directions count together: over 3 seconds, a total of 120,000 bytes is the first that
    // fails.
    for (const Traffic& its : traffic)
        EXPECT_LT((its.sent + its.received) / Seconds, 40'000u);
    std::printf("Bytes a second: %zu sent, %zu received\n", traffic[0].sent / Seconds,
                traffic[0].received / Seconds);
}

}  // namespace
