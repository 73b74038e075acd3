#pragma once

#include <string>

#include "engine/classes/ClassOf.h"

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

/// How menus present a mode.
struct GameTypeDefinition {
    GameType gameType{};
    // Keys of texts.
    std::string name, description;
    bool isPVP = false;

    static void Describe(ClassOf<GameTypeDefinition>& it) {
        it.Field("gameType", &GameTypeDefinition::gameType);
        it.Field("name", &GameTypeDefinition::name);
        it.Field("description", &GameTypeDefinition::description);
        it.Field("isPVP", &GameTypeDefinition::isPVP);
    }
};
