#pragma once

#include <array>
#include <string>
#include <vector>

/// What is known of the player's headset, and what the game wants of it.
struct Headset {
    /// The player sees the game in it.
    bool isShowing = false;
    /// The player's hands are for the game; otherwise a menu of the headset is in front of it.
    bool hasFocus = false;
    /// For one frame: the player has just told the headset that they look ahead. Head and hands may be
    /// elsewhere in the room from now on.
    bool wasRecentred = false;
    /// The software behind it, and its make. Empty without one.
    std::string runtime, model;
    /// What the hands hold, left and right, such as "valve/index_controller".
    std::array<std::string, 2> controllers;
    /// In pictures a second; 0 is unknown.
    float refreshRate = 0;
    std::vector<float> possibleRefreshRates;

    // The game's wishes, which may change at any time.
    /// One of the possible rates; 0 leaves it to the headset.
    float wantedRefreshRate = 0;
    /// How wide and high the pictures are beside what the headset recommends.
    float resolutionScale = 1;
};
