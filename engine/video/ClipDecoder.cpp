/*
 * Fills a short queue of timed pictures on the decoder's own thread, from which Take serves the
 * caller. The mutex guards the queue, the failure and the end.
 */
#include "engine/video/ClipDecoder.h"

#include "engine/video/TheoraFile.h"

ClipDecoder::ClipDecoder(std::string path, bool loops)
    : thread([this, path = std::move(path), loops](const std::stop_token& stop) { Run(stop, path, loops); }) {
}

std::optional<Image> ClipDecoder::Take(double seconds) {
    const std::scoped_lock lock(mutex);
    std::optional<Image> newest;
    // Late pictures are dropped: with 0.1, 0.2 and 0.3 waiting, Take(0.25) returns the second and
    // leaves the third.
    for (; !frames.empty() && frames.front().time <= seconds; frames.pop_front())
        newest = std::move(frames.front().image);
    if (newest)
        taken.notify_one();
    return newest;
}

std::optional<double> ClipDecoder::NextTime() const {
    const std::scoped_lock lock(mutex);
    return frames.empty() ? std::optional<double>() : frames.front().time;
}

bool ClipDecoder::IsOver() const {
    const std::scoped_lock lock(mutex);
    return hasEnded && frames.empty();
}

std::string ClipDecoder::Failure() const {
    const std::scoped_lock lock(mutex);
    return failure;
}

void ClipDecoder::Run(const std::stop_token& stop, const std::string& path, bool loops) {
    std::string why;
    try {
        double time = 0;
        do
            Decode(stop, path, time);
        while (loops && !stop.stop_requested());
    } catch (const std::exception& error) {
        why = error.what();
    }
    // Both are set under one lock, so whoever sees the end also sees its reason.
    const std::scoped_lock lock(mutex);
    failure = why;
    hasEnded = true;
}

void ClipDecoder::Decode(const std::stop_token& stop, const std::string& path, double& time) {
    constexpr std::size_t Ahead = 4;
    const double start = time;
    TheoraFile file(path);
    while (std::optional<Image> image = file.Next()) {
        std::unique_lock lock(mutex);
        // Destroying the thread member requests a stop, which wakes this wait even when the queue
        // stays full.
        taken.wait(lock, stop, [&] { return frames.size() < Ahead; });
        if (stop.stop_requested())
            return;
        frames.push_back({time, std::move(*image)});
        time += file.FrameSeconds();
    }
    // Without this, a looping clip that has no pictures would be opened again and again without
    // end.
    if (time == start)
        throw std::runtime_error("it holds no picture");
}
