#pragma once

#include <string>
#include <vector>

/// What the end of a match has brought this player.
struct MatchRewards {
    /// Adds it all to the player's saved progress. Call it once a match.
    static MatchRewards Pay(bool hasWon);

    int minerals = 0, experience = 0, research = 0;
    /// For the planet, if the match was begun on the map of the galaxy.
    int influence = 0;
    int experienceBefore = 0;
    bool hasPromoted = false;
    /// What this experience lets the player build from now on, by id.
    std::vector<int> unlockedUnits;
    /// The map name of the level that this win has opened.
    std::string unlockedLevel;
    /// This was the first win in the last mission that was missing.
    bool hasCompletedCampaign = false;
    /// What a battle of the galaxy and a planet have paid with this match. It is counted above already.
    struct Bonus {
        /// "Minerals", "Exp" or "Tech".
        std::string type;
        int amount = 0;
    };
    std::vector<Bonus> bonuses;
    /// Of a players' map.
    bool offersRating = false;
    /// The match was won on a map that its maker hasn't published, which pays nothing.
    bool isUnpublished = false;
};
