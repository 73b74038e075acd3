#pragma once

#include "engine/Game.h"
#include "game/scripted/ScriptedPlayer.h"

struct Options;

/// The script of the command line, played in one game.
class PlayScript {
public:
    /// To be made before the first scene is loaded. Throws when the file can't be read, or is no script.
    PlayScript(Game& game, const Options& options);

    bool IsOver() const;
    /// Tells how it has ended. Not 0 when a step has failed, or the game has logged an error.
    int ExitCode() const;

private:
    Game& game;
    Ref<ScriptedPlayer> player;
};
