/*
 * Plays a service and its players inside one test, frame by frame. A world makes links to its
 * service and moves time on in `Run`: the service works first, then all clients update, the hook
 * of the test runs, and all clients flush. What the clients report lands in the lists of their
 * `Peer`, where the test reads it. The worlds differ in how time passes: one is stepped without
 * waiting, the other serves real connections for as long as each frame lasts.
 */
#pragma once

#include <gmock/gmock.h>

#include <algorithm>
#include <chrono>
#include <functional>

#include "engine/rooms/EnetLink.h"
#include "engine/rooms/EnetService.h"
#include "engine/rooms/LocalService.h"
#include "engine/rooms/RoomClient.h"

/// Tests have no objects to refer to: a reference is none.
class NoReferences : public References {
public:
    int NumberOf(const Ref<Referable>&) const override { return 0; }
    Ref<Referable> Find(int) const override { return {}; }
};

/// One player of a test, who notes down what happens.
class Peer : public RoomListener {
public:
    explicit Peer(const std::string& nick) { client.SetNick(nick); }

    void OnConnected() override { news.push_back("connected"); }
    void OnDisconnected(Ending why) override { Note("disconnected", why); }
    void OnRoomEntered() override {
        news.push_back("entered");
        if (loadsAtOnce)
            client.SceneIsReady();
    }
    void OnEntryRefused(Refusal why) override { Note("refused", why); }
    void OnRoomLeft(Ending why) override {
        Note("left", why);
        objects.clear();
    }
    void OnPropertiesChanged(int player, const ValueTable& changes) override {
        for (const auto& [name, value] : changes)
            news.push_back(std::to_string(player) + "." + name);
    }
    void OnPlayerEntered(const RoomPlayer& player) override { news.push_back(player.nick + " came"); }
    void OnPlayerLeft(const RoomPlayer& player, Ending why) override { Note(player.nick + " went", why); }
    void OnPlayerInScene(int player) override { arrivals.push_back(player); }
    void OnMasterChanged() override { news.push_back("new master"); }
    void OnSceneChanged() override {
        news.push_back("scene " + client.Room().Scene());
        // Before `SceneIsReady`, so that objects which arrive from then on are kept.
        objects.clear();
        if (loadsAtOnce)
            client.SceneIsReady();
    }
    void OnObjectCreated(const RoomObject& object, const std::optional<ValueList>& data) override {
        EXPECT_FALSE(objects.contains(object.view)) << "twice the same object";
        objects[object.view] = {object, data};
    }
    void OnObjectDestroyed(int view) override { objects.erase(view); }
    void OnCalled(const RoomCall& call) override {
        calls.push_back(call);
        if (call.method == "BeReady")
            client.SceneIsReady();
    }
    void OnState(int view, double time, const ValueList& state) override {
        states.push_back({view, time, state});
    }
    void OnVoice(int player, std::string_view sound) override {
        news.push_back("voice of " + std::to_string(player) + ": " + std::string(sound));
    }

    /// Creates an object for all, as the engine does: here it is there at once.
    int Create(RoomObject object, const std::optional<ValueList>& data = {}) {
        // The creator enters the object itself. If `OnObjectCreated` came for it as well, the
        // check there would fail.
        const int view = client.Create(object, data);
        object.view = view;
        objects[view] = {object, data};
        return view;
    }
    int CreateOwn(RoomObject object = {}) {
        object.owner = client.Room().Me().number;
        return Create(object);
    }
    void Destroy(int view) {
        if (client.Destroy(view))
            objects.erase(view);
    }
    std::vector<int> Views() const {
        std::vector<int> views;
        for (const auto& [view, object] : objects)
            views.push_back(view);
        return views;
    }
    // Empties the list, so that the next look sees only what came since.
    std::vector<std::string> TakeNews() { return std::exchange(news, {}); }

    struct Object {
        RoomObject created;
        std::optional<ValueList> data;
    };
    struct State {
        int view;
        double time;
        ValueList values;
    };

    // When off, `SceneIsReady` waits until the test calls it or a call named "BeReady" arrives.
    bool loadsAtOnce = true;
    std::vector<std::string> news;
    std::vector<int> arrivals;
    std::map<int, Object> objects;
    std::vector<RoomCall> calls;
    std::vector<State> states;

private:
    template <class E>
    void Note(const std::string& what, E why) {
        news.push_back(what + ": " + std::string(NameOf(why)));
    }

    NoReferences references;

public:
    // Declared last: it is built after `references` and the lists that its callbacks fill, and is
    // destroyed before them.
    RoomClient client{*this, references};
};

/// A service and its players, stepped together.
class World {
public:
    virtual ~World() = default;
    virtual std::unique_ptr<Link> NewLink() = 0;
    /// Lets so much time pass, in frames.
    virtual void Run(double seconds) = 0;

    Peer& Add(const std::string& nick) {
        // Held by pointer, so that the returned reference stays good when `peers` grows.
        // Connecting is only begun here; `AddInRoom` waits for it.
        Peer& peer = *peers.emplace_back(std::make_unique<Peer>(nick));
        peer.client.Connect(NewLink(), "test");
        return peer;
    }
    /// A player who is in the room named "room", which the first one creates.
    Peer& AddInRoom(const std::string& nick, const RoomOptions& options = {}) {
        Peer& peer = Add(nick);
        EXPECT_TRUE(Await([&] { return peer.client.IsConnected(); }));
        // `options` count only for the first player; the others join what is there.
        if (peers.size() == 1)
            peer.client.CreateRoom("room", options);
        else
            peer.client.JoinRoom("room");
        EXPECT_TRUE(Await([&] { return peer.client.IsInRoom(); }));
        // Lets 18 frames pass, then drops the news of entering. Other players keep theirs, such as
        // that this one came.
        Run(0.3);
        peer.news.clear();
        return peer;
    }
    /// False when it has not come true after a while.
    bool Await(const std::function<bool()>& condition) {
        for (int tries = 0; tries < 1000; ++tries) {
            // Asked before any time passes, so what is true already costs no frame. The 1000
            // frames make about 17 seconds.
            if (condition())
                return true;
            Run(FrameTime);
        }
        return false;
    }

    static constexpr double FrameTime = 1 / 60.0;
    /// Runs in every frame, between `Update` and `Flush`.
    std::function<void()> everyFrame = [] {};
    std::vector<std::unique_ptr<Peer>> peers;

protected:
    void StepPeers() {
        for (const auto& peer : peers)
            peer->client.Update(FrameTime);
        // Between the two loops, not within one, so that all players have updated and none has
        // flushed yet.
        everyFrame();
        for (const auto& peer : peers)
            peer->client.Flush();
    }
};

/// Inside the process, in stepped time.
class LocalWorld : public World {
public:
    explicit LocalWorld(NetworkWeather weather = {}, SendingLimits limits = {}) : service(limits) {
        service.weather = weather;
    }
    std::unique_ptr<Link> NewLink() override {
        auto link = service.Connect();
        // `Add` enters the peer just before, so peers and links have the same places, which `Cut`
        // relies on. One more link for an old peer would shift those of later ones.
        links.push_back(link.get());
        return link;
    }
    /// Nothing passes any more between this player, who must not have reconnected, and the service.
    void Cut(const Peer& peer) {
        const auto place = std::ranges::find(peers, &peer, &std::unique_ptr<Peer>::get);
        service.Cut(*links[static_cast<std::size_t>(place - peers.begin())]);
    }
    void Run(double seconds) override {
        // Half a frame less, so that rounding in the sum adds no extra frame: 0.3 seconds are 18
        // frames, as a 19th would start at 0.3, past the bound of 0.2917.
        for (double passed = 0; passed < seconds - FrameTime / 2; passed += FrameTime) {
            service.Step(FrameTime);
            StepPeers();
        }
    }

    LocalService service;

private:
    std::vector<const Link*> links;
};

/// Over the loopback of this machine, in real time.
class EnetWorld : public World {
public:
    explicit EnetWorld(EnetServiceSettings settings = {}) : service(WithFreePort(settings)) {}
    std::unique_ptr<Link> NewLink() override {
        return std::make_unique<EnetLink>("127.0.0.1", service.Port());
    }
    void Run(double seconds) override {
        using Clock = std::chrono::steady_clock;
        for (double passed = 0; passed < seconds - FrameTime / 2; passed += FrameTime) {
            const auto end = Clock::now() + std::chrono::duration<double>(FrameTime);
            // Serves until the frame is over and only then steps the peers, so a run takes about
            // its real length or longer.
            while (Clock::now() < end)
                service.Serve(1);
            StepPeers();
        }
    }

    EnetService service;

private:
    static EnetServiceSettings WithFreePort(EnetServiceSettings settings) {
        // Lets the system choose a free port, so that tests side by side do not collide; `NewLink`
        // asks the service which one it is.
        settings.port = 0;
        return settings;
    }
};
