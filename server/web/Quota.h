#pragma once

#include <string>
#include <unordered_map>

/// Lets everybody do something only so often: a number of times at once, and again as they grow back.
class Quota {
public:
    static constexpr double Minute = 60, Hour = 60 * Minute, Day = 24 * Hour;

    /// All `times` have grown back after `seconds`.
    Quota(int times, double seconds) : period(seconds), cost(seconds / times) {}

    bool HasLeft(const std::string& who, double now, int count = 1) const;
    /// False, and nothing is taken, when there are not so many left.
    bool Take(const std::string& who, double now, int count = 1);

private:
    double period, cost;
    /// When each has all its times again.
    std::unordered_map<std::string, double> wholeAt;
    double nextSweep = 0;
};
