#pragma once

#include <string>

#include "engine/PerGame.h"
#include "engine/objects/Component.h"
#include "game/galaxy/GalaxyConfiguration.h"

/// Holds the running campaign for the galaxy. It sits on the settings' object.
class GalaxyGameController : public Component {
public:
    static void Describe(ClassOf<GalaxyGameController>&) {}

    static inline Instance<GalaxyGameController> instance;

    GalaxyConfiguration config;
    /// The share of its missions that the player has won, as last calculated.
    float progress = 0;

    void CalculatePercentComplete();

    /// The place in `config.planets` of the first with such a mission, or -1. The map's id counts for the
    /// scene "WorldBuilder", which plays any map.
    int GetPlanetIndexFromMap(const std::string& sceneName, const std::string& MapUID) const;
    /// A null pointer when there is none.
    const GalaxyPlanet* GetPlanetNameById(int id) const;

    // Of the level that is being played.
    static bool SceneIsGalaxyMission();
    /// Its map is that of one of the battles.
    static bool SceneIsBugAttack();
    /// What a win brings: more with more players, and twice as much with each step of difficulty.
    static int CalculateGainedInfluence();

private:
    void OnCreated() override;
};
