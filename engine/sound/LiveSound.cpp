/*
 * Hands samples from a writing thread to reading ones through a short queue, under one mutex. The
 * end of `kept` is at place `written`, which counts all samples that ever came, so readers can
 * each keep a place of their own.
 */
#include "engine/sound/LiveSound.h"

#include <algorithm>

void LiveSound::Write(std::span<const std::int16_t> samples) {
    constexpr std::ptrdiff_t MostKept = Rate / 5;
    const std::lock_guard lock(mutex);
    kept.insert(kept.end(), samples.begin(), samples.end());
    kept.erase(kept.begin(), kept.end() - std::min(std::ssize(kept), MostKept));
    written += std::ssize(samples);
}

std::vector<std::int16_t> LiveSound::ReadFrom(std::int64_t& place) const {
    const std::lock_guard lock(mutex);
    // From place 1000 with 1480 written come the last 480; a reader further behind than `kept`
    // reaches loses the difference.
    const std::int64_t count = std::clamp<std::int64_t>(written - place, 0, std::ssize(kept));
    place = written;
    return {kept.end() - count, kept.end()};
}

std::vector<float> LiveSound::Latest(int count) const {
    std::vector<float> samples(static_cast<std::size_t>(std::max(count, 0)));
    const std::lock_guard lock(mutex);
    const std::ptrdiff_t known = std::min(std::ssize(samples), std::ssize(kept));
    std::transform(kept.end() - known, kept.end(), samples.end() - known,
                   [](std::int16_t sample) { return static_cast<float>(sample) / 32768; });
    return samples;
}
