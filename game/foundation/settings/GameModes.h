#pragma once

// Rooms, maps and preferences know all of these by name.

/// What a match is about.
enum class GameType {
    Defense,
    Protect,
    Domination,
    CaptureTheFlag,
    DeathMatch,
    TeamDeathMatch,
    Conquer,
    Supremacy,
    Roguelite,
    Survival
};

enum class GameState { WaitingToStart, GameInProgress, GameEnded };

/// What ends a match.
enum class DurationType { FixedTime, FixedWaves, Endless };

/// What starts the next wave of enemies.
enum class WaveTrigger { OnClear, FixedInterval, External };
