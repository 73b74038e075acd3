#include "engine/data/PendingFile.h"

#include <fcntl.h>
#include <unistd.h>

#include <cerrno>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <system_error>

PendingFile::PendingFile(std::string target) : target(std::move(target)) {
    folder = std::filesystem::path(this->target).parent_path().string();
    if (folder.empty())
        folder = ".";
    draft = folder + "/" + std::string(NameStart) + "XXXXXX";
    file = mkostemp(draft.data(), O_CLOEXEC);
    if (file < 0)
        Fail();
}

PendingFile::~PendingFile() {
    close(file);
    if (!draft.empty())
        unlink(draft.c_str());
}

void PendingFile::Write(std::string_view bytes) {
    while (!bytes.empty()) {
        const ssize_t written = write(file, bytes.data(), bytes.size());
        if (written < 0 && errno != EINTR)
            Fail();
        if (written > 0)
            bytes.remove_prefix(static_cast<std::size_t>(written));
    }
}

void PendingFile::Finish() {
    // The content must be on the disk before the name points to it: a power cut may come between the two.
    if (fsync(file) != 0 || std::rename(draft.c_str(), target.c_str()) != 0)
        Fail();
    draft.clear();

    const int place = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    // Some network disks cannot do this for folders and answer EINVAL; there is nothing better to do there.
    const bool isSafe = place >= 0 && (fsync(place) == 0 || errno == EINVAL);
    const int reason = errno;
    if (place >= 0)
        close(place);
    errno = reason;
    if (!isSafe)
        Fail();
}

void PendingFile::Fail() const {
    throw std::system_error(errno, std::generic_category(), "Cannot write " + target);
}
