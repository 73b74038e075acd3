#pragma once

#include <functional>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "engine/rooms/EnetService.h"
#include "engine/rooms/LocalService.h"
#include "engine/testing/TestGame.h"

/// Several games and one room service in one process, stepped together. Whatever address a game connects
/// to, it reaches this service.
class TestPeers {
public:
    /// In stepped time with a network of any badness, or the real service over the loopback.
    enum class Line { InProcess, Udp };

    /// Without a content folder the games share what the test writes.
    explicit TestPeers(ClassList classes, std::string contentFolder = "", Line line = Line::InProcess);
    ~TestPeers();

    /// To be called before the first game is added.
    void Write(const std::string& name, const std::string& text);
    /// Of `Line::InProcess`.
    NetworkWeather& Weather();

    /// A new game with a data folder of its own, not yet connected.
    TestGame& Add();
    /// A new game in the room named "room", which the first one creates, and in the room's scene.
    TestGame& AddInRoom(const std::string& nick);
    /// The same for one that has been added and prepared.
    void EnterRoom(TestGame& game, const std::string& nick);
    /// The player quits.
    void Remove(TestGame& game);
    /// Nothing passes any more, and neither side is told.
    void Cut(TestGame& game);

    /// All run at 90 frames a second unless they are told otherwise.
    void SetFrameRate(TestGame& game, float framesPerSecond);
    /// The seconds of processor time that each of its frames has taken since the last call.
    std::vector<float> TakeFrames(TestGame& game);
    /// Of `Line::InProcess`: of all messages that were sent to it so far.
    std::size_t BytesReceived(TestGame& game);

    void Run(float seconds);
    /// False when it still does not hold after so many seconds. It is asked in that game.
    bool RunUntil(TestGame& game, const std::function<bool()>& condition, float seconds = 20);

private:
    struct Peer;
    struct UdpService;

    std::unique_ptr<Link> Dial(Peer& peer);
    Peer& PeerOf(TestGame& game);
    void Step();

    const ClassList classes;
    const std::string contentFolder;
    std::vector<std::pair<std::string, std::string>> files;
    LocalService local;
    /// Of `Line::Udp`.
    std::unique_ptr<UdpService> udp;
    std::vector<std::unique_ptr<Peer>> peers;
};
