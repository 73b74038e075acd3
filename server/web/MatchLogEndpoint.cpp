/*
 * Stores what games report about their matches as rows of one table, tied to the players by their
 * numbers. A report needs a known result, can be recognized when it is sent again, and pushes out
 * the oldest once there are too many. Rows of a removed player go by a trigger.
 */
#include "server/web/MatchLogEndpoint.h"

MatchLogEndpoint::MatchLogEndpoint(Database& database, Players& players, std::string gameId)
    : ResultEndpoint(database, players, std::move(gameId), "username") {
    database.Run(
        "CREATE TABLE IF NOT EXISTS matches (id INTEGER PRIMARY KEY, player INTEGER NOT NULL, "
        "saved TEXT NOT NULL, submitted TEXT, board TEXT, difficulty TEXT, mode TEXT, win INTEGER, "
        "planet TEXT, description TEXT, stats TEXT)");
    // Serves `IsKept`, which looks for the player and the time of submission first.
    database.Run("CREATE INDEX IF NOT EXISTS matches_of_player ON matches (player, submitted)");
    database.Run(
        "CREATE TRIGGER IF NOT EXISTS matches_of_removed AFTER DELETE ON players BEGIN DELETE FROM matches "
        "WHERE player = old.id; END");
}

std::optional<Answer> MatchLogEndpoint::FindFault(const Question& question) const {
    const std::string win = question["win"];
    if (win != "0" && win != "1" && win != "2")
        return Answer{Answer::Malformed, "This is no result"};
    return std::nullopt;
}

bool MatchLogEndpoint::IsKept(const Players::Id& player, const Question& question) const {
    // Without a time of submission a repeated report can't be told from a second equal one, so it
    // counts as new.
    return !question["submitted"].empty() &&
           !database
                .Run(
                    "SELECT 1 FROM matches WHERE player = ? AND submitted = ? AND board = ? AND description "
                    "= ? AND stats = ?",
                    {player, question["submitted"], question["boardID"], question["desc"], question["stats"]})
                .empty();
}

Answer MatchLogEndpoint::Keep(const Players::Id& player, const Question& question) {
    database.Run("INSERT INTO matches VALUES (NULL, ?, datetime('now'), ?, ?, ?, ?, ?, ?, ?, ?)",
                 {player, question["submitted"], question["boardID"], question["difficulty"],
                  question["mode"], question["win"], question["pid"], question["desc"], question["stats"]});
    // The limit is for all players together: after number 2500 is inserted, those up to 500 go and
    // at most 2000 stay.
    database.Run("DELETE FROM matches WHERE id <= last_insert_rowid() - 2000");
    return {Answer::Good, "OK"};
}
