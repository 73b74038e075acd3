#include "server/web/maps/RatingEndpoint.h"

#include "engine/text/NumberText.h"
#include "server/web/Hashes.h"
#include "server/web/WebRefusal.h"

RatingEndpoint::RatingEndpoint(Database& database, Players& players, std::string gameId)
    : ResultEndpoint(database, players, std::move(gameId), "u") {
    database.Run(
        "CREATE TABLE IF NOT EXISTS ratings ("
        "map TEXT NOT NULL, player INTEGER NOT NULL, stars INTEGER NOT NULL, PRIMARY KEY (map, player))");
}

std::optional<Answer> RatingEndpoint::FindFault(const Question& question) const {
    const int stars = ReadInt(question["score"]).value_or(0);
    if (!IsId(question["mapid"]) || stars < 1 || stars > 5)
        return Answer{Answer::Malformed, "This is no map, or no rating from 1 to 5"};
    if (database.Run("SELECT 1 FROM maps WHERE id = ?", {question["mapid"]}).empty())
        return Refused(WebRefusal::MapIsGone);
    return std::nullopt;
}

Answer RatingEndpoint::Keep(const Players::Id& player, const Question& question) {
    // Under whatever name it was made.
    if (!database
             .Run("SELECT 1 FROM map_owners JOIN keys USING (player) WHERE map = ? AND hash = ?",
                  {question["mapid"], HashToFind(question.key)})
             .empty())
        return {Answer::Forbidden, "This map is your own; others rate it"};
    database.Run("REPLACE INTO ratings VALUES (?, ?, ?)",
                 {question["mapid"], player, std::to_string(*ReadInt(question["score"]))});
    database.Run(
        "UPDATE maps SET (ratings, stars) = (SELECT count(*), sum(stars) FROM ratings WHERE map = ?1) "
        "WHERE id = ?1",
        {question["mapid"]});
    return {Answer::Good, "OK"};
}
