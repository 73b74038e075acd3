/*
 * Plays a room of networked players against a real service, over simulated lines, to load the
 * service as a large battle does. The constructor starts one thread that serves and one that
 * carries packets, then connects the players, who act on the caller's thread. `Gather` must come
 * before `Fight`: it brings the players into one room and gives them the numbers of the units that
 * their calls are aimed at. `Run` is the common frame loop, and `Timed` calls carry their sending
 * time, from which the receivers collect the delays.
 */
#include "bench/BattleRoom.h"

#include <algorithm>
#include <ctime>
#include <memory>

namespace {

using Time = std::chrono::steady_clock;

constexpr int Units = 300;
constexpr int Hub = 200;
/// What the master tells each newcomer.
constexpr int SizeOfMatch = 80'000;

// Counts from the first call, which keeps the numbers small enough to survive the cast to `float`
// in a `Timed` call. The players share one process and so one clock, which makes their times
// comparable.
double Now() {
    static const Time::time_point start = Time::now();
    return std::chrono::duration<double>(Time::now() - start).count();
}

// Counts processor time of the calling thread alone, so time spent asleep or waiting for packets
// is left out.
double SecondsOfThisThread() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) + double(time.tv_nsec) / 1e9;
}

}  // namespace

void Fighter::Fight(int frame) {
    // Spreads a rate over whole frames by taking the difference of two running totals, so no
    // fraction is lost. For player 1 at 20 a second, frame 2 goes from int(2.89) = 2 to int(3.11)
    // = 3 and acts once; frame 3 stays at 3 and does nothing. The shift of 11 frames for each
    // player number keeps rare deeds from falling into the same frame for everybody.
    const auto each = [&](double perSecond, const auto& deed) {
        const auto count = [&](int at) {
            return int(perSecond * (at + client.Room().Me().number * 11) / BattleRoom::FrameRate);
        };
        for (int left = count(frame + 1) - count(frame); left > 0; --left)
            deed();
    };
    each(100, [&] { client.CallOthers(Unit(), "SetTargetNetworked", {Unit()}); });
    each(100, [&] { client.CallOthers(Unit(), "ClearTargetNetworked", {}); });
    each(10, [&] { Hit(); });
    each(0.2, [&] { client.CallOthers(Hub, "SetParentNetworked", {Unit(), 1}, RoomClient::Keep::Latest); });
    each(0.1, [&] { Make("Turret"); });
    each(20, [&] { client.CallOthers(Hub, "Timed", {float(Now())}); });
    // What follows is the master's share: the attacks of the units, their shots, and arrivals and
    // deaths.
    if (!client.Room().IsMaster())
        return;
    each(Units, [&] { client.CallOthers(Unit(), "AttackNetworked", {1}); });
    each(Units, [&] { Hit(); });
    each(100, [&] {
        // The number is used at once, without waiting for an answer from the service, so creation,
        // call and removal can leave in the same frame.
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

int Fighter::Make(const std::string& name) {
    return client.Create({.templateName = name, .owner = client.Room().Me().number});
}

void Fighter::OnPlayerInScene(int player) {
    if (client.Room().IsMaster())
        client.CallPlayer(player, Hub, "Match", {std::string(SizeOfMatch, 'x')});
}

void Fighter::OnCalled(const RoomCall& call) {
    if (call.method == "Timed")
        delays.push_back(float(Now()) - std::get<float>(call.arguments.at(0)));
}

BattleRoom::BattleRoom(int roundTrip, float loss, int mostClients)
    : delay(roundTrip / 2), loss(loss), service({.port = 0, .mostClients = mostClients}) {
    // Both threads use members declared before them, so on destruction they are stopped and joined
    // while the service, the mutex and the cables still exist. Keep that order in the class.
    serving = std::jthread([this](std::stop_token stop) {
        for (; !stop.stop_requested(); serviceSeconds = SecondsOfThisThread())
            service.Serve();
    });
    carrying = std::jthread([this](std::stop_token stop) {
        for (; !stop.stop_requested(); std::this_thread::sleep_for(std::chrono::microseconds(500))) {
            // `NewLink` adds cables from the caller's thread while this one walks the list.
            const std::lock_guard lock(mutex);
            for (UdpCable& cable : cables)
                cable.Carry();
            guestBytes = cables.empty() ? 0 : cables.back().bytesToClient;
        }
    });
    // The fighters live in a deque because each client refers back to its own fighter: adding at
    // the end does not move those already there.
    for (int player = 0; player < Players; ++player)
        fighters.emplace_back().client.Connect(NewLink(0), "bench");
}

bool BattleRoom::Gather() {
    RoomClient& master = fighters.front().client;
    Run(5, [&](Fighter& fighter, int) {
        if (&fighter.client == &master)
            master.CreateRoom("room");
        else if (master.IsInRoom())
            fighter.client.JoinRoom("room");
    });
    // One player creates all the units, and the others get the same numbers, so that their calls
    // name objects that exist for everybody.
    std::vector<int> units(Units);
    std::ranges::generate(units, [&] { return fighters.front().Make("BugModel2AI"); });
    for (Fighter& fighter : fighters)
        fighter.units = units;
    // Another second of empty frames sends the creations and gives them time to arrive before
    // anybody calls them.
    Run(1, [](Fighter&, int) {});
    return Present() == Players;
}

void BattleRoom::Run(double seconds, const std::function<void(Fighter&, int frame)>& act) {
    const Time::time_point start = Time::now();
    for (int frame = 0; frame < seconds * FrameRate; ++frame) {
        // Waits for a time counted from the start, not from the last frame. After a slow frame the
        // next ones follow without a pause until the schedule is met again.
        std::this_thread::sleep_until(start + frame * std::chrono::microseconds(1'000'000 / FrameRate));
        for (Fighter& fighter : fighters) {
            // Each player first takes in what has arrived, then acts, then sends, so the deeds of
            // a frame leave in that frame.
            fighter.client.Update(1.0 / FrameRate);
            act(fighter, frame);
            fighter.client.Flush();
        }
    }
}

int BattleRoom::Present() const {
    return int(std::ranges::count_if(fighters, [](const Fighter& one) { return one.client.IsInRoom(); }));
}

std::vector<float> BattleRoom::TakeDelays() {
    std::vector<float> delays;
    for (Fighter& fighter : fighters) {
        delays.insert(delays.end(), fighter.delays.begin(), fighter.delays.end());
        fighter.delays.clear();
    }
    std::ranges::sort(delays);
    return delays;
}

std::unique_ptr<Link> BattleRoom::NewLink(int neighbour) {
    const std::lock_guard lock(mutex);
    // A list keeps its elements in place, so this reference and the running cables stay valid as
    // more are added. The lock is held until delay and loss are set, so no packet is carried
    // without them.
    UdpCable& cable = cables.emplace_back(service.Port(), neighbour);
    cable.delay = delay;
    cable.loss = loss;
    return std::make_unique<EnetLink>(cable.Address(), cable.Port());
}
