#pragma once

#include <string>

/// How a versus match stands, as this player sees it, in the points that decide it. Where everybody is on
/// their own, the rivals' is that of the best of them.
struct SideScores {
    double own = 0, rivals = 0;

    static SideScores Now();
    /// "1,250", or "44%" of a gate where these decide.
    static std::string Text(double points);
};
