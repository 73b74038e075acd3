#pragma once

#include <atomic>
#include <functional>
#include <initializer_list>
#include <memory>
#include <mutex>
#include <string>
#include <string_view>
#include <thread>
#include <vector>

struct sqlite3;

/// The service's one file. What a call has written outlives a killed process when it returns, and a power cut
/// after `Secure`. Every failure throws.
class Database {
public:
    /// What a statement has found: one value for each column that it names.
    class Row : public std::vector<std::string> {
    public:
        using vector::vector;
        using vector::operator[];
        /// Throws when there is no column of that name.
        const std::string& operator[](std::string_view column) const;

    private:
        friend class Database;
        std::shared_ptr<const std::vector<std::string>> columns;
    };

    /// Creates the file and its folder if they are missing, for this user's eyes only.
    explicit Database(const std::string& file);
    /// There is a file, but no database in it that can be read to its end. That is tried, which takes a
    /// while.
    static bool IsDamaged(const std::string& file);

    /// One statement. It can only be a literal: whatever varies goes into `values`, one for each "?".
    template <std::size_t N>
    std::vector<Row> Run(const char (&statement)[N], std::initializer_list<std::string_view> values = {}) {
        return Execute(statement, values);
    }
    /// All that `work` writes is kept or, when it throws or the process dies, none of it.
    void AllOrNothing(const std::function<void()>& work);

    // Many writers may share one wait for the disk, and readers need none.
    /// Grows with each statement or transaction that has written.
    long Written() const { return written; }
    /// Returns when all that was written until now outlives a power cut. Any thread may call it.
    void Secure();

private:
    std::vector<Row> Execute(const char* text, std::initializer_list<std::string_view> values);
    [[noreturn]] void Fail() const;
    /// Moves what was written from the journal into the file. That takes the disk long, so nobody waits for
    /// it but who writes more than it can move.
    void Settle(const std::stop_token& stop) const;

    std::atomic<long> written = 0, secured = 0;
    std::mutex securing;

    using Connection = std::unique_ptr<sqlite3, int (*)(sqlite3*)>;
    std::string file;
    Connection connection;
    std::jthread settling;
};
