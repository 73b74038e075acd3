#pragma once

#include <string>
#include <vector>

#include "engine/maths/Colour.h"
#include "game/match/results/ScoreSheet.h"

/// A player or a bot, as boards list them.
struct PlayerRowData {
    /// The players in the order of their coming, then the bots.
    static std::vector<PlayerRowData> OfRoom();
    /// The best first; equals stay in that order, so that all peers agree.
    static std::vector<PlayerRowData> Ranked();

    /// Short enough for a row.
    std::string name;
    /// The player's number in the room; -1 for a bot.
    int playerID = -1;
    /// The bot's number among the room's properties; 0 for a player.
    int botID = 0;
    int teamID = 0;
    int experiencePoints = 0;
    Colour colour;
    /// Has no body in the level yet.
    bool isJoining = false;
    ScoreSheet sheet;
    /// The total, rounded.
    int score = 0;

    bool IsBot() const { return botID > 0; }
    bool IsMe() const;
    std::string RankIcon() const;
};
