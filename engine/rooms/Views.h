#pragma once

#include <map>
#include <set>
#include <unordered_map>
#include <vector>

#include "engine/rooms/RoomData.h"

// Every view has an id that all peers know it by. The id says where the view comes from:
//       1 to    99  in every scene alike: calls to these pass while scenes are loaded
//     100 to 32767  objects of scene files, owned by the room until its master gives them away
//   32768 to 65535  objects of scene files that every player may take over
//   from     65536  objects created in the room: its creator's number times 65536, and a count

constexpr bool IsInEveryScene(int view) {
    return view < 100;
}
constexpr bool IsFromScene(int view) {
    return view < 65536;
}
constexpr bool IsFreeInScene(int view) {
    return view >= 32768 && IsFromScene(view);
}
constexpr int FirstViewOf(int player) {
    return player * 65536;
}
constexpr int CreatorOf(int view) {
    return view / 65536;
}
/// More players than this never enter one room: their objects would have no ids.
constexpr int LastPlayer = 32767;

/// Which views exist in a room, whose they are, and who may do what with them. The service and its clients
/// keep the same account, so that nobody asks for what will be refused.
class Views {
public:
    bool Exists(int view) const;
    /// The number of a player, or 0 for the room.
    int OwnerOf(int view) const;
    /// Owns it, or acts for the room as its master.
    bool Controls(int player, int view) const;
    /// Every player may take it over, but only its creator and the master end it.
    bool IsFree(int view) const;
    /// May also give it to somebody else.
    bool MayTake(int player, int view) const;
    bool MayDestroy(int player, int view) const;
    std::vector<int> OwnedBy(int player) const;
    /// Of those that the account has a word about.
    std::size_t Count() const { return owners.size() + destroyed.size(); }

    void Add(const RoomObject& object);
    /// Of a created object all views go.
    void Remove(int view);
    void SetOwner(int view, int owner);
    /// For a new scene.
    void Clear();

    /// The created object that the view belongs to; a null pointer when it comes with the scene.
    const RoomObject* ObjectOf(int view) const;
    /// Views whose owner is not that of their object, or is not the room though they come with the scene.
    std::map<int, int> SeparateOwners() const;
    /// Objects of the scene that were destroyed.
    const std::set<int>& Destroyed() const { return destroyed; }

    /// The player who acts for the room.
    int master = 0;

private:
    /// By their first views.
    std::map<int, RoomObject> objects;
    /// Of all views of created objects, and of those of the scene that were given away.
    std::unordered_map<int, int> owners;
    std::set<int> destroyed;
};
