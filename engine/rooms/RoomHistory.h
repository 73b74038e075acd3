#pragma once

#include <map>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

/// What later joiners of a room have to be told of its objects: how they were created, and the calls that
/// are kept for them, in the order in which they came. All of it ends with its object.
class RoomHistory {
public:
    struct Entry {
        int view = 0;
        /// Who has caused it.
        int player = 0;
        /// The notice of the call; none for a creation.
        std::optional<std::string> call;
        /// What the object was created with.
        std::optional<std::string> data;
    };

    void Keep(Entry entry);
    void Forget(int view);
    /// For a new scene.
    void ForgetScene();

    const std::map<long, Entry>& Entries() const { return entries; }
    /// How much memory a player has filled with what is kept, in bytes.
    std::size_t SizeOf(int player) const;

private:
    std::map<long, Entry> entries;
    std::unordered_map<int, std::vector<long>> placesOf;
    std::unordered_map<int, std::size_t> sizes;
    long next = 0;
};
