/*
 * Keeps who owns the views of a room, which objects they belong to and which scene views are
 * destroyed, and answers from this who may take or destroy one. A view with no owner noted, or
 * with owner 0, is controlled by the master.
 */
#include "engine/rooms/Views.h"

#include <algorithm>

bool Views::Exists(int view) const {
    return IsFromScene(view) ? view > 0 && !destroyed.contains(view) : owners.contains(view);
}

int Views::OwnerOf(int view) const {
    const auto found = owners.find(view);
    return found == owners.end() ? 0 : found->second;
}

bool Views::Controls(int player, int view) const {
    const int owner = OwnerOf(view);
    return player == (owner == 0 ? master : owner);
}

bool Views::IsFree(int view) const {
    const RoomObject* object = ObjectOf(view);
    return object ? object->isFree : IsFreeInScene(view);
}

bool Views::MayTake(int player, int view) const {
    return IsFree(view) || Controls(player, view);
}

bool Views::MayDestroy(int player, int view) const {
    // Anybody can become the owner of what is free.
    return player == master || player == CreatorOf(view) || (!IsFree(view) && Controls(player, view));
}

std::vector<int> Views::OwnedBy(int player) const {
    std::vector<int> owned;
    for (const auto& [view, owner] : owners)
        if (owner == player)
            owned.push_back(view);
    std::ranges::sort(owned);
    return owned;
}

void Views::Add(const RoomObject& object) {
    objects[object.view] = object;
    for (int i = 0; i < object.views; ++i)
        owners[object.view + i] = object.owner;
}

// A scene view has to be remembered as destroyed, since it exists by default. An object goes with
// all its views, and only when its first view is named.
void Views::Remove(int view) {
    if (IsFromScene(view)) {
        destroyed.insert(view);
        owners.erase(view);
        return;
    }
    const auto object = objects.find(view);
    if (object == objects.end())
        return;
    for (int i = 0; i < object->second.views; ++i)
        owners.erase(view + i);
    objects.erase(object);
}

// Only the first view of an object changes the object's own owner; a change to another view is
// what SeparateOwners then reports.
void Views::SetOwner(int view, int owner) {
    owners[view] = owner;
    if (const auto object = objects.find(view); object != objects.end())
        object->second.owner = owner;
}

void Views::Clear() {
    objects.clear();
    // Emptied in place it would keep its largest size, and every further scene would cost that.
    owners = decltype(owners)();
    destroyed.clear();
}

std::map<int, int> Views::SeparateOwners() const {
    std::map<int, int> separate;
    for (const auto& [view, owner] : owners) {
        const RoomObject* object = ObjectOf(view);
        if (owner != (object ? object->owner : 0))
            separate[view] = owner;
    }
    return separate;
}

// Objects are keyed by their first view: one at 1001 with 3 views is found for 1003, but for 1004
// the range check fails.
const RoomObject* Views::ObjectOf(int view) const {
    const auto next = objects.upper_bound(view);
    if (next == objects.begin())
        return nullptr;
    const RoomObject& object = std::prev(next)->second;
    return view < object.view + object.views ? &object : nullptr;
}
