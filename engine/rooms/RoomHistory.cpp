#include "engine/rooms/RoomHistory.h"

#include "engine/rooms/Views.h"

namespace {

std::size_t MemoryOf(const RoomHistory::Entry& entry) {
    constexpr std::size_t Bookkeeping = 256;
    return Bookkeeping + entry.call.value_or("").size() + entry.data.value_or("").size();
}

}  // namespace

void RoomHistory::Keep(Entry entry) {
    sizes[entry.player] += MemoryOf(entry);
    placesOf[entry.view].push_back(next);
    entries.emplace(next++, std::move(entry));
}

void RoomHistory::Forget(int view) {
    const auto places = placesOf.find(view);
    if (places == placesOf.end())
        return;
    for (const long place : places->second) {
        const auto entry = entries.find(place);
        sizes[entry->second.player] -= MemoryOf(entry->second);
        entries.erase(entry);
    }
    placesOf.erase(places);
}

void RoomHistory::ForgetScene() {
    std::vector<int> ended;
    for (const auto& [view, places] : placesOf)
        if (!IsInEveryScene(view))
            ended.push_back(view);
    for (const int view : ended)
        Forget(view);
}

std::size_t RoomHistory::SizeOf(int player) const {
    const auto size = sizes.find(player);
    return size == sizes.end() ? 0 : size->second;
}
