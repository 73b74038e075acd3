/*
 * Tests what happens to log entries after they are written: secrets are cut out, a file collects
 * them across runs, and a broadcast carries them to a real UDP socket on this machine. The last
 * two tests cover the performance figures, sampled from a pinned frame rate and a simulated
 * network delay. Most tests start a managed game, act inside it through `Do` or `With`, and
 * compare the file, the datagrams or the stats string with exact expectations.
 */
#include <arpa/inet.h>
#include <gmock/gmock.h>
#include <poll.h>
#include <unistd.h>

#include "engine/data/DataFolder.h"
#include "engine/data/Records.h"
#include "engine/input/Input.h"
#include "engine/network/testing/TestPeers.h"
#include "game/foundation/log/Broadcaster.h"
#include "game/foundation/log/LogWriter.h"
#include "game/foundation/log/PerformanceManager.h"
#include "game/foundation/log/WithoutSecrets.h"
#include "game/testing/ManagedGame.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;

/// Somebody in the local network, on a port that is free.
class Listener {
public:
    Listener() {
        // The port is left at 0, which lets the system choose a free one. `getsockname` then tells
        // which it was.
        sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
        socklen_t size = sizeof(address);
        EXPECT_EQ(bind(handle, reinterpret_cast<sockaddr*>(&address), size), 0);
        getsockname(handle, reinterpret_cast<sockaddr*>(&address), &size);
        port = ntohs(address.sin_port);
    }
    ~Listener() { close(handle); }

    // Datagrams wait in the socket until this is called, so a test can send first and listen
    // afterwards. It ends once nothing has arrived for 200 milliseconds.
    std::vector<std::string> Heard() const {
        std::vector<std::string> heard;
        for (pollfd wait{handle, POLLIN}; poll(&wait, 1, 200) == 1;) {
            char text[1000];
            // A datagram longer than the buffer would be cut to 1000 bytes, which is ample for the
            // short texts here.
            heard.emplace_back(text, recv(handle, text, sizeof(text), 0));
        }
        return heard;
    }

    int port = 0;

private:
    int handle = socket(AF_INET, SOCK_DGRAM, 0);
};

std::vector<LogWriter::Logs> ReadLogFile() {
    LogWriter::LogInfo file;
    // `FromJson` returns the problems it found, so empty means that the file was read well.
    EXPECT_TRUE(FromJson(file, Game::Current()->files.Read("data/savelog.txt"), "log").empty());
    return file.logInfoList;
}

TEST(Logs, AddressesLoseTheirSecrets) {
    // A value ends at "&", a quotation mark or a space, but not at a further "=": "x=y" goes as a
    // whole. Names count in any case, yet only as whole words, so the "uid" in "fluid" and the
    // "key" in "monkey" stay. An empty value gets the dots too.
    const std::pair<const char*, const char*> cases[] = {
        {"GET /a.php?t=load&itchid=a%40b&u=Ann&hash=3fa9", "GET /a.php?t=load&itchid=...&u=Ann&hash=..."},
        {"\"a?UID=12&accessID=x=y\" failed", "\"a?UID=...&accessID=...\" failed"},
        {"hash=3fa9&score=1", "hash=...&score=1"},
        {"sent uid=7 twice", "sent uid=... twice"},
        {"fluid=2&monkey=3 Why? a & b =", "fluid=2&monkey=3 Why? a & b ="},
        {"?hash=", "?hash=..."},
        {"", ""}};
    for (const auto& [text, safe] : cases)
        EXPECT_EQ(WithoutSecrets(text), safe);
}

TEST(Logs, TheFileHoldsWhatWasLoggedWhileTheWriterWasOn) {
    ManagedGame game;
    game.Start();
    game.With([](AppSettings& settings) {
        LogWriter& writer = *settings.object.Get<LogWriter>();
        // Drops what the start of the game has logged, so that the list below can be exact.
        writer.logs = {};
        LogInfo("Grüße from a?hash=3fa9");
        writer.SaveLogs();
        LogWarning("careful");
        LogError("broken");
        // Entries collected before the switch must still reach the file at the next save, while
        // "unseen", logged after it, must not.
        writer.SetEnabled(false);
        writer.SaveLogs();
        LogInfo("unseen");
        writer.SaveLogs();

        std::vector<std::string> entries;
        for (const LogWriter::Logs& entry : ReadLogFile()) {
            entries.push_back(std::to_string(entry.type) + " " + entry.condition);
            EXPECT_THAT(entry.dateTime, testing::MatchesRegex("[0-9]{4}-..-..T..:..:..[+-]..:.."));
        }
        // The numbers are the types of info, warning and error. Each letter outside ASCII becomes
        // a single question mark, though it takes two bytes in UTF-8.
        EXPECT_THAT(entries, ElementsAre("3 Gr??e from a?hash=...", "2 careful", "0 broken"));
    });
    game.TakeErrors();
}

TEST(Logs, WhatTheLastRunHasLoggedIsSentToo) {
    ManagedGame game;
    game.Start();
    game.Do([] { LogInfo("the last words"); });
    // Nobody has saved anything.
    game.Start();
    // The file is written only now, in the second run, and must hold the entries of both.
    game.With([](AppSettings& settings) {
        LogInfo("a new life");
        settings.object.Get<LogWriter>()->SaveLogs();
        std::vector<std::string> texts;
        for (const LogWriter::Logs& entry : ReadLogFile())
            texts.push_back(entry.condition);
        EXPECT_THAT(texts, testing::IsSupersetOf({"the last words", "a new life"}));
        // Compares positions in the list: the older run has to come first.
        EXPECT_LT(std::ranges::find(texts, "the last words"), std::ranges::find(texts, "a new life"));
    });
}

TEST(Logs, TheNewestAreWrittenWhenThePlayerTurnsAway) {
    ManagedGame game;
    game.Start([](AppSettings&) { input->headset = {.isShowing = true, .hasFocus = true}; });
    game.Do([] {
        EXPECT_FALSE(Game::Current()->files.Exists("data/savelog.txt"));
        // Fills the log to its limit, so that "last" goes beyond it. The file must stay within the
        // limit by giving up old entries, not the newest.
        for (std::size_t i = 0; i < LogWriter::MostLogs; ++i)
            LogInfo("again");
        LogInfo("last");
        // Losing the focus is what makes the writer save. The change is noticed in the next step,
        // not here.
        input->headset.hasFocus = false;
    });
    game.Step();
    game.Do([] {
        const std::vector<LogWriter::Logs> entries = ReadLogFile();
        EXPECT_LE(entries.size(), LogWriter::MostLogs);
        EXPECT_EQ(entries.back().condition, "last");
    });
}

TEST(Logs, AreBroadcastOnlyWhileThatIsSwitchedOnInThisRun) {
    const Listener listener;
    ManagedGame game;
    const auto start = [&] {
        // The port is set while the game is being built, the address only once it runs. "before"
        // is logged with the broadcast still off and must never be heard.
        game.Start(
            [&](AppSettings& build) { build.object.Get<Broadcaster>()->broadcastPort = listener.port; });
        Ref<Broadcaster> broadcaster;
        game.With([&](AppSettings& settings) {
            broadcaster = settings.object.Get<Broadcaster>();
            broadcaster->remoteEndPoint = "127.0.0.1";
            LogInfo("before");
        });
        return broadcaster;
    };

    const Ref<Broadcaster> broadcaster = start();
    game.Do([&] {
        broadcaster->EnableBroadcaster(true);
        // The second call changes nothing, so ENABLED is heard once here and not twice.
        broadcaster->EnableBroadcaster(true);
        LogWarning("Grüße from a?uid=7");
        broadcaster->EnableBroadcaster(false);
        LogInfo("between");
        broadcaster->EnableBroadcaster(true);
    });
    // The first run ended with the broadcast on. The new one logs "before" again, and its absence
    // below shows that the switch was not carried over.
    start();
    EXPECT_THAT(listener.Heard(), ElementsAre("&#91;LOG&#93; LOG BROADCASTING -- ENABLED\n    ",
                                              "&#91;WARNING&#93; Grüße from a?uid=...\n    ",
                                              HasSubstr("DISABLED"), HasSubstr("ENABLED")));
}

TEST(Performance, IsSampledOnlyWhileAMatchRuns) {
    ManagedGame game;
    game.Start();
    game.Do([] { CreateEmpty("Sampler")->Add<PerformanceManager>(); });
    // Runs the game for some seconds at a fixed frame rate and returns the stats at the end.
    const auto after = [&](float seconds, int frameRate) {
        game.Get().clock.pinnedFrameRate = frameRate;
        game.Run(seconds);
        std::string stats;
        game.Do([&] { stats = PerformanceManager::instance->GetStats(); });
        return stats;
    };
    const std::string nothing =
        ";fpsHighPeak=0;fpsLowPeak=0;fpsAvg=0;samplesUnder60fps=0;samplesUnder45fps=0;serverPing=0";

    // Six seconds would be long enough for a sample, but no match is running yet.
    EXPECT_EQ(after(6, 90), nothing);
    game.With([](AppSettings& settings) { settings.gameState = GameState::GameInProgress; });
    EXPECT_EQ(after(4.5f, 90), nothing);
    // Passes the fifth second of the match at 60 frames, which gives the first sample. The three
    // runs of five seconds after it add 44, 45 and 89.
    after(1, 60);
    after(5, 44);
    after(5, 45);
    // The average is (60 + 44 + 45 + 89) / 4 = 59.5. The limits themselves don't count as under:
    // 60 is left out of the first count and 45 out of the second, which leaves 2 and 1.
    EXPECT_EQ(
        after(5, 89),
        ";fpsHighPeak=89;fpsLowPeak=44;fpsAvg=59.5;samplesUnder60fps=2;samplesUnder45fps=1;serverPing=0");
    // Half a second of the next interval has passed by now. Clearing must restart the interval as
    // well, or 4.8 more seconds would bring a sample.
    game.Do([] { PerformanceManager::instance->ClearData(); });
    EXPECT_EQ(after(4.8f, 90), nothing);
}

TEST(Performance, NotesTheWayToTheRoomService) {
    TestPeers peers(AllClasses());
    // A delay of 0.05 seconds makes 100 milliseconds for the way there and back. The pattern below
    // accepts 100 to 139, which leaves room for the frames in between.
    peers.Weather().delay = 0.05f;
    TestGame& game = peers.AddInRoom("Ann");
    game.Do([] {
        CreateEmpty("Settings")->Add<AppSettings>()->gameState = GameState::GameInProgress;
        CreateEmpty("Sampler")->Add<PerformanceManager>()->pingTimer = 2;
    });
    peers.Run(2.5f);
    game.Do([] {
        EXPECT_THAT(PerformanceManager::instance->GetStats(),
                    testing::ContainsRegex("serverPing=1[0-3][0-9]$"));
    });
}

}  // namespace
