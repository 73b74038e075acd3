/*
 * Keeps one SQLite file with a write-ahead journal, and separates writing from surviving a power
 * cut. Statements and transactions commit into the journal without waiting for the disk, and a
 * hook counts these commits in `written`. Secure then syncs the journal once for all that were
 * counted so far. A thread with a connection of its own moves the journal into the file, so that
 * writers needn't.
 */
#include "server/web/Database.h"

#include <fcntl.h>
#include <sqlite3.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <chrono>
#include <condition_variable>
#include <cstdint>
#include <filesystem>
#include <mutex>
#include <stdexcept>
#include <string_view>
#include <system_error>
#include <utility>

namespace {

constexpr int MillisecondsOfPatience = 10'000;
/// Nobody can write while the journal waits for readers to be done with it.
constexpr int MillisecondsToSettle = 200;
constexpr std::uintmax_t LongestJournal = 32 << 20;

}  // namespace

Database::Database(const std::string& file) : file(file), connection(nullptr, sqlite3_close) {
    namespace fs = std::filesystem;
    fs::create_directories(fs::absolute(file).parent_path());
    sqlite3* opened = nullptr;
    const int result = sqlite3_open(file.c_str(), &opened);
    // SQLite usually gives a handle even when opening fails; it must be closed all the same, and
    // Fail reads its message from it.
    connection.reset(opened);
    if (result != SQLITE_OK)
        Fail();
    // Before the journal is made, which takes these over.
    fs::permissions(file, fs::perms::owner_read | fs::perms::owner_write);

    // Somebody may be making a backup, or the journal has become too long.
    sqlite3_busy_timeout(opened, MillisecondsOfPatience);
    Run("PRAGMA journal_mode = WAL");
    Run("PRAGMA synchronous = NORMAL");
    // Settle does this work instead. SQLite has one place for both its automatic checkpoint and
    // the hook below, so setting this after the hook would remove the counter.
    Run("PRAGMA wal_autocheckpoint = 0");
    // Temporary tables are never secured.
    const auto count = [](void* self, sqlite3*, const char*, int) {
        ++static_cast<Database*>(self)->written;
        return SQLITE_OK;
    };
    sqlite3_wal_hook(opened, count, this);
    // Started last, when the file and its journal mode are there. The thread is also the last
    // member, so it is stopped and joined before anything it uses is destroyed.
    settling = std::jthread([this](const std::stop_token& stop) { Settle(stop); });
}

bool Database::IsDamaged(const std::string& file) {
    sqlite3* opened = nullptr;
    // Without the flag to create it, a missing file fails here and counts as not damaged.
    const bool isThere = sqlite3_open_v2(file.c_str(), &opened, SQLITE_OPEN_READWRITE, nullptr) == SQLITE_OK;
    const Connection own(opened, sqlite3_close);
    if (!isThere)
        return false;
    sqlite3_stmt* check = nullptr;
    int result = sqlite3_prepare_v2(opened, "PRAGMA quick_check(1)", -1, &check, nullptr);
    const std::unique_ptr<sqlite3_stmt, int (*)(sqlite3_stmt*)> ending(check, sqlite3_finalize);
    if (result == SQLITE_OK)
        result = sqlite3_step(check);
    if (result == SQLITE_ROW)
        return std::string_view(reinterpret_cast<const char*>(sqlite3_column_text(check, 0))) != "ok";
    // A file that is no database gives an error in place of a row. Other errors, such as a lock
    // held by somebody else, say nothing about damage.
    return result == SQLITE_CORRUPT || result == SQLITE_NOTADB;
}

void Database::Settle(const std::stop_token& stop) const {
    sqlite3* opened = nullptr;
    sqlite3_open(file.c_str(), &opened);
    const Connection own(opened, sqlite3_close);
    sqlite3_busy_timeout(opened, MillisecondsToSettle);
    std::mutex mutex;
    std::condition_variable_any pause;
    for (std::unique_lock lock(mutex); !stop.stop_requested();) {
        // The condition is never true, so this ends after two seconds or as soon as a stop is
        // requested.
        pause.wait_for(lock, stop, std::chrono::seconds(2), [] { return false; });
        // Where it fails, the next time may do.
        sqlite3_wal_checkpoint_v2(opened, nullptr, SQLITE_CHECKPOINT_PASSIVE, nullptr, nullptr);
        // It begins anew only when all in it was moved, for which there may never be a pause.
        std::error_code missing;
        if (const auto size = std::filesystem::file_size(file + "-wal", missing);
            !missing && size > LongestJournal)
            sqlite3_wal_checkpoint_v2(opened, nullptr, SQLITE_CHECKPOINT_TRUNCATE, nullptr, nullptr);
    }
}

const std::string& Database::Row::operator[](std::string_view column) const {
    // The names are in the order of the values, so a place among them is the index into the row.
    // Of two equal names, the first is found.
    const auto found = std::ranges::find(*columns, column);
    if (found == columns->end())
        throw std::out_of_range("The statement has no column \"" + std::string(column) + "\"");
    return at(static_cast<std::size_t>(found - columns->begin()));
}

void Database::AllOrNothing(const std::function<void()>& work) {
    // Takes the right to write at once, so that `work` can't read first and then be refused at its
    // first write. SQLite allows no transaction within another, so calls must not be nested.
    Run("BEGIN IMMEDIATE");
    try {
        work();
        Run("COMMIT");
    } catch (...) {
        // A full disk has ended it already.
        if (!sqlite3_get_autocommit(connection.get()))
            Run("ROLLBACK");
        throw;
    }
}

void Database::Secure() {
    // Noted before waiting for the lock, as whoever holds it may do the work for this caller too.
    // If two threads come with 7 written, the first syncs and sets `secured` to 7, and the second
    // returns at once.
    const long wanted = written;
    const std::lock_guard lock(securing);
    if (secured >= wanted)
        return;
    // Read again to include what came while waiting, but before the sync, so that nothing written
    // during it is taken for secured.
    const long now = written;
    // SQLite itself would do so within each transaction, while all others wait.
    const int journal = open((file + "-wal").c_str(), O_RDONLY | O_CLOEXEC);
    const bool isSafe = journal >= 0 && fdatasync(journal) == 0;
    // Kept before close, which may change it.
    const int reason = errno;
    close(journal);
    if (!isSafe)
        throw std::system_error(reason, std::generic_category(), file);
    secured = now;
}

std::vector<Database::Row> Database::Execute(const char* text,
                                             std::initializer_list<std::string_view> values) {
    sqlite3_stmt* statement = nullptr;
    if (sqlite3_prepare_v2(connection.get(), text, -1, &statement, nullptr) != SQLITE_OK)
        Fail();
    const std::unique_ptr<sqlite3_stmt, int (*)(sqlite3_stmt*)> ending(statement, sqlite3_finalize);

    int place = 0;
    // SQLITE_STATIC makes no copy; the values last until the statement is finalized. An empty view
    // may hold a null pointer, which would be bound as NULL and not as empty text.
    for (const std::string_view value : values)
        if (sqlite3_bind_text64(statement, ++place, value.empty() ? "" : value.data(), value.size(),
                                SQLITE_STATIC, SQLITE_UTF8) != SQLITE_OK)
            Fail();

    std::vector<std::string> names;
    for (int column = 0; column < sqlite3_column_count(statement); ++column)
        names.emplace_back(sqlite3_column_name(statement, column));
    const auto columns = std::make_shared<const std::vector<std::string>>(std::move(names));
    std::vector<Row> rows;
    for (int result; (result = sqlite3_step(statement)) != SQLITE_DONE;) {
        if (result != SQLITE_ROW)
            Fail();
        Row& row = rows.emplace_back();
        row.columns = columns;
        for (int column = 0; column < sqlite3_column_count(statement); ++column) {
            // NULL becomes empty text. The text is asked for before its length, since turning a
            // number into text determines that length.
            const auto* bytes = reinterpret_cast<const char*>(sqlite3_column_text(statement, column));
            row.emplace_back(bytes ? bytes : "", sqlite3_column_bytes(statement, column));
        }
    }
    return rows;
}

void Database::Fail() const {
    throw std::runtime_error(file + ": " + sqlite3_errmsg(connection.get()));
}
