#pragma once

/// How something heavy turns to where it is wanted: it gathers way, and brakes as evenly until it has come to
/// rest.
struct HeavyTurn {
    /// From rest to its full speed, and back.
    float secondsToStart = 0.15f, secondsToBrake = 0.25f;
    /// A second; by now.
    float pace = 0;

    /// How far it gets in so many seconds with so much left to go, and with this speed at most.
    float Go(float left, float fastest, float seconds);
};
