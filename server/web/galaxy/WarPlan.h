#pragma once

#include <nlohmann/json.hpp>
#include <string>
#include <vector>

/// What the makers publish of a campaign (`galaxy.json`): its planets, what is fought for on them, and the
/// lanes between them. Keys that nothing here reads go to the games as they stand.
struct WarPlan {
    struct Mission {
        /// The id of a players' map, or the scene of a level that comes with the game. Games report wins by
        /// it.
        std::string level;
        bool isMap = false;
        std::string mode;
        /// Of a map.
        std::string title;
    };
    struct Planet {
        int id = 0;
        std::string name;
        /// When a campaign begins: "Keltars", "Bugs" or "Neutral".
        std::string holder;
        /// The campaign is won with that of the Bugs.
        bool isHomeworld = false;
        std::vector<Mission> missions;
    };
    struct Lane {
        int from = 0, to = 0;
    };

    std::vector<Planet> planets;
    std::vector<Lane> lanes;
    /// The achievements that campaigns bring, one after the other and then all over again.
    std::vector<int> achievements;
    /// All of it, as it was published.
    nlohmann::json text;

    /// Throws what is wrong.
    static WarPlan Read(const nlohmann::json& text);
};
