#pragma once

#include <functional>
#include <initializer_list>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

struct sqlite3;

/// The service's one file. What a call has written is on the disk when it returns. Every failure throws.
class Database {
public:
    using Row = std::vector<std::string>;

    /// Creates the file and its folder if they are missing, for this user's eyes only.
    explicit Database(const std::string& file);

    /// One statement. It can only be a literal: whatever varies goes into `values`, one for each "?".
    template <std::size_t N>
    std::vector<Row> Run(const char (&statement)[N], std::initializer_list<std::string_view> values = {}) {
        return Execute(statement, values);
    }
    /// All that `work` writes is kept or, when it throws or the process dies, none of it.
    void AllOrNothing(const std::function<void()>& work);

private:
    std::vector<Row> Execute(const char* text, std::initializer_list<std::string_view> values);
    [[noreturn]] void Fail() const;

    std::string file;
    std::unique_ptr<sqlite3, int (*)(sqlite3*)> connection;
};
