/*
 * Enter blocks while somebody of the same address is busy; Leave wakes one waiter, or erases the
 * entry when nobody is counted as waiting on it.
 */
#include "server/web/AddressTurns.h"

void AddressTurns::Enter(const std::string& address) {
    std::unique_lock lock(turn);
    Line& line = lines[address];
    ++line.waiting;
    line.next.wait(lock, [&] { return !line.isBusy; });
    --line.waiting;
    line.isBusy = true;
}

void AddressTurns::Leave(const std::string& address) {
    const std::lock_guard lock(turn);
    const auto line = lines.find(address);
    line->second.isBusy = false;
    if (line->second.waiting > 0)
        line->second.next.notify_one();
    else
        lines.erase(line);
}
