/*
 * Checks a score's board, number and hash, then keeps it only if it beats what the player has on
 * that board. The base class calls FindFault before Keep with the same question, so Keep may read
 * the score without testing it again.
 */
#include "server/web/ScoreEndpoint.h"

#include <cmath>

#include "engine/text/Md5.h"
#include "engine/text/NumberText.h"

ScoreEndpoint::ScoreEndpoint(Database& database, Players& players, std::string gameId)
    : ResultEndpoint(database, players, std::move(gameId), "username") {
    database.Run(
        "CREATE TABLE IF NOT EXISTS scores (board TEXT NOT NULL, player INTEGER NOT NULL, "
        "saved TEXT NOT NULL, score REAL NOT NULL, PRIMARY KEY (board, player))");
    database.Run("CREATE INDEX IF NOT EXISTS scores_by_rank ON scores (board, score DESC, saved, player)");
    database.Run(
        "CREATE TRIGGER IF NOT EXISTS scores_of_removed AFTER DELETE ON players BEGIN DELETE FROM scores "
        "WHERE player = old.id; END");
}

std::optional<Answer> ScoreEndpoint::FindFault(const Question& question) const {
    const std::optional<float> score = ReadFloat(question["score"]);
    if (!IsId(question["accessID"]) || !score || !std::isfinite(*score) || *score < 0)
        return Answer{Answer::Malformed, "This is no board, or no score"};
    // A shorter board name is used whole: "Desert" stays "Desert".
    const std::string boardKey = question["accessID"].substr(0, 10);
    if (question["hash"] != Md5(question["username"] + question["score"] + boardKey))
        return Answer{Answer::Forbidden, "The hash is wrong"};
    return std::nullopt;
}

Answer ScoreEndpoint::Keep(const Players::Id& player, const Question& question) {
    const std::string board = question["accessID"], score = Plain(*ReadFloat(question["score"]));
    // The score is bound as text, but SQLite compares it as a number because the column is REAL:
    // 1250.5 beats 900. An equal score counts as good enough, so the row keeps its earlier time,
    // which ranks ahead in the index.
    const auto asGood = database.Run("SELECT 1 FROM scores WHERE board = ? AND player = ? AND score >= ?",
                                     {board, player, score});
    if (!asGood.empty())
        return {Answer::Good, "false"};
    database.Run("REPLACE INTO scores VALUES (?, ?, datetime('now'), ?)", {board, player, score});
    return {Answer::Good, "true"};
}
