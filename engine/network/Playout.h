#pragma once

#include <optional>

/// The moment of an owner's life that is shown here: so far in the past that the state after it has nearly
/// always arrived, even when one is lost. It follows the line's delay by running a little faster or slower.
class Playout {
public:
    /// Both on the shared clock.
    void NoteArrival(double written, double now);
    /// To be called in every frame, once a state has arrived.
    double Advance(double now);

private:
    /// How long the slowest of the recent states took.
    std::optional<double> lag;
    double delay = 0;
    double last = 0;
};
