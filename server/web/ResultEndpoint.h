#pragma once

#include "server/web/Players.h"

/// What the endpoints share that games tell the result of a match: they take a GET in a player's name, and
/// only from an installation that has this name or may take it.
class ResultEndpoint : public Endpoint {
public:
    std::size_t LongestBody(const Question&) const final { return 0; }
    Answer Reply(const Question& question) final;

protected:
    /// These requests name no game, so `gameId` says whose players they are. `nameKey` is where a query has
    /// the player's name.
    ResultEndpoint(Database& database, Players& players, std::string gameId, const char* nameKey);

    /// Those who have not chosen a name are then all this player.
    static constexpr const char* Nobody = "0";
    virtual bool NeedsName() const { return true; }

    /// Of boards and maps.
    static bool IsId(const std::string& text) { return !text.empty() && text.size() <= 64; }

    /// Asked before a free name is taken.
    virtual std::optional<Answer> FindFault(const Question& question) const = 0;
    virtual Answer Keep(const Players::Id& player, const Question& question) = 0;

    Database& database;

private:
    Players& players;
    std::string gameId;
    const char* nameKey;
    /// Of a school class.
    Quota resultsOfAddress{300, Quota::Hour};
};
