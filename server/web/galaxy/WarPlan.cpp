/*
 * Turns the JSON of a campaign into planets, missions and lanes, and throws where it contradicts
 * itself. Planets are read first and lanes after them, because a lane may name any planet of the
 * list. The whole text is kept beside what was read.
 */
#include "server/web/galaxy/WarPlan.h"

#include <algorithm>
#include <stdexcept>

namespace {

WarPlan::Mission ReadMission(const nlohmann::json& text) {
    // A map's id goes before a scene: {"mapId": "GAL2"} becomes the level "GAL2" with `isMap` set.
    // Without an id the scene's name is required, and `at` throws when it is missing.
    const std::string map = text.value("mapId", "");
    return {map.empty() ? text.at("sceneName").get<std::string>() : map, !map.empty(),
            text.value("gameMode", ""), text.value("mapTitle", "")};
}

WarPlan::Planet ReadPlanet(const nlohmann::json& text) {
    WarPlan::Planet planet{text.at("planetId"), text.at("name"), text.value("controlledBy", "Neutral"),
                           text.value("homeworld", false)};
    for (const nlohmann::json& mission : text.value("missions", nlohmann::json::array()))
        planet.missions.push_back(ReadMission(mission));
    return planet;
}

}  // namespace

WarPlan WarPlan::Read(const nlohmann::json& text) {
    WarPlan plan{.achievements = text.value("achievementIds", std::vector<int>()), .text = text};
    const auto has = [&](int id) {
        return std::ranges::find(plan.planets, id, &Planet::id) != plan.planets.end();
    };
    for (const nlohmann::json& entry : text.at("planets")) {
        // Compared with the planets before it and added only afterwards, or it would be found to
        // be its own double. A level may belong to one planet only, since a reported win names
        // nothing but the level.
        Planet planet = ReadPlanet(entry);
        if (has(planet.id))
            throw std::invalid_argument("Two planets have the id " + std::to_string(planet.id));
        for (const Mission& mission : planet.missions)
            for (const Planet& other : plan.planets)
                if (std::ranges::find(other.missions, mission.level, &Mission::level) != other.missions.end())
                    throw std::invalid_argument("Two planets have the mission " + mission.level);
        plan.planets.push_back(std::move(planet));
    }
    for (const nlohmann::json& entry : text.value("links", nlohmann::json::array())) {
        const Lane lane{entry.at("planet1Id"), entry.at("planet2Id")};
        if (!has(lane.from) || !has(lane.to))
            throw std::invalid_argument("A lane leads from planet " + std::to_string(lane.from) + " to " +
                                        std::to_string(lane.to) + ", and one of them is missing");
        plan.lanes.push_back(lane);
    }
    return plan;
}
