/*
 * Merges the regions of two files into one list and measures how long their services take to
 * answer. `Measure` starts an `Echo` for each region with a host, `Receive` updates them and
 * stores each result in its region, and `Nearest` compares what has been stored by then. An echo
 * and its region share the same index, so the order of the list must not change.
 */
#include "engine/network/Regions.h"

#include <algorithm>
#include <filesystem>
#include <nlohmann/json.hpp>

#include "engine/content/Content.h"
#include "engine/data/DataFolder.h"

namespace {

constexpr const char* FileName = "regions.json";
constexpr float SecondsOfPatience = 5;

bool IsPort(int number) {
    return number > 0 && number <= 65535;
}

}  // namespace

/// A client that only asks for the time.
class Regions::Echo : private RoomListener, private References {
public:
    void Ask(const ServiceAddress& address) {
        client.Connect(network->dial(address), "echo");
        patience = SecondsOfPatience;
    }
    bool IsWaiting() const { return patience > 0; }

    /// True in the frame in which the wait ends.
    bool Update(float seconds, std::optional<float>& roundTrip) {
        client.Update(seconds);
        if (!IsWaiting())
            return false;
        patience -= seconds;
        // Tested after the time is taken off, so an answer in the very frame in which patience
        // runs out still counts.
        const bool hasAnswered = client.IsConnected() && client.RoundTrip() > 0;
        if (!hasAnswered && IsWaiting())
            return false;
        // Giving up also wipes an earlier result, so that `Nearest` doesn't choose a region that
        // has since gone silent.
        roundTrip = hasAnswered ? std::optional(client.RoundTrip()) : std::nullopt;
        patience = 0;
        client.Disconnect();
        return true;
    }

private:
    // No objects are named over this connection, so there are no numbers to give or to look up.
    int NumberOf(const Ref<Referable>&) const override { return 0; }
    Ref<Referable> Find(int) const override { return {}; }

    RoomClient client{*this, *this};
    float patience = 0;
};

void Region::Describe(ClassOf<Region>& it) {
    it.Field("name", &Region::name);
    it.Field("host", &Region::host);
    it.Field("port", &Region::port);
}

Regions::Regions() {
    // The content comes first, because entries read later replace those of the same name.
    Read(Game::Current()->content.PathOf(FileName));
    Read(Game::Current()->files.PathOf(FileName));
}

// Defined here, where `Echo` is complete; the header only declares it, and `unique_ptr` couldn't
// delete it there.
Regions::~Regions() = default;

const Region* Regions::Find(std::string_view name) const {
    const auto found = std::ranges::find(all, name, &Region::name);
    // The pointer lasts as long as this object, since the list grows in the constructor alone.
    return found == all.end() ? nullptr : &*found;
}

const Region* Regions::Nearest() const {
    const Region* nearest = nullptr;
    // Of two equal round trips the one listed first wins.
    for (const Region& region : all)
        if (region.roundTrip && (!nearest || region.roundTrip < nearest->roundTrip))
            nearest = &region;
    return nearest;
}

void Regions::Measure() {
    // Regions without a host get an echo too, to keep the indices in step, but it is never asked
    // and so never reports.
    while (echoes.size() < all.size())
        echoes.push_back(std::make_unique<Echo>());
    for (std::size_t i = 0; i < all.size(); ++i)
        if (!all[i].host.empty())
            echoes[i]->Ask(all[i].Address());
}

bool Regions::IsMeasuring() const {
    return std::ranges::any_of(echoes, [](const auto& echo) { return echo->IsWaiting(); });
}

void Regions::Receive() {
    for (std::size_t i = 0; i < echoes.size(); ++i)
        if (echoes[i]->Update(Game::Current()->clock.RealFrameTime(), all[i].roundTrip))
            Measured.Raise();
}

void Regions::Read(const std::string& file) {
    if (!std::filesystem::exists(file))
        return;
    std::vector<Region> listed;
    Reader reader(Reader::Unknown::Report);
    Contain("reading the regions",
            [&] { TypeOf<std::vector<Region>>().Read(&listed, Content::Read(file), reader); });
    for (const std::string& problem : reader.Problems())
        LogError(file + ": " + problem);
    // A bad entry is reported and passed over; the rest of the file still counts.
    for (const Region& region : listed) {
        // A known region is replaced as a whole, not field by field, but keeps its position in the
        // list.
        const auto known = std::ranges::find(all, region.name, &Region::name);
        if (region.name.empty() || !IsPort(region.port))
            LogError(file + ": each region needs a name, and a port from 1 to 65535");
        else if (known == all.end())
            all.push_back(region);
        else
            *known = region;
    }
}
