#pragma once

#include <optional>
#include <string>

#include "engine/PerGame.h"
#include "game/foundation/settings/MatchSettings.h"

/// The level and rules of the last match that this player has begun under "Custom game" or in a lobby. Until
/// the game is closed, the page begins with them.
struct LastGame {
    std::string level;
    GameType mode = GameType::Defense;
    float minutes = 5;
    /// None for the player's usual one.
    std::optional<MatchSettings::Difficulty> difficulty;

    /// What settings and menu say now. Players' maps are chosen on a page of their own, and change nothing.
    static void Keep();
    /// Puts its rules into the settings.
    static void ChooseAgain();
};

inline PerGame<LastGame> lastGame;
