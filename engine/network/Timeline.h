#pragma once

#include <algorithm>
#include <deque>
#include <optional>

#include "engine/network/Playout.h"
#include "engine/network/Streamed.h"

/// The states that have come from an owner, played back evenly however they have arrived.
template <class State>
class Timeline {
public:
    /// Somewhere between two states; at the ends both are the same.
    struct Moment {
        const State& before;
        const State& after;
        float share;
    };

    /// The times are on the shared clock.
    void Add(const State& state, double written, double now) {
        if (!entries.empty() && written <= entries.back().time)
            return;
        // What rests is seldom sent: it has only just begun to move.
        if (isResting)
            entries.back().time = std::max(entries.back().time, written - SecondsBetweenStates);
        isResting = !entries.empty() && entries.back().state == state;
        entries.push_back({written, state});
        if (entries.size() > Longest)
            entries.pop_front();
        playout.NoteArrival(written, now);
    }

    /// What to show in this frame; none before the first state. It never guesses beyond the last.
    std::optional<Moment> Advance(double now) {
        if (entries.empty())
            return {};
        const double shown = playout.Advance(now);
        while (entries.size() > 1 && entries[1].time <= shown)
            entries.pop_front();
        const Entry& before = entries.front();
        if (entries.size() == 1 || shown <= before.time)
            return Moment{before.state, before.state, 0};
        const Entry& after = entries[1];
        return Moment{before.state, after.state,
                      static_cast<float>((shown - before.time) / (after.time - before.time))};
    }

    bool IsEmpty() const { return entries.empty(); }
    void Clear() { *this = {}; }

private:
    static constexpr std::size_t Longest = 32;

    struct Entry {
        double time;
        State state;
    };

    std::deque<Entry> entries;
    bool isResting = false;
    Playout playout;
};
