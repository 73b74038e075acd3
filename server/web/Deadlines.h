#pragma once

#include <chrono>
#include <condition_variable>
#include <map>
#include <mutex>
#include <thread>

/// Cuts connections whose time is up, however busy they pretend to be. It may be called from any thread.
class Deadlines {
public:
    using Seconds = std::chrono::duration<double>;

    /// From now on.
    void Give(int socket, Seconds time);
    void Extend(int socket, Seconds time);
    /// Must come before the socket is closed: its number will be another's.
    void Lift(int socket);

private:
    using Time = std::chrono::time_point<std::chrono::steady_clock, Seconds>;

    void Watch(const std::stop_token& stop);

    std::mutex mutex;
    std::map<int, Time> ends;
    std::jthread watch{[this](std::stop_token stop) { Watch(stop); }};
};
