/*
 * Runs several games against one room service from a single loop, as if they were players on
 * different machines. Each game's `dial` is replaced by `Dial`, which gives it a link of `local`
 * or a real connection through a `UdpCable`. `Step` moves the local service on by one frame time,
 * then lets each game run the frames that are due at its own rate. The UDP service works in real
 * time on its own thread, which shares the cables with the test under a mutex.
 */
#include "engine/network/testing/TestPeers.h"

#include <chrono>
#include <cmath>
#include <list>
#include <mutex>
#include <thread>

#include "engine/network/Network.h"
#include "engine/network/testing/UdpCable.h"
#include "engine/rooms/EnetLink.h"

namespace {

constexpr float FrameTime = 1 / 90.0f;

/// Of this thread, in seconds: other programs on the machine don't count.
double ProcessorTime() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) + double(time.tv_nsec) / 1e9;
}

}  // namespace

struct TestPeers::Peer {
    std::unique_ptr<TestGame> game;
    /// The last one that it has dialled.
    const Link* link = nullptr;
    // Belongs to the list in `UdpService`, as the last one this peer has dialled through.
    UdpCable* cable = nullptr;
    float frameTime = FrameTime;
    /// Time that has passed for the others, and not yet for it.
    float behind = 0;
    std::vector<float> frames;

    void Step() {
        const double start = ProcessorTime();
        game->Step(frameTime);
        frames.push_back(float(ProcessorTime() - start));
    }
};

/// It runs beside the games, as a real one does. Otherwise it would fall silent while one of them loads a
/// scene, and on a slow machine all connections would be given up.
struct TestPeers::UdpService {
    void Run(const std::stop_token& stop) {
        while (!stop.stop_requested()) {
            // Sleeps before it takes the lock, so that the test's thread gets its turn at the
            // mutex between two rounds.
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            const std::lock_guard lock(mutex);
            service.Serve(0);
            for (UdpCable& cable : cables)
                cable.Carry();
        }
    }
    bool HasRooms() {
        const std::lock_guard lock(mutex);
        return service.Host().RoomCount() > 0;
    }
    UdpCable& AddCable() {
        const std::lock_guard lock(mutex);
        // A list never moves its entries, so the reference stays valid for the peer when more
        // cables are added.
        return cables.emplace_back(service.Port());
    }
    void Cut(UdpCable& cable) {
        const std::lock_guard lock(mutex);
        cable.isCut = true;
    }

    std::mutex mutex;
    EnetService service{{.port = 0}};
    std::list<UdpCable> cables;
    // Has to come last: the thread starts when all it uses exists, and is stopped and joined
    // before any of that is destroyed.
    std::jthread thread{[this](const std::stop_token& stop) { Run(stop); }};
};

TestPeers::TestPeers(ClassList classes, std::string contentFolder, Line line)
    : classes(std::move(classes)), contentFolder(std::move(contentFolder)) {
    if (line == Line::Udp)
        udp = std::make_unique<UdpService>();
}

// Stands here because `unique_ptr` needs `Peer` and `UdpService` complete. Members go in reverse
// order, so the games end before the services they are connected to.
TestPeers::~TestPeers() = default;

void TestPeers::Write(const std::string& name, const std::string& text) {
    files.emplace_back(name, text);
}

NetworkWeather& TestPeers::Weather() {
    return local.weather;
}

TestGame& TestPeers::Add() {
    // `dial` keeps a reference to this peer. Held by a pointer, it stays in place when `peers`
    // grows, and `Remove` ends only the game in it.
    Peer& peer = *peers.emplace_back(std::make_unique<Peer>());
    peer.game = std::make_unique<TestGame>(classes, contentFolder);
    for (const auto& [name, text] : files)
        peer.game->Write(name, text);
    peer.game->Do([&] { network->dial = [this, &peer](const ServiceAddress&) { return Dial(peer); }; });
    return *peer.game;
}

TestGame& TestPeers::AddInRoom(const std::string& nick) {
    TestGame& game = Add();
    EnterRoom(game, nick);
    return game;
}

void TestPeers::EnterRoom(TestGame& game, const std::string& nick) {
    // Asked before this game connects: when there is no room yet it creates one, otherwise it
    // joins.
    const bool isFirst = udp ? !udp->HasRooms() : local.Host().RoomCount() == 0;
    game.Do([&] {
        network->Client().SetNick(nick);
        network->Connect({}, "test");
    });
    EXPECT_TRUE(RunUntil(game, [] { return network->Client().IsConnected(); }));
    game.Do([&] {
        if (isFirst)
            network->Client().CreateRoom("room");
        else
            network->Client().JoinRoom("room");
    });
    EXPECT_TRUE(RunUntil(game, [] { return network->Room().Me().isInScene; }));
}

void TestPeers::Remove(TestGame& game) {
    for (const auto& peer : peers)
        if (peer->game.get() == &game)
            peer->game.reset();
}

void TestPeers::Cut(TestGame& game) {
    bool hasLine = false;
    game.Do([&] { hasLine = network->Client().IsOnline() || network->Client().IsConnecting(); });
    // A game that has never dialled has neither link nor cable, so this leaves before either is
    // followed.
    ASSERT_TRUE(hasLine) << "There is no connection to cut";
    for (const auto& peer : peers) {
        if (peer->game.get() != &game)
            continue;
        if (udp)
            udp->Cut(*peer->cable);
        else
            local.Cut(*peer->link);
    }
}

TestPeers::Peer& TestPeers::PeerOf(TestGame& game) {
    for (const auto& peer : peers)
        if (peer->game.get() == &game)
            return *peer;
    throw std::invalid_argument("That game is none of these peers");
}

void TestPeers::SetFrameRate(TestGame& game, float framesPerSecond) {
    PeerOf(game).frameTime = 1 / framesPerSecond;
}

std::vector<float> TestPeers::TakeFrames(TestGame& game) {
    return std::exchange(PeerOf(game).frames, {});
}

std::size_t TestPeers::BytesReceived(TestGame& game) {
    return local.BytesSentTo(*PeerOf(game).link);
}

void TestPeers::Run(float seconds) {
    // Rounded, as the division may come out just below a whole number: one second is 90 steps.
    for (long frames = std::lround(seconds / FrameTime); frames > 0; --frames)
        Step();
}

bool TestPeers::RunUntil(TestGame& game, const std::function<bool()>& condition, float seconds) {
    // Asks before the first step and again after the last. 20 seconds are up to 1800 steps, and a
    // condition that already holds takes none.
    for (long frames = std::lround(seconds / FrameTime);; --frames) {
        bool holds = false;
        game.Do([&] { holds = condition(); });
        if (holds || frames <= 0)
            return holds;
        Step();
    }
}

std::unique_ptr<Link> TestPeers::Dial(Peer& peer) {
    if (udp) {
        peer.cable = &udp->AddCable();
        return std::make_unique<EnetLink>("127.0.0.1", peer.cable->Port());
    }
    std::unique_ptr<Link> link = local.Connect();
    // Noted before the game takes over the link, since `Cut` and `BytesReceived` need to name it.
    peer.link = link.get();
    return link;
}

void TestPeers::Step() {
    local.Step(FrameTime);
    // The service's thread keeps real time; without the pause the games would run far ahead of it.
    if (udp)
        std::this_thread::sleep_for(std::chrono::duration<float>(FrameTime));
    // At 60 frames a second a frame takes 0.017. `behind` grows to 0.011, too little, then to
    // 0.022: one frame runs and 0.006 is kept for the next step. A removed game runs none.
    for (const auto& peer : peers)
        for (peer->behind += FrameTime; peer->game && peer->behind >= peer->frameTime;
             peer->behind -= peer->frameTime)
            peer->Step();
}
