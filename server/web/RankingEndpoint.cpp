/*
 * Answers a GET with a JSON array of places on one board. View "t" gives the top, "u" the
 * surroundings of the player, and "f" the friends with the player among them. For the latter two,
 * Reply finds the players' ids and has Of work out their places; "u" then passes the place to
 * Between, which reads a run of places.
 */
#include "server/web/RankingEndpoint.h"

#include <algorithm>
#include <nlohmann/json.hpp>

namespace {

/// On both sides of the one in the middle.
constexpr int Neighbours = 6;

}  // namespace

Answer RankingEndpoint::Reply(const Question& question) {
    // Players looks for the name under "u" and the game under "gameid", so a copy carries them
    // there.
    Question named = question;
    named.query["u"] = question["username"];
    named.query["gameid"] = gameId;
    const std::string view = question["a"], board = question["accessID"];
    if (question.isPost || !Players::IsWellFormed(named) || (view != "t" && view != "u" && view != "f"))
        return {Answer::Malformed, "This is no GET, the key or the view is missing, or the name is too long"};

    std::vector<Database::Row> rows;
    if (view == "t") {
        rows = Between(board, 1, 1 + 2 * Neighbours);
    } else {
        std::vector<Players::Id> chosen;
        if (view == "f")
            chosen = players.FindAll(question.List("friends"), gameId);
        if (const std::optional<Players::Id> own = players.Find(named))
            chosen.push_back(*own);
        rows = Of(board, chosen);
        if (view == "u" && !rows.empty()) {
            // Place 10 gives 4 to 16, and place 3 gives 1 to 9. A player without a score has no
            // row, and the answer stays an empty array.
            const int place = std::stoi(rows[0]["place"]);
            rows = Between(board, std::max(1, place - Neighbours), place + Neighbours);
        }
    }

    nlohmann::json ranking = nlohmann::json::array();
    for (const Database::Row& row : rows)
        ranking.push_back({{"position", std::stoi(row["place"])},
                           {"username", row["name"]},
                           {"score", std::stoi(row["points"])},
                           {"timestamp", row["saved"]}});
    return Answer::Of(ranking);
}

// Of equal scores the older leads. The index `scores_by_rank` has them in that order.

std::vector<Database::Row> RankingEndpoint::Between(const std::string& board, int first, int last) {
    // For places 4 to 16 it skips 3 rows and takes 13, and the first gets 3 + 1. Points are capped
    // at 2,000,000,000 so that std::stoi can hold them.
    return database.Run(
        "SELECT place, name, CAST(min(round(score), 2000000000) AS INTEGER) AS points, ranked.saved AS saved "
        "FROM (SELECT ?2 + row_number() OVER () AS place, player, score, saved FROM (SELECT player, score, "
        "saved FROM scores WHERE board = ?1 ORDER BY score DESC, saved, player LIMIT ?3 OFFSET ?2)) AS "
        "ranked JOIN players ON players.id = player ORDER BY place",
        {board, std::to_string(first - 1), std::to_string(last - first + 1)});
}

// A place is 1, plus the older equals, plus a running sum of the better scores. With 50, 40, 40
// and 30 on the board and the first and last chosen, 50 has none above it and is first; 30 counts
// the three from 50 down to 40 and is fourth. The first has infinity above it. DISTINCT keeps a
// player who is also named as a friend from appearing twice.
std::vector<Database::Row> RankingEndpoint::Of(const std::string& board,
                                               const std::vector<Players::Id>& chosen) {
    // Each counts only those between the one above and itself.
    return database.Run(
        "WITH chosen AS MATERIALIZED (SELECT player, score, saved, ifnull(lag(score) OVER (ORDER BY score "
        "DESC, saved, player), 9e999) AS above FROM (SELECT DISTINCT CAST(value AS INTEGER) AS id FROM "
        "json_each(?2)) CROSS JOIN scores ON board = ?1 AND player = id ORDER BY score DESC, saved, player "
        "LIMIT 13), counted AS MATERIALIZED (SELECT *, (SELECT count(*) FROM scores AS other WHERE board = "
        "?1 AND other.score > "
        "chosen.score AND other.score <= above) AS better, (SELECT count(*) FROM scores AS other WHERE board "
        "= ?1 AND other.score = chosen.score AND (other.saved, other.player) < (chosen.saved, "
        "chosen.player)) AS older FROM chosen) SELECT 1 + older + sum(better) OVER (ORDER BY score DESC, "
        "saved, player) AS place, name, CAST(min(round(score), 2000000000) AS INTEGER) AS points, saved FROM "
        "counted JOIN players ON players.id = player ORDER BY place",
        {board, Answer::Of(chosen).text});
}
