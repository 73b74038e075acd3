/*
 * Keeps the progress, ship themes and logs of players and gives the first two back. `Reply` sorts
 * questions by "t": ships and logs branch off early, while progress is loaded and saved only with
 * the right hash. Whoever writes under a name that is taken must hold one of its keys, and saving
 * progress or a ship under a free name claims it. Slow work goes through `question.aside`; the
 * tables may have changed after it, so `Save` looks for the player again. Records are in the
 * database, logs in files that its rows name.
 */
#include "server/web/ProgressEndpoint.h"

#include <algorithm>
#include <nlohmann/json.hpp>
#include <unordered_set>

#include "engine/text/Md5.h"
#include "engine/text/Percent.h"
#include "server/web/Hashes.h"
#include "server/web/WebRefusal.h"

namespace {

const Answer Accepted{Answer::Good, "OK"};
/// Also for a record that is somebody else's, so that nobody learns which there are.
const Answer NotFound{Answer::Good, "ID not found"};
const Answer NotYours = Refused(WebRefusal::NameIsTaken);
const Answer Behind{Answer::Taken, "The record here is further on"};
const Answer TooOften{Answer::TooOften, "Too many attempts; try again later"};

/// Empty when the game asks by itself: it then gives the name, which is no secret.
std::string IdentifierIn(const Question& question) {
    return question["itchid"] == question["u"] ? "" : question["itchid"];
}

bool IsRecord(const std::string& text) {
    // The brace leaves out arrays, numbers and other valid JSON that isn't an object.
    // `ExperienceIn` relies on this check, since parsing anything invalid would throw.
    return text.starts_with('{') && nlohmann::json::accept(text);
}

constexpr const char* SaveShipKind = "saveShipConfiguratio";
constexpr const char* LoadShipKind = "loadShipConfiguration";

/// Anybody can fetch it, so it holds ids of themes and nothing else.
bool IsShipRecord(const std::string& text) {
    if (!IsRecord(text))
        return false;
    nlohmann::json fields = nlohmann::json::parse(text);
    // Whole numbers from 0 to 9999; negative ones and fractions are not unsigned.
    const auto isId = [](const nlohmann::json& id) { return id.is_number_unsigned() && id <= 9999; };
    // The size must be compared first, because looking up a missing field adds it as null. Two
    // fields of other names pass that test, but then "currentTheme" is null and no id. An empty
    // list of themes is fine.
    return fields.size() == 2 && isId(fields["currentTheme"]) && fields["availableThemes"].is_array() &&
           std::all_of(fields["availableThemes"].begin(), fields["availableThemes"].end(), isId);
}

/// It only ever grows, so it tells which of two records is further on.
double ExperienceIn(const std::string& record) {
    const nlohmann::json fields = nlohmann::json::parse(record);
    // A record without points, or with something else than a number there, counts as 0.
    const auto points = fields.find("expPoints");
    return points != fields.end() && points->is_number() ? points->get<double>() : 0;
}

/// Of two with the same experience, the kept one is newer if who asks has never seen it. Older games don't
/// say what they know.
bool IsNewer(const std::string& kept, double experience, const std::vector<std::string>& known) {
    // With 500 points kept, a record with 400 is behind. With 500 in both, the kept one is newer
    // only if the game lists hashes it knows and that of the kept one is missing.
    const double reached = ExperienceIn(kept);
    return reached > experience ||
           (reached == experience && !known.empty() && std::ranges::find(known, Md5(kept)) == known.end());
}

}  // namespace

ProgressEndpoint::ProgressEndpoint(Database& database, Players& players, const std::string& logs,
                                   std::string signingPrefix, std::string gameId)
    : database(database),
      players(players),
      logFiles(logs),
      signingPrefix(std::move(signingPrefix)),
      gameId(std::move(gameId)) {
    database.Run("CREATE TABLE IF NOT EXISTS ships (player INTEGER PRIMARY KEY, record TEXT NOT NULL)");
    database.Run(
        "CREATE TABLE IF NOT EXISTS progress (player INTEGER PRIMARY KEY, saved TEXT NOT NULL, record TEXT "
        "NOT NULL)");
    database.Run(
        "CREATE TABLE IF NOT EXISTS logs ("
        "id INTEGER PRIMARY KEY, name TEXT NOT NULL, saved TEXT NOT NULL, log TEXT NOT NULL)");
    database.Run(
        "CREATE TRIGGER IF NOT EXISTS progress_of_removed AFTER DELETE ON players BEGIN DELETE FROM progress "
        "WHERE player = old.id; DELETE FROM ships WHERE player = old.id; END");
    // Older databases lack these, and have the logs themselves.
    const auto lacks = [&](const char* column) {
        return database.Run("SELECT 1 FROM pragma_table_info('logs') WHERE name = ?", {column}).empty();
    };
    // The size is in bytes, hence the cast: `length` of a text counts characters. SQLite wants a
    // default for a new column that can't be null.
    if (lacks("size")) {
        database.Run("ALTER TABLE logs ADD COLUMN size INTEGER NOT NULL DEFAULT 0");
        database.Run("UPDATE logs SET size = length(CAST(log AS BLOB))");
    }
    if (lacks("file"))
        database.Run("ALTER TABLE logs ADD COLUMN file TEXT NOT NULL DEFAULT ''");
    // Files that no row names are deleted at the start, such as one whose row was not inserted
    // before the service stopped. The column must have been added by then.
    std::unordered_set<FilesByHash::Name> wanted;
    for (const Database::Row& row : database.Run("SELECT file FROM logs"))
        wanted.insert(row[0]);
    logFiles.DeleteAllBut(wanted);
    // Adds them up without reading the logs.
    database.Run("CREATE INDEX IF NOT EXISTS sizes_of_logs ON logs (size)");
}

std::size_t ProgressEndpoint::LongestBody(const Question& question) const {
    // In bytes: 2048 for a ship, 8 MiB for a log and 512 KiB for the rest.
    if (question["t"] == SaveShipKind)
        return 2 << 10;
    return question["t"] == "saveLog" ? 8 << 20 : 512 << 10;
}

Answer ProgressEndpoint::Reply(const Question& question) {
    if (!Players::IsWellFormed(question))
        return {Answer::Malformed, "The key is missing, or a name is too long"};

    const std::string kind = question["t"];
    // Branches off before the hash is checked, because the hash covers the game's id, which
    // `ReplyAboutShip` sets first.
    if (kind == SaveShipKind || kind == LoadShipKind)
        return ReplyAboutShip(question);
    if (kind == "saveLog" && question.isPost)
        return SaveLog(question);
    if (!IsSigned(question))
        return {Answer::Forbidden, "The hash is wrong"};
    if (kind == "load" && !question.isPost)
        return Load(question);
    if (kind == "save" && question.isPost)
        return Save(question);
    return {Answer::Malformed, "There is no such request"};
}

bool ProgressEndpoint::IsSigned(const Question& question) const {
    // Name and id follow the prefix without anything between them, and the result is compared as
    // text.
    return question["hash"] == Md5(signingPrefix + question["u"] + question["gameid"]);
}

Answer ProgressEndpoint::Load(const Question& question) {
    const std::optional<Players::Id> player = players.Find(question);
    if (!player)
        return NotFound;
    const std::string identifier = IdentifierIn(question);
    const bool isOwner = players.IsOwner(*player, question);
    if (!isOwner && identifier.empty())
        return NotFound;
    // An owner needs none, but would rely on a wrong one that seems to work.
    if (!isOwner || (!identifier.empty() && players.HasIdentifier(*player))) {
        // Counts each attempt, right or wrong, before the slow comparison begins; the quotas in
        // `Admit` count the wrong ones.
        if (!identifiersOfAddress.Take(question.address, question.time))
            return TooOften;
        const Players::Guess guess = players.Admit(*player, question, identifier);
        if (guess != Players::Guess::Right)
            return guess == Players::Guess::TooMany ? TooOften : NotFound;
    }
    // After a right identifier the key is among the player's, so the next loading needs none.
    const std::optional<std::string> record = RecordOf(*player);
    return record ? Answer{Answer::Good, *record} : NotFound;
}

std::optional<std::string> ProgressEndpoint::RecordOf(const Players::Id& player) {
    const auto rows = database.Run("SELECT record FROM progress WHERE player = ?", {player});
    // A player may have no progress yet, for instance after saving just a ship.
    return rows.empty() ? std::nullopt : std::optional(rows[0][0]);
}

Answer ProgressEndpoint::Save(const Question& question) {
    if (Players::IsShared(question["u"]))
        return {Answer::Forbidden, "Many players have this name"};
    std::optional<std::string> record;
    double experience = 0;
    // Leaves `record` empty when the body can't be decoded or is no JSON object. Experience is
    // read here too, so that a big record is parsed nowhere but aside.
    const auto read = [&] {
        record = PercentDecoded(question.body);
        if (record && !IsRecord(*record))
            record.reset();
        if (record)
            experience = ExperienceIn(*record);
    };
    // Games have a few kilobytes, and never wait for those who send more.
    constexpr std::size_t Usual = 64 << 10;
    // The limit is 65536 bytes; a body of just that size is still read at once.
    question.body.size() > Usual ? question.aside(SlowWork::Record, question.body.size(), read) : read();
    if (!record)
        return {Answer::Malformed, "This is no record"};

    // The identifier alone won't do here: a new installation would wipe the record that it has yet to fetch.
    std::optional<Players::Id> player = players.Find(question);
    if (player && !players.IsOwner(*player, question))
        return NotYours;
    // A save with an identifier skips the comparison below and replaces even a record that is
    // further on.
    const std::string identifier = IdentifierIn(question);
    // Games save unasked at every start and after each match: one that is behind would wipe what its player
    // means to fetch, or has won on another computer.
    if (player && identifier.empty())
        if (const auto kept = RecordOf(*player); kept && IsNewer(*kept, experience, question.List("known")))
            return Behind;
    std::string hash;
    if (!identifier.empty()) {
        if (!identifiersOfAddress.Take(question.address, question.time))
            return TooOften;
        question.aside(SlowWork::Phrase, 0, [&] { hash = HashOfPhrase(identifier); });
        // Somebody may have claimed the name while the phrase was hashed. With the old result this
        // would claim it a second time, or write without asking whose it is.
        player = players.Find(question);
        if (player && !players.IsOwner(*player, question))
            return NotYours;
    }

    // Name, identifier and record come together or not at all, so a failure leaves no claimed name
    // without its record. When `Claim` refuses, nothing is written and the answer is `TooOften`.
    database.AllOrNothing([&] {
        if (!player)
            player = players.Claim(question);
        if (!player)
            return;
        if (!identifier.empty())
            players.SetIdentifier(*player, hash);
        database.Run("REPLACE INTO progress VALUES (?, datetime('now'), ?)", {*player, *record});
    });
    return player ? Accepted : TooOften;
}

Answer ProgressEndpoint::SaveLog(const Question& question) {
    // A free name will do for a log, and is not claimed by it.
    if (const auto player = players.Find(question); player && !players.IsOwner(*player, question))
        return NotYours;
    if (!logsOfAddress.Take(question.address, question.time))
        return TooOften;

    std::optional<std::string> log;
    FilesByHash::Name file;
    // Leaves two signs of failure for the checks below: no `log` when the body can't be decoded,
    // and an empty `file` when the disk is full.
    question.aside(SlowWork::File, question.body.size(), [&] {
        log = PercentDecoded(question.body);
        if (log && !logFiles.IsDiskFull())
            file = logFiles.Keep(*log);
    });
    if (!log)
        return {Answer::Malformed, "This is no log"};
    if (file.empty())
        return {Answer::Failed, "The service has no room left for logs"};
    // The text is in the file, so its old column stays empty. The size is that of the decoded log,
    // which `DropOldLogs` adds up.
    database.Run("INSERT INTO logs (name, saved, log, size, file) VALUES (?, datetime('now'), '', ?, ?)",
                 {question["u"], std::to_string(log->size()), file});
    DropOldLogs();
    return Accepted;
}

void ProgressEndpoint::DropOldLogs() {
    // All together have 64 MB.
    const auto dropped = database.Run(
        "DELETE FROM logs WHERE id <= (SELECT max(id) FROM logs) - 200 OR id IN (SELECT id FROM (SELECT id, "
        "sum(size) OVER (ORDER BY id DESC) AS newer FROM logs) WHERE newer > 67108864) RETURNING file");
    // Equal logs share one file, so it may go only when no row names it any more. Two dropped rows
    // can name the same one, and for the second it is already gone.
    for (const Database::Row& row : dropped)
        if (!row[0].empty() && database.Run("SELECT 1 FROM logs WHERE file = ?", {row[0]}).empty() &&
            logFiles.Has(row[0]))
            logFiles.Delete(row[0]);
}

Answer ProgressEndpoint::ReplyAboutShip(Question question) {
    // Ships belong to the one game given to the constructor, whatever the question says. The
    // question is a copy, so that this can be set.
    question.query["gameid"] = gameId;
    // Saving has to be a POST, and loading must not be one.
    if (question.isPost != (question["t"] == SaveShipKind))
        return {Answer::Malformed, "There is no such request"};
    if (question.isPost)
        return SaveShip(question);
    if (!IsSigned(question))
        return {Answer::Forbidden, "The hash is wrong"};
    // The empty text is no player's number, so an unknown name finds no row and gets the same
    // answer as a player without a ship.
    const auto rows =
        database.Run("SELECT record FROM ships WHERE player = ?", {players.Find(question).value_or("")});
    return rows.empty() ? NotFound : Answer{Answer::Good, rows[0][0]};
}

Answer ProgressEndpoint::SaveShip(const Question& question) {
    if (Players::IsShared(question["u"]))
        return {Answer::Forbidden, "Many players have this name"};
    const std::optional<std::string> record = PercentDecoded(question.body);
    if (!record || !IsShipRecord(*record))
        return {Answer::Malformed, "This is no record"};
    std::optional<Players::Id> player = players.Find(question);
    // A key that isn't the player's is refused before anything is written.
    if (player && !players.IsOwner(*player, question))
        return NotYours;

    database.AllOrNothing([&] {
        if (!player)
            player = players.Claim(question);
        // Written anew from the parsed fields, so the kept text holds just what `IsShipRecord` has
        // looked at; of a field given twice, the last one remains.
        if (player)
            database.Run("REPLACE INTO ships VALUES (?, ?)",
                         {*player, nlohmann::json::parse(*record).dump()});
    });
    return player ? Accepted : TooOften;
}
