#pragma once

#include "server/web/ResultEndpoint.h"

/// Keeps what each player thinks of a map: the latest of their ratings. Authors don't
/// rate their own. `MapsEndpoint` hands on to it.
class RatingEndpoint : public ResultEndpoint {
public:
    RatingEndpoint(Database& database, Players& players, std::string gameId);

private:
    std::optional<Answer> FindFault(const Question& question) const override;
    Answer Keep(const Players::Id& player, const Question& question) override;
};
