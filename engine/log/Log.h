#pragma once

#include <array>
#include <optional>
#include <string>

#include "engine/objects/Event.h"

enum class LogLevel { Info, Warning, Error };

struct LogEntry {
    LogLevel level;
    std::string text;
};

/// What a running game has to tell its makers. Errors are things that went wrong and should be mended;
/// warnings may be all right; the rest is for whoever follows along.
class Log {
public:
    /// Every entry, as it is written. What listeners write meanwhile is counted and printed, not sent to them.
    Event<const LogEntry&> Written;

    void Write(LogLevel level, const std::string& text);
    int Count(LogLevel level) const { return counts[static_cast<std::size_t>(level)]; }

    /// Entries from this level on also go to the standard error output; with none, nothing does.
    std::optional<LogLevel> printedFrom = LogLevel::Warning;

private:
    std::array<int, 3> counts{};
    bool isSending = false;
};

// To the log of the current game.
void LogInfo(const std::string& text);
void LogWarning(const std::string& text);
void LogError(const std::string& text);
