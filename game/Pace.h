#pragma once

#include <chrono>
#include <thread>
#include <utility>

/// Lets frames begin as evenly as the screen shows them, and tells how long each takes.
class Pace {
public:
    /// Waits for the next picture of a screen that shows so many a second; 0 is unknown. Not to be called
    /// when something else waits for it.
    void Await(float refreshRate) {
        constexpr float Usual = 90;
        const std::chrono::duration<double> length(1 / (refreshRate > 0 ? refreshRate : Usual));
        due = before + std::chrono::duration_cast<Clock::duration>(length);
        std::this_thread::sleep_until(due);
        // To be woken a little late changes nothing on the screen, so it must not change how far things move.
        constexpr double Little = 0.25;
        isEven = Clock::now() - due < length * Little;
    }

    /// Seconds since the frame before.
    float Begin() {
        const Clock::time_point now = std::exchange(isEven, false) ? due : Clock::now();
        return std::chrono::duration<float>(now - std::exchange(before, now)).count();
    }

private:
    using Clock = std::chrono::steady_clock;

    Clock::time_point before = Clock::now();
    Clock::time_point due = before;
    bool isEven = false;
};
