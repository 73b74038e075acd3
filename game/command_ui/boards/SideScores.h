#pragma once

#include <vector>

struct PlayerRowData;

/// How a versus match stands, as this player sees it: in kills, points or held gates, whichever decides it.
/// Where everybody is on their own, the rivals' is that of the best of them.
struct SideScores {
    double own = 0, rivals = 0;

    static SideScores Of(const std::vector<PlayerRowData>& rows);
};
