#pragma once

#include <string>
#include <vector>

struct GalaxyMission {
    /// Of a players' map; empty for a level that comes with the game.
    std::string mapId;
    /// It is the level with this scene.
    bool official = false;
    std::string sceneName;
};

/// A place on the galaxy's board.
struct GalaxyCell {
    std::string mapId;
};

struct GalaxyPlanet {
    std::string name;
    int planetId = 0;
    /// What a player gets for winning all its missions.
    int achievementId = 0;
    std::vector<GalaxyCell> planetCells;
    std::vector<GalaxyMission> missions;

    /// All its missions are won at "Normal" or harder; for any other text, at "Hard" or harder.
    bool CheckAllMissionsCompletedInDifficulty(const std::string& difficulty) const;
};

/// One campaign for the galaxy.
struct GalaxyConfiguration {
    std::vector<GalaxyPlanet> planets;
};
