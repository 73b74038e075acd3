/*
 * Keeps the maps as rows in SQLite, and their records and pictures as files named after their
 * content. `Prepare` writes a file before a row names it; `Put` or `AddWaiting` then gives it a
 * place. When such a row is deleted, a trigger notes its file in `unused_files`. `Tidy` lets noted
 * files rest for an hour and deletes those that no row names by then. So maps can share files, and
 * whoever removes a row needn't ask who else uses its file.
 */
#include "server/web/maps/MapStore.h"

#include <algorithm>
#include <tuple>

// Also brings older databases up to date, so the lasting statements must bear being run again at
// each start. The temporary tables are made without IF NOT EXISTS, which allows one `MapStore` for
// a connection. The files are swept last, when all tables that name them exist.
MapStore::MapStore(Database& database, const std::string& folder) : files(folder), database(database) {
    // `place` scatters the maps, so that each day can begin its list at another one.
    database.Run(
        "CREATE TABLE IF NOT EXISTS maps (id TEXT PRIMARY KEY, player INTEGER NOT NULL, author TEXT NOT "
        "NULL, title TEXT NOT NULL, description TEXT NOT NULL, mode TEXT NOT NULL, difficulty TEXT NOT "
        "NULL, modifiers TEXT NOT NULL, editor TEXT NOT NULL, biome TEXT NOT NULL COLLATE NOCASE, status "
        "INTEGER NOT NULL, version INTEGER NOT NULL, several INTEGER NOT NULL, saved TEXT NOT NULL, "
        "published TEXT, place INTEGER NOT NULL DEFAULT (abs(random()) % 1000000), ratings INTEGER NOT "
        "NULL DEFAULT 0, stars INTEGER NOT NULL DEFAULT 0, weight REAL GENERATED ALWAYS AS ((stars + 15.0) "
        "/ (ratings + 5)) VIRTUAL)");
    // Older databases lack it, and don't know it of their maps.
    if (database.Run("SELECT 1 FROM pragma_table_info('maps') WHERE name = 'address'").empty())
        database.Run("ALTER TABLE maps ADD COLUMN address TEXT");
    database.Run("CREATE INDEX IF NOT EXISTS maps_of_player ON maps (player)");
    database.Run(
        "CREATE TABLE IF NOT EXISTS map_owners (player INTEGER NOT NULL, map TEXT NOT NULL, PRIMARY KEY "
        "(player, map)) WITHOUT ROWID");
    database.Run("CREATE INDEX IF NOT EXISTS owners_of_map ON map_owners (map)");
    // Older databases know only the last one.
    database.Run("INSERT OR IGNORE INTO map_owners SELECT player, id FROM maps WHERE player <> 0");
    // For the lists. Those that a list leaves out are passed over without a look at the maps themselves.
    database.Run("DROP INDEX IF EXISTS maps_by_title");
    // IF NOT EXISTS leaves an index of the same name as it is. So another definition needs another
    // name, and the old one a DROP.
    database.Run("DROP INDEX IF EXISTS maps_by_place");
    database.Run("DROP INDEX IF EXISTS maps_by_weight");
    database.Run("DROP INDEX IF EXISTS maps_by_biome");
    database.Run("DROP INDEX IF EXISTS maps_by_age");
    // SQLite uses such a partial index just for queries whose conditions imply `status > 0`, which
    // is why `IsTitleTaken` says so.
    database.Run("CREATE INDEX IF NOT EXISTS listed_by_title ON maps (title) WHERE status > 0");
    database.Run("CREATE INDEX IF NOT EXISTS listed_by_place ON maps (place, mode) WHERE status > 0");
    // One rating of 5 stars weighs (5 + 15) / (1 + 5) = 3.33; ten with 45 stars in all weigh 60 /
    // 15 = 4.
    database.Run(
        "CREATE INDEX IF NOT EXISTS listed_by_weight ON maps (weight, published, mode, status) WHERE status "
        "> 0");
    database.Run(
        "CREATE INDEX IF NOT EXISTS listed_by_biome ON maps (biome, weight, published, mode) WHERE status > "
        "0");
    database.Run("CREATE INDEX IF NOT EXISTS listed_by_age ON maps (published, mode) WHERE status > 0");
    database.Run(
        "CREATE TABLE IF NOT EXISTS map_files (map TEXT NOT NULL, part TEXT NOT NULL, file TEXT NOT NULL, "
        "PRIMARY KEY (map, part))");
    database.Run("CREATE INDEX IF NOT EXISTS maps_of_file ON map_files (file)");
    database.Run(
        "CREATE TABLE IF NOT EXISTS waiting_pictures (sender TEXT NOT NULL, map TEXT NOT NULL, part TEXT "
        "NOT NULL, file TEXT NOT NULL, size INTEGER NOT NULL, address TEXT NOT NULL, sent INTEGER NOT "
        "NULL, PRIMARY KEY (sender, map, part))");
    database.Run("CREATE INDEX IF NOT EXISTS waiting_by_time ON waiting_pictures (sent)");
    database.Run("CREATE INDEX IF NOT EXISTS waiting_of_address ON waiting_pictures (address)");
    // Deleting the parts sets off `forget_part` in turn, so their files are noted too. SQLite
    // looks for the tables in a trigger when it is needed: `ratings` may be made later than this,
    // but before a map is deleted.
    database.Run(
        "CREATE TRIGGER IF NOT EXISTS parts_of_removed AFTER DELETE ON maps BEGIN DELETE FROM map_files "
        "WHERE map = old.id; DELETE FROM ratings WHERE map = old.id; DELETE FROM map_owners WHERE map = "
        "old.id; END");
    // `players` must exist by now, or SQLite refuses the trigger. Maps whose `player` is the
    // removed one go with it; of others it loses just its share.
    database.Run(
        "CREATE TRIGGER IF NOT EXISTS maps_of_removed AFTER DELETE ON players BEGIN DELETE FROM maps WHERE "
        "player = old.id; DELETE FROM map_owners WHERE player = old.id; END");
    // What has lost an owner, perhaps the last one.
    database.Run("CREATE TEMP TABLE unused_files (file TEXT PRIMARY KEY)");
    // They stay for an hour: a backup of the database that was made before needs them.
    database.Run("CREATE TEMP TABLE resting_files (file TEXT PRIMARY KEY, since INTEGER NOT NULL)");
    database.Run("CREATE INDEX temp.resting_by_time ON resting_files (since)");
    database.Run(
        "CREATE TEMP TRIGGER forget_part AFTER DELETE ON map_files BEGIN INSERT OR IGNORE INTO "
        "unused_files VALUES (old.file); END");
    database.Run(
        "CREATE TEMP TRIGGER forget_waiting AFTER DELETE ON waiting_pictures BEGIN INSERT OR IGNORE INTO "
        "unused_files VALUES (old.file); END");

    // The temporary tables are empty after a start, so earlier notes are gone. Instead, whatever
    // no row names is deleted here.
    std::unordered_set<FilesByHash::Name> wanted;
    for (const Database::Row& row :
         database.Run("SELECT file FROM map_files UNION SELECT file FROM waiting_pictures"))
        wanted.insert(row[0]);
    files.DeleteAllBut(wanted);
}

bool MapStore::IsPicture(const std::string& part) {
    return std::ranges::find(Pictures, part) != Pictures.end();
}

// Allows 1 to 64 ASCII letters, digits and hyphens, such as a GUID of 36 signs.
bool MapStore::IsId(const std::string& text) {
    return !text.empty() && text.size() <= 64 && std::ranges::all_of(text, [](char sign) {
        return (sign >= 'a' && sign <= 'z') || (sign >= 'A' && sign <= 'Z') || (sign >= '0' && sign <= '9') ||
               sign == '-';
    });
}

// Leaves `address` empty, as it is not selected. Who gives the entry to `Put` again must set it,
// or the column becomes NULL.
std::optional<MapEntry> MapStore::Find(const std::string& id) {
    const auto rows = database.Run(
        "SELECT player, author, title, description, mode, difficulty, modifiers, editor, biome, status, "
        "version, several, published IS NOT NULL AS was_published FROM maps WHERE id = ?",
        {id});
    if (rows.empty())
        return std::nullopt;
    const Database::Row& row = rows[0];
    return MapEntry{.id = id,
                    .player = row["player"],
                    .author = row["author"],
                    .title = row["title"],
                    .description = row["description"],
                    .mode = row["mode"],
                    .difficulty = row["difficulty"],
                    .modifiers = row["modifiers"],
                    .editorVersion = row["editor"],
                    .biome = row["biome"],
                    .status = std::stoi(row["status"]),
                    .version = std::stoi(row["version"]),
                    .wasPublished = row["was_published"] == "1",
                    .hasSeveralDifficulties = row["several"] == "1"};
}

// Empty for an unknown map. As files are named after their content, the endpoint compares two
// results to see whether a map has changed.
MapStore::Parts MapStore::PartsOf(const std::string& id) {
    Parts parts;
    for (const Database::Row& row : database.Run("SELECT part, file FROM map_files WHERE map = ?", {id}))
        parts[row[0]] = row[1];
    return parts;
}

// Takes several statements, so callers wrap it in `AllOrNothing`. The status is given as text, and
// SQLite ranks text above numbers: without the CAST, '0' > 0 would be true, and a private map
// would get a time of publication. On a conflict, columns that are not named, such as `place`,
// `ratings` and `stars`, keep their values.
void MapStore::Put(const MapEntry& entry, const Parts& parts) {
    // A map is as old as its first publication, so that nobody stays at the front by saving it again.
    database.Run(
        "INSERT INTO maps (id, player, author, title, description, mode, difficulty, modifiers, editor, "
        "biome, status, version, several, address, saved, published) VALUES (?1, ?2, ?3, ?4, ?5, ?6, ?7, ?8, "
        "?9, ?10, ?11, ?12, ?13, nullif(?14, ''), datetime('now'), CASE WHEN CAST(?11 AS INTEGER) > 0 THEN "
        "strftime('%Y-%m-%d %H:%M:%f', 'now') END) ON CONFLICT DO "
        "UPDATE SET player = ?2, author = ?3, title = ?4, description = ?5, mode = ?6, difficulty = ?7, "
        "modifiers = ?8, editor = ?9, biome = ?10, status = ?11, version = ?12, several = ?13, address = "
        "excluded.address, saved = excluded.saved, published = ifnull(published, excluded.published)",
        {entry.id, entry.player, entry.author, entry.title, entry.description, entry.mode, entry.difficulty,
         entry.modifiers, entry.editorVersion, entry.biome, std::to_string(entry.status),
         std::to_string(entry.version), entry.hasSeveralDifficulties ? "1" : "0", entry.address});
    // Without owners, no player passes for the owner of a map of the makers, not even one who had
    // it before.
    if (entry.player == Makers)
        database.Run("DELETE FROM map_owners WHERE map = ?", {entry.id});
    else
        database.Run("INSERT OR IGNORE INTO map_owners VALUES (?, ?)", {entry.player, entry.id});
    for (const auto& [part, file] : parts) {
        // Not REPLACE: unless recursive triggers are switched on, SQLite then removes the old row
        // without firing `forget_part`, and the old file would stay unnoticed until the next
        // start.
        database.Run("DELETE FROM map_files WHERE map = ? AND part = ?", {entry.id, part});
        database.Run("INSERT INTO map_files VALUES (?, ?, ?)", {entry.id, part, file});
    }
}

// Changes each map that shares the file. Where another part or a waiting picture has it too, it
// stays there, and `Tidy` finds it in use.
void MapStore::PutSmaller(const FilesByHash::Name& picture, const FilesByHash::Name& smaller) {
    database.AllOrNothing([&] {
        database.Run("UPDATE map_files SET file = ? WHERE file = ? AND part IN ('minimap', 'thumbnail')",
                     {smaller, picture});
        // An UPDATE fires no trigger for deletions, so the large file is noted by hand.
        database.Run("INSERT OR IGNORE INTO unused_files VALUES (?)", {picture});
    });
}

void MapStore::DropParts(const std::string& id) {
    database.Run("DELETE FROM map_files WHERE map = ?", {id});
}

void MapStore::Delete(const std::string& id) {
    database.Run("DELETE FROM maps WHERE id = ?", {id});
}

// Compares exactly, so `Canyon` and `canyon` are two titles. Titles of private maps don't count.
bool MapStore::IsTitleTaken(const std::string& title, const std::string& byOtherThan) {
    return !database
                .Run("SELECT 1 FROM maps WHERE title = ? AND status > 0 AND id <> ?", {title, byOtherThan})
                .empty();
}

std::vector<std::string> MapStore::OwnersOf(const std::string& id) {
    std::vector<std::string> owners;
    for (const Database::Row& row : database.Run("SELECT player FROM map_owners WHERE map = ?", {id}))
        owners.push_back(row[0]);
    return owners;
}

void MapStore::ShareOwners(const std::string& id, const std::string& with) {
    database.Run("INSERT OR IGNORE INTO map_owners SELECT player, ? FROM map_owners WHERE map = ?",
                 {with, id});
}

// An installation can have several names, and a map several of them as owners, hence DISTINCT: if
// A owns X, and B owns X and Y, the count is 2. Without GROUP BY there is one row even for an
// unknown key, so `rows[0]` exists.
int MapStore::CountOf(const std::string& installation) {
    const auto rows = database.Run(
        "SELECT count(DISTINCT map) FROM keys JOIN map_owners USING (player) WHERE hash = ?", {installation});
    return std::stoi(rows[0][0]);
}

void MapStore::AddWaiting(const Waiting& picture) {
    database.AllOrNothing([&] {
        // Old ones of all senders go when a picture comes. Until then they linger, so the queries
        // below test the time themselves.
        database.Run("DELETE FROM waiting_pictures WHERE sent < unixepoch() - 3600");
        database.Run("DELETE FROM waiting_pictures WHERE sender = ? AND map = ? AND part = ?",
                     {picture.sender, picture.map, picture.part});
        database.Run("INSERT INTO waiting_pictures VALUES (?, ?, ?, ?, ?, ?, unixepoch())",
                     {picture.sender, picture.map, picture.part, picture.file, std::to_string(picture.size),
                      picture.address});
    });
}

// Pictures of 1,000 and 50,000 bytes count as 16,384 + 50,000 = 66,384. The sum of no rows is
// NULL, which `ifnull` turns into 0.
std::size_t MapStore::BytesWaitingOf(const std::string& address) {
    const auto rows = database.Run(
        "SELECT ifnull(sum(max(size, 16384)), 0) FROM waiting_pictures WHERE address = ? AND sent >= "
        "unixepoch() - 3600",
        {address});
    return std::stoul(rows[0][0]);
}

MapStore::Parts MapStore::FindWaiting(const std::string& sender, const std::string& map) {
    Parts parts;
    for (const Database::Row& row :
         database.Run("SELECT part, file FROM waiting_pictures WHERE sender = ? AND map = ? AND sent >= "
                      "unixepoch() - 3600",
                      {sender, map}))
        parts[row[0]] = row[1];
    return parts;
}

void MapStore::DropWaiting(const std::string& sender, const std::string& map) {
    database.Run("DELETE FROM waiting_pictures WHERE sender = ? AND map = ?", {sender, map});
}

// Other questions may be answered during the writing, so callers must check again what they have
// read before.
FilesByHash::Name MapStore::Prepare(const Question& question, std::string_view bytes) {
    FilesByHash::Name file;
    question.aside(SlowWork::File, bytes.size(), [&] {
        // Asked here, where few write at a time: many may have been sent at once.
        if (!files.IsDiskFull())
            file = files.Keep(bytes);
    });
    if (file.empty())
        return "";
    // Nothing names the file yet. Thanks to this note it goes away by itself if the caller refuses
    // after all.
    database.Run("INSERT OR IGNORE INTO unused_files VALUES (?)", {file});
    // An equal one may have been deleted just now.
    if (!files.Has(file))
        files.Keep(bytes);
    return file;
}

std::shared_ptr<const OpenFile> MapStore::Tidy() {
    if (!database.Run("SELECT 1 FROM unused_files LIMIT 1").empty()) {
        // REPLACE starts the hour anew for a file that rests already. This comes before the
        // search, so that an old entry doesn't delete a file that was just prepared again.
        database.Run("REPLACE INTO resting_files SELECT file, unixepoch() FROM unused_files");
        database.Run("DELETE FROM unused_files");
    }
    const auto unused = database.Run(
        "SELECT file, EXISTS (SELECT 1 FROM map_files WHERE map_files.file = resting_files.file) OR EXISTS "
        "(SELECT 1 FROM waiting_pictures WHERE waiting_pictures.file = resting_files.file) FROM "
        "resting_files WHERE since <= unixepoch() - 3600 LIMIT 1");
    if (unused.empty())
        return nullptr;
    const auto& [file, isUsed] = std::tie(unused[0][0], unused[0][1]);
    // Also when the file is in use: once a row of it is deleted, a trigger notes it again.
    database.Run("DELETE FROM resting_files WHERE file = ?", {file});
    if (isUsed == "1" || !files.Has(file))
        return nullptr;
    const std::shared_ptr<const OpenFile> last = files.Open(file);
    files.Delete(file);
    return last;
}
