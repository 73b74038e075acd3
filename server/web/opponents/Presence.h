#pragma once

#include <map>
#include <string>
#include <vector>

/// Who is online and may be asked for a match, as their games report it every fifteen seconds.
class Presence {
public:
    static constexpr double Patience = 40;
    static constexpr std::size_t MostListed = 50;
    /// Further ones are listed last, so that nobody can hide all others behind made-up names.
    static constexpr int FirstOfAddress = 10;

    struct Player {
        std::string name;
        /// What the player does.
        std::string doing;
        /// Of the game; only who has the same can be asked.
        std::string version;
        std::string address;
        double since = 0, lastSeen = 0;
    };

    /// False when there is no such word.
    bool Report(const std::string& name, const std::string& doing, const std::string& version,
                const std::string& address, double now);
    void Leave(const std::string& name) { players.erase(name); }
    bool IsHere(const std::string& name, const std::string& version, double now) const;
    /// Those who can play come first, and of them the newest.
    std::vector<Player> List(const std::string& version, double now);

private:
    std::map<std::string, Player> players;
};
