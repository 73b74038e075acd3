/*
 * Keeps a file open from construction to destruction, remembers its size at opening, and hands out
 * duplicates of its descriptor.
 */
#include "server/web/OpenFile.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <cstring>
#include <stdexcept>

OpenFile::OpenFile(const std::string& path) : descriptor(open(path.c_str(), O_RDONLY | O_CLOEXEC)) {
    struct stat about {};
    if (descriptor < 0 || fstat(descriptor, &about) != 0)
        throw std::runtime_error(path + ": " + std::strerror(errno));
    size = static_cast<std::size_t>(about.st_size);
}

OpenFile::~OpenFile() {
    close(descriptor);
}

int OpenFile::Descriptor() const {
    // The duplicate shares its reading position with the original.
    return fcntl(descriptor, F_DUPFD_CLOEXEC, 0);
}
