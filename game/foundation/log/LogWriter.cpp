#include "game/foundation/log/LogWriter.h"

#include "engine/Game.h"
#include "engine/input/GameWindow.h"
#include "engine/input/Input.h"
#include "engine/text/Date.h"
#include "game/foundation/log/WithoutSecrets.h"
#include "game/foundation/saving/DataSaver.h"

namespace {

/// Whoever reads the file knows the levels by these numbers; 1 and 4 are kinds of errors that this game logs
/// as 0.
int TypeOfLevel(LogLevel level) {
    return level == LogLevel::Error ? 0 : level == LogLevel::Warning ? 2 : 3;
}

bool HasFocus() {
    const Headset& headset = input->headset;
    return headset.isShowing ? headset.hasFocus : *gameWindow && (*gameWindow)->HasFocus();
}

}  // namespace

void LogWriter::Describe(ClassOf<LogWriter>& it) {
    it.Method("SaveLogs", &LogWriter::SaveLogs);
}

void LogWriter::Logs::Describe(ClassOf<Logs>& it) {
    it.Field("condition", &Logs::condition);
    it.Field("stackTrace", &Logs::stackTrace);
    it.Field("type", &Logs::type);
    it.Field("dateTime", &Logs::dateTime);
}

void LogWriter::LogInfo::Describe(ClassOf<LogInfo>& it) {
    it.Field("logInfoList", &LogInfo::logInfoList);
}

void LogWriter::OnEnabled() {
    Game::Current()->log.Written.Add(*this, &LogWriter::LogCallback);
}

void LogWriter::OnDisabled() {
    Game::Current()->log.Written.Remove(*this, &LogWriter::LogCallback);
}

void LogWriter::OnFrame() {
    const bool hasFocus = HasFocus();
    if (hadFocus && !hasFocus)
        DataSaver::saveData(logs, "savelog");
    hadFocus = hasFocus;
}

void LogWriter::LogCallback(const LogEntry& entry) {
    std::vector<Logs>& list = logs.logInfoList;
    if (list.size() == MostLogs)
        list.erase(list.begin(), list.begin() + MostLogs / 10);
    list.push_back({WithoutSecrets(entry.text), "", TypeOfLevel(entry.level), Date::Now().Text()});
}

void LogWriter::SaveLogs() {
    // What goes wrong in writing this file is no matter for the next.
    OnDisabled();
    DataSaver::saveData(logs, "savelog");
    if (IsOn())
        OnEnabled();
}
