#include <benchmark/benchmark.h>

#include <algorithm>
#include <atomic>
#include <ctime>
#include <deque>
#include <list>
#include <thread>

#include "engine/network/testing/UdpCable.h"
#include "engine/rooms/EnetLink.h"
#include "engine/rooms/EnetService.h"
#include "engine/rooms/RoomClient.h"

// The calls of eight players and 300 units, through real UDP lines that delay and lose packets.

namespace {

using Time = std::chrono::steady_clock;

constexpr int Players = 8, Units = 300, FrameRate = 90;
constexpr int Hub = 200;

double Now() {
    static const Time::time_point start = Time::now();
    return std::chrono::duration<double>(Time::now() - start).count();
}

double SecondsOfThisThread() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) + double(time.tv_nsec) / 1e9;
}

class Fighter : RoomListener, References {
public:
    RoomClient client{*this, *this};
    std::vector<float> delays;
    std::vector<int> units;

    void Fight(int frame) {
        const auto each = [&](double perSecond, const auto& deed) {
            const auto count = [&](int at) {
                return int(perSecond * (at + client.Room().Me().number * 11) / FrameRate);
            };
            for (int left = count(frame + 1) - count(frame); left > 0; --left)
                deed();
        };
        each(100, [&] { client.CallOthers(Unit(), "SetTargetNetworked", {Unit()}); });
        each(100, [&] { client.CallOthers(Unit(), "ClearTargetNetworked", {}); });
        each(10, [&] { Hit(); });
        each(0.2, [&] {
            client.CallOthers(Hub, "SetParentNetworked", {Unit(), 1}, RoomClient::Keep::Latest);
        });
        each(0.1, [&] { Make("Turret"); });
        each(20, [&] { client.CallOthers(Hub, "Timed", {float(Now())}); });
        if (!client.Room().IsMaster())
            return;
        each(Units, [&] { client.CallOthers(Unit(), "AttackNetworked", {1}); });
        each(Units, [&] { Hit(); });
        each(100, [&] {
            const int shot = Make("AcidProjectile");
            client.CallOthers(shot, "LaunchNetworked", {Vector3::One});
            client.Destroy(shot);
        });
        each(5, [&] {
            client.CallOthers(Make("BugModel2AI"), "InitEnemyAI", {Hub, 1.0f, 1.0f});
            client.Destroy(Make("DeathEffect"));
            client.SetPlayerProperties(2, {{"Kills", frame}, {"Score", frame}});
        });
    }
    int Make(const std::string& name) {
        return client.Create({.templateName = name, .owner = client.Room().Me().number});
    }

private:
    int Unit() { return units[turn = (turn + 7) % Units]; }
    void Hit() { client.CallOthers(Unit(), "TakeDamageNetworked", {25, 1, Unit()}); }

    void OnRoomEntered() override { client.SceneIsReady(); }
    void OnCalled(const RoomCall& call) override {
        if (call.method == "Timed")
            delays.push_back(float(Now()) - std::get<float>(call.arguments.at(0)));
    }
    int NumberOf(const Ref<Referable>&) const override { return 0; }
    Ref<Referable> Find(int) const override { return {}; }

    std::size_t turn = 0;
};

/// The service and the lines, each on a thread, and the players of one room.
class Battle {
public:
    Battle(int roundTrip, float loss) {
        for (int player = 0; player < Players; ++player) {
            UdpCable& cable = cables.emplace_back(service.Port());
            cable.delay = std::chrono::milliseconds(roundTrip / 2);
            cable.loss = loss;
            fighters.emplace_back().client.Connect(std::make_unique<EnetLink>("127.0.0.1", cable.Port()),
                                                   "bench");
        }
        serving = std::jthread([this](std::stop_token stop) {
            for (; !stop.stop_requested(); serviceSeconds = SecondsOfThisThread())
                service.Serve();
        });
        carrying = std::jthread([this](std::stop_token stop) {
            for (; !stop.stop_requested(); std::this_thread::sleep_for(std::chrono::microseconds(500))) {
                for (UdpCable& cable : cables)
                    cable.Carry();
                guestBytes = cables.back().bytesToClient;
            }
        });
    }

    bool Gather() {
        RoomClient& master = fighters.front().client;
        Run(5, [&](Fighter& fighter, int) {
            if (&fighter.client == &master)
                master.CreateRoom("room");
            else if (master.IsInRoom())
                fighter.client.JoinRoom("room");
        });
        std::vector<int> units(Units);
        std::ranges::generate(units, [&] { return fighters.front().Make("BugModel2AI"); });
        for (Fighter& fighter : fighters)
            fighter.units = units;
        Run(1, [](Fighter&, int) {});
        return Present() == Players;
    }
    void Run(int seconds, const std::function<void(Fighter&, int frame)>& act) {
        const Time::time_point start = Time::now();
        for (int frame = 0; frame < seconds * FrameRate; ++frame) {
            std::this_thread::sleep_until(start + frame * std::chrono::microseconds(1'000'000 / FrameRate));
            for (Fighter& fighter : fighters) {
                fighter.client.Update(1.0 / FrameRate);
                act(fighter, frame);
                fighter.client.Flush();
            }
        }
    }
    int Present() const {
        return int(std::ranges::count_if(fighters, [](const Fighter& one) { return one.client.IsInRoom(); }));
    }

private:
    EnetService service{{.port = 0, .mostClients = 16}};
    std::list<UdpCable> cables;

public:
    std::atomic<double> serviceSeconds = 0;
    std::atomic<long> guestBytes = 0;

private:
    std::jthread serving, carrying;

public:
    std::deque<Fighter> fighters;
};

/// Its arguments: each line's round trip in milliseconds, and the seconds of the battle.
void BattleRoom(benchmark::State& state) {
    const int seconds = int(state.range(1));
    Battle battle(int(state.range(0)), 0.05f);
    if (!battle.Gather())
        return state.SkipWithError("Not all players came into the room");
    const double secondsBefore = battle.serviceSeconds;
    const long bytesBefore = battle.guestBytes;
    for ([[maybe_unused]] auto round : state)
        battle.Run(seconds, [](Fighter& fighter, int frame) { fighter.Fight(frame); });

    std::vector<float> delays;
    for (const Fighter& fighter : battle.fighters)
        delays.insert(delays.end(), fighter.delays.begin(), fighter.delays.end());
    std::ranges::sort(delays);
    state.counters["median_ms"] = delays.at(delays.size() / 2) * 1000;
    state.counters["99_in_100_ms"] = delays.at(delays.size() * 99 / 100) * 1000;
    state.counters["guest_kB/s"] = double(battle.guestBytes - bytesBefore) / seconds / 1000;
    state.counters["rooms/core"] = seconds / (battle.serviceSeconds - secondsBefore);
    state.counters["players_lost"] = Players - battle.Present();
}
BENCHMARK(BattleRoom)->Args({100, 20})->Args({200, 20})->Iterations(1)->Unit(benchmark::kSecond);
// Runs only when it is named.
BENCHMARK(BattleRoom)
    ->Name("Long/TenMinutesOfCalls")
    ->Args({200, 600})
    ->Iterations(1)
    ->Unit(benchmark::kSecond);

}  // namespace
