#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/PerGame.h"
#include "engine/objects/Component.h"
#include "engine/objects/Event.h"
#include "engine/time/Routine.h"
#include "game/foundation/settings/MatchSettings.h"
#include "game/galaxy/JoinedCampaign.h"

/// Holds the running campaign for the galaxy: at first the one that comes with the game, then whatever the
/// web service has, asked anew before and after each match. It sits on the settings' object.
class GalaxyGameController : public Component {
public:
    static void Describe(ClassOf<GalaxyGameController>&) {}

    static inline Instance<GalaxyGameController> instance;

    GalaxyConfiguration config;
    /// The service has not answered lately, so the war doesn't move here.
    bool networkError = false;
    /// The share of its missions that the player has won, as last calculated.
    float progress = 0;
    JoinedCampaign joined;
    /// Whenever the service has answered, or not.
    Event<> Asked;

    struct GalaxyStatus {
        int DayNumber = 0;
        int KeltarPlanets = 0, BugPlanets = 0, ContestedPlanets = 0;
        int KilledBugs = 0, KilledKeltars = 0;
    };
    GalaxyStatus GetGalaxyStatus() const { return StatusOf(config); }
    static GalaxyStatus StatusOf(const GalaxyConfiguration& campaign);

    // ---- Of the campaign in which the player fights

    /// `config` is what a service has said, and it still answers.
    bool IsLive() const { return !networkError && !source.empty(); }
    /// It is the one in `config`.
    bool HasJoined() const { return joined.Is(config, source); }
    /// Not so for who only looks at the campaign of another service.
    bool HasEnded() const { return joined.HasEnded(config, source); }
    /// The player has seen how it stands, and fights in it if in none before.
    void SaveCurrentGalaxyProgress() { joined.Keep(config, source); }
    void JoinNewCampaign() { joined.Join(config, source); }
    /// A win adds to the player's influence there: it isn't over.
    bool CountsInfluence() const { return !joined.Last() || (HasJoined() && config.winner.empty()); }

    void CalculatePercentComplete();

    /// The place in `config.planets` of the first with such a mission, or -1. The map's id counts for the
    /// scene "WorldBuilder", which plays any map.
    int GetPlanetIndexFromMap(const std::string& sceneName, const std::string& MapUID) const;
    /// A null pointer when there is none.
    const GalaxyPlanet* GetPlanetNameById(int id) const;

    // Of the level that is being played.
    /// A null pointer when it is no mission of the galaxy.
    static const GalaxyPlanet* PlayedPlanet();
    /// The match was begun on the map of the galaxy.
    static bool IsFoughtForPlanet();
    /// It is one of the battles, in its difficulty.
    static bool SceneIsBugAttack();
    /// What a win brings: more with more players, and twice as much with each step of difficulty.
    static int CalculateGainedInfluence();
    static int InfluenceAt(MatchSettings::Difficulty difficulty);

    /// Asks the service. Campaigns are compared only within one service, where a later one has a greater
    /// version.
    void Refresh();
    /// An answer is on its way, which `Refresh` would cut off.
    bool IsAsking() const { return !asking.IsDone(); }

private:
    void OnCreated() override;
    void OnFirstFrame() override;
    /// For planets that were won before they paid.
    Routine PayArrears();
    Routine GetGalaxyConfig();

    /// The service that `config` is from.
    std::string source;
    RoutineHandle asking;
    bool hasPlayed = false;
};
