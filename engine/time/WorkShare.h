#pragma once

#include <chrono>
#include <ctime>

/// What this thread has worked so far; waiting for others doesn't count.
inline double ThreadSeconds() {
    timespec now;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
    return double(now.tv_sec) + double(now.tv_nsec) / 1e9;
}

/// The part of a frame that long work may take, so that nobody feels it:
///
///     WorkShare share(std::chrono::milliseconds(2));
///     for (const Stone& stone : stones) {
///         Lay(stone);
///         if (share.IsUsed()) {
///             co_await NextFrame();
///             share.Renew();
///         }
///     }
///
/// Only this thread's work counts, so a busy machine doesn't spread it over more frames.
class WorkShare {
public:
    explicit WorkShare(std::chrono::duration<double> length) : length(length.count()) {}

    bool IsUsed() const { return ThreadSeconds() >= start + length; }
    void Renew() { start = ThreadSeconds(); }

private:
    double length;
    double start = ThreadSeconds();
};
