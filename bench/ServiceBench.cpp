#include <benchmark/benchmark.h>
#include <microhttpd.h>
#include <sqlite3.h>

#include <algorithm>
#include <atomic>
#include <chrono>
#include <nlohmann/json.hpp>
#include <stdexcept>
#include <string>
#include <thread>
#include <vector>

#include "engine/data/TemporaryFolder.h"
#include "engine/text/Percent.h"
#include "engine/web/WebClient.h"
#include "server/web/WebService.h"

// How long a small request to the web service takes while others download ten maps and save two in each
// second, next to the bare libraries, which do the same without asking who may. And how long a player waits
// who looks for an opponent, while thousands of others are online besides.

namespace {

using Clock = std::chrono::steady_clock;
using Milliseconds = std::chrono::duration<double, std::milli>;

constexpr std::size_t BytesOfPart = 110'000;
constexpr double SecondsOfLoad = 10;
constexpr int SmallInSecond = 200, DownloadsInSecond = 10, SavesInSecond = 2;
/// Each tells every fifteen seconds that it is there, and asks for messages.
constexpr int PlayersOnline = 4000, Searching = 200, CrowdInSecond = 2 * PlayersOnline / 15;

std::string Filling(int version) {
    return std::string(BytesOfPart, char('a' + version % 26));
}

class FullService {
public:
    FullService() : FullService(0) {}

    WebRequest Small() const { return Request("/Games/Api/getUserProfile.php?username=Rook&gameid=g"); }
    std::vector<WebRequest> Download() const {
        std::vector<WebRequest> parts{Request(Maps + "?t=load&mapid=map")};
        for (const char* part : MapStore::Pictures)
            parts.push_back(Request(Maps + "?t=loadimage&mapid=map&image=" + part));
        return parts;
    }
    /// The last one puts all in place.
    std::vector<WebRequest> Save(int version) const {
        std::vector<WebRequest> parts;
        for (const char* part : MapStore::Pictures) {
            parts.push_back(Request(Maps + "?t=saveimage&mapid=map&image=" + part));
            parts.back().files = {
                {"myImage", "a.png", "image/png", "\x89PNG\r\n\x1A\n" + Filling(version) + part}};
        }
        parts.push_back(Request(Maps + "?t=save&u=Rook&mapid=map&mapname=Valley&maptype=Conquer&status=1"));
        parts.back().body = PercentEncoded(R"({"UID":"map","version":)" + std::to_string(version) +
                                           R"(,"filling":")" + Filling(version) + "\"}");
        return parts;
    }

protected:
    WebRequest Request(const std::string& path, const std::string& key = std::string(32, 'k')) const {
        return {.address = "http://127.0.0.1:" + std::to_string(service.Port()) + path,
                .headers = {{HttpServer::KeyHeader, key}}};
    }

    explicit FullService(int players) : service(Settings(folder.Path() + "/web.sqlite", players)) {}

    static std::string NameOf(int player) { return "P" + std::to_string(player); }
    static std::string KeyOf(int player) { return std::string(32, 'k') + std::to_string(player); }

private:
    /// With the names of so many players in the database: one address could not claim them all.
    static WebServiceSettings Settings(const std::string& file, int players) {
        WebServiceSettings settings{{.port = 0, .questionsPerMinute = 1'000'000}, file};
        settings.roomPort = 5055;
        Database database(file);
        Players names(database);
        database.AllOrNothing([&] {
            for (int player = 0; player < players; ++player)
                names.Claim({.query = {{"u", NameOf(player)}, {"gameid", settings.gameId}},
                             .key = KeyOf(player),
                             .address = NameOf(player)});
        });
        return settings;
    }

    const std::string Maps = MapsEndpoint::Path;
    TemporaryFolder folder;
    WebService service;
};

/// Its small requests are those of players who search for an opponent.
class CrowdedService : public FullService {
public:
    CrowdedService() : FullService(PlayersOnline) {
        WebClient client;
        for (int player = 0; player < Searching; ++player) {
            const WebCall call = client.Send(
                Request(Matchmaking + "?a=RequestNewMatch&r=0&u=" + NameOf(player), KeyOf(player)));
            for (; !call.IsDone(); client.Update())
                std::this_thread::sleep_for(std::chrono::microseconds(50));
            matches.push_back(nlohmann::json::parse(call.Reply().body)["MatchId"]);
        }
    }

    WebRequest Small() const {
        const int player = next++ % Searching;
        return Request(Matchmaking + "?a=GetMatchStatus&id=" + matches[std::size_t(player)], KeyOf(player));
    }
    WebRequest OfCrowd(int beat) const {
        const int player = beat / 2 % PlayersOnline;
        WebRequest request = Request((beat % 2 == 0 ? Users + "?t=status&maptype=Available&u="
                                                    : Matchmaking + "?a=GetNotifications&u=") +
                                         NameOf(player),
                                     KeyOf(player));
        request.closesConnection = true;
        return request;
    }

private:
    const std::string Matchmaking = MatchmakingEndpoint::Path, Users = UsersEndpoint::Path;
    std::vector<std::string> matches;
    mutable int next = 0;
};

/// One thread a connection and one transaction a part, as the full one has it.
class BareLibraries {
public:
    BareLibraries() {
        sqlite3_open((folder.Path() + "/web.sqlite").c_str(), &database);
        for (const char* statement : {"PRAGMA journal_mode = WAL", "PRAGMA synchronous = FULL",
                                      "CREATE TABLE parts (id INTEGER PRIMARY KEY, bytes BLOB)"})
            sqlite3_exec(database, statement, nullptr, nullptr, nullptr);
        daemon = MHD_start_daemon(MHD_USE_AUTO_INTERNAL_THREAD | MHD_USE_THREAD_PER_CONNECTION, 0, nullptr,
                                  nullptr, &Take, this, MHD_OPTION_NOTIFY_COMPLETED, &End, nullptr,
                                  MHD_OPTION_END);
        if (!daemon)
            throw std::runtime_error("libmicrohttpd does not start");
    }
    ~BareLibraries() {
        MHD_stop_daemon(daemon);
        sqlite3_close(database);
    }

    WebRequest Small() const { return Request("/small"); }
    WebRequest OfCrowd(int) const {
        WebRequest request = Small();
        request.closesConnection = true;
        return request;
    }
    std::vector<WebRequest> Download() const { return std::vector(9, Request("/part")); }
    std::vector<WebRequest> Save(int version) const {
        WebRequest part = Request("/part");
        part.body = Filling(version);
        return std::vector(9, part);
    }

private:
    WebRequest Request(const std::string& path) const {
        const int port = MHD_get_daemon_info(daemon, MHD_DAEMON_INFO_BIND_PORT)->port;
        return {.address = "http://127.0.0.1:" + std::to_string(port) + path};
    }

    static MHD_Result Take(void* self, MHD_Connection* connection, const char* path, const char*, const char*,
                           const char* piece, std::size_t* size, void** state) {
        if (!*state) {
            *state = new std::string;
            return MHD_YES;
        }
        std::string& body = *static_cast<std::string*>(*state);
        if (*size > 0) {
            body.append(piece, std::exchange(*size, 0));
            return MHD_YES;
        }
        if (!body.empty())
            static_cast<BareLibraries*>(self)->Write(body);
        static std::string small = "OK", part = Filling(0);
        std::string& text = body.empty() && path == std::string("/part") ? part : small;
        MHD_Response* response =
            MHD_create_response_from_buffer(text.size(), text.data(), MHD_RESPMEM_PERSISTENT);
        const MHD_Result result = MHD_queue_response(connection, 200, response);
        MHD_destroy_response(response);
        return result;
    }
    static void End(void*, MHD_Connection*, void** state, MHD_RequestTerminationCode) {
        delete static_cast<std::string*>(*state);
    }
    void Write(const std::string& bytes) {
        sqlite3_stmt* statement = nullptr;
        sqlite3_prepare_v2(database, "REPLACE INTO parts VALUES (1, ?)", -1, &statement, nullptr);
        sqlite3_bind_blob64(statement, 1, bytes.data(), bytes.size(), SQLITE_STATIC);
        sqlite3_step(statement);
        sqlite3_finalize(statement);
    }

    TemporaryFolder folder;
    sqlite3* database = nullptr;
    MHD_Daemon* daemon = nullptr;
};

/// All at once; false when one is refused.
bool Fetch(WebClient& client, const std::vector<WebRequest>& requests) {
    std::vector<WebCall> calls;
    for (const WebRequest& request : requests)
        calls.push_back(client.Send(request));
    while (!std::ranges::all_of(calls, &WebCall::IsDone)) {
        std::this_thread::sleep_for(std::chrono::microseconds(50));
        client.Update();
    }
    return std::ranges::all_of(calls, [](const WebCall& call) { return call.Reply().status == 200; });
}

/// So often, however long each time takes.
template <class Work>
void Beat(int timesInSecond, const Work& work) {
    const auto start = Clock::now();
    for (int beat = 0; beat < SecondsOfLoad * timesInSecond; ++beat) {
        const auto due =
            start + std::chrono::duration_cast<Clock::duration>(Milliseconds(1000.0 * beat / timesInSecond));
        std::this_thread::sleep_until(due);
        work(beat, due);
    }
}

template <class Service>
void SmallRequests(benchmark::State& state) {
    const Service service;
    std::atomic<int> saved = 0, downloaded = 0, told = 0;
    std::vector<double> times;
    const auto save = [&](WebClient& client, int version) {
        std::vector<WebRequest> parts = service.Save(version);
        const WebRequest last = parts.back();
        parts.pop_back();
        saved += Fetch(client, parts) && Fetch(client, {last});
    };
    {
        WebClient first;
        save(first, 0);
    }
    for (auto _ : state) {
        const std::jthread saver([&] {
            WebClient client;
            Beat(SavesInSecond, [&](int beat, auto) { save(client, beat + 1); });
        });
        // Each is somebody else.
        std::vector<std::jthread> players;
        for (int player = 0; player < DownloadsInSecond; ++player)
            players.emplace_back([&, player] {
                std::this_thread::sleep_for(Milliseconds(1000.0 * player / DownloadsInSecond));
                WebClient client;
                Beat(1, [&](int, auto) { downloaded += Fetch(client, service.Download()); });
            });
        std::vector<std::jthread> crowd;
        constexpr int Threads = 4;
        if constexpr (requires { service.OfCrowd(0); })
            for (int thread = 0; thread < Threads; ++thread)
                crowd.emplace_back([&, thread] {
                    WebClient client;
                    Beat(CrowdInSecond / Threads, [&](int beat, auto) {
                        told += Fetch(client, {service.OfCrowd(beat * Threads + thread)});
                    });
                });
        WebClient client;
        Beat(SmallInSecond, [&](int, Clock::time_point due) {
            if (!Fetch(client, {service.Small()}))
                throw std::runtime_error("A small request was refused");
            times.push_back(Milliseconds(Clock::now() - due).count());
        });
    }
    std::ranges::sort(times);
    state.counters["p50_ms"] = times[times.size() / 2];
    state.counters["p99_ms"] = times[times.size() * 99 / 100];
    state.counters["worst_ms"] = times.back();
    state.counters["saved"] = saved.load();
    state.counters["downloaded"] = downloaded.load();
    state.counters["told"] = told.load();
}

}  // namespace

BENCHMARK(SmallRequests<FullService>)
    ->Name("ServiceWithMaps")
    ->Iterations(1)
    ->Unit(benchmark::kSecond)
    ->UseRealTime();
BENCHMARK(SmallRequests<CrowdedService>)
    ->Name("ServiceWithOpponents")
    ->Iterations(1)
    ->Unit(benchmark::kSecond)
    ->UseRealTime();
BENCHMARK(SmallRequests<BareLibraries>)
    ->Name("ServiceBare")
    ->Iterations(1)
    ->Unit(benchmark::kSecond)
    ->UseRealTime();
