/*
 * Turns the player's choice, kept in the preferences, into the address of a room service, and
 * keeps notes about that service. `Address` is the centre: answers and passes are stored under
 * keys that end in its host and port, so they belong to the service and not to the region's name.
 * While `visited` is set it takes the place of the choice, for these keys too.
 */
#include "game/multiplayer/sessions/ServerChoice.h"

#include <algorithm>
#include <cctype>

#include "engine/data/Preferences.h"
#include "engine/network/Regions.h"
#include "engine/text/Guid.h"
#include "engine/text/NumberText.h"
#include "engine/text/Strings.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/Saved.h"

namespace {

constexpr const char* RegionKey = "Region";
constexpr const char* AddressKey = "ServerAddress";
constexpr const char* LastRoomKey = "LastRoom";

/// For what is kept about the chosen service.
std::string KeyFor(const std::string& what) {
    // For example "Pass example.org:5056". Without an address the key is empty, and `NoteAnswer`
    // and `Pass` then write nothing.
    const std::optional<ServiceAddress> address = ServerChoice::Address();
    return address ? what + " " + address->host + ":" + std::to_string(address->port) : "";
}

// Takes an unsigned char because `isalnum` is undefined for negative values.
bool IsPartOfHost(unsigned char letter) {
    return std::isalnum(letter) || letter == '.' || letter == '-' || letter == '_';
}

}  // namespace

std::vector<std::string> ServerChoice::Names() {
    std::vector<std::string> names;
    for (const Region& region : regions->All())
        if (!region.host.empty())
            names.push_back(region.name);
    // Added whatever the regions are, so the list is never empty and `Chosen` can fall back to its
    // front.
    names.emplace_back(SelfHosted);
    return names;
}

std::string ServerChoice::Chosen() {
    const std::string wish =
        Game::Current()->preferences.GetText(RegionKey, AppSettings::instance->photonDefaultRegion);
    const std::vector<std::string> names = Names();
    const auto found = std::ranges::find(names, wish == "us" ? "America" : wish);
    return found == names.end() ? names.front() : *found;
}

void ServerChoice::Choose(const std::string& region) {
    Saved::Write(RegionKey, region);
}

std::string ServerChoice::TypedAddress() {
    return Game::Current()->preferences.GetText(AddressKey);
}

void ServerChoice::SetTypedAddress(const std::string& address) {
    Saved::Write(AddressKey, address);
}

std::optional<ServiceAddress> ServerChoice::Address() {
    if (*visited)
        return *visited;
    const std::string chosen = Chosen();
    // `Chosen` returns only names from `Names`, so any other than `SelfHosted` is a region that
    // can be found.
    return chosen == SelfHosted ? ReadAddress(TypedAddress()) : regions->Find(chosen)->Address();
}

bool ServerChoice::HasAnswered() {
    return Saved::Has(KeyFor("Answered"));
}

void ServerChoice::NoteAnswer() {
    if (const std::string key = KeyFor("Answered"); !key.empty() && !Saved::Has(key))
        Saved::Write(key, true);
}

bool ServerChoice::WasLastIn(const std::string& room) {
    return Game::Current()->preferences.GetText(LastRoomKey) == room;
}

void ServerChoice::NoteRoom(const std::string& room) {
    Saved::Write(LastRoomKey, room);
}

std::string ServerChoice::Pass() {
    const std::string key = KeyFor("Pass");
    if (key.empty())
        return "";
    // Made once for each service and then used again, since a new one would make the player a
    // stranger to its rooms.
    if (!Saved::Has(key))
        Saved::Write(key, NewGuid());
    return Game::Current()->preferences.GetText(key);
}

std::optional<ServiceAddress> ServerChoice::ReadAddress(std::string_view text) {
    const std::vector<std::string> parts = Split(Trimmed(text), ':');
    ServiceAddress address{parts.front()};
    // An empty host needs its own test, because `all_of` is true for no letters. "a:b:c" has three
    // parts and is refused.
    if (parts.size() > 2 || address.host.empty() || !std::ranges::all_of(address.host, IsPartOfHost))
        return std::nullopt;
    // A port that cannot be read becomes 0 and fails the range check below. Without a colon the
    // default port stays.
    if (parts.size() == 2)
        address.port = ReadInt(parts.back()).value_or(0);
    if (address.port < 1 || address.port > 65535)
        return std::nullopt;
    return address;
}
