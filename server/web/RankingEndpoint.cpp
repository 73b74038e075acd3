#include "server/web/RankingEndpoint.h"

#include <nlohmann/json.hpp>

Answer RankingEndpoint::Reply(const Question& question) {
    Question named = question;
    named.query["u"] = question["username"];
    named.query["gameid"] = gameId;
    const std::string view = question["a"];
    if (question.isPost || !Players::IsWellFormed(named) || (view != "t" && view != "u" && view != "f"))
        return {Answer::Malformed, "This is no GET, the key or the view is missing, or the name is too long"};

    // Of equal scores the older leads. The middle of thirteen rows is the asker's, or the seventh place.
    const std::string asker = view == "t" ? "" : view == "u" ? players.Find(named).value_or("none") : "none";
    std::vector<std::string> friends;
    if (view == "f") {
        friends = question.List("friends");
        friends.push_back(question["username"]);
    }
    const std::string names =
        nlohmann::json(friends).dump(-1, ' ', false, nlohmann::json::error_handler_t::replace);
    const auto rows = database.Run(
        "WITH ranking AS (SELECT row_number() OVER (ORDER BY score DESC, saved, player) AS place, player, "
        "CAST(min(round(score), 2000000000) AS INTEGER) AS points, saved FROM scores WHERE board = ?1), "
        "middle AS (SELECT CASE ?2 WHEN '' THEN 7 ELSE (SELECT place FROM ranking WHERE player = ?2) END AS "
        "row) "
        "SELECT place, name, points, ranking.saved FROM ranking JOIN players ON players.id = player, middle "
        "WHERE place BETWEEN row - 6 AND row + 6 OR (game = ?3 AND name IN (SELECT value FROM "
        "json_each(?4))) "
        "ORDER BY place LIMIT 13",
        {question["accessID"], asker, gameId, names});

    nlohmann::json ranking = nlohmann::json::array();
    for (const Database::Row& row : rows)
        ranking.push_back({{"position", std::stoi(row["place"])},
                           {"username", row["name"]},
                           {"score", std::stoi(row["points"])},
                           {"timestamp", row["saved"]}});
    return Answer::Of(ranking);
}
