#include "server/web/Deadlines.h"

#include <sys/socket.h>

void Deadlines::Give(int socket, Seconds time) {
    const std::lock_guard lock(mutex);
    ends[socket] = std::chrono::steady_clock::now() + time;
}

void Deadlines::Extend(int socket, Seconds time) {
    const std::lock_guard lock(mutex);
    if (const auto end = ends.find(socket); end != ends.end())
        end->second += time;
}

void Deadlines::Lift(int socket) {
    const std::lock_guard lock(mutex);
    ends.erase(socket);
}

void Deadlines::Watch(const std::stop_token& stop) {
    std::condition_variable_any pause;
    for (std::unique_lock lock(mutex); !stop.stop_requested();) {
        for (const auto& [socket, end] : ends)
            if (end < std::chrono::steady_clock::now())
                shutdown(socket, SHUT_RDWR);
        pause.wait_for(lock, stop, std::chrono::milliseconds(250), [] { return false; });
    }
}
