#pragma once

#include <cstdint>
#include <deque>
#include <mutex>
#include <span>
#include <vector>

/// A sound in one channel that is written while it plays. It keeps its last fifth of a second, and may be
/// read from any thread.
class LiveSound {
public:
    /// Samples in a second.
    static constexpr int Rate = 48000;

    void Write(std::span<const std::int16_t> samples);

    /// What is kept of all that came from `place` on, which is moved to the end.
    std::vector<std::int16_t> ReadFrom(std::int64_t& place) const;
    /// The last so many samples, from -1 to 1; silent where there are none.
    std::vector<float> Latest(int count) const;

private:
    mutable std::mutex mutex;
    std::deque<std::int16_t> kept;
    std::int64_t written = 0;
};
