#pragma once

#include "server/web/MatchLogEndpoint.h"
#include "server/web/galaxy/War.h"

/// Keeps how matches went, and tells the war of those that were won.
class MatchEndEndpoint : public MatchLogEndpoint {
public:
    static constexpr const char* Path = "/Games/Api/gameEnded.php";

    MatchEndEndpoint(Database& database, Players& players, std::string gameId, War& war)
        : MatchLogEndpoint(database, players, std::move(gameId)), war(war) {}

private:
    Answer Keep(const Players::Id& player, const Question& question) override;

    War& war;
};
