#pragma once

#include <string>
#include <vector>

#include "engine/objects/Component.h"

struct LogEntry;

/// Keeps what the game logs while this is enabled, so that a player can send it to the makers. It is written
/// to "data/savelog.txt" when asked for, and when the player turns to something else. What the last run has
/// logged comes first, since that may have ended in a crash.
class LogWriter : public Component {
public:
    static void Describe(ClassOf<LogWriter>& it);

    struct Logs {
        std::string condition;
        std::string stackTrace;
        /// 0 is an error, 2 a warning, 3 all else.
        int type = 3;
        std::string dateTime;

        static void Describe(ClassOf<Logs>& it);
    };
    struct LogInfo {
        std::vector<Logs> logInfoList;

        static void Describe(ClassOf<LogInfo>& it);
    };
    LogInfo logs;
    /// When there are more, the oldest go.
    static constexpr std::size_t MostLogs = 10000;

    void SaveLogs();

private:
    void OnEnabled() override;
    void OnDisabled() override;
    void OnFrame() override;

    void LogCallback(const LogEntry& entry);
    void TakeLastRun();
    void Remember(const Logs& entry);

    bool hadFocus = false;
    bool hasLastRun = false;
    std::size_t remembered = 0;
};
