/*
 * Runs a `RoomHost` inside the process on a clock that only `Step` moves. `Connect` hands out a
 * link that shares a `Connection` with the service, and each direction has a `Wire` that holds
 * messages until their arrival time. `Step` passes what is due to the host and settles which
 * connections have ended; what the host sends goes onto the other wire, where the link's `Receive`
 * finds it.
 */
#include "engine/rooms/LocalService.h"

#include <algorithm>
#include <vector>

namespace {

/// As long as a real network waits before it gives somebody up.
constexpr double SecondsOfSilence = 8;

}  // namespace

class LocalService::LocalLink : public Link {
public:
    explicit LocalLink(std::shared_ptr<Connection> connection) : connection(std::move(connection)) {}
    // Only a mark: `Step` still delivers what is under way to the host before it disconnects the
    // client.
    ~LocalLink() override { connection->isClosed = true; }

    void Send(Delivery delivery, std::string_view message) override {
        if (connection->service && !connection->silentUntil)
            connection->toHost.Send(delivery, message, *connection->service);
    }
    bool Receive(std::string& message) override {
        const LocalService* service = connection->service;
        return service && connection->toClient.Receive(message, service->now);
    }
    std::optional<Ending> Ended() const override {
        // While the service lives, an ending is held back until the client has received everything
        // on its wire, including what has yet to arrive.
        return connection->service && !connection->toClient.messages.empty() ? std::nullopt
                                                                             : connection->ended;
    }

    const std::shared_ptr<Connection> connection;
};

void LocalService::Wire::Send(Delivery delivery, std::string_view message, LocalService& service) {
    // Counted before the loss is drawn, so lost messages are included, but repeats are not.
    bytes += message.size();
    const NetworkWeather& weather = service.weather;
    double arrival = service.now + weather.delay + weather.jitter * service.random.Float();
    // With nothing to lose no number is drawn, and 0 would lie within a loss of 0.
    const auto isLost = [&] { return weather.loss > 0 && service.random.Float() <= weather.loss; };
    if (delivery == Delivery::Reliable) {
        // Each loss costs another round: with a delay of 0.1 it adds 0.31 seconds.
        while (isLost())
            arrival += 3 * weather.delay + 0.01;
        // Never earlier than the reliable message before it. If that one is due at 1.4 and this
        // one at 1.1, both get 1.4, and the multimap keeps equal times in the order of insertion.
        arrival = lastReliable = std::max(arrival, lastReliable);
    } else if (isLost()) {
        return;
    }
    messages.emplace(arrival, message);
}

bool LocalService::Wire::Receive(std::string& message, double now) {
    if (messages.empty() || messages.begin()->first > now)
        return false;
    message = std::move(messages.begin()->second);
    messages.erase(messages.begin());
    return true;
}

LocalService::~LocalService() {
    for (const auto& [number, connection] : connections) {
        // Links may still hold the connection, and this pointer is how they notice that there is
        // no service to call.
        connection->service = nullptr;
        connection->ended = Ending::ServiceEnded;
    }
}

std::unique_ptr<Link> LocalService::Connect(unsigned address) {
    const int number = ++lastNumber;
    const auto connection = std::make_shared<Connection>(this);
    connections[number] = connection;
    // The complement of the number differs for each connection, so clients without an address do
    // not seem to share one.
    host.Connect(number, address == 0 ? ~static_cast<unsigned>(number) : address);
    return std::make_unique<LocalLink>(connection);
}

void LocalService::Step(double seconds) {
    now += seconds;
    host.Step(seconds);
    // A copy, because connections are erased within the loop.
    const auto current = connections;
    std::string message;
    for (const auto& [number, connection] : current) {
        // `ended` is checked before each message, since the host may call `Drop` while it takes
        // one in; the rest is then not delivered.
        while (!connection->ended && connection->toHost.Receive(message, now))
            host.Receive(number, message);
        if (connection->silentUntil && now >= *connection->silentUntil)
            connection->ended = Ending::Lost;
        const bool hasLeft = connection->isClosed && connection->toHost.messages.empty();
        if (!hasLeft && !connection->ended)
            continue;
        host.Disconnect(number, connection->ended.value_or(Ending::Left));
        connection->ended = connection->ended.value_or(Ending::Left);
        if (connection->isClosed)
            connections.erase(number);
    }
    host.Flush();
}

void LocalService::Cut(const Link& link) {
    Connection& connection = *static_cast<const LocalLink&>(link).connection;
    connection.silentUntil = now + SecondsOfSilence;
    connection.toHost.messages.clear();
    connection.toClient.messages.clear();
}

std::size_t LocalService::BytesSentTo(const Link& link) const {
    return static_cast<const LocalLink&>(link).connection->toClient.bytes;
}

void LocalService::Send(std::span<const int> receivers, Delivery delivery, std::string_view message) {
    for (const int receiver : receivers)
        if (const auto found = connections.find(receiver);
            found != connections.end() && !found->second->silentUntil)
            found->second->toClient.Send(delivery, message, *this);
}

void LocalService::Drop(int connection, Ending why) {
    // Only noted here; the host is told of the disconnection in `Step`.
    connections.at(connection)->ended = why;
}
