#pragma once

#include <string>
#include <string_view>

/// The next version of a file, written beside it and put in its place in one step by `Finish`. Until then,
/// and after a crash or on a full disk, the old version stays whole. Given up before, it leaves nothing.
/// Every failure throws, naming the file and the reason.
class PendingFile {
public:
    /// The folder must exist; the file need not.
    explicit PendingFile(std::string target);
    ~PendingFile();
    PendingFile(const PendingFile&) = delete;
    PendingFile& operator=(const PendingFile&) = delete;

    void Write(std::string_view bytes);
    void Finish();

    /// How the names of unfinished files begin; a killed game leaves them behind.
    static constexpr std::string_view NameStart = ".unfinished-";

private:
    [[noreturn]] void Fail() const;

    std::string target;
    std::string folder;
    std::string draft;
    int file = -1;
};
