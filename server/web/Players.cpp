#include "server/web/Players.h"

#include <algorithm>

#include "server/web/Hashes.h"

Players::Players(Database& database) : database(database) {
    database.Run(
        "CREATE TABLE IF NOT EXISTS players ("
        "id INTEGER PRIMARY KEY, game TEXT NOT NULL, name TEXT NOT NULL, identifier TEXT, UNIQUE (game, "
        "name))");
    database.Run(
        "CREATE TABLE IF NOT EXISTS keys (id INTEGER PRIMARY KEY, player INTEGER NOT NULL, hash TEXT NOT "
        "NULL)");
    database.Run("CREATE INDEX IF NOT EXISTS keys_of_player ON keys (player)");
    database.Run("CREATE INDEX IF NOT EXISTS players_of_key ON keys (hash)");
}

bool Players::IsWellFormed(const Question& question) {
    constexpr std::size_t ShortestKey = 32, Longest = 128;
    return question.key.size() >= ShortestKey && question.key.size() <= Longest &&
           question["gameid"].size() <= Longest && question["u"].size() <= Longest;
}

std::optional<Players::Id> Players::Find(const Question& question) {
    const auto rows = database.Run("SELECT id FROM players WHERE game = ? AND name = ?",
                                   {question["gameid"], question["u"]});
    return rows.empty() ? std::nullopt : std::optional(rows[0][0]);
}

bool Players::IsOwner(const Id& player, const Question& question) {
    const std::string hash = HashToFind(question.key);
    if (!database.Run("SELECT 1 FROM keys WHERE player = ? AND hash = ?", {player, hash}).empty())
        return true;
    // In older databases they are salted, so nobody could be found by theirs.
    for (const Database::Row& row :
         database.Run("SELECT hash FROM keys WHERE player = ? AND length(hash) > 64", {player}))
        if (IsSaltedKey(question.key, row[0])) {
            // An older service may use them again, and knows only the salted one.
            database.Run("INSERT INTO keys (player, hash) VALUES (?, ?)", {player, hash});
            return true;
        }
    return false;
}

std::optional<Players::Id> Players::Claim(const Question& question) {
    if (!claimsOfAddress.Take(question.address, question.time))
        return std::nullopt;
    const Id player = database.Run("INSERT INTO players (game, name) VALUES (?, ?) RETURNING id",
                                   {question["gameid"], question["u"]})[0][0];
    AddKey(player, question.key);
    return player;
}

void Players::SetIdentifier(const Id& player, const std::string& hash) {
    database.Run("UPDATE players SET identifier = ? WHERE id = ?", {hash, player});
}

Players::Guess Players::Admit(const Id& player, const Question& question, const std::string& identifier) {
    const std::string guesser = question.address + " at " + player;
    const auto mayGuess = [&] {
        return guessesOfAddress.HasLeft(question.address, question.time) &&
               guessesAtPlayer.HasLeft(guesser, question.time);
    };
    if (!mayGuess())
        return Guess::TooMany;

    const std::string hash = database.Run("SELECT identifier FROM players WHERE id = ?", {player}).at(0)[0];
    bool isRight = false;
    question.aside([&] { isRight = !hash.empty() && IsPhrase(identifier, hash); });
    // Many may have been sent at once.
    if (!mayGuess())
        return Guess::TooMany;
    if (isRight) {
        AddKey(player, question.key);
        return Guess::Right;
    }
    guessesOfAddress.Take(question.address, question.time);
    guessesAtPlayer.Take(guesser, question.time);
    return Guess::Wrong;
}

void Players::AddKey(const Id& player, const std::string& key) {
    database.Run("INSERT INTO keys (player, hash) VALUES (?, ?)", {player, HashToFind(key)});
    // The first stays for good, and the last fifteen beside it.
    database.Run(
        "DELETE FROM keys WHERE player = ?1 AND id > (SELECT min(id) FROM keys WHERE player = ?1) "
        "AND id NOT IN (SELECT id FROM keys WHERE player = ?1 ORDER BY id DESC LIMIT 15)",
        {player});
}
