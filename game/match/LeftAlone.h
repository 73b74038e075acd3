#pragma once

#include <optional>

/// Where players fight each other: a side that has nobody left to fight, since its last rival has gone in the
/// middle of the match, and no bot has taken their place. Who has lost the connection may still come back.
struct LeftAlone {
    int side = 0;
    /// Until it wins.
    float seconds = 0;

    /// None where no rival ever was. Every peer finds the same.
    static std::optional<LeftAlone> Find();
};
