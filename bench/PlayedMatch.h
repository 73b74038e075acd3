#pragma once

#include <cmath>
#include <string>

#include "game/scripted/MatchPlay.h"
#include "game/testing/Story.h"

/// Throws what has gone wrong.
void Need(const testing::AssertionResult& hasWorked);

/// How a match on a real level has gone for a scripted player, and for a friend if there is one.
struct PlayedMatch {
    /// From its start to its end, or so many minutes.
    static PlayedMatch Of(Story& story, Story::Player& player, Character character, float atMost = 20);

    bool hasEnded = false, isWon = false;
    float minutes = 0;
    /// The least share of its health that what the waves go for has had.
    float leastHealth = 1;
    /// Seconds from the start until an enemy was in sight, and the longest time without one or a place to go
    /// to.
    float untilFirstSight = 0, longestQuiet = 0;
    int wave = 0, kills = 0, deaths = 0, experience = 0;
    /// Buildings and units of the player's side that have fallen.
    int losses = 0;
    /// Seconds from coming back to life until the next death, at their shortest.
    float shortestLife = INFINITY;
    /// Left unspent.
    int minerals = 0;

    bool hasFriend = false;
    int deathsOfFriend = 0, mineralsOfFriend = 0;

    std::string Told() const;

private:
    void Watch();
    void WatchForEnemies();
    void WatchForReturns();
    void WatchForLosses();

    bool hasSeenEnemy = false, isDead = false;
    float lastSight = 0, returnedAt = -INFINITY;
    double lastLook = 0;
};
