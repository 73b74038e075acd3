/*
 * Gathers the new files in a draft folder beside the target, then swaps the two by renaming.
 * `Write` and `KeepOthers` fill the draft, and one call of `Finish` puts it in place; after an
 * exchange, a second call would swap the old version back. The destructor removes whatever then
 * bears the draft's name, be it an abandoned draft or the old version. `BringBackOld` repairs what
 * a crash within `FinishInTwoSteps` leaves.
 */
#include "engine/data/PendingFolder.h"

#include <fcntl.h>
#include <unistd.h>

#include <cerrno>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <system_error>
#include <vector>

#include "engine/data/PendingFile.h"

namespace {

// The dot belongs to it, because `BringBackOld` compares it with `extension()`, which includes the
// dot.
constexpr const char* OldEnding = ".replaced";

}  // namespace

PendingFolder::PendingFolder(std::string target)
    : target(std::move(target)), around(std::filesystem::path(this->target).parent_path().string()) {
    // `mkdtemp` replaces the six X in this very string, so `draft` then holds the real name.
    draft = around + "/" + std::string(PendingFile::NameStart) + "XXXXXX";
    if (!mkdtemp(draft.data()))
        throw std::system_error(errno, std::generic_category(), "Cannot write " + this->target);
}

PendingFolder::~PendingFolder() {
    std::error_code ignored;
    std::filesystem::remove_all(draft, ignored);
}

void PendingFolder::Write(std::string_view fileName, std::string_view bytes) {
    // Finishing renames a new file over the name. A file that `KeepOthers` has linked is thus
    // replaced in the draft, and the old version's content stays untouched.
    PendingFile file(draft + "/" + std::string(fileName));
    file.Write(bytes);
    file.Finish();
}

void PendingFolder::KeepOthers() {
    if (!std::filesystem::exists(target))
        return;
    for (const auto& old : std::filesystem::directory_iterator(target)) {
        const std::filesystem::path kept = std::filesystem::path(draft) / old.path().filename();
        // Fresh for each entry, so it stays clear for those passed over, and only a failed link
        // leads to a copy.
        std::error_code cannotLink;
        if (old.is_regular_file() && !std::filesystem::exists(kept))
            std::filesystem::create_hard_link(old, kept, cannotLink);
        if (cannotLink)
            std::filesystem::copy_file(old, kept);
    }
}

// Where the disk can't exchange folders.
int PendingFolder::FinishInTwoSteps() {
    const std::string old = target + OldEnding;
    std::error_code ignored;
    // Remains of an earlier run must go first, as a folder cannot be renamed onto one that has
    // content.
    std::filesystem::remove_all(old, ignored);
    if (std::rename(target.c_str(), old.c_str()) != 0)
        return -1;
    if (std::rename(draft.c_str(), target.c_str()) != 0) {
        // Renaming back may change errno, but `Finish` reports the first failure.
        const int reason = errno;
        std::rename(old.c_str(), target.c_str());
        errno = reason;
        return -1;
    }
    std::filesystem::remove_all(old, ignored);
    return 0;
}

void PendingFolder::BringBackOld(const std::string& around) {
    std::error_code ignored;
    // They are collected first, since changing a folder while iterating over it may skip or repeat
    // entries.
    std::vector<std::filesystem::path> olds;
    for (std::filesystem::directory_iterator entry(around, ignored), end; entry != end;
         entry.increment(ignored))
        if (entry->path().extension() == OldEnding && entry->is_directory(ignored))
            olds.push_back(entry->path());
    for (const std::filesystem::path& old : olds) {
        const std::filesystem::path target = std::filesystem::path(old).replace_extension();
        // For "maps.replaced", an existing "maps" means the new version arrived and the old one is
        // a leftover. Otherwise the old one is the only version and gets its name back.
        if (std::filesystem::exists(target, ignored))
            std::filesystem::remove_all(old, ignored);
        else
            std::filesystem::rename(old, target, ignored);
    }
}

void PendingFolder::Finish() {
    // The old folder goes where the draft was, and then with it.
    int outcome = renameat2(AT_FDCWD, draft.c_str(), AT_FDCWD, target.c_str(), RENAME_EXCHANGE);
    // An exchange needs both folders, so a first version, with no target yet, is simply renamed.
    if (outcome != 0 && errno == ENOENT)
        outcome = std::rename(draft.c_str(), target.c_str());
    else if (outcome != 0 && (errno == EINVAL || errno == ENOSYS))
        outcome = FinishInTwoSteps();
    if (outcome != 0)
        throw std::system_error(errno, std::generic_category(), "Cannot write " + target);

    // The new names are entries of the surrounding folder, which must itself be synced for them to
    // outlast a power cut.
    if (const int place = open(around.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC); place >= 0) {
        fsync(place);
        close(place);
    }
}
