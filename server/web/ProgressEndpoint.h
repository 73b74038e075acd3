#pragma once

#include "server/web/FilesByHash.h"
#include "server/web/Players.h"

/// Keeps a copy of each player's progress and ship's colours, and the logs that players send to the makers.
class ProgressEndpoint : public Endpoint {
public:
    static constexpr const char* Path = "/Games/Api/progress.php";

    /// Logs lie in the folder `logs`. `signingPrefix` and `gameId` are those that the game has.
    ProgressEndpoint(Database& database, Players& players, const std::string& logs, std::string signingPrefix,
                     std::string gameId);

    std::size_t LongestBody(const Question& question) const override;
    Answer Reply(const Question& question) override;

private:
    Answer Load(const Question& question);
    Answer Save(const Question& question);
    Answer SaveLog(const Question& question);
    void DropOldLogs();
    Answer ReplyAboutShip(Question question);
    Answer SaveShip(const Question& question);
    std::optional<std::string> RecordOf(const Players::Id& player);
    bool IsSigned(const Question& question) const;

    Database& database;
    Players& players;
    /// They are large, and whoever saves progress would wait for them in the database's journal.
    FilesByHash logFiles;
    std::string signingPrefix, gameId;
    /// Each takes a slow hash.
    Quota identifiersOfAddress{60, Quota::Hour};
    Quota logsOfAddress{10, Quota::Hour};
};
