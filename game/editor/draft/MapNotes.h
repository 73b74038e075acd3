#pragma once

#include <optional>
#include <string>

/// What this player's game remembers of single maps, a text for each:
///
///     constexpr MapNotes oldPhotos{"MapsWithOldPhotos"};
///     oldPhotos.Write(uid, "12");
struct MapNotes {
    /// Under which they are saved.
    const char* key;

    /// In place of the last one for that map.
    void Write(const std::string& uid, const std::string& note) const;
    std::optional<std::string> Read(const std::string& uid) const;
};
