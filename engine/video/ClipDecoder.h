#pragma once

#include <condition_variable>
#include <deque>
#include <mutex>
#include <optional>
#include <string>
#include <thread>

#include "engine/data/Image.h"

/// Decodes a clip on a thread of its own, a few pictures ahead of who takes them.
class ClipDecoder {
public:
    ClipDecoder(std::string path, bool loops);

    /// The newest picture that is due so many seconds after the start, and was not taken yet.
    std::optional<Image> Take(double seconds);
    /// When the next one is due; none while it is still being decoded.
    std::optional<double> NextTime() const;
    /// All were taken, or it has failed.
    bool IsOver() const;
    /// Why it can't be played; empty while it can.
    std::string Failure() const;

private:
    struct Frame {
        double time;
        Image image;
    };

    void Run(const std::stop_token& stop, const std::string& path, bool loops);
    /// Once through the file.
    void Decode(const std::stop_token& stop, const std::string& path, double& time);

    mutable std::mutex mutex;
    std::condition_variable_any taken;
    std::deque<Frame> frames;
    std::string failure;
    bool hasEnded = false;
    /// The last, so that it ends first.
    std::jthread thread;
};
