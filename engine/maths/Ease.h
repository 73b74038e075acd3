#pragma once

/// How a movement spreads over its time.
enum class Ease {
    /// Starts slowly, by the cube of the time.
    In,
    /// Ends slowly.
    Out,
    /// Starts and ends slowly.
    InOut,
    /// As InOut, but gentler.
    Smooth,
    /// As Smooth, and also without a jolt at both ends.
    Smoother
};

/// How much of the way is done after a share of the time; both go from 0 to 1.
float Eased(Ease ease, float progress);
