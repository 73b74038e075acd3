#include "server/web/MapsEndpoint.h"

#include "engine/text/NumberText.h"

MapsEndpoint::MapsEndpoint(Database& database, Players& players, std::string gameId)
    : ResultEndpoint(database, players, std::move(gameId), "u") {
    database.Run(
        "CREATE TABLE IF NOT EXISTS ratings ("
        "map TEXT NOT NULL, player INTEGER NOT NULL, stars INTEGER NOT NULL, PRIMARY KEY (map, player))");
}

std::optional<Answer> MapsEndpoint::FindFault(const Question& question) const {
    if (question["t"] != "rate")
        return Answer{Answer::Malformed, "There is no such request"};
    const int stars = ReadInt(question["score"]).value_or(0);
    if (!IsId(question["mapid"]) || stars < 1 || stars > 5)
        return Answer{Answer::Malformed, "This is no map, or no rating from 1 to 5"};
    return std::nullopt;
}

Answer MapsEndpoint::Keep(const Players::Id& player, const Question& question) {
    database.Run("REPLACE INTO ratings VALUES (?, ?, ?)",
                 {question["mapid"], player, std::to_string(*ReadInt(question["score"]))});
    return {Answer::Good, "OK"};
}
