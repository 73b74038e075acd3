#pragma once

#include <string>

/// So much of one kind for the player. Pages promise it, `Pay` hands it out, and the end of a match tells of
/// it, so the number stands once:
///
///     text.SetText(planet.Reward().Promise());
///
/// A new kind is a row in `PlayerReward.cpp`, and the text that the row names.
struct PlayerReward {
    /// What services and saved data call it: "Tech" is research points, "Minerals" and "Exp" are what they
    /// say. An "Avatar" comes with its achievement instead.
    std::string type;
    int amount = 0;

    /// What the player has got: nothing where the kind isn't paid.
    PlayerReward Pay() const;

    /// An icon.
    std::string Sign() const;
    /// "+5,000"; empty for what isn't counted.
    std::string Promise() const;
    /// In the player's language: what was gained, and on the next line how much.
    std::string Words() const;

    /// As much as any service can name.
    PlayerReward Tamed() const;
    /// What each win on a planet brings; less if the player has won at least as hard there before.
    static PlayerReward ForWin(const std::string& difficulty, bool wasAsHard);
    /// The bonus for the missions of the galaxy that were won since the last one. Hard ones add to it.
    static PlayerReward ForMissions();
};
