#include "server/web/opponents/Ladder.h"

#include <algorithm>
#include <cmath>
#include <nlohmann/json.hpp>

#include "engine/text/NumberText.h"

namespace {

/// What moves at most in a match.
constexpr double Stake = 32;
/// In place of a winner, when both have claimed it.
constexpr const char* Nobody = "nobody";

std::vector<Ladder::Row> Read(const std::vector<Database::Row>& rows) {
    std::vector<Ladder::Row> ladder;
    for (const Database::Row& row : rows)
        ladder.push_back({.place = std::stoi(row["place"]),
                          .name = row["name"],
                          .score = std::stoi(row["score"]),
                          .won = std::stoi(row["won"]),
                          .lost = std::stoi(row["lost"]),
                          .saved = row["saved"]});
    return ladder;
}

}  // namespace

Ladder::Ladder(Database& database) : database(database) {
    database.Run(
        "CREATE TABLE IF NOT EXISTS ladder (player INTEGER PRIMARY KEY, score INTEGER NOT NULL, "
        "won INTEGER NOT NULL, lost INTEGER NOT NULL, saved TEXT NOT NULL)");
    database.Run("CREATE INDEX IF NOT EXISTS ladder_by_score ON ladder (score)");
    database.Run(
        "CREATE TABLE IF NOT EXISTS duels (match TEXT PRIMARY KEY, one INTEGER NOT NULL, other INTEGER NOT "
        "NULL, winner TEXT NOT NULL, points INTEGER NOT NULL, began TEXT NOT NULL)");
    // Older databases lack it.
    if (database.Run("SELECT 1 FROM pragma_table_info('duels') WHERE name = 'home'").empty())
        database.Run("ALTER TABLE duels ADD COLUMN home INTEGER NOT NULL DEFAULT 0");
    // A match that was undone leaves no trace of who has no other.
    database.Run(
        "CREATE VIEW IF NOT EXISTS ladder_places AS SELECT row_number() OVER (ORDER BY score DESC, "
        "ladder.saved, "
        "player) AS place, name, score, won, lost, ladder.saved AS saved, player, game "
        "FROM ladder JOIN players ON players.id = player WHERE won + lost > 0");
}

void Ladder::Begin(const std::string& match, const Players::Id& one, const Players::Id& other,
                   bool isAtHome) {
    // The match itself is forgotten by then, so nobody can begin it again.
    database.Run("DELETE FROM duels WHERE began < datetime('now', '-1 day')");
    database.Run("INSERT OR IGNORE INTO duels VALUES (?, ?, ?, '', 0, datetime('now'), ?)",
                 {match, one, other, isAtHome ? "1" : "0"});
}

int Ladder::LeftAtHome(const Players::Id& player) {
    const auto gained = database.Run(
        "SELECT ifnull(sum(CASE winner WHEN ?1 THEN points ELSE -points END), 0) FROM duels WHERE home = 1 "
        "AND "
        "(one = ?1 OR other = ?1) AND began > datetime('now', '-1 day')",
        {player});
    return std::max(0, MostAtHome - std::stoi(gained[0][0]));
}

bool Ladder::PlayAgain(const Players::Id& player, const Players::Id& other, const std::string& match) {
    constexpr int MostTimes = 100;
    const std::string first = match.substr(0, match.find('/'));
    const int time = ReadInt(match.substr(std::min(match.size(), first.size() + 1))).value_or(0);
    const bool isName = time > 1 && time <= MostTimes && match == first + "/" + std::to_string(time);
    if (first.empty() || !isName || FindDuel(player, other, first).empty())
        return false;
    // Nobody is the other until that one has agreed.
    database.Run(
        "INSERT OR IGNORE INTO duels SELECT ?, ?, 0, '', 0, datetime('now'), home FROM duels WHERE match = ?",
        {match, player, first});
    database.AllOrNothing([&] {
        const auto agreed = database.Run(
            "UPDATE duels SET other = ?1 WHERE match = ?2 AND other = 0 AND one <> ?1 RETURNING winner",
            {player, match});
        if (!agreed.empty() && agreed[0][0] == other)
            SetWinner(match, other, Count(other, player, match));
    });
    return true;
}

bool Ladder::ClaimWin(const Players::Id& winner, const Players::Id& loser, const std::string& match) {
    // Whoever has won it has played it, and may be heard of that only now.
    const bool isAgain = PlayAgain(winner, loser, match);
    const Database::Row duel = FindDuel(winner, loser, match);
    if (duel.empty()) {
        if (isAgain)
            SetWinner(match, winner, 0);
        return isAgain;
    }
    const std::string &id = duel["match"], &claimed = duel["winner"];
    if (claimed == winner || claimed == Nobody)
        return true;
    database.AllOrNothing([&] {
        if (claimed.empty())
            return SetWinner(id, winner, Count(winner, loser, id));
        // As if that match had never been.
        const int taken = std::stoi(duel["points"]);
        Move(loser, -taken, -1, 0);
        Move(winner, taken, 0, -1);
        SetWinner(id, Nobody, 0);
    });
    return true;
}

void Ladder::SetWinner(const std::string& match, const Players::Id& winner, int points) {
    database.Run("UPDATE duels SET winner = ?, points = ? WHERE match = ?",
                 {winner, std::to_string(points), match});
}

Database::Row Ladder::FindDuel(const Players::Id& one, const Players::Id& other, const std::string& match) {
    const auto duels = database.Run(
        "SELECT match, winner, points FROM duels WHERE ((one = ?1 AND other = ?2) OR (one = ?2 AND other = "
        "?1)) AND (match = ?3 OR ?3 = '') ORDER BY rowid DESC LIMIT 1",
        {one, other, match});
    return duels.empty() ? Database::Row() : duels[0];
}

int Ladder::Count(const Players::Id& winner, const Players::Id& loser, const std::string& match) {
    const double ahead = ScoreOf(winner) - ScoreOf(loser);
    const double expected = 1 / (1 + std::pow(10, -ahead / 400));
    int points = std::max(1, static_cast<int>(std::lround(Stake * (1 - expected))));
    if (!database.Run("SELECT 1 FROM duels WHERE match = ? AND home = 1", {match}).empty())
        points = std::min(points, LeftAtHome(winner));
    Move(winner, points, 1, 0);
    Move(loser, -points, 0, 1);
    return points;
}

int Ladder::ScoreOf(const Players::Id& player) {
    const auto rows = database.Run("SELECT score FROM ladder WHERE player = ?", {player});
    return rows.empty() ? FirstScore : std::stoi(rows[0][0]);
}

void Ladder::Move(const Players::Id& player, int points, int won, int lost) {
    database.Run("INSERT OR IGNORE INTO ladder VALUES (?, ?, 0, 0, '')",
                 {player, std::to_string(FirstScore)});
    database.Run(
        "UPDATE ladder SET score = score + ?, won = won + ?, lost = lost + ?, saved = datetime('now') "
        "WHERE player = ?",
        {std::to_string(points), std::to_string(won), std::to_string(lost), player});
}

std::vector<Ladder::Row> Ladder::Top() {
    return Read(database.Run("SELECT * FROM ladder_places ORDER BY place LIMIT 13"));
}

std::vector<Ladder::Row> Ladder::Around(const Players::Id& player) {
    return Read(
        database.Run("WITH own AS (SELECT place AS middle FROM ladder_places WHERE player = ?) "
                     "SELECT ladder_places.* FROM ladder_places, own "
                     "WHERE place BETWEEN middle - 6 AND middle + 6 ORDER BY place",
                     {player}));
}

std::vector<Ladder::Row> Ladder::Own(const Players::Id& player) {
    return Read(database.Run("SELECT * FROM ladder_places WHERE player = ?", {player}));
}

std::vector<Ladder::Row> Ladder::Named(const std::vector<std::string>& names, const std::string& gameId) {
    const std::string list =
        nlohmann::json(names).dump(-1, ' ', false, nlohmann::json::error_handler_t::replace);
    return Read(
        database.Run("SELECT * FROM ladder_places WHERE game = ? AND name IN (SELECT value FROM "
                     "json_each(?)) ORDER BY place LIMIT 13",
                     {gameId, list}));
}
