/*
 * Hands a held place straight to a chosen waiter without raising `free`, so no newcomer can slip
 * in between. Whoever finds no free place queues an entry from its own stack and sleeps until Give
 * marks it.
 */
#include "server/web/RareFirst.h"

#include <algorithm>

void RareFirst::Take(const std::string& address) {
    std::unique_lock lock(mutex);
    if (free > 0) {
        --free;
        return;
    }
    Waiting self{address};
    waiting.push_back(&self);
    self.turn.wait(lock, [&] { return self.isNext; });
}

void RareFirst::Give(const std::string& address) {
    const std::lock_guard lock(mutex);
    const Clock::time_point now = Clock::now();
    std::erase_if(lastTurns, [now](const auto& turn) { return turn.second < now - std::chrono::minutes(5); });
    lastTurns[address] = now;
    if (waiting.empty()) {
        ++free;
        return;
    }
    // It starts as true, so the first turn handed over goes to the rarest.
    isForLongest = !isForLongest;
    // Of several newcomers, the one that has waited for longest.
    const auto next =
        isForLongest ? waiting.begin() : std::ranges::min_element(waiting, {}, [this](const Waiting* other) {
            return LastTurnOf(other->address);
        });
    (*next)->isNext = true;
    (*next)->turn.notify_one();
    // The lock is still held, so the woken thread cannot yet leave Take and destroy its entry.
    waiting.erase(next);
}

RareFirst::Clock::time_point RareFirst::LastTurnOf(const std::string& address) const {
    const auto found = lastTurns.find(address);
    return found == lastTurns.end() ? Clock::time_point::min() : found->second;
}
