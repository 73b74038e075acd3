#pragma once

#include "server/web/ResultEndpoint.h"

/// Keeps what each player thinks of a map that players made: the latest of their ratings.
class MapsEndpoint : public ResultEndpoint {
public:
    static constexpr const char* Path = "/Games/Api/customMaps.php";

    MapsEndpoint(Database& database, Players& players, std::string gameId);

private:
    std::optional<Answer> FindFault(const Question& question) const override;
    Answer Keep(const Players::Id& player, const Question& question) override;
};
