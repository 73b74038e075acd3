#pragma once

#include "server/web/ResultEndpoint.h"

/// Keeps the newest reports of matches, lessons and visits, for the makers. Most who begin have not chosen a
/// name yet.
class MatchLogEndpoint : public ResultEndpoint {
public:
    MatchLogEndpoint(Database& database, Players& players, std::string gameId);

protected:
    /// A game that has got no answer tells the same again.
    bool IsKept(const Players::Id& player, const Question& question) const;
    Answer Keep(const Players::Id& player, const Question& question) override;

private:
    bool NeedsName() const final { return false; }
    std::optional<Answer> FindFault(const Question& question) const override;
};
