#pragma once

#include <cstddef>
#include <string>

/// A file that can be read to its end, even when it is deleted meanwhile.
class OpenFile {
public:
    /// Throws when it can't be opened.
    explicit OpenFile(const std::string& path);
    ~OpenFile();
    OpenFile(const OpenFile&) = delete;

    std::size_t Size() const { return size; }
    /// Another one for the same file, which its taker closes.
    int Descriptor() const;

private:
    int descriptor;
    std::size_t size = 0;
};
