#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/network/Network.h"

/// A room service that players can choose.
struct Region {
    std::string name;
    /// Empty while nobody runs a service there.
    std::string host;
    int port = ServiceAddress().port;
    /// In seconds; none until it has answered `Regions::Measure`, and when it has not.
    std::optional<float> roundTrip;

    ServiceAddress Address() const { return {host, port}; }
    static void Describe(ClassOf<Region>& it);
};

/// The regions that "regions.json" lists. The content has one; entries of one in the player's data folder
/// take the place of those with the same name, or come on top.
///
///     network->Connect(regions->Find("Europe")->Address(), version);
class Regions : public System {
public:
    Regions();
    ~Regions() override;

    const std::vector<Region>& All() const { return all; }
    /// A null pointer when there is none of this name.
    const Region* Find(std::string_view name) const;
    /// With the shortest round trip; a null pointer when none has answered.
    const Region* Nearest() const;

    /// Asks all that have a host, beside the game's own connection. Silent ones are given up after some seconds.
    void Measure();
    bool IsMeasuring() const;
    /// A region has answered or was given up.
    Event<> Measured;

private:
    class Echo;

    void Receive() override;
    void Read(const std::string& file);

    std::vector<Region> all;
    /// One for each region, from the first measuring on.
    std::vector<std::unique_ptr<Echo>> echoes;
};

inline PerGame<Regions> regions;
