/*
 * Keeps the players' scores in `ladder` and their recent matches in `duels`. `Begin` or
 * `PlayAgain` enters a match, and `ClaimWin` settles it: `Settle` checks the pace of wins, `Count`
 * works out the points, and `Move` changes both scores. A duel's `winner` is empty until somebody
 * claims it, then a player's id, or `Nobody` when the match counts for neither. The lists are read
 * through `Between` and `Of`, which must sort alike: by score, then by the older `saved`, then by
 * player.
 */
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

/// How many are shown on both sides of the one in the middle.
constexpr int Neighbours = 6;

// Reads by column name, so each query passed to it has to name all six.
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
    // A match that was undone leaves no trace of who has no other.
    database.Run("DROP INDEX IF EXISTS ladder_by_score");
    // SQLite uses a partial index only for queries that repeat its condition, so `won + lost > 0`
    // has to stay in them.
    database.Run(
        "CREATE INDEX IF NOT EXISTS ladder_by_rank ON ladder (score DESC, saved, player) WHERE won + lost > "
        "0");
    database.Run(
        "CREATE TRIGGER IF NOT EXISTS place_of_removed AFTER DELETE ON players BEGIN DELETE FROM ladder "
        "WHERE player = old.id; END");
    // `points` is what the match really moved, kept so that it can be taken back.
    database.Run(
        "CREATE TABLE IF NOT EXISTS duels (match TEXT PRIMARY KEY, one INTEGER NOT NULL, other INTEGER NOT "
        "NULL, winner TEXT NOT NULL, points INTEGER NOT NULL, began TEXT NOT NULL)");
    // Older databases lack it.
    if (database.Run("SELECT 1 FROM pragma_table_info('duels') WHERE name = 'home'").empty())
        database.Run("ALTER TABLE duels ADD COLUMN home INTEGER NOT NULL DEFAULT 0");
    database.Run("CREATE INDEX IF NOT EXISTS duels_by_time ON duels (began)");
    database.Run("CREATE INDEX IF NOT EXISTS duels_of_one ON duels (one)");
    database.Run("CREATE INDEX IF NOT EXISTS duels_of_other ON duels (other)");
}

void Ladder::Begin(const std::string& match, const Players::Id& one, const Players::Id& other,
                   bool isAtHome) {
    // The match itself is forgotten by then, so nobody can begin it again.
    database.Run("DELETE FROM duels WHERE began < datetime('now', '-1 day')");
    // A match that is entered already keeps its first row, with its winner and time.
    database.Run("INSERT OR IGNORE INTO duels VALUES (?, ?, ?, '', 0, datetime('now'), ?)",
                 {match, one, other, isAtHome ? "1" : "0"});
}

// How many points the player may still gain at home, from the net of the last day: wins of 10 and
// 8 and a loss of 5 leave `MostAtHome` less 13. Matches without a winner have 0 points and change
// nothing. `Begin` deletes only what is older than that day.
int Ladder::LeftAtHome(const Players::Id& player) {
    const auto gained = database.Run(
        "SELECT ifnull(sum(CASE winner WHEN ?1 THEN points ELSE -points END), 0) FROM duels WHERE home = 1 "
        "AND "
        "(one = ?1 OR other = ?1) AND began > datetime('now', '-1 day')",
        {player});
    return std::max(0, MostAtHome - std::stoi(gained[0][0]));
}

// Enters a further match between the same two, named after the first: "abc/2" up to "abc/100".
// Each of them calls this; the first call makes the row, and the other player's call completes it.
bool Ladder::PlayAgain(const Players::Id& player, const Players::Id& other, const std::string& match) {
    constexpr int MostTimes = 100;
    const std::string first = match.substr(0, match.find('/'));
    const int time = ReadInt(match.substr(std::min(match.size(), first.size() + 1))).value_or(0);
    // Comparing with the rebuilt name refuses other spellings of the number, such as "abc/02".
    const bool isName = time > 1 && time <= MostTimes && match == first + "/" + std::to_string(time);
    // An empty `first` has to be caught here, since `FindDuel` takes it to mean any match.
    if (first.empty() || !isName || FindDuel(player, other, first).empty())
        return false;
    // Nobody is the other until that one has agreed.
    database.Run(
        "INSERT OR IGNORE INTO duels SELECT ?, ?, 0, '', 0, datetime('now'), home FROM duels WHERE match = ?",
        {match, player, first});
    // A repeated call by the same player changes nothing, as `one <> ?1` fails. If the other had
    // claimed the win before this player agreed, that claim is settled now.
    database.AllOrNothing([&] {
        const auto agreed = database.Run(
            "UPDATE duels SET other = ?1 WHERE match = ?2 AND other = 0 AND one <> ?1 RETURNING winner",
            {player, match});
        if (!agreed.empty() && agreed[0][0] == other)
            Settle(match, other, player);
    });
    return true;
}

// Returns whether the claim was accepted, which a repeated one is too. The first claim moves the
// points; a claim by the other player undoes it and leaves the match to `Nobody` for good.
bool Ladder::ClaimWin(const Players::Id& winner, const Players::Id& loser, const std::string& match) {
    // Whoever has won it has played it, and may be heard of that only now.
    const bool isAgain = PlayAgain(winner, loser, match);
    const Database::Row duel = FindDuel(winner, loser, match);
    // A further match that the other has not agreed to is not found, as its `other` is 0. The
    // claim is noted with no points and waits for `PlayAgain`.
    if (duel.empty()) {
        if (isAgain)
            SetWinner(match, winner, 0);
        return isAgain;
    }
    // `match` may be empty, meaning the latest between the two, so from here on the id comes from
    // the row.
    const std::string &id = duel["match"], &claimed = duel["winner"];
    if (claimed == winner || claimed == Nobody)
        return true;
    database.AllOrNothing([&] {
        if (claimed.empty())
            return Settle(id, winner, loser);
        // As if that match had never been.
        const int taken = std::stoi(duel["points"]);
        // Here `loser` is the one whose earlier claim was counted. If it brought 16 points, they
        // go back to `winner`, and the win and the loss are struck out.
        Move(loser, -taken, -1, 0);
        Move(winner, taken, 0, -1);
        SetWinner(id, Nobody, 0);
    });
    return true;
}

void Ladder::Settle(const std::string& match, const Players::Id& winner, const Players::Id& loser) {
    if (!HasTimeToWin(winner, match))
        return SetWinner(match, Nobody, 0);
    // `Count` runs before the points are stored, so `LeftAtHome` still sees this match with 0.
    SetWinner(match, winner, Count(winner, loser, match));
}

// Numbers this match and the player's other wins from the newest back; the one numbered n must
// have begun at least n minutes ago. If this match began 90 seconds ago, it passes as the first,
// but an earlier win that began 100 seconds ago fails as the second, which needs 120. The query
// looks for such a failure, so no rows means yes.
bool Ladder::HasTimeToWin(const Players::Id& player, const std::string& match) {
    // One that was played again may be heard of only when it is over, so it counts from the first of them.
    return database
        .Run(
            "WITH wins AS (SELECT ifnull((SELECT began FROM duels AS first WHERE first.match = "
            "substr(duels.match, 1, instr(duels.match, '/') - 1)), began) AS since FROM duels WHERE match = "
            "?1 OR ((one = ?2 OR other = ?2) AND winner = ?2 AND other <> 0)) SELECT 1 FROM (SELECT since, "
            "row_number() OVER (ORDER BY since DESC) AS wins FROM wins) WHERE since > datetime('now', -wins "
            "|| ' minutes') LIMIT 1",
            {match, player})
        .empty();
}

void Ladder::SetWinner(const std::string& match, const Players::Id& winner, int points) {
    database.Run("UPDATE duels SET winner = ?, points = ? WHERE match = ?",
                 {winner, std::to_string(points), match});
}

// Finds the match whichever of the two was entered first, and the latest between them if `match`
// is empty. The row is empty if there is none.
Database::Row Ladder::FindDuel(const Players::Id& one, const Players::Id& other, const std::string& match) {
    const auto duels = database.Run(
        "SELECT match, winner, points FROM duels WHERE ((one = ?1 AND other = ?2) OR (one = ?2 AND other = "
        "?1)) AND (match = ?3 OR ?3 = '') ORDER BY rowid DESC LIMIT 1",
        {one, other, match});
    return duels.empty() ? Database::Row() : duels[0];
}

int Ladder::Count(const Players::Id& winner, const Players::Id& loser, const std::string& match) {
    // Both scores must be read before `Move` changes them.
    const double ahead = ScoreOf(winner) - ScoreOf(loser);
    const double expected = 1 / (1 + std::pow(10, -ahead / 400));
    // The Elo formula: the less expected the win, the more it brings. Equal scores give 16, a
    // winner who was 200 ahead gets 8, and one who was 200 behind gets 24.
    int points = static_cast<int>(std::lround(Stake * (1 - expected)));
    // At home the winner's remaining allowance is the limit, and the loser loses no more than
    // that. Even with 0 points the win and the loss are counted.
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
    // Makes sure that there is a row to update, starting from the same score that `ScoreOf`
    // reports for a player without one.
    database.Run("INSERT OR IGNORE INTO ladder VALUES (?, ?, 0, 0, '')",
                 {player, std::to_string(FirstScore)});
    database.Run(
        "UPDATE ladder SET score = score + ?, won = won + ?, lost = lost + ?, saved = datetime('now') "
        "WHERE player = ?",
        {std::to_string(points), std::to_string(won), std::to_string(lost), player});
}

// The index `ladder_by_rank` has all who have played, the best first.

std::vector<Ladder::Row> Ladder::Between(int first, int last) {
    // Places count from 1 and include both ends: 4 to 16 skips 3 rows, takes 13, and adds the 3 to
    // their numbers. The limit comes before the joins, so names are looked up only for the rows
    // shown.
    return Read(database.Run(
        "SELECT place, name, score, won, lost, ladder.saved AS saved FROM (SELECT ?1 + row_number() OVER () "
        "AS place, player AS ranked FROM (SELECT player FROM ladder WHERE won + lost > 0 ORDER BY score "
        "DESC, saved, player LIMIT ?2 OFFSET ?1)) JOIN ladder ON player = ranked JOIN players ON players.id "
        "= ranked ORDER BY place",
        {std::to_string(first - 1), std::to_string(last - first + 1)}));
}

std::vector<Ladder::Row> Ladder::Top() {
    return Between(1, 1 + 2 * Neighbours);
}

// Place 20 gives 14 to 26, while place 3 gives only 1 to 9. Whoever has not played gets an empty
// list.
std::vector<Ladder::Row> Ladder::Around(const Players::Id& player) {
    const std::vector<Row> own = Own(player);
    return own.empty() ? own : Between(std::max(1, own[0].place - Neighbours), own[0].place + Neighbours);
}

std::vector<Ladder::Row> Ladder::Own(const Players::Id& player) {
    return Of({player});
}

// Finds places without numbering the whole ladder. With scores 1200, 1100, 1100 and 1000, ask for
// the later 1100 and the 1000. The first has 1 better and 1 older equal, so place 3. The second
// adds the 2 above 1000 and up to 1100, which makes 3 better, so place 4. The topmost has infinity
// above it. Duplicates and players without a match drop out, and at most the best 13 are returned,
// sorted by place and not as they were asked for.
std::vector<Ladder::Row> Ladder::Of(const std::vector<Players::Id>& players) {
    // Each counts only those between the one above and itself.
    return Read(database.Run(
        "WITH chosen AS MATERIALIZED (SELECT player, score, won, lost, saved, ifnull(lag(score) OVER (ORDER "
        "BY score DESC, saved, player), 9e999) AS above FROM (SELECT DISTINCT CAST(value AS INTEGER) AS id "
        "FROM json_each(?)) CROSS JOIN ladder ON player = id WHERE won + lost > 0 ORDER BY score DESC, "
        "saved, player LIMIT 13), counted AS MATERIALIZED (SELECT *, (SELECT count(*) FROM ladder AS other "
        "WHERE other.won + "
        "other.lost > 0 AND other.score > chosen.score AND other.score <= above) AS better, (SELECT count(*) "
        "FROM ladder AS other WHERE other.won + other.lost > 0 AND other.score = chosen.score AND "
        "(other.saved, other.player) < (chosen.saved, chosen.player)) AS older FROM chosen) SELECT 1 + older "
        "+ sum(better) OVER (ORDER BY score DESC, saved, player) AS place, name, score, won, lost, saved "
        "FROM counted JOIN players ON players.id = player ORDER BY place",
        {Answer::Of(players).text}));
}
