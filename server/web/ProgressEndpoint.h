#pragma once

#include "server/web/Players.h"

/// Keeps a copy of each player's progress, and the logs that players send to the makers.
class ProgressEndpoint : public Endpoint {
public:
    static constexpr const char* Path = "/Games/Api/progress.php";

    /// `signingPrefix` is the one that the game has.
    ProgressEndpoint(Database& database, Players& players, std::string signingPrefix);

    std::size_t LongestBody(const Question& question) const override;
    Answer Reply(const Question& question) override;

private:
    Answer Load(const Question& question);
    Answer Save(const Question& question);
    Answer SaveLog(const Question& question);
    std::optional<std::string> RecordOf(const Players::Id& player);
    bool IsSigned(const Question& question) const;

    Database& database;
    Players& players;
    std::string signingPrefix;
    /// Each takes a slow hash.
    Quota identifiersOfAddress{60, Quota::Hour};
    Quota logsOfAddress{10, Quota::Hour};
};
