/*
 * Records who owns which name: one table has a numbered row for each name in a game, the other the
 * hashes of the keys by which installations prove themselves. A question is first turned into a
 * number by `Find`, then `IsOwner` compares its key; a free name is given away by `Claim`, and
 * `Admit` adds the key of an installation that knows the identifier. Other tables refer to the
 * number, so the constructor first makes sure that none is given twice. Quotas by address limit
 * claims and wrong guesses.
 */
#include "server/web/Players.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "engine/rooms/RoomData.h"
#include "engine/text/Strings.h"
#include "engine/text/Utf8.h"
#include "server/web/Hashes.h"

namespace {

// None is for digits, spaces, punctuation and other scripts, which may stand beside any of the
// three.
enum class Alphabet { None, Latin, Greek, Cyrillic };

Alphabet AlphabetOf(char32_t sign) {
    const auto isWithin = [&](char32_t first, char32_t last) { return sign >= first && sign <= last; };
    if (isWithin('A', 'Z') || isWithin('a', 'z') || isWithin(0xC0, 0x24F) || isWithin(0x1E00, 0x1EFF))
        return Alphabet::Latin;
    if (isWithin(0x370, 0x3FF) || isWithin(0x1F00, 0x1FFF))
        return Alphabet::Greek;
    if (isWithin(0x400, 0x52F) || isWithin(0xA640, 0xA69F))
        return Alphabet::Cyrillic;
    return Alphabet::None;
}

// Is asked about signs of no alphabet here. Digits and signs beyond ASCII carry the word on, so
// Latin "ada1" with a Cyrillic letter after it is mixed, while the underscore in "Вася_PRO" parts
// two words.
bool EndsWord(char32_t sign) {
    return sign < 0x80 && !(sign >= '0' && sign <= '9');
}

/// Within a word, as only those names do that are to be taken for another's.
bool MixesAlphabets(std::string_view name) {
    // The alphabet of the word so far; None until its first letter of the three.
    Alphabet word = Alphabet::None;
    for (const char32_t sign : Characters(name)) {
        const Alphabet alphabet = AlphabetOf(sign);
        if (alphabet != Alphabet::None && word != Alphabet::None && alphabet != word)
            return true;
        if (alphabet != Alphabet::None)
            word = alphabet;
        else if (EndsWord(sign))
            word = Alphabet::None;
    }
    return false;
}

/// As names were kept when `CleanName` knew fewer signs that can't be seen.
std::string CleanNameOfBefore(std::string_view name) {
    constexpr std::size_t Longest = 64;
    std::u32string signs = Characters(name);
    // U+FE0F and U+3164 are left in, though `CleanName` now drops them, because names were kept
    // with them. Adding a sign here would make such names impossible to find.
    std::erase_if(signs, [](char32_t sign) {
        const auto isWithin = [&](char32_t first, char32_t last) { return sign >= first && sign <= last; };
        return isWithin(0, 0x1F) || isWithin(0x7F, 0x9F) || isWithin(0x200B, 0x200F) ||
               isWithin(0x2028, 0x202E) || isWithin(0x2060, 0x206F) || sign == 0xFEFF;
    });
    // Cut to 64 characters, not bytes, and trimmed afterwards, so a space left at the cut goes
    // too.
    return std::string(Trimmed(ToUtf8(signs.substr(0, Longest))));
}

// Expects a name that is cleaned already: with a space before it, "Anonymous" would not be
// recognized.
bool ReadsAsNobody(const std::string& cleaned) {
    return cleaned.empty() || cleaned == "Anonymous";
}

}  // namespace

Players::Players(Database& database) : database(database) {
    // Whoever is removed may leave something behind, which no newcomer must get: no number is used twice.
    database.Run(
        "CREATE TABLE IF NOT EXISTS players ("
        "id INTEGER PRIMARY KEY AUTOINCREMENT, game TEXT NOT NULL, name TEXT NOT NULL, identifier TEXT, "
        "UNIQUE (game, name))");
    database.Run(
        "CREATE TABLE IF NOT EXISTS keys (id INTEGER PRIMARY KEY, player INTEGER NOT NULL, hash TEXT NOT "
        "NULL)");
    database.Run("CREATE INDEX IF NOT EXISTS keys_of_player ON keys (player)");
    database.Run("CREATE INDEX IF NOT EXISTS players_of_key ON keys (hash)");
    // Covers just the salted hashes, which are longer than 64 characters. SQLite uses it for
    // `IsOwner` because the condition there is the same.
    database.Run("CREATE INDEX IF NOT EXISTS salted_keys ON keys (player, hash) WHERE length(hash) > 64");
    // The statement above leaves an existing table as it is, so the stored text of its definition
    // tells whether it still has to be converted.
    if (database.Run("SELECT 1 FROM sqlite_schema WHERE name = 'players' AND sql LIKE '%AUTOINCREMENT%'")
            .empty())
        database.AllOrNothing([&] { NumberForGood(); });
    // Has to come after the conversion, since dropping a table drops its triggers as well.
    database.Run(
        "CREATE TRIGGER IF NOT EXISTS keys_of_removed AFTER DELETE ON players BEGIN DELETE FROM keys WHERE "
        "player = old.id; END");
}

// SQLite can't add AUTOINCREMENT to a table, so the rows move with their numbers to a new one that
// takes its place. It needs the transaction around it: a stop between dropping and renaming would
// leave no table of players.
void Players::NumberForGood() {
    // It read the table that is about to be replaced, and nothing reads it any more.
    database.Run("DROP VIEW IF EXISTS ladder_places");
    database.Run(
        "CREATE TABLE numbered (id INTEGER PRIMARY KEY AUTOINCREMENT, game TEXT NOT NULL, name TEXT NOT "
        "NULL, identifier TEXT, UNIQUE (game, name))");
    // SQLite makes this entry itself at the first insertion. Without players there would be none,
    // and the updates below would change nothing.
    database.Run("INSERT INTO sqlite_sequence VALUES ('numbered', 0)");
    database.Run("INSERT INTO numbered SELECT id, game, name, identifier FROM players");
    // Also the numbers of those who were removed, as far as anything of theirs is left.
    database.Run(
        "UPDATE sqlite_sequence SET seq = max(seq, (SELECT ifnull(max(player), 0) FROM keys)) WHERE name = "
        "'numbered'");
    // Depending on its age a database may lack some of these tables, and a statement that names a
    // missing one fails.
    const auto isThere = [&](const char* table) {
        return !database.Run("SELECT 1 FROM sqlite_schema WHERE name = ?", {table}).empty();
    };
    if (isThere("scores"))
        database.Run(
            "UPDATE sqlite_sequence SET seq = max(seq, (SELECT ifnull(max(player), 0) FROM scores)) WHERE "
            "name = 'numbered'");
    if (isThere("progress"))
        database.Run(
            "UPDATE sqlite_sequence SET seq = max(seq, (SELECT ifnull(max(player), 0) FROM progress)) WHERE "
            "name = 'numbered'");
    if (isThere("maps"))
        database.Run(
            "UPDATE sqlite_sequence SET seq = max(seq, (SELECT ifnull(max(player), 0) FROM maps)) WHERE name "
            "= 'numbered'");
    database.Run("DROP TABLE players");
    // SQLite renames the entry in `sqlite_sequence` too, so the count goes on.
    database.Run("ALTER TABLE numbered RENAME TO players");
}

bool Players::IsShared(const std::string& name) {
    // Of those that have come to read so since, some have an owner.
    return ReadsAsNobody(CleanNameOfBefore(name));
}

bool Players::IsWellFormed(const Question& question) {
    constexpr std::size_t ShortestKey = 32, Longest = 128;
    return question.key.size() >= ShortestKey && question.key.size() <= Longest &&
           question["gameid"].size() <= Longest && question["u"].size() <= Longest;
}

std::optional<Players::Id> Players::Find(const Question& question) {
    // The order matters: whoever was kept as "ada" with a line break must get that row, and not
    // the one of "ada".
    const std::string asked = question["u"], cleaned = CleanName(asked);
    // Those that were taken before names were cleaned, or cleaned like this, stay as they are.
    for (const std::string& name : {asked, CleanNameOfBefore(asked), cleaned}) {
        const auto rows =
            database.Run("SELECT id FROM players WHERE game = ? AND name = ?", {question["gameid"], name});
        if (!rows.empty())
            return rows[0][0];
    }
    // Reached when no row has the name. Plain "Anonymous" stays without a player, while names that
    // mix alphabets or have become invisible since get a number that has no row, so nobody owns
    // them.
    const bool isNobodys = MixesAlphabets(asked) || (ReadsAsNobody(cleaned) && !IsShared(asked));
    return isNobodys ? std::optional<Id>(NobodyEver) : std::nullopt;
}

std::vector<Players::Id> Players::FindAll(const std::vector<std::string>& names, const std::string& game) {
    // The names go in as one JSON array, so the statement is the same for any number of them. They
    // are compared as given, without cleaning.
    std::vector<Id> players;
    for (const Database::Row& row : database.Run(
             "SELECT id FROM players WHERE game = ? AND name IN (SELECT value FROM json_each(?) LIMIT 1000)",
             {game, Answer::Of(names).text}))
        players.push_back(row[0]);
    return players;
}

bool Players::IsOwner(const Id& player, const Question& question) {
    // The same key gives the same hash, so the index finds it at once, while salted ones must be
    // tried one by one. After a match the plain hash is added, and the next question ends at the
    // first query.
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
    // The caller must have found the name free, as a second row with the same game and name breaks
    // the UNIQUE rule.
    const Id player = database.Run("INSERT INTO players (game, name) VALUES (?, ?) RETURNING id",
                                   {question["gameid"], CleanName(question["u"])})[0][0];
    AddKey(player, question.key);
    return player;
}

void Players::SetIdentifier(const Id& player, const std::string& hash) {
    database.Run("UPDATE players SET identifier = ? WHERE id = ?", {hash, player});
}

bool Players::HasIdentifier(const Id& player) {
    return !database.Run("SELECT 1 FROM players WHERE id = ? AND identifier <> ''", {player}).empty();
}

Players::Guess Players::Admit(const Id& player, const Question& question, const std::string& identifier) {
    // Counts by address and player together: one address has five wrong guesses an hour at one
    // player and twenty at all, and what it uses up takes nothing from other addresses.
    const std::string guesser = question.address + " at " + player;
    const auto mayGuess = [&] {
        return guessesOfAddress.HasLeft(question.address, question.time) &&
               guessesAtPlayer.HasLeft(guesser, question.time);
    };
    if (!mayGuess())
        return Guess::TooMany;

    const auto identifiers = database.Run("SELECT identifier FROM players WHERE id = ?", {player});
    // Stays empty for a player without an identifier and for `NobodyEver`, which has no row; then
    // no guess is right.
    const std::string hash = identifiers.empty() ? "" : identifiers[0][0];
    bool isRight = false;
    question.aside(SlowWork::Phrase, 0, [&] { isRight = !hash.empty() && IsPhrase(identifier, hash); });
    // Many may have been sent at once.
    if (!mayGuess())
        return Guess::TooMany;
    if (isRight) {
        // One key many times would push out those of the player's other installations.
        if (!IsOwner(player, question))
            AddKey(player, question.key);
        return Guess::Right;
    }
    // Reached by wrong guesses alone, so a right one costs nothing.
    guessesOfAddress.Take(question.address, question.time);
    guessesAtPlayer.Take(guesser, question.time);
    return Guess::Wrong;
}

// At most sixteen keys remain: of those numbered 1 to 17, the first and 3 to 17 stay, and 2 goes.
void Players::AddKey(const Id& player, const std::string& key) {
    database.Run("INSERT INTO keys (player, hash) VALUES (?, ?)", {player, HashToFind(key)});
    // The first stays for good, and the last fifteen beside it.
    database.Run(
        "DELETE FROM keys WHERE player = ?1 AND id > (SELECT min(id) FROM keys WHERE player = ?1) "
        "AND id NOT IN (SELECT id FROM keys WHERE player = ?1 ORDER BY id DESC LIMIT 15)",
        {player});
}
