#pragma once

#include <nlohmann/json.hpp>
#include <string>

#include "server/web/TestCaller.h"
#include "server/web/galaxy/GalaxyEndpoint.h"
#include "server/web/galaxy/MatchEndEndpoint.h"
#include "server/web/galaxy/TestFront.h"

/// Players of the war, by their numbers. Each has an address of its own, all of which are this computer, and
/// asks a service on it as the game does.
class TestFighters {
public:
    explicit TestFighters(int port) : port(port) {}

    /// The body of the answer; empty when there is none.
    std::string Ask(int player, const std::string& path) const {
        const std::string number = std::to_string(player);
        return TestCaller{port, 256 + player, std::string(32 - number.size(), 'k') + number}.Ask(path);
    }

    nlohmann::json Galaxy(int player) const {
        return nlohmann::json::parse(Ask(player, GalaxyEndpoint::Path));
    }

    /// What a player fights for who looks now, as it is reported after a win: against an attack if there is
    /// one, and else at the front, where one may choose the difficulty.
    std::string NextWin(int player, const std::string& difficulty = "Normal") const {
        const nlohmann::json attacks = nlohmann::json::parse(Ask(player, BattlesEndpoint::Path));
        const std::string level =
            attacks.empty() ? TestFront::Level(Galaxy(player)) : TestFront::LevelOf(attacks[0]);
        return std::string(MatchEndEndpoint::Path) + "?username=Anonymous&win=1&boardID=" + level +
               "&difficulty=" + (attacks.empty() ? difficulty : attacks[0]["difficulty"].get<std::string>());
    }

private:
    int port;
};
