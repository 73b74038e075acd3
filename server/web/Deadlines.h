#pragma once

#include <chrono>
#include <condition_variable>
#include <map>
#include <mutex>
#include <thread>

/// Cuts connections whose time is up, however busy they pretend to be, and the slowest when there are too
/// many. It may be called from any thread.
class Deadlines {
public:
    using Seconds = std::chrono::duration<double>;

    /// From now on, for whatever comes next; while it rests, nothing has begun yet.
    void Give(int socket, Seconds time, bool isAtRest = false);
    /// For work that was done, but never to more than `most` from now: nobody can save up.
    void Extend(int socket, Seconds time, Seconds most);
    /// Must come before the socket is closed: its number will be another's.
    void Lift(int socket);
    /// The one that has rested for longest or, where all work, has worked for longest.
    void CutSlowest();

private:
    using Clock = std::chrono::steady_clock;
    using Time = std::chrono::time_point<Clock, Seconds>;
    struct Line {
        Time since, end;
        bool isAtRest;
    };

    void Watch(const std::stop_token& stop);

    std::mutex mutex;
    std::map<int, Line> lines;
    std::jthread watch{[this](std::stop_token stop) { Watch(stop); }};
};
