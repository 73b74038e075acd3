#pragma once

#include "server/web/Players.h"

/// Tells anybody who leads a leaderboard, who is around a player on it, or how the friends stand whom they
/// name.
class RankingEndpoint : public Endpoint {
public:
    static constexpr const char* Path = "/Games/Api/getScores.php";

    RankingEndpoint(Database& database, Players& players, std::string gameId)
        : database(database), players(players), gameId(std::move(gameId)) {}

    std::size_t LongestBody(const Question&) const override { return 0; }
    Answer Reply(const Question& question) override;

private:
    // Their places, names, points and when these were saved.
    std::vector<Database::Row> Between(const std::string& board, int first, int last);
    /// The best thirteen of them.
    std::vector<Database::Row> Of(const std::string& board, const std::vector<Players::Id>& chosen);

    Database& database;
    Players& players;
    std::string gameId;
};
