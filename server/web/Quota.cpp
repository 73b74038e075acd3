/*
 * Keeps one time for each user, which every take pushes further ahead, instead of a count that
 * would need refilling.
 */
#include "server/web/Quota.h"

#include <algorithm>

bool Quota::HasLeft(const std::string& who, double now, int count) const {
    constexpr double Rounding = 1e-3;
    const auto found = wholeAt.find(who);
    return found == wholeAt.end() || found->second + cost * count <= now + period + Rounding;
}

bool Quota::Take(const std::string& who, double now, int count) {
    if (now >= nextSweep) {
        std::erase_if(wholeAt, [now](const auto& entry) { return entry.second <= now; });
        nextSweep = now + Minute;
    }
    if (!HasLeft(who, now, count))
        return false;
    double& whole = wholeAt[who];
    // With 5 an hour a take costs 720 seconds: five at 0 lead to 3600, and the next fits from 720
    // on.
    whole = std::max(whole, now) + cost * count;
    return true;
}
