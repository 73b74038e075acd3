#include "game/foundation/log/LogWriter.h"

#include <tuple>
#include <utility>

#include "engine/Game.h"
#include "engine/data/DataFolder.h"
#include "engine/data/Records.h"
#include "engine/input/GameWindow.h"
#include "engine/input/Input.h"
#include "engine/text/Date.h"
#include "game/foundation/log/WithoutSecrets.h"
#include "game/foundation/utilities/DataSaver.h"

namespace {

// What a crash must not take along: entries as JSON, each with this end. The older half of them has a file of
// its own, so that neither grows without limit.
constexpr const char* RunFile = "data/run.txt";
constexpr const char* OlderRunFile = "data/run-older.txt";
constexpr const char* EndOfEntry = ",\n";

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
    if (!std::exchange(hasLastRun, true))
        TakeLastRun();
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
    Remember(list.back());
}

void LogWriter::TakeLastRun() {
    DataFolder& files = Game::Current()->files;
    try {
        std::string entries;
        for (const char* file : {OlderRunFile, RunFile})
            if (files.Exists(file))
                entries += files.Read(file);
        const std::size_t end = entries.rfind(EndOfEntry);
        entries.resize(end == std::string::npos ? 0 : end);
        // What is odd in it is left out.
        std::ignore = FromJson(logs, "{\"logInfoList\": [" + entries + "]}", RunFile);
    } catch (const std::exception& error) {
        LogWarning(std::string("The last run's log can't be read. ") + error.what());
    }
    files.Delete(OlderRunFile);
    files.Delete(RunFile);
}

void LogWriter::Remember(const Logs& entry) {
    DataFolder& files = Game::Current()->files;
    try {
        if (++remembered % (MostLogs / 2) == 0) {
            files.Write(OlderRunFile, files.Read(RunFile));
            files.Delete(RunFile);
        }
        files.Append(RunFile, ToJson(entry) + EndOfEntry);
    } catch (const std::exception&) {
        // Without a disk there is still the list.
    }
}

void LogWriter::SaveLogs() {
    // What goes wrong in writing this file is no matter for the next.
    OnDisabled();
    DataSaver::saveData(logs, "savelog");
    if (IsOn())
        OnEnabled();
}
