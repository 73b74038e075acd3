#pragma once

#include <atomic>
#include <string>
#include <string_view>
#include <vector>

/// The folder in which one running game keeps what outlives it: progress, maps, pictures.
/// Names are relative to it, with "/" between folders; one that leads out of it is refused, so a name may
/// come from a server or another player. Every failure throws, naming the file and the reason.
class DataFolder {
public:
    /// Creates the folder if it is missing.
    explicit DataFolder(std::string place);

    bool Exists(std::string_view name) const;
    /// Text or bytes, as they were written.
    std::string Read(std::string_view name) const;
    /// Replaces the file in one step: after a crash or on a full disk the old content is still there.
    /// Missing folders on the way are created.
    void Write(std::string_view name, std::string_view content);
    /// Gives a file a second name, under which its present content stays when `Write` replaces it. What had
    /// that name is gone.
    void Keep(std::string_view name, std::string_view under);
    /// Adds to the end of the file. What was added is there also after a crash of the game; the last of it
    /// may be cut on a full disk.
    void Append(std::string_view name, std::string_view content);

    /// A `Write` or `Keep` has failed in this run: the disk is full, or not to be written.
    bool HasFailed() const { return hasFailed; }

    void CreateFolder(std::string_view name);
    /// The names of the files and folders in a folder, in alphabetical order.
    std::vector<std::string> List(std::string_view folder = "") const;
    /// Deletes a file, or a folder with all that is in it. Nothing happens if there is none.
    void Delete(std::string_view name);

    /// Where the file lies on this device, for what needs a whole path, such as a download.
    std::string PathOf(std::string_view name) const;

private:
    void DeleteLeftovers();

    std::string place;
    /// Some files are written beside the game.
    std::atomic<bool> hasFailed = false;
};
