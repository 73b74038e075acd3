#include "engine/rooms/testing/Peers.h"

// Long stories with all that can happen at once, told in good and bad networks inside the process and once
// more over a real one.

namespace {

/// What a player has seen of one object: the numbers that each player has called on it.
using Heard = std::map<int, std::vector<int>>;

/// A player who does something in every frame, and applies what it does to itself as the engine does.
class BusyPeer {
public:
    BusyPeer(Peer& peer, unsigned seed) : peer(peer), random(seed) {}

    void Act() {
        if (!peer.client.IsInRoom())
            return;
        const auto happens = [&](int oneIn) { return random.Int(0, oneIn) == 0; };
        if (happens(6))
            peer.CreateOwn({.views = random.Int(1, 4),
                            .templateName = "Unit",
                            .outlivesOwner = happens(2),
                            .isFree = happens(2)});
        if (peer.client.Room().IsMaster() && happens(10))
            peer.Create({.templateName = "Nest", .isFree = happens(2)}, ValueList{random.Int(0, 100)});
        if (peer.objects.empty())
            return;
        const auto view = [&] {
            return std::next(peer.objects.begin(), random.Int(0, static_cast<int>(peer.objects.size())))
                ->first;
        };
        if (happens(12))
            peer.Destroy(view());
        if (peer.objects.empty())
            return;
        if (happens(8))
            peer.client.SetOwner(view(), happens(2) ? peer.client.Room().Me().number : 0);
        for (int calls = random.Int(0, 4); calls > 0; --calls) {
            const int target = view();
            peer.client.CallOthers(target, "Count", {++count}, RoomClient::Keep::ForLaterPlayers);
            peer.calls.push_back({{peer.client.Room().Me().number}, target, "Count", {count}});
            peer.client.CallOthers(target, "Missed", {count});
        }
        peer.client.SendState(view(), {Vector3(), random.Rotation()});
    }

    /// All that later players must know too, of the objects that are still there.
    std::map<int, Heard> Seen() const {
        std::map<int, Heard> seen;
        for (const auto& [view, object] : peer.objects)
            seen[view];
        for (const RoomCall& call : peer.calls)
            if (call.method == "Count" && seen.contains(call.view))
                seen[call.view][call.sender.player].push_back(std::get<int>(call.arguments.at(0)));
        return seen;
    }

    Peer& peer;

private:
    Random random;
    int count = 0;
};

void ExpectOrder(const Peer& peer) {
    std::map<std::pair<int, std::string>, int> last;
    for (const RoomCall& call : peer.calls) {
        int& before = last[{call.sender.player, call.method}];
        const int number = std::get<int>(call.arguments.at(0));
        EXPECT_GT(number, before) << peer.client.Room().Me().nick << " heard " << call.method
                                  << " out of order";
        before = number;
    }
}

/// Ada creates a room and others come in the middle of the traffic; Ada goes, another is cut off, and the
/// world stays whole.
void TellStory(World& world, double pace, const std::function<void(Peer&)>& cutOff) {
    std::deque<BusyPeer> busy;
    const auto add = [&](const std::string& nick) -> Peer& {
        Peer& peer = world.AddInRoom(nick);
        busy.emplace_back(peer, static_cast<unsigned>(busy.size()) + 1);
        return peer;
    };
    world.everyFrame = [&] {
        for (BusyPeer& peer : busy)
            peer.Act();
    };
    Peer& ada = add("Ada");
    Peer& bo = add("Bo");
    world.Run(2 * pace);
    add("Cem").loadsAtOnce = false;
    Peer& dora = add("Dora");
    world.Run(pace);
    ada.client.LoadScene("Dunes");
    world.Run(2 * pace);
    world.peers[2]->client.SceneIsReady();
    add("Eli");
    ada.client.LeaveRoom();
    world.Run(pace);
    EXPECT_TRUE(bo.client.Room().IsMaster());
    cutOff(dora);
    ASSERT_TRUE(world.Await([&] { return bo.client.Room().Players().size() == 3; }));
    add("Fay");
    world.Run(pace);

    world.everyFrame = [] {};
    world.Run(3 * pace);
    const std::map<int, Heard> truth = busy[1].Seen();
    EXPECT_GT(truth.size(), 10u);
    for (const BusyPeer& player : busy) {
        ExpectOrder(player.peer);
        if (&player.peer == &ada || &player.peer == &dora)
            continue;
        const std::string& nick = player.peer.client.Room().Me().nick;
        const std::map<int, Heard> seen = player.Seen();
        EXPECT_EQ(seen.size(), truth.size()) << nick;
        for (const auto& [view, heard] : truth) {
            ASSERT_TRUE(seen.contains(view)) << nick << " misses object " << view;
            EXPECT_EQ(seen.at(view), heard) << nick << " has heard something else of object " << view;
            EXPECT_EQ(player.peer.client.Room().OwnerOf(view), bo.client.Room().OwnerOf(view))
                << nick << ", " << view;
        }
    }
}

TEST(StoriesTest, TheWorldStaysWhole) {
    const NetworkWeather weathers[]{
        {}, {.delay = 0.03f, .jitter = 0.02f}, {.delay = 0.1f, .jitter = 0.05f, .loss = 0.05f}};
    for (const NetworkWeather& weather : weathers) {
        SCOPED_TRACE(testing::Message() << "delay " << weather.delay << ", loss " << weather.loss);
        LocalWorld world(weather);
        TellStory(world, 3, [&](Peer& peer) { world.Cut(peer); });
    }
}

TEST(StoriesTest, TheWorldStaysWholeOverTheNetwork) {
    EnetWorld world;
    TellStory(world, 0.3, [&](Peer& peer) { peer.client.Disconnect(); });
}

}  // namespace
