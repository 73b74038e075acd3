/*
 * Counts each entry, prints it from a chosen level on and sends it to listeners. The free
 * functions write to the current game's log, or straight to the standard error output when there
 * is no game.
 */
#include "engine/log/Log.h"

#include <cstdio>

#include "engine/Game.h"

namespace {

void Print(LogLevel level, const std::string& text) {
    std::fprintf(stderr, "%s: %s\n", std::string(NameOf(level)).c_str(), text.c_str());
}

void WriteToCurrent(LogLevel level, const std::string& text) {
    if (Game* game = Game::Current())
        game->log.Write(level, text);
    else
        Print(level, text);
}

}  // namespace

void Log::Write(LogLevel level, const std::string& text) {
    ++counts[static_cast<std::size_t>(level)];
    if (printedFrom && level >= *printedFrom)
        Print(level, text);
    // A listener that writes to the log would otherwise call itself without end.
    if (isSending)
        return;
    isSending = true;
    Written.Raise({level, text});
    isSending = false;
}

void LogInfo(const std::string& text) { WriteToCurrent(LogLevel::Info, text); }
void LogWarning(const std::string& text) { WriteToCurrent(LogLevel::Warning, text); }
void LogError(const std::string& text) { WriteToCurrent(LogLevel::Error, text); }
