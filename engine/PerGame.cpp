/*
 * Keeps one game's PerGame values in a list by number, and beside it the order in which they were
 * made.
 */
#include "engine/PerGame.h"

#include <atomic>

Slots::~Slots() {
    for (; !order.empty(); order.pop_back())
        values[static_cast<std::size_t>(order.back())].reset();
}

int Slots::TakeNumber() {
    static std::atomic<int> count = 0;
    return count++;
}

void* Slots::Get(int number) const {
    const auto place = static_cast<std::size_t>(number);
    return place < values.size() ? values[place].get() : nullptr;
}

void Slots::Set(int number, std::shared_ptr<void> value) {
    const auto place = static_cast<std::size_t>(number);
    // Numbers count through the whole process, so a game's list may have gaps, which stay null.
    if (place >= values.size())
        values.resize(place + 1);
    values[place] = std::move(value);
    order.push_back(number);
}
