#pragma once

#include <map>
#include <optional>
#include <set>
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
        /// What the room holds for that object elsewhere, in bytes.
        std::size_t objectSize = 0;
        /// Unless this is empty, it takes the place of the view's earlier entry with the same.
        std::string topic;
    };

    void Keep(Entry entry);
    void Forget(int view);
    /// For a new scene.
    void ForgetScene();
    /// Forgets the calls of a player, and tells the views of the objects that it has created.
    std::vector<int> ForgetCallsOf(int player);

    const std::map<long, Entry>& Entries() const { return entries; }
    /// How much memory each player has filled with what is kept, in bytes; none is there with 0.
    const std::map<int, std::size_t>& Sizes() const { return sizes; }
    std::size_t SizeOf(int player) const;
    std::size_t Size() const { return total; }

private:
    void Erase(long place);

    std::map<long, Entry> entries;
    std::unordered_map<int, std::set<long>> placesOf;
    std::map<std::pair<int, std::string>, long> placeOfTopic;
    std::map<int, std::size_t> sizes;
    std::size_t total = 0;
    long next = 0;
};
