#include "server/web/AddressTurns.h"

AddressTurns::Turn::Turn(AddressTurns& all, const std::string& address) : all(all), address(address) {
    constexpr int Most = 2;
    std::unique_lock lock(all.mutex);
    Line& line = all.lines[address];
    ++line.waiting;
    line.next.wait(lock, [&] { return line.answered < Most; });
    --line.waiting;
    ++line.answered;
}

AddressTurns::Turn::~Turn() {
    const std::lock_guard lock(all.mutex);
    const auto line = all.lines.find(address);
    --line->second.answered;
    if (line->second.waiting > 0)
        line->second.next.notify_one();
    else if (line->second.answered == 0)
        all.lines.erase(line);
}
