/*
 * Takes ratings of 1 to 5 stars and keeps the totals in `maps` up to date by triggers. `FindFault`
 * turns away what is malformed or names no known map, and `Keep` relies on that when it stores the
 * rating. The constructor makes the table, the view `votes` and the triggers; as they are made
 * only if absent, a changed text here does not reach a database that has them already.
 */
#include "server/web/maps/RatingEndpoint.h"

#include "engine/text/NumberText.h"
#include "server/web/Hashes.h"
#include "server/web/WebRefusal.h"

RatingEndpoint::RatingEndpoint(Database& database, Players& players, std::string gameId)
    : ResultEndpoint(database, players, std::move(gameId), "u") {
    database.Run(
        "CREATE TABLE IF NOT EXISTS ratings ("
        "map TEXT NOT NULL, player INTEGER NOT NULL, stars INTEGER NOT NULL, PRIMARY KEY (map, player))");
    // Older databases lack it, and each of their ratings counts by itself.
    if (database.Run("SELECT 1 FROM pragma_table_info('ratings') WHERE name = 'address'").empty())
        database.Run("ALTER TABLE ratings ADD COLUMN address TEXT");
    // Holds all that `votes` reads, so its sums need not touch the table.
    database.Run("CREATE INDEX IF NOT EXISTS ratings_by_address ON ratings (map, address, stars)");
    // The primary key begins with the map and is no help when a player's ratings are deleted.
    database.Run("CREATE INDEX IF NOT EXISTS ratings_of_player ON ratings (player)");
    // Names are free, so those behind one address weigh as much as four, however many they are.
    database.Run(
        "CREATE VIEW IF NOT EXISTS votes AS SELECT map, avg(stars) AS mean, CASE WHEN address IS NULL THEN "
        "count(*) ELSE min(count(*), 4) END AS weight FROM ratings GROUP BY map, address");
    // `maps.stars` is a weighted sum, not a mean. Six ratings from one address with a mean of 3
    // weigh 4 and add 12; two fives from another add 10, which makes 6 ratings and 22 stars.
    // Recounting the whole map also keeps a replaced rating from counting twice.
    database.Run(
        "CREATE TRIGGER IF NOT EXISTS count_rating AFTER INSERT ON ratings BEGIN UPDATE maps SET (ratings, "
        "stars) = (SELECT sum(votes.weight), sum(mean * votes.weight) FROM votes WHERE map = new.map) WHERE "
        "id = new.map; END");
    // The last rating may be the one that went, and a sum over no rows is NULL, hence the zeros.
    database.Run(
        "CREATE TRIGGER IF NOT EXISTS forget_rating AFTER DELETE ON ratings WHEN EXISTS (SELECT 1 FROM maps "
        "WHERE id = old.map) BEGIN UPDATE maps SET (ratings, stars) = (SELECT ifnull(sum(votes.weight), 0), "
        "ifnull(sum(mean * votes.weight), 0) FROM votes WHERE map = old.map) WHERE id = old.map; END");
    // These deletions set off `forget_rating` in turn, so the maps' totals follow.
    database.Run(
        "CREATE TRIGGER IF NOT EXISTS ratings_of_removed AFTER DELETE ON players BEGIN DELETE FROM ratings "
        "WHERE player = old.id; END");
}

std::optional<Answer> RatingEndpoint::FindFault(const Question& question) const {
    // What is no number becomes 0 and is refused below with the rest.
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
    // The values go by the order of the columns, with `address` last because it was added later.
    // The key of map and player makes a second rating take the place of the first.
    database.Run("REPLACE INTO ratings VALUES (?, ?, ?, ?)",
                 {question["mapid"], player, std::to_string(*ReadInt(question["score"])),
                  HashToFind(question.address)});
    return {Answer::Good, "OK"};
}
