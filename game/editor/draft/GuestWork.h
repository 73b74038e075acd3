#pragma once

#include <deque>
#include <functional>
#include <map>

#include "engine/rooms/Allowance.h"

/// What guests of the editor ask of its master. Each of them gets a share of the master's time: what they ask
/// for beyond it waits for its turn, and what is more than hands can do is dropped.
class GuestWork {
public:
    /// Now or soon, after all that this guest has asked for before.
    /// False when it is dropped.
    bool Take(int player, std::function<void()> work);
    /// Work that is being done now goes on elsewhere, for so many seconds. They count, too.
    void Charge(double seconds) { elsewhere += seconds; }
    /// Of one who has left, nothing is done any more.
    void Forget(int player) { guests.erase(player); }
    /// To be called each frame.
    void Step();

private:
    struct Guest {
        Allowance seconds;
        std::deque<std::function<void()>> waiting;
    };

    void GoOnWith(Guest& guest);

    std::map<int, Guest> guests;
    double elsewhere = 0;
};
