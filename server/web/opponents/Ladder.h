#pragma once

#include <vector>

#include "server/web/Players.h"

/// How good players are in matches against each other, by Elo's rule: everybody begins with 1,000 points, and
/// the winner takes more from a better loser.
class Ladder {
public:
    static constexpr int FirstScore = 1000;

    explicit Ladder(Database& database);

    /// How many points it has moved.
    int Count(const Players::Id& winner, const Players::Id& loser);
    /// As if that match had never been.
    void Undo(const Players::Id& winner, const Players::Id& loser, int points);

    struct Row {
        int place = 0;
        std::string name;
        int score = 0, won = 0, lost = 0;
        std::string saved;
    };
    // At most thirteen, the best first. Who has not played yet has no place.
    std::vector<Row> Top();
    std::vector<Row> Around(const Players::Id& player);
    std::vector<Row> Own(const Players::Id& player);
    /// Of one game's players.
    std::vector<Row> Named(const std::vector<std::string>& names, const std::string& gameId);

private:
    int ScoreOf(const Players::Id& player);
    void Move(const Players::Id& player, int points, int won, int lost);

    Database& database;
};
