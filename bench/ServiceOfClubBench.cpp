#include <benchmark/benchmark.h>

#include <algorithm>
#include <atomic>
#include <chrono>
#include <functional>
#include <memory>
#include <random>
#include <string>
#include <thread>
#include <vector>

#include "engine/data/Image.h"
#include "engine/data/TemporaryFolder.h"
#include "engine/text/Md5.h"
#include "engine/text/Percent.h"
#include "server/web/Hashes.h"
#include "server/web/TestCaller.h"
#include "server/web/TestServer.h"
#include "server/web/WebService.h"

// The real `./serve` with the records of a large club: 50,000 players, 20,000 maps and 2 million scores. How
// long each request takes while others save their progress and maps; and what two honest players feel, who
// ask for all of it in turn, while one hostile address or eight send as much as they may. Saves of maps and
// those with a secret phrase may take longer than all else, and are told apart.

namespace {

using Clock = std::chrono::steady_clock;
using Milliseconds = std::chrono::duration<double, std::milli>;

constexpr int PlayersKept = 50'000, Friends = 20;

std::string NameOf(int player) {
    return "P" + std::to_string(player);
}
std::string KeyOf(int player) {
    return std::string(32, 'k') + std::to_string(player);
}
std::string MapOf(int number) {
    return "map" + std::to_string(number % 20'000 + 1);
}

class Club {
public:
    Club() {
        const WebServiceSettings settings{{.port = 0}, folder.Path() + "/web.sqlite"};
        {
            const WebService makesTables(settings);
        }
        Database database(settings.file);
        // The service makes it again when it starts, as it does for records that lack it.
        database.Run("DROP INDEX scores_by_rank");
        database.AllOrNothing([&] { Fill(database, settings); });
        const auto start = Clock::now();
        server = std::make_unique<TestServer>(settings.file,
                                              "--web-requests 6000 --published '" CONTENT_FOLDER "'");
        millisecondsToStart = Milliseconds(Clock::now() - start).count();
    }

    TestCaller Caller(int player, int host) const { return {server->port, host, KeyOf(player)}; }
    double millisecondsToStart = 0;

private:
    static void Fill(Database& database, const WebServiceSettings& settings) {
        database.Run("CREATE TEMP TABLE numbers (n INTEGER PRIMARY KEY)");
        database.Run(
            "WITH RECURSIVE up (n) AS (SELECT 1 UNION ALL SELECT n + 1 FROM up WHERE n < 50000) INSERT INTO "
            "numbers SELECT n FROM up");
        database.Run("INSERT INTO players SELECT n, ?, 'P' || n, '' FROM numbers", {settings.gameId});
        for (int player = 1; player <= PlayersKept; ++player)
            database.Run("INSERT INTO keys (player, hash) VALUES (?, ?)",
                         {std::to_string(player), HashToFind(KeyOf(player))});
        database.Run(
            "INSERT INTO progress SELECT n, datetime('now'), '{\"expPoints\":1,\"a\":\"' || "
            "hex(zeroblob(2000)) "
            "|| '\"}' FROM numbers");
        database.Run(
            "INSERT INTO scores SELECT 'board' || board.n, player.n, datetime('now', -(player.n * 7919 % "
            "1000000) || ' seconds'), abs(random()) % 100000 FROM numbers AS board, numbers AS player WHERE "
            "board.n <= 40");
        database.Run(
            "INSERT INTO ladder SELECT n, 600 + abs(random()) % 900, 1 + n % 7, n % 5, datetime('now', '-1 "
            "day') FROM numbers");
        database.Run(
            "INSERT INTO duels SELECT 'duel' || n, n, n % 50000 + 1, n, 16, datetime('now', '-1 hour'), 1 "
            "FROM "
            "numbers");
        database.Run(
            "INSERT INTO matches SELECT NULL, n, datetime('now'), n, 'board1', 'Easy', 'Defense', 1, '', "
            "hex(zeroblob(2000)), hex(zeroblob(2000)) FROM numbers WHERE n <= 2000");
        // Before the maps, so that they are not counted one by one. Everybody has rated the first.
        database.Run("INSERT INTO ratings SELECT 'map1', n, 1 + n % 5, 'address' || n / 3 FROM numbers");
        database.Run(
            "INSERT INTO ratings SELECT 'map' || (2 + n * 7919 % 19999), n, 1 + n % 5, NULL FROM numbers");
        database.Run(
            "INSERT INTO maps (id, player, author, title, description, mode, difficulty, modifiers, editor, "
            "biome, status, version, several, saved, published, ratings, stars) SELECT 'map' || n, n, '', "
            "'Map ' || n, hex(zeroblob(100)), (SELECT value FROM json_each('[\"Defense\", \"Protect\", "
            "\"Domination\", \"Conquer\", \"Roguelite\", \"Survival\", \"DeathMatch\", \"TeamDeathMatch\"]') "
            "WHERE key = n % 8), 'Normal', '', '1', (SELECT value FROM json_each('[\"Desert\", \"Snow\", "
            "\"Zephyr\"]') WHERE key = n % 3), n % 5 % 3, 1, 1, datetime('now', -n || ' minutes'), "
            "datetime('now', -n || ' minutes'), n % 40, n % 40 * (1 + n % 5) FROM numbers WHERE n <= 20000");
        database.Run("INSERT INTO map_owners SELECT n, 'map' || n FROM numbers WHERE n <= 20000");
        const FilesByHash files(settings.file + "-maps");
        const std::string file = files.Keep("{\"filling\":\"" + std::string(100'000, 'f') + "\"}");
        database.Run(
            "INSERT INTO map_files SELECT 'map' || n, value, ? FROM numbers, json_each('[\"record\", "
            "\"thumbnail\", \"minimap\", \"heightmapl\"]') WHERE n <= 20000",
            {file});
    }

    TemporaryFolder folder;
    std::unique_ptr<TestServer> server;
};

const Club& TheClub() {
    static const Club club;
    return club;
}

// ---- What games ask

std::string Signed(const std::string& kind, int player, const std::string& phrase = "") {
    const WebServiceSettings settings;
    return std::string(ProgressEndpoint::Path) + "?t=" + kind + "&gameid=" + settings.gameId +
           "&u=" + NameOf(player) + "&itchid=" + (phrase.empty() ? NameOf(player) : phrase) +
           "&hash=" + Md5(settings.signingPrefix + NameOf(player) + settings.gameId);
}
std::string Maps(const std::string& query) {
    return std::string(MapsEndpoint::Path) + "?" + query;
}
std::string FriendsOf(int player) {
    std::string names = NameOf(player);
    for (int other = 1; other < Friends; ++other)
        names += "+" + NameOf((player + other * 977) % PlayersKept + 1);
    return names;
}

/// One request of that player; `count` makes it another each time.
using Ask = std::function<std::string(const TestCaller&, int player, int count)>;
struct Request {
    const char* name;
    Ask ask;
};

Ask Get(const std::function<std::string(int player, int count)>& path) {
    return
        [path](const TestCaller& caller, int player, int count) { return caller.Ask(path(player, count)); };
}
Ask Get(const std::string& path) {
    return Get([path](int, int) { return path; });
}
/// Of a ranking or the ladder.
Ask View(const std::string& path, const char* name, const std::string& view) {
    return Get([=](int player, int count) {
        return path + "?accessID=board" + std::to_string(count % 40 + 1) + "&a=" + view + "&" + name + "=" +
               NameOf(player) + (view == "f" ? "&friends=" + FriendsOf(player) : "");
    });
}

std::string SaveProgress(const TestCaller& caller, int player, int count) {
    return caller.Ask(Signed("save", player), R"({"expPoints":)" + std::to_string(count + 10) + R"(,"a":")" +
                                                  std::string(4000, 'a') + "\"}");
}
std::string SaveWithPhrase(const TestCaller& caller, int player, int count) {
    return caller.Ask(Signed("save", player, "phrase"),
                      R"({"expPoints":)" + std::to_string(count + 10) + "}");
}
std::string SavePicture(const TestCaller& caller, const std::string& map, const std::string& part,
                        const std::string& bytes) {
    return caller.Ask(Maps("t=saveimage&mapid=" + map + "&image=" + part),
                      "--picture-of-map\r\nContent-Disposition: form-data; name=\"myImage\"; "
                      "filename=\"a.png\"\r\nContent-Type: image/png\r\n\r\n" +
                          bytes + "\r\n--picture-of-map--\r\n",
                      "multipart/form-data; boundary=picture-of-map");
}
std::string SaveRecord(const TestCaller& caller, const std::string& name, const std::string& map, int version,
                       int status) {
    return caller.Ask(Maps("t=save&u=" + name + "&mapname=" + map +
                           "&maptype=Conquer&status=" + std::to_string(status) + "&mapid=" + map),
                      PercentEncoded(R"({"UID":")" + map + R"(","version":)" + std::to_string(version) +
                                     R"(,"filling":")" + std::string(100'000, 'f') + "\"}"));
}
std::string SaveMap(const TestCaller& caller, int player, int count) {
    const std::string map = "own" + std::to_string(player);
    SavePicture(caller, map, "heightmapl",
                "\x89PNG\r\n\x1A\n" + std::string(100'000, char('a' + count % 26)) + std::to_string(count));
    return SaveRecord(caller, NameOf(player), map, count + 1, 1);
}

const std::vector<Request>& Requests() {
    static const std::vector<Request> requests{
        {"load progress", Get([](int player, int) { return Signed("load", player); })},
        {"save progress", &SaveProgress},
        {"whose name", Get([](int player, int) {
             return std::string(ProfileEndpoint::Path) + "?gameid=g&username=" + NameOf(player + 1);
         })},
        {"ranking, top", View(RankingEndpoint::Path, "username", "t")},
        {"ranking, around", View(RankingEndpoint::Path, "username", "u")},
        {"ranking, friends", View(RankingEndpoint::Path, "username", "f")},
        {"ladder, top", View(LadderEndpoint::Path, "p", "t")},
        {"ladder, around", View(LadderEndpoint::Path, "p", "u")},
        {"ladder, own", View(LadderEndpoint::Path, "p", "i")},
        {"ladder, friends", View(LadderEndpoint::Path, "p", "f")},
        {"win a duel", Get([](int player, int) {
             return std::string(LadderResultEndpoint::Path) + "?p=" + NameOf(player) +
                    "&p2=" + NameOf(player % PlayersKept + 1) + "&id=duel" + std::to_string(player);
         })},
        {"send a score", Get([](int player, int count) {
             const std::string board = "board" + std::to_string(count % 40 + 1), score = "99999";
             return std::string(ScoreEndpoint::Path) + "?accessID=" + board + "&username=" + NameOf(player) +
                    "&score=" + score + "&hash=" + Md5(NameOf(player) + score + board.substr(0, 10));
         })},
        {"end a match", Get([](int player, int count) {
             return std::string(MatchEndEndpoint::Path) + "?username=" + NameOf(player) +
                    "&win=1&boardID=Desert&difficulty=Easy&submitted=" + std::to_string(count);
         })},
        {"rate a map", Get([](int player, int count) {
             return Maps("t=rate&score=5&mapid=" + (count % 2 ? MapOf(0) : MapOf(player + 1)) +
                         "&u=" + NameOf(player));
         })},
        {"maps, all", Get(Maps("t=list&maptype=coop"))},
        {"maps, of a mode", Get(Maps("t=list&maptype=CaptureTheFlag"))},
        {"maps, best", Get(Maps("t=listtop&maptype=pvp"))},
        {"maps, best of a mode", Get(Maps("t=listtop&maptype=CaptureTheFlag"))},
        {"maps, newest", Get(Maps("t=listnew&maptype="))},
        {"maps, newest of a mode", Get(Maps("t=listnew&maptype=CaptureTheFlag"))},
        {"maps, to edit", Get(Maps("t=listedit&maptype="))},
        {"maps, staff's", Get(Maps("t=liststaff&maptype="))},
        {"maps, of a title",
         Get([](int player, int) { return Maps("t=listmap&mapname=Map%20" + std::to_string(player)); })},
        {"maps, of an author",
         Get([](int player, int) { return Maps("t=listpublicuser&u=" + NameOf(player)); })},
        {"maps, of a planet", Get(Maps("t=listPlanetExtra&pid=3"))},
        {"maps, favourite", Get([](int player, int) {
             return Maps("t=listfav&maptype=&maplist=" + MapOf(player) + "+" + MapOf(player * 3));
         })},
        {"maps, own", Get([](int player, int) { return Maps("t=listuser&u=" + NameOf(player)); })},
        {"load a map", Get([](int player, int) { return Maps("t=load&mapid=" + MapOf(player)); })},
        {"load a thumbnail",
         Get([](int player, int) { return Maps("t=loadimage&image=thumbnail&mapid=" + MapOf(player)); })},
        {"galaxy", Get(GalaxyEndpoint::Path)},
        {"battles", Get(BattlesEndpoint::Path)},
        {"who is online", Get(std::string(UsersEndpoint::Path) + "?t=listpvp")},
        {"be online", Get([](int player, int) {
             return std::string(UsersEndpoint::Path) + "?t=status&maptype=Available&u=" + NameOf(player);
         })},
        {"search", Get([](int player, int) {
             return std::string(MatchmakingEndpoint::Path) + "?a=RequestNewMatch&r=0&u=" + NameOf(player);
         })},
        {"messages", Get([](int player, int) {
             return std::string(MatchmakingEndpoint::Path) + "?a=GetNotifications&u=" + NameOf(player);
         })},
        {"news", Get(NewsEndpoint::Path)},
    };
    return requests;
}

/// Until it ends, so often in a second, however long each time takes.
std::jthread Repeat(double timesInSecond, const std::function<void(int)>& work) {
    return std::jthread([=](const std::stop_token& stop) {
        const auto start = Clock::now();
        for (int count = 0; !stop.stop_requested(); ++count) {
            std::this_thread::sleep_until(start + std::chrono::duration_cast<Clock::duration>(
                                                      Milliseconds(1000 * count / timesInSecond)));
            work(count);
        }
    });
}

/// How long answers took.
class Times {
public:
    void Add(Clock::duration time) { all.push_back(Milliseconds(time).count()); }
    void Tell(benchmark::State& state) {
        std::ranges::sort(all);
        state.counters["p50_ms"] = all[all.size() / 2];
        state.counters["p99_ms"] = all[all.size() * 99 / 100];
        state.counters["worst_ms"] = all.back();
    }
    double Worst() const { return std::ranges::max(all); }

private:
    std::vector<double> all;
};

void AskOften(benchmark::State& state, const Request& request) {
    constexpr int Often = 400;
    const Club& club = TheClub();
    static std::atomic<int> next = 0, saves = 0;
    Times times;
    int silent = 0;
    for (auto _ : state) {
        // Others, each with an address of their own.
        const auto save = [&](double timesInSecond, const Ask& how) {
            return Repeat(timesInSecond, [&club, how](int) {
                const int count = saves++, player = 40'000 + count % 5000;
                how(club.Caller(player, 5000 + count % 5000), player, count);
            });
        };
        const std::jthread progress = save(20, &SaveProgress), maps = save(2, &SaveMap),
                           phrases = save(1, &SaveWithPhrase);
        for (int count = 0; count < Often; ++count) {
            const int player = next++ * 7 % 30'000 + 1;
            const TestCaller caller = club.Caller(player, 100 + count);
            const auto start = Clock::now();
            silent += request.ask(caller, player, count).empty();
            times.Add(Clock::now() - start);
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
        }
    }
    times.Tell(state);
    state.counters["silent"] = silent;
}

// ---- What a hostile address sends

const std::string& LargePicture() {
    static const std::string bytes = [] {
        std::mt19937 dice;
        Image noise(1400, 1400);
        for (int x = 0; x < noise.Width(); ++x)
            for (int y = 0; y < noise.Height(); ++y)
                noise.At(x, y) = {std::uint8_t(dice()), std::uint8_t(dice()), std::uint8_t(dice())};
        return noise.ToPng();
    }();
    return bytes;
}
/// With a picture, both nearly as large as they may be.
std::string SaveLargeMap(const TestCaller& caller, int, int count) {
    static const std::string filling(7 << 20, 'f');
    const std::string map = "large" + std::to_string(count);
    SavePicture(caller, map, "heightmapl", "\x89PNG\r\n\x1A\n" + map + filling);
    return caller.Ask(Maps("t=save&u=Anonymous&mapname=a&maptype=Conquer&status=0&mapid=" + map),
                      PercentEncoded(R"({"UID":")" + map + R"(","version":1,"filling":")" + filling + "\"}"));
}
std::string ManyNames(const char* separator) {
    std::string names = "P1";
    for (int name = 2; name < 3000; ++name)
        names += separator + NameOf(name);
    return names;
}

struct Attack : Request {
    int addresses = 1;
};

const std::vector<Attack>& Attacks() {
    static const std::vector<Attack> attacks{
        {{"nothing", nullptr}},
        {{"rankings",
          [](const TestCaller& caller, int player, int count) {
              return Requests()[std::size_t(3 + count % 7)].ask(caller, player, count);
          }}},
        {{"long lists of friends",
          [](const TestCaller& caller, int, int count) {
              static const std::string names = ManyNames("+");
              return caller.Ask((count % 2 ? LadderEndpoint::Path : RankingEndpoint::Path) +
                                ("?a=f&accessID=board1&p=P1&username=P1&friends=" + names));
          }}},
        {{"lists of maps",
          [](const TestCaller& caller, int player, int count) {
              return Requests()[std::size_t(14 + count % 13)].ask(caller, player, count);
          }}},
        {{"junk maps",
          [](const TestCaller& caller, int, int count) {
              return SaveRecord(caller, "Anonymous", "junk" + std::to_string(count), 1, 1);
          }}},
        {{"large thumbnails",
          [](const TestCaller& caller, int, int count) {
              // All lines together bring what a gigabit does.
              std::this_thread::sleep_for(std::chrono::milliseconds(800));
              return SavePicture(caller, "junk" + std::to_string(count), "thumbnail",
                                 LargePicture() + std::to_string(count));
          }}},
        {{"made-up ratings",
          [](const TestCaller& caller, int, int count) {
              return caller.Ask(Maps("t=rate&score=1&mapid=map1&u=Q" + std::to_string(count)));
          }}},
        {{"phrases", &SaveWithPhrase}},
        {{"phrases from eight addresses", &SaveWithPhrase}, 8},
        // Each of them comes so rarely that it is new each time.
        {{"phrases from 4,000 addresses", &SaveWithPhrase}, 4000},
        {{"opponents from eight addresses",
          [](const TestCaller& caller, int player, int count) {
              static const std::vector<std::string> names{"who is online", "be online", "search", "messages"};
              const auto& name = names[std::size_t(count / 8) % names.size()];
              return std::ranges::find(Requests(), name, &Request::name)->ask(caller, player, count);
          }},
         8},
        {{"copies of long records",
          [](const TestCaller& caller, int player, int count) {
              static const std::string known = "&known=" + ManyNames("+");
              return caller.Ask(
                  Signed("save", player) + known,
                  R"({"expPoints":1,"a":")" + std::to_string(count) + std::string(400'000, 'a') + "\"}");
          }},
         8},
        {{"large maps", &SaveLargeMap}},
        {{"large maps from eight addresses", &SaveLargeMap}, 8},
    };
    return attacks;
}

void Withstand(benchmark::State& state, const Attack& attack) {
    constexpr int Hostile = 20, Lines = 16;
    const Club& club = TheClub();
    static std::atomic<int> sent = 0;
    static int rounds = 0;
    const int before = sent;
    Times times, mapSaves, phraseSaves;
    int silent = 0;
    const char* slowest = "";
    Clock::duration worst{};
    for (auto _ : state) {
        std::vector<std::jthread> lines;
        for (int line = 0; attack.ask && line < Lines; ++line)
            lines.emplace_back([&](const std::stop_token& stop) {
                while (!stop.stop_requested()) {
                    const int count = sent++, player = 30'000 + count % 5000;
                    attack.ask(club.Caller(player, Hostile + count % attack.addresses), player, count);
                }
            });
        for (int round = 0; round < 5; ++round, ++rounds)
            for (const int player : {46'001, 46'002}) {
                const auto take = [&](const Ask& ask) {
                    const auto start = Clock::now();
                    silent += ask(club.Caller(player, player), player, rounds).empty();
                    return Clock::now() - start;
                };
                for (const Request& wish : Requests()) {
                    const auto time = take(wish.ask);
                    times.Add(time);
                    if (time > worst) {
                        worst = time;
                        slowest = wish.name;
                    }
                }
                mapSaves.Add(take(&SaveMap));
                phraseSaves.Add(take(&SaveWithPhrase));
            }
    }
    times.Tell(state);
    state.counters["map_ms"] = mapSaves.Worst();
    state.counters["phrase_ms"] = phraseSaves.Worst();
    state.counters["silent"] = silent;
    state.counters["sent"] = sent - before;
    state.SetLabel(std::string("slowest: ") + slowest);
}

const bool isRegistered = [] {
    const auto add = [](const std::string& name, const auto& work) {
        benchmark::RegisterBenchmark(name.c_str(), work)
            ->Iterations(1)
            ->Unit(benchmark::kSecond)
            ->UseRealTime();
    };
    add("Long/ServiceOfClub/start, once with new indexes", [](benchmark::State& state) {
        for (auto _ : state)
            state.counters["start_ms"] = TheClub().millisecondsToStart;
    });
    for (const Request& request : Requests())
        add(std::string("Long/ServiceOfClub/") + request.name,
            [request](benchmark::State& state) { AskOften(state, request); });
    for (const Attack& attack : Attacks())
        add(std::string("Long/ServiceOfClubBeside/") + attack.name,
            [attack](benchmark::State& state) { Withstand(state, attack); });
    return true;
}();

}  // namespace
