#pragma once

#include <map>
#include <memory>
#include <optional>

#include "engine/maths/Random.h"
#include "engine/rooms/Link.h"
#include "engine/rooms/RoomHost.h"

/// How bad a network is. Messages that must arrive are sent again when they are lost, as a real one does.
struct NetworkWeather {
    /// One way, in seconds.
    float delay = 0;
    /// Up to so much is added to the delay.
    float jitter = 0;
    /// The share of packets that are lost, from 0 to 1.
    float loss = 0;
};

/// A room service inside this process, in stepped time: for playing offline, and for tests, to which it lends
/// a network of any badness that is the same in every run.
class LocalService : private Carrier {
public:
    explicit LocalService(SendingLimits limits = {}) : host(*this, limits) {}
    ~LocalService() override;

    /// A link may outlive the service, which then counts as ended. Without an address it has one of its own.
    std::unique_ptr<Link> Connect(unsigned address = 0);
    /// Delivers what is due by then.
    void Step(double seconds);

    /// From now on nothing passes on this connection, and neither side is told: both find out by the silence.
    void Cut(const Link& link);
    /// Of all messages so far, whether they have arrived or not.
    std::size_t BytesSentTo(const Link& link) const;

    NetworkWeather weather;
    const RoomHost& Host() const { return host; }

private:
    class LocalLink;

    /// Messages under way in one direction, by the time at which they arrive.
    struct Wire {
        void Send(Delivery delivery, std::string_view message, LocalService& service);
        bool Receive(std::string& message, double now);

        std::multimap<double, std::string> messages;
        /// When the last of those arrives that must come in order.
        double lastReliable = 0;
        std::size_t bytes = 0;
    };

    struct Connection {
        /// A null pointer once the service has ended.
        LocalService* service;
        Wire toHost, toClient;
        /// The client has let go of its link.
        bool isClosed = false;
        /// When the silence will be noticed on a connection that was cut.
        std::optional<double> silentUntil;
        std::optional<Ending> ended;
    };

    void Send(std::span<const int> connections, Delivery delivery, std::string_view message) override;
    void Drop(int connection, Ending why) override;

    RoomHost host;
    std::map<int, std::shared_ptr<Connection>> connections;
    int lastNumber = 0;
    double now = 0;
    Random random{1};
};
