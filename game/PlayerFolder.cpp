/*
 * Finds and makes the folder for the player's data, and holds a lock on a file in it from
 * constructor to destructor to keep a second game out.
 */
#include "game/PlayerFolder.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <cerrno>
#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <stdexcept>

namespace {

std::filesystem::path Find() {
    // A variable that is set but empty counts as unset.
    if (const char* data = std::getenv("XDG_DATA_HOME"); data && *data)
        return std::filesystem::path(data) / "keltars";
    if (const char* home = std::getenv("HOME"); home && *home)
        return std::filesystem::path(home) / ".local/share/keltars";
    throw std::runtime_error("Your data has no place. Set HOME to your own folder.");
}

}  // namespace

PlayerFolder::PlayerFolder() : path(Find()) {
    // Kept, not thrown: if opening the lock fails too, this is the earlier reason and goes into
    // the message.
    std::error_code problem;
    std::filesystem::create_directories(path, problem);
    // Without O_CLOEXEC, a program started from here could inherit the lock and hold it after the
    // game has ended.
    lock = open((path + "/.lock").c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0600);
    if (lock < 0)
        throw std::runtime_error("Your data can't be written to " + path + ": " +
                                 (problem ? problem.message() : std::strerror(errno)) +
                                 ". Mend that, or set XDG_DATA_HOME to another folder.");
    // Where the disk knows no locks, two games at once are the lesser evil.
    if (flock(lock, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK)
        return;
    // No destructor runs after a constructor has thrown.
    close(lock);
    throw std::runtime_error("The game is running already, with the data in " + path +
                             ". For a second player set XDG_DATA_HOME to another folder.");
}

PlayerFolder::~PlayerFolder() {
    // This drops the lock. The file stays, but its presence alone stops nobody.
    close(lock);
}
