/*
 * Stores files below one folder, where each name passes through PathOf before the disk is touched.
 * Write goes through a PendingFile, and Delete renames a folder to the same kind of name before
 * emptying it. List hides names that start that way, and the constructor clears out old ones that
 * a killed game has left. A failed Write or Keep is also remembered in `hasFailed`.
 */
#include "engine/data/DataFolder.h"

#include <algorithm>
#include <array>
#include <cerrno>
#include <chrono>
#include <filesystem>
#include <fstream>
#include <stdexcept>
#include <system_error>
#include <utility>

#include "engine/data/PendingFile.h"
#include "engine/data/PendingFolder.h"

namespace files = std::filesystem;

DataFolder::DataFolder(std::string place) : place(std::move(place)) {
    // The parameter hides the member of the same name and has been moved from, hence `this->`.
    files::create_directories(this->place);
    DeleteLeftovers();
    PendingFolder::BringBackOld(this->place);
}

bool DataFolder::Exists(std::string_view name) const {
    return files::exists(PathOf(name));
}

std::string DataFolder::Read(std::string_view name) const {
    const std::string path = PathOf(name);
    std::ifstream file(path, std::ios::binary);
    std::string content;
    std::array<char, 65536> part;
    // The last part is usually short: read() then fails, but gcount() still tells how much came.
    // 100,000 bytes arrive as 65,536 and 34,464.
    while (file.read(part.data(), part.size()) || file.gcount() > 0)
        content.append(part.data(), static_cast<std::size_t>(file.gcount()));
    // Reaching the end does not set bad(). A folder can open like a file and fail only when it is
    // read, so both are checked.
    if (!file.is_open() || file.bad())
        throw std::system_error(errno, std::generic_category(), "Cannot read " + path);
    return content;
}

// The try spans the whole body, so the failure is noted whichever step throws, and the caller
// still gets the exception.
void DataFolder::Write(std::string_view name, std::string_view content) try {
    const std::string path = PathOf(name);
    files::create_directories(files::path(path).parent_path());
    PendingFile file(path);
    file.Write(content);
    file.Finish();
} catch (...) {
    hasFailed = true;
    throw;
}

void DataFolder::Keep(std::string_view name, std::string_view under) try {
    // A link cannot be created over an existing file.
    files::remove(PathOf(under));
    std::error_code problem;
    // Both names share one content until Write puts a new file in place of one of them. Append
    // changes the shared content, so it would show under both.
    files::create_hard_link(PathOf(name), PathOf(under), problem);
    // Memory cards and some network disks know no such links.
    if (problem)
        Write(under, Read(name));
} catch (...) {
    hasFailed = true;
    throw;
}

void DataFolder::Append(std::string_view name, std::string_view content) {
    const std::string path = PathOf(name);
    files::create_directories(files::path(path).parent_path());
    std::ofstream file(path, std::ios::binary | std::ios::app);
    // Without the flush, a full disk could go unnoticed until the destructor, which reports
    // nothing, and a crash could lose what is still in the buffer.
    if (!file.write(content.data(), static_cast<std::streamsize>(content.size())).flush())
        throw std::system_error(errno, std::generic_category(), "Cannot write " + path);
}

void DataFolder::CreateFolder(std::string_view name) {
    files::create_directories(PathOf(name));
}

std::vector<std::string> DataFolder::List(std::string_view folder) const {
    std::vector<std::string> names;
    for (const auto& entry : files::directory_iterator(PathOf(folder))) {
        std::string name = entry.path().filename().string();
        if (!name.starts_with(PendingFile::NameStart))
            names.push_back(std::move(name));
    }
    // The file system lists entries in no particular order.
    std::ranges::sort(names);
    return names;
}

void DataFolder::Delete(std::string_view name) {
    const std::string path = PathOf(name);
    // An id that came out empty must not cost the player everything.
    if (std::ranges::all_of(files::path(name),
                            [](const files::path& part) { return part.empty() || part == "."; }))
        throw std::invalid_argument("Refused to delete the whole data folder " + place);
    if (!files::is_directory(path))
        return void(files::remove(path));
    // A game that is killed meanwhile must not leave half of it. What it leaves is deleted at a later start.
    const files::path whole = (files::path(path).lexically_normal() / "").parent_path();
    const files::path rest =
        whole.parent_path() / (std::string(PendingFile::NameStart) + whole.filename().string());
    // What an earlier deletion left under this name would make the rename fail.
    files::remove_all(rest);
    files::rename(whole, rest);
    files::remove_all(rest);
}

std::string DataFolder::PathOf(std::string_view name) const {
    const files::path relative(name);
    // Part by part, so "a..b" is a fine name, while "x/.." is refused although it stays inside. A
    // name with a root would replace `place` when joined to it, and the system would end the path
    // at a zero byte.
    if (relative.has_root_path() || std::ranges::find(relative, "..") != relative.end() ||
        name.find('\0') != std::string_view::npos)
        throw std::invalid_argument("The name \"" + std::string(name) + "\" leads out of the data folder");
    return (place / relative).string();
}

void DataFolder::DeleteLeftovers() {
    // Younger ones may belong to a second copy of the game that is writing them right now.
    const auto yesterday = files::file_time_type::clock::now() - std::chrono::hours(24);
    // This only tidies up: what cannot be looked at or deleted may stay, and must not keep the game from
    // starting.
    std::error_code ignored;
    // Collected first and deleted afterwards, so that the iterator does not walk through folders
    // that are vanishing.
    std::vector<files::path> leftovers;
    files::recursive_directory_iterator entry(place, files::directory_options::skip_permission_denied,
                                              ignored);
    for (; entry != files::recursive_directory_iterator(); entry.increment(ignored)) {
        const bool isUnfinished = entry->path().filename().string().starts_with(PendingFile::NameStart);
        // If the time cannot be read, the call returns the earliest time there is, which would
        // pass as old; `!ignored` keeps such an entry.
        if (isUnfinished && entry->last_write_time(ignored) < yesterday && !ignored)
            leftovers.push_back(entry->path());
    }
    for (const files::path& leftover : leftovers)
        files::remove_all(leftover, ignored);
}
