#include "server/web/Database.h"

#include <sqlite3.h>

#include <filesystem>
#include <stdexcept>

Database::Database(const std::string& file) : file(file), connection(nullptr, sqlite3_close) {
    namespace fs = std::filesystem;
    fs::create_directories(fs::absolute(file).parent_path());
    sqlite3* opened = nullptr;
    const int result = sqlite3_open(file.c_str(), &opened);
    connection.reset(opened);
    if (result != SQLITE_OK)
        Fail();
    // Before the journal is made, which takes these over.
    fs::permissions(file, fs::perms::owner_read | fs::perms::owner_write);

    // Somebody may be making a backup.
    sqlite3_busy_timeout(opened, 2000);
    Run("PRAGMA journal_mode = WAL");
    Run("PRAGMA synchronous = FULL");
}

void Database::AllOrNothing(const std::function<void()>& work) {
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

std::vector<Database::Row> Database::Execute(const char* text,
                                             std::initializer_list<std::string_view> values) {
    sqlite3_stmt* statement = nullptr;
    if (sqlite3_prepare_v2(connection.get(), text, -1, &statement, nullptr) != SQLITE_OK)
        Fail();
    const std::unique_ptr<sqlite3_stmt, int (*)(sqlite3_stmt*)> ending(statement, sqlite3_finalize);

    int place = 0;
    for (const std::string_view value : values)
        if (sqlite3_bind_text64(statement, ++place, value.empty() ? "" : value.data(), value.size(),
                                SQLITE_STATIC, SQLITE_UTF8) != SQLITE_OK)
            Fail();

    std::vector<Row> rows;
    for (int result; (result = sqlite3_step(statement)) != SQLITE_DONE;) {
        if (result != SQLITE_ROW)
            Fail();
        Row& row = rows.emplace_back();
        for (int column = 0; column < sqlite3_column_count(statement); ++column) {
            const auto* bytes = reinterpret_cast<const char*>(sqlite3_column_text(statement, column));
            row.emplace_back(bytes ? bytes : "", sqlite3_column_bytes(statement, column));
        }
    }
    return rows;
}

void Database::Fail() const {
    throw std::runtime_error(file + ": " + sqlite3_errmsg(connection.get()));
}
