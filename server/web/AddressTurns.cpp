#include "server/web/AddressTurns.h"

void AddressTurns::Lock::lock() {
    {
        std::unique_lock turn(all.turn);
        Line& line = all.lines[address];
        ++line.waiting;
        line.next.wait(turn, [&] { return !line.isBusy; });
        --line.waiting;
        line.isBusy = true;
    }
    mutex.lock();
}

void AddressTurns::Lock::unlock() {
    mutex.unlock();
    const std::lock_guard turn(all.turn);
    const auto line = all.lines.find(address);
    line->second.isBusy = false;
    if (line->second.waiting > 0)
        line->second.next.notify_one();
    else
        all.lines.erase(line);
}
