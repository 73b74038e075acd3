/*
 * Stores entries under ever-growing places in an ordered map, so that going through it gives them
 * as they came. The indexes by view and topic and the sums per player must change with it; Keep
 * and Erase do that, and the other methods go through them.
 */
#include "engine/rooms/RoomHistory.h"

#include "engine/rooms/Views.h"

namespace {

std::size_t MemoryOf(const RoomHistory::Entry& entry) {
    constexpr std::size_t Bookkeeping = 256;
    // A topic counts twice, being part of a key in `placeOfTopic` too: a call of 100 bytes with a
    // topic of 10 makes 256 + 100 + 20 = 376.
    return Bookkeeping + (entry.call ? entry.call->size() : 0) + (entry.data ? entry.data->size() : 0) +
           entry.objectSize + 2 * entry.topic.size();
}

}  // namespace

void RoomHistory::Keep(Entry entry) {
    if (!entry.topic.empty()) {
        // The earlier one must go before the new place is noted, as Erase removes the topic's key
        // too.
        if (const auto earlier = placeOfTopic.find({entry.view, entry.topic}); earlier != placeOfTopic.end())
            Erase(earlier->second);
        placeOfTopic[{entry.view, entry.topic}] = next;
    }
    sizes[entry.player] += MemoryOf(entry);
    total += MemoryOf(entry);
    placesOf[entry.view].insert(next);
    entries.emplace(next++, std::move(entry));
}

void RoomHistory::Forget(int view) {
    // Goes through a copy, since Erase takes places out of the set and finally removes the set
    // itself.
    if (const auto places = placesOf.find(view); places != placesOf.end())
        for (const long place : std::set(places->second))
            Erase(place);
}

void RoomHistory::ForgetScene() {
    std::vector<int> ended;
    for (const auto& [view, places] : placesOf)
        if (!IsInEveryScene(view))
            ended.push_back(view);
    for (const int view : ended)
        Forget(view);
}

std::vector<int> RoomHistory::ForgetCallsOf(int player) {
    std::vector<int> created;
    for (auto at = entries.begin(); at != entries.end();) {
        // Moves on before Erase can remove the entry under it.
        const auto& [place, entry] = *at++;
        if (entry.player != player)
            continue;
        if (entry.call)
            Erase(place);
        else
            created.push_back(entry.view);
    }
    return created;
}

std::size_t RoomHistory::SizeOf(int player) const {
    const auto size = sizes.find(player);
    return size == sizes.end() ? 0 : size->second;
}

void RoomHistory::Erase(long place) {
    const Entry entry = std::move(entries.extract(place).mapped());
    total -= MemoryOf(entry);
    if ((sizes[entry.player] -= MemoryOf(entry)) == 0)
        sizes.erase(entry.player);
    placeOfTopic.erase({entry.view, entry.topic});
    std::set<long>& places = placesOf[entry.view];
    places.erase(place);
    if (places.empty())
        placesOf.erase(entry.view);
}
