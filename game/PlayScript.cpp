/*
 * Reads a script file, has a seated ScriptedPlayer perform it in the game, and makes an exit code
 * of its outcome and the errors that the game has logged.
 */
#include "game/PlayScript.h"

#include <cstdio>
#include <fstream>
#include <stdexcept>

#include "game/Options.h"
#include "game/scripted/Script.h"

PlayScript::PlayScript(Game& game, const Options& options) : game(game) {
    std::ifstream file(options.script);
    if (!file)
        throw std::runtime_error("The script " + options.script + " can't be read.");
    const Script script({std::istreambuf_iterator<char>(file), {}}, options.script);
    game.Do([&] {
        player = ScriptedPlayer::Seat(
            options.withHeadset ? ScriptedPlayer::Gear::Headset : ScriptedPlayer::Gear::Mouse,
            options.controllers);
        player->print = [](const std::string& line) {
            std::puts(line.c_str());
            // Into a pipe or a file, stdout would otherwise hold lines back until its buffer is
            // full.
            std::fflush(stdout);
        };
        player->Perform(script.PlayedBy(*player));
    });
}

bool PlayScript::IsOver() const {
    return !player->IsBusy();
}

int PlayScript::ExitCode() const {
    // The player is still busy when the frames stop early, as when the window is closed.
    const std::string failure = IsOver() ? player->Failure() : "The game has ended before its script.";
    if (!failure.empty())
        std::fprintf(stderr, "%s\n", failure.c_str());
    const int errors = game.log.Count(LogLevel::Error);
    std::printf("The script ran for %.1f game seconds, %d errors\n", game.clock.RealNow(), errors);
    // Becomes 1 or 0, not a count: two errors without a failed step give 1.
    return !failure.empty() || errors > 0;
}
