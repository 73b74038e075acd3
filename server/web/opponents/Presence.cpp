/*
 * Keeps one entry per player name, which reports create and refresh, and lists those who can be
 * asked. Only listing removes outdated entries, so the check of a single player tests the age
 * itself.
 */
#include "server/web/opponents/Presence.h"

#include <algorithm>
#include <array>
#include <utility>

namespace {

/// The first of them are the likeliest to say yes.
constexpr std::array Words{"Available", "In lobby", "In game (co-op)", "In game (PvP)"};

auto Place(const Presence::Player* player) {
    // Both parts sort ascending: an earlier word wins, then the negated time puts the larger
    // `since` first. `Report` lets only known words in, so the search finds one.
    return std::pair(std::ranges::find(Words, player->doing), -player->since);
}

}  // namespace

bool Presence::Report(const std::string& name, const std::string& doing, const std::string& version,
                      const std::string& address, double now) {
    if (std::ranges::find(Words, doing) == Words.end())
        return false;
    // An existing entry keeps its `since`, so repeated reports don't make a player look new.
    Player& player = players.try_emplace(name, Player{.name = name, .since = now}).first->second;
    player.doing = doing;
    player.version = version;
    player.address = address;
    player.lastSeen = now;
    return true;
}

bool Presence::IsHere(const std::string& name, const std::string& version, double now) const {
    const auto found = players.find(name);
    return found != players.end() && found->second.version == version &&
           found->second.lastSeen + Patience >= now;
}

std::vector<Presence::Player> Presence::List(const std::string& version, double now) {
    // This must precede collecting, as the pointers below point into the map.
    std::erase_if(players, [now](const auto& entry) { return entry.second.lastSeen + Patience < now; });
    std::vector<const Player*> all, further;
    for (const auto& [name, player] : players)
        if (player.version == version)
            all.push_back(&player);
    std::ranges::sort(all, {}, &Place);

    std::vector<Player> list;
    std::map<std::string, int> listed;
    // With 12 players at one address, the last two in order go to `further` and only fill places
    // left under `MostListed`.
    for (const Player* player : all)
        if (++listed[player->address] > FirstOfAddress)
            further.push_back(player);
        else if (list.size() < MostListed)
            list.push_back(*player);
    for (const Player* player : further)
        if (list.size() < MostListed)
            list.push_back(*player);
    return list;
}
