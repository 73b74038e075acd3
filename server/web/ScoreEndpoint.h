#pragma once

#include "server/web/ResultEndpoint.h"

/// Keeps each player's best score on each leaderboard, and answers "true" to a new best.
class ScoreEndpoint : public ResultEndpoint {
public:
    static constexpr const char* Path = "/Games/Api/submitScore.php";

    ScoreEndpoint(Database& database, Players& players, std::string gameId);

private:
    std::optional<Answer> FindFault(const Question& question) const override;
    Answer Keep(const Players::Id& player, const Question& question) override;
};
