#include <benchmark/benchmark.h>

#include <algorithm>
#include <atomic>
#include <chrono>
#include <filesystem>
#include <functional>
#include <string>
#include <thread>
#include <vector>

#include "engine/data/TemporaryFolder.h"
#include "engine/text/Md5.h"
#include "engine/text/Percent.h"
#include "server/web/TestCaller.h"
#include "server/web/TestServer.h"
#include "server/web/WebService.h"

// One address sends the real `./serve` what it will take, as fast as it can, while a player elsewhere saves
// their progress twice a second. Tells how many of these saves failed, how long the slowest took, and what
// the records weigh. On a small disk (`TMPDIR`), it shows that the last room is kept for progress.

namespace {

using Clock = std::chrono::steady_clock;
using Seconds = std::chrono::duration<double>;

constexpr int HostileHost = 1, HonestHost = 2, Lines = 16;

std::string SaveOf(const std::string& kind, const std::string& name) {
    return std::string(ProgressEndpoint::Path) + "?t=" + kind + "&gameid=g&u=" + name + "&itchid=" + name +
           "&hash=" + Md5(WebServiceSettings().signingPrefix + name + "g");
}
std::string MapQuery(const std::string& query) {
    return std::string(MapsEndpoint::Path) + "?" + query;
}
std::string RecordOf(const std::string& id, std::size_t size) {
    return PercentEncoded(R"({"UID":")" + id + R"(","version":1,"filling":")" + std::string(size, 'f') +
                          "\"}");
}

/// The hostile installation sends its request with that number.
using Attack = std::function<void(const TestCaller&, int)>;

void SendPicture(const TestCaller& caller, int number) {
    const std::string id = std::to_string(number);
    caller.Ask(MapQuery("t=saveimage&mapid=" + id + "&image=heightmapl"),
               "--picture-of-map\r\nContent-Disposition: form-data; name=\"myImage\"; "
               "filename=\"a.png\"\r\nContent-Type: "
               "image/png\r\n\r\n\x89PNG\r\n\x1A\n" +
                   id + std::string(7 << 20, 'p') + "\r\n--picture-of-map--\r\n",
               "multipart/form-data; boundary=picture-of-map");
}
void SaveLargeMap(const TestCaller& caller, int number) {
    const std::string id = "large" + std::to_string(number);
    caller.Ask(MapQuery("t=save&u=Anonymous&mapname=a&maptype=Conquer&status=0&mapid=" + id),
               RecordOf(id, 7 << 20));
}
void CopyMap(const TestCaller& caller, int number) {
    if (number < Lines)
        caller.Ask(MapQuery("t=save&u=Anonymous&mapname=copied&maptype=Conquer&status=2&mapid=a"),
                   RecordOf("a", 7 << 20));
    caller.Ask(MapQuery("t=clone&u=Anonymous&mapid=a&newmapid=copy" + std::to_string(number)));
}
void SaveProgress(const TestCaller& caller, int number) {
    caller.Ask(SaveOf("save", "hostile" + std::to_string(number % 200)),
               R"({"expPoints":)" + std::to_string(number) + R"(,"a":")" + std::string(500'000, 'a') + "\"}");
}
void SendLog(const TestCaller& caller, int number) {
    caller.Ask(SaveOf("saveLog", "hostile"), std::to_string(number) + std::string(7 << 20, 'l'));
}
void SendResults(const TestCaller& caller, int number) {
    const std::string text(6000, 't'), count = std::to_string(number);
    caller.Ask(std::string(MatchEndEndpoint::Path) +
               "?username=Anonymous&win=1&boardID=Desert&difficulty=Hard" + "&submitted=" + count +
               "&desc=" + text + "&stats=" + text);
    const std::string board = "board-" + count;
    caller.Ask(std::string(ScoreEndpoint::Path) + "?accessID=" + board +
               "&username=hostile&score=1&hash=" + Md5("hostile1" + board.substr(0, 10)));
}

const std::vector<std::pair<std::string, Attack>> Attacks{
    {"nothing", nullptr},        {"pictures", &SendPicture}, {"maps", &SaveLargeMap},  {"copies", &CopyMap},
    {"progress", &SaveProgress}, {"logs", &SendLog},         {"results", &SendResults}};

void SendAllKinds(const TestCaller& caller, int number) {
    const auto kinds = Attacks.size() - 1;
    Attacks[1 + std::size_t(number) % kinds].second(caller, number / int(kinds));
}

double MegabytesIn(const std::string& folder) {
    std::uintmax_t size = 0;
    for (const auto& file : std::filesystem::recursive_directory_iterator(folder))
        if (std::error_code gone; file.is_regular_file(gone))
            size += file.file_size(gone);
    return double(size) / (1 << 20);
}

void Withstand(benchmark::State& state, const Attack& attack, Seconds time) {
    const TemporaryFolder folder;
    const TestServer server(folder.Path() + "/web.sqlite", "--web-requests 6000");
    std::atomic<int> sent = 0;
    int saved = 0, failed = 0;
    double slowest = 0, largest = 0;
    for (auto _ : state) {
        std::vector<std::jthread> lines;
        for (int line = 0; attack && line < Lines; ++line)
            lines.emplace_back([&](const std::stop_token& stop) {
                while (!stop.stop_requested()) {
                    const int number = sent++;
                    // A new installation each time costs nothing.
                    const std::string key = std::to_string(number % 50);
                    attack({server.port, HostileHost, std::string(32, 'h') + key}, number);
                }
            });
        const TestCaller honest{server.port, HonestHost};
        for (const auto end = Clock::now() + time; Clock::now() < end;) {
            const auto start = Clock::now();
            const std::string record = R"({"expPoints":)" + std::to_string(saved + failed) + R"(,"a":")" +
                                       std::string(20'000, 'a') + "\"}";
            (honest.Ask(SaveOf("save", "Rook"), record) == "OK" ? saved : failed) += 1;
            slowest = std::max(slowest, Seconds(Clock::now() - start).count());
            largest = std::max(largest, MegabytesIn(folder.Path()));
            std::this_thread::sleep_until(start + std::chrono::milliseconds(500));
        }
    }
    state.counters["sent"] = sent.load();
    state.counters["saved"] = saved;
    state.counters["failed"] = failed;
    state.counters["slowest_ms"] = slowest * 1000;
    state.counters["records_mb"] = largest;
}

const bool isRegistered = [] {
    const auto add = [](const std::string& name, const Attack& attack, Seconds time) {
        benchmark::RegisterBenchmark(
            ("Long/ServiceBeside/" + name).c_str(),
            [attack, time](benchmark::State& state) { Withstand(state, attack, time); })
            ->Iterations(1)
            ->Unit(benchmark::kSecond)
            ->UseRealTime();
    };
    for (const auto& [name, attack] : Attacks)
        add(name, attack, std::chrono::seconds(20));
    add("everything", &SendAllKinds, std::chrono::minutes(10));
    return true;
}();

}  // namespace
