#pragma once

#include <string>

/// Where this player's choices and progress are kept. It is the program's alone for as long as this lives.
class PlayerFolder {
public:
    /// Throws when another running game has it, or it can't be written.
    PlayerFolder();
    ~PlayerFolder();
    PlayerFolder(const PlayerFolder&) = delete;

    const std::string& Path() const { return path; }

private:
    std::string path;
    int lock = -1;
};
