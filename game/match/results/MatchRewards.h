#pragma once

#include <string>
#include <vector>

#include "game/foundation/settings/PlayerReward.h"

/// What the end of a match has brought this player.
struct MatchRewards {
    /// Not where there is nothing to win, nor on a map that its maker has not published.
    static bool ArePaidHere();
    /// Adds it all to the player's saved progress. Call it once a match.
    static MatchRewards Pay(bool hasWon);
    /// The numbers of the last one, also after a restart: for who leaves the end board and comes back to it.
    static MatchRewards PaidLast();

    int minerals = 0, experience = 0, research = 0;
    /// In the war for the galaxy, wherever the mission was begun.
    int influence = 0;
    int experienceBefore = 0;
    bool hasPromoted = false;
    /// What the player couldn't build in this match but can in the next one like it, by id. Where players
    /// fight each other nothing is ever locked.
    std::vector<int> unlockedUnits;
    /// The map name of the level that this win has opened.
    std::string unlockedLevel;
    /// This was the first win in the last mission that was missing.
    bool hasCompletedCampaign = false;
    /// What a battle of the galaxy and a planet have paid with this match. It is counted above already.
    std::vector<PlayerReward> bonuses;
    /// Of a players' map.
    bool offersRating = false;
    /// It was a map that its maker hasn't published, or not as it was played, which pays nobody.
    bool isUnpublished = false;

private:
    static MatchRewards PayAll(bool hasWon);
};
