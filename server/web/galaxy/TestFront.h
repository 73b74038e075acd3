#pragma once

#include <map>
#include <nlohmann/json.hpp>
#include <string>

/// What players fight for, as `galaxy2.php` and `galaxyBattles.php` tell it.
struct TestFront {
    /// By which a win on a mission, or in a battle, is reported.
    static std::string LevelOf(const nlohmann::json& mission) {
        const std::string map = mission.value("mapId", "");
        return map.empty() ? mission.value("sceneName", "") : map;
    }

    /// Of a planet that can be taken now; empty when there is none.
    static std::string Level(const nlohmann::json& galaxy) {
        std::map<int, std::string> holders;
        for (const nlohmann::json& planet : galaxy["planets"])
            holders[planet["planetId"]] = planet["controlledBy"];
        for (const nlohmann::json& planet : galaxy["planets"])
            for (const nlohmann::json& lane : galaxy["links"]) {
                const int id = planet["planetId"], from = lane["planet1Id"], to = lane["planet2Id"];
                if (holders[id] != "Keltars" && lane["enabled"] && (from == id || to == id))
                    return LevelOf(planet["missions"][0]);
            }
        return "";
    }
};
