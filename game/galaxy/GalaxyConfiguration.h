#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/classes/Types.h"
#include "game/foundation/settings/PlayerReward.h"

struct GalaxyMission {
    /// Of a players' map; empty for a level that comes with the game.
    std::string mapId;
    /// It is the level with this scene.
    bool official = false;
    std::string sceneName;

    /// The game has that level, or a map could have that id.
    bool CanBe() const;
    /// What it is called in the player's marks, of which there is one for each won map.
    std::string MarkedAs() const;
    /// Where its high scores are kept.
    std::string LeaderBoard() const;

    static void Describe(ClassOf<GalaxyMission>& it);
};

/// A place on a planet, which may have a map of its own: a backup keeps the mark of who has won it. The board
/// shows whole planets only.
struct GalaxyCell {
    int gridIndex = 0;
    std::string mapId;
    bool official = false;
    std::string sceneName;
    int planetId = 0;
    // As the service tells them; nobody here goes by them.
    bool completed = false, locked = false, enemy = false, contested = false;

    static void Describe(ClassOf<GalaxyCell>& it);
};

struct GalaxyPlanetLink {
    int planet1Id = 0, planet2Id = 0;
    /// One of both is held, so that the other can be attacked.
    bool enabled = false;

    static void Describe(ClassOf<GalaxyPlanetLink>& it);
};

struct GalaxyPlanetInfluence {
    std::string faction;
    int influence = 0;

    static void Describe(ClassOf<GalaxyPlanetInfluence>& it);
};

struct GalaxyPlanet {
    static constexpr const char *Keltars = "Keltars", *Bugs = "Bugs", *Contested = "Contested";

    std::string name;
    int planetId = 0;
    /// On the board: column + row × width.
    int gridIndex = 0;
    /// Its missions are levels that come with the game.
    bool official = false;
    /// "Desert", "Snow" or "Zephyr".
    std::string biome;
    /// What a player gets for winning all its missions.
    int achievementId = 0;
    std::vector<GalaxyCell> planetCells;
    std::vector<GalaxyMission> missions;
    /// A side has its home here.
    bool homeworld = false;
    /// "Keltars", "Bugs", "Contested" or "Neutral".
    std::string controlledBy;
    /// The influence with which a side holds it.
    int controlledWith = 1;
    std::vector<GalaxyPlanetInfluence> influence;
    /// For who has won all its missions, as a `PlayerReward` has them. Of an "Avatar" it is the place in the
    /// table.
    std::string rewardType;
    int rewardId = 0;
    PlayerReward Reward() const { return {rewardType, rewardId}; }

    int InfluenceOf(std::string_view faction) const;
    bool IsHeld() const { return controlledBy == Keltars; }
    /// The aliens hold it, or fight for it with us.
    bool HasAliens() const { return controlledBy == Bugs || controlledBy == Contested; }
    /// How much of it is ours, from 0 to 1.
    float Share() const;
    /// By this player. A planet without missions earns nobody anything.
    bool CheckAllMissionsCompleted() const;
    /// All its missions are won at "Normal" or harder; for any other text, at "Hard" or harder.
    bool CheckAllMissionsCompletedInDifficulty(const std::string& difficulty) const;

    static void Describe(ClassOf<GalaxyPlanet>& it);
};

/// One campaign for the galaxy, as the web service publishes it.
struct GalaxyConfiguration {
    std::string GalaxyName;
    /// Later campaigns have a greater one.
    int version = 0;
    int day = 1;
    int bugsKilled = 0, keltarsKilled = 0;
    std::vector<GalaxyPlanet> planets;
    std::vector<GalaxyPlanetLink> links;
    /// Empty while it runs.
    std::string winner;
    /// When the next one begins, once this has ended; as `Date::Read` takes it.
    std::string nextCampaign;
    /// The influence with which a player has helped enough to claim the reward.
    int minContribution = 0;
    /// The campaign's reward.
    int achievementId = 0;

    /// A lane leads to this planet from a held one, and it isn't held itself: wins there move its bar.
    bool IsAtFront(const GalaxyPlanet& planet) const;
    /// The player may fight there: it is held, or a lane leads there from a planet that is, or on which the
    /// player has won everything.
    bool IsOpen(const GalaxyPlanet& planet) const;

    /// Leaves out what can't be, and bounds the rest: campaigns may come from anybody's service.
    void Tame();

    static void Describe(ClassOf<GalaxyConfiguration>& it);

private:
    /// To which a lane leads from this one.
    std::vector<const GalaxyPlanet*> NeighboursOf(const GalaxyPlanet& planet) const;
};
