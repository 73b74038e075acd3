#include "engine/network/testing/TestPeers.h"

#include <chrono>
#include <cmath>
#include <list>

#include "engine/network/Network.h"
#include "engine/network/testing/UdpCable.h"
#include "engine/rooms/EnetLink.h"

namespace {

constexpr float FrameTime = 1 / 90.0f;

}  // namespace

struct TestPeers::Peer {
    /// They outlast the game, to carry its goodbye.
    std::list<UdpCable> cables;
    std::unique_ptr<TestGame> game;
    /// The last one that it has dialled.
    const Link* link = nullptr;
};

TestPeers::TestPeers(ClassList classes, std::string contentFolder, Line line)
    : classes(std::move(classes)), contentFolder(std::move(contentFolder)) {
    if (line == Line::Udp)
        service = std::make_unique<EnetService>(EnetServiceSettings{.port = 0});
}

TestPeers::~TestPeers() = default;

void TestPeers::Write(const std::string& name, const std::string& text) {
    files.emplace_back(name, text);
}

NetworkWeather& TestPeers::Weather() {
    return local.weather;
}

TestGame& TestPeers::Add() {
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
    const bool isFirst = (service ? service->Host().RoomCount() : local.Host().RoomCount()) == 0;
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
    ASSERT_TRUE(hasLine) << "There is no connection to cut";
    for (const auto& peer : peers) {
        if (peer->game.get() != &game)
            continue;
        if (service)
            peer->cables.back().isCut = true;
        else
            local.Cut(*peer->link);
    }
}

void TestPeers::Run(float seconds) {
    for (long frames = std::lround(seconds / FrameTime); frames > 0; --frames)
        Step();
}

bool TestPeers::RunUntil(TestGame& game, const std::function<bool()>& condition, float seconds) {
    for (long frames = std::lround(seconds / FrameTime);; --frames) {
        bool holds = false;
        game.Do([&] { holds = condition(); });
        if (holds || frames <= 0)
            return holds;
        Step();
    }
}

std::unique_ptr<Link> TestPeers::Dial(Peer& peer) {
    if (service)
        return std::make_unique<EnetLink>("127.0.0.1", peer.cables.emplace_back(service->Port()).Port());
    std::unique_ptr<Link> link = local.Connect();
    peer.link = link.get();
    return link;
}

void TestPeers::Step() {
    using Time = std::chrono::steady_clock;
    local.Step(FrameTime);
    for (const auto end = Time::now() + std::chrono::duration<double>(FrameTime);
         service && Time::now() < end;) {
        service->Serve(1);
        for (const auto& peer : peers)
            for (UdpCable& cable : peer->cables)
                cable.Carry();
    }
    for (const auto& peer : peers)
        if (peer->game)
            peer->game->Step(FrameTime);
}
