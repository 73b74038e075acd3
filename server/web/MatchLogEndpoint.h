#pragma once

#include "server/web/ResultEndpoint.h"

/// Keeps the newest reports of how matches went, for the makers.
class MatchLogEndpoint : public ResultEndpoint {
public:
    static constexpr const char* Path = "/Games/Api/gameEnded.php";

    MatchLogEndpoint(Database& database, Players& players, std::string gameId);

private:
    std::optional<Answer> FindFault(const Question& question) const override;
    Answer Keep(const Players::Id& player, const Question& question) override;
};
