#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

/// Runs frames, and tells which were too long and what this thread did in them. Only its own work counts,
/// never what it waited for, so that a busy machine changes little. A program has one at a time.
///
///     LongFrames frames;
///     frames.Run([&] { game.Step(FrameTime); });
///     std::puts(frames.Told().c_str());
class LongFrames {
public:
    /// Those above are remembered, in milliseconds.
    explicit LongFrames(double remembered = 8);
    ~LongFrames();
    LongFrames(const LongFrames&) = delete;

    /// Milliseconds of work. `part` says in the report what was done then.
    double Run(const std::function<void()>& frame, const std::string& part = "");

    /// From now on it doesn't count what functions of that folder have taken, with all that they have called.
    /// Of a library, it is the name of a function; with a caller, only what that one has called itself.
    void LeaveOut(const std::string& place, const std::string& caller = "");

    double Longest() const;
    /// Of the frames of that part, or of all.
    double Median(const std::string& part = "") const;
    /// How many took longer than that, which is at least what is remembered.
    int Over(double milliseconds) const;
    /// The longest frames and their causes, and then each cause with the number of its frames. A cause is the
    /// way down the calls on which most of the time went.
    std::string Told(std::size_t most = 12);

private:
    /// Some of its work, and the calls that led there, the innermost first.
    struct Moment {
        double milliseconds;
        std::vector<void*> calls;
    };
    struct Frame {
        double milliseconds;
        int number;
        std::string part;
        std::vector<Moment> moments;
    };
    /// The functions at an address: several, if the compiler has joined them.
    struct Called {
        std::vector<std::string> names, places;
    };

    void FindNames();
    std::string CauseOf(const Frame& frame, std::string& deepest) const;

    const double remembered;
    /// Of those that aren't remembered.
    double longest = 0;
    int count = 0;
    std::map<std::string, std::vector<float>> byPart;
    std::vector<Frame> frames;
    std::map<void*, Called> calls;
};
