#pragma once

#include "engine/Game.h"
#include "engine/data/TemporaryFolder.h"

/// An empty game, with its folders.
struct EmptyGame {
    TemporaryFolder folder;
    Game game{GameSettings{.contentFolder = folder.Path(), .dataFolder = folder.Path()}};
};
