#pragma once

#include <chrono>
#include <thread>
#include <utility>

/// Tells how long each frame takes, and lets none begin too early.
class Pace {
public:
    /// Waits for the next frame, unless something else has done so.
    float Next(bool wait) {
        using Time = std::chrono::steady_clock;
        constexpr std::chrono::microseconds shortest{1'000'000 / 90};
        if (wait)
            std::this_thread::sleep_until(before + shortest);
        const Time::time_point now = Time::now();
        return std::chrono::duration<float>(now - std::exchange(before, now)).count();
    }

private:
    std::chrono::steady_clock::time_point before = std::chrono::steady_clock::now();
};
