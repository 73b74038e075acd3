#pragma once

#include <atomic>
#include <chrono>
#include <deque>
#include <functional>
#include <list>
#include <thread>

#include "engine/network/testing/UdpCable.h"
#include "engine/rooms/EnetLink.h"
#include "engine/rooms/EnetService.h"
#include "engine/rooms/RoomClient.h"

/// One of the eight players of a `BattleRoom`, who sends what a player of a large battle does.
class Fighter : RoomListener, References {
public:
    RoomClient client{*this, *this};
    /// How long the calls of the others took, in seconds.
    std::vector<float> delays;
    std::vector<int> units;
    int refusals = 0;
    /// Created by others.
    int avatars = 0;

    void Fight(int frame);
    int Make(const std::string& name);

private:
    int Unit() { return units[turn = (turn + 7) % units.size()]; }
    void Hit() { client.CallOthers(Unit(), "TakeDamageNetworked", {25, 1, Unit()}); }

    void OnRoomEntered() override { client.SceneIsReady(); }
    void OnEntryRefused(Refusal) override { ++refusals; }
    void OnPlayerInScene(int player) override;
    void OnObjectCreated(const RoomObject& object, const std::optional<ValueList>&) override {
        avatars += object.templateName == "Avatar";
    }
    void OnCalled(const RoomCall& call) override;
    int NumberOf(const Ref<Referable>&) const override { return 0; }
    Ref<Referable> Find(int) const override { return {}; }

    std::size_t turn = 0;
};

/// The room of eight players and 300 units, behind real UDP lines that delay and lose packets. The service
/// and the lines have a thread each; the players act on the caller's.
class BattleRoom {
public:
    static constexpr int Players = 8, FrameRate = 90;

    /// The round trip is in milliseconds. Places for further clients cost the service time.
    BattleRoom(int roundTrip, float loss, int mostClients = 16);

    /// False when not all got in.
    bool Gather();
    void Run(double seconds, const std::function<void(Fighter&, int frame)>& act);
    void Fight(double seconds) {
        Run(seconds, [](Fighter& fighter, int frame) { fighter.Fight(frame); });
    }
    int Present() const;
    /// Since the last call, the shortest first.
    std::vector<float> TakeDelays();
    /// A further line of the same kind, for somebody who comes later from an address of its own.
    std::unique_ptr<Link> NewLink(int neighbour);
    int Port() const { return service.Port(); }

private:
    const std::chrono::milliseconds delay;
    const float loss;
    EnetService service;
    std::mutex mutex;
    std::list<UdpCable> cables;

public:
    std::atomic<double> serviceSeconds = 0;
    /// To the player who came last.
    std::atomic<long> guestBytes = 0;

private:
    std::jthread serving, carrying;

public:
    std::deque<Fighter> fighters;
};
