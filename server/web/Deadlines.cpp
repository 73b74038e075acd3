/*
 * Keeps an end time for each socket, and a thread looks four times a second for those that are
 * over. Cutting only shuts a connection down; closing it is left to others, and the shared mutex
 * keeps Lift from coming between finding a socket and shutting it down.
 */
#include "server/web/Deadlines.h"

#include <sys/socket.h>

#include <algorithm>
#include <utility>

void Deadlines::Give(int socket, Seconds time, bool isAtRest) {
    const std::lock_guard lock(mutex);
    const Time now = Clock::now();
    lines[socket] = {now, now + time, isAtRest};
}

void Deadlines::Extend(int socket, Seconds time, Seconds most) {
    const std::lock_guard lock(mutex);
    // With 3 s left, 5 s more and at most 6 s, the result is 6 s. A socket without a line stays
    // without one.
    if (const auto line = lines.find(socket); line != lines.end())
        line->second.end = std::min<Time>(line->second.end + time, Clock::now() + most);
}

void Deadlines::Lift(int socket) {
    const std::lock_guard lock(mutex);
    lines.erase(socket);
}

void Deadlines::CutSlowest() {
    const std::lock_guard lock(mutex);
    // Who has just come is about to ask.
    const Time lately = Clock::now() - std::chrono::seconds(1);
    // False sorts before true, so those that have rested for over a second come first, and within
    // each group the oldest.
    const auto worth = [lately](const auto& line) {
        return std::pair(!line.second.isAtRest || line.second.since > lately, line.second.since);
    };
    const auto slowest = std::ranges::min_element(lines, {}, worth);
    if (slowest == lines.end())
        return;
    shutdown(slowest->first, SHUT_RDWR);
    lines.erase(slowest);
}

void Deadlines::Watch(const std::stop_token& stop) {
    std::condition_variable_any pause;
    for (std::unique_lock lock(mutex); !stop.stop_requested();) {
        for (const auto& [socket, line] : lines)
            if (line.end < Clock::now())
                shutdown(socket, SHUT_RDWR);
        pause.wait_for(lock, stop, std::chrono::milliseconds(250), [] { return false; });
    }
}
