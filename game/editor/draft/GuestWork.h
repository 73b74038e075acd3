#pragma once

#include <cstddef>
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
    /// Work that is being done now tells all players so many bytes. The room service drops a master who sends
    /// too much, whoever has asked for it.
    void ChargeBytes(std::size_t bytes) { told += bytes; }
    /// Counts an answer that costs more than its question. False when this guest has had too many for now.
    bool MayAnswer(int player);
    /// Of one who has left, nothing is done any more.
    void Forget(int player) { guests.erase(player); }
    /// To be called each frame.
    void Step();

private:
    struct Guest {
        Allowance seconds, bytes, answers;
        std::deque<std::function<void()>> waiting;
    };

    Guest& Known(int player);
    void GoOnWith(Guest& guest);

    std::map<int, Guest> guests;
    double elsewhere = 0;
    std::size_t told = 0;
};
