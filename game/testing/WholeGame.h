#pragma once

#include "engine/testing/TestGame.h"
#include "game/Classes.h"

/// The game as players have it, with all its classes and content, and a fresh data folder.
class WholeGame : public TestGame {
public:
    WholeGame() : TestGame(AllClasses(), CONTENT_FOLDER) {}
};
