/*
 * Runs the web service over real sockets and checks what survives a kill, what is refused, and how
 * slow or large senders give way. The kill tests start the server as a process of its own on the
 * same database each round and compare what it loads with what it had accepted. The others run a
 * WebService or a bare HttpServer inside the test, on a port the system picks. Fetch sends whole
 * requests, TestCaller chooses the address they come from, and Line sends them in pieces.
 * Endpoints defined in a test are declared before their server and so outlive it.
 */
#include "server/web/WebService.h"

#include <gmock/gmock.h>
#include <netinet/in.h>

#include <algorithm>
#include <future>
#include <memory>
#include <mutex>
#include <nlohmann/json.hpp>
#include <thread>

#include "engine/data/TemporaryFolder.h"
#include "engine/text/Md5.h"
#include "engine/text/Percent.h"
#include "engine/web/WebClient.h"
#include "server/web/TestCaller.h"
#include "server/web/TestServer.h"

namespace {

WebRequest ProgressRequest(int port, const std::string& kind, std::optional<std::string> body = {}) {
    // The blank, the ampersand, the plus and the Chinese character each need encoding in the
    // address, while the hash is taken over the name as it is.
    const std::string name = "Rook & 兵+";
    return {.address = "http://127.0.0.1:" + std::to_string(port) + ProgressEndpoint::Path + "?t=" + kind +
                       "&gameid=g&u=" + PercentEncoded(name) +
                       "&hash=" + Md5(WebServiceSettings().signingPrefix + name + "g"),
            .headers = {{HttpServer::KeyHeader, std::string(32, 'k')}},
            .body = body ? std::optional(PercentEncoded(*body)) : std::nullopt};
}

WebReply Fetch(const WebRequest& request) {
    WebClient client;
    const WebCall call = client.Send(request);
    // Send only begins the request; Update carries it on until there is a reply, with a short
    // sleep so that the loop doesn't keep a core busy.
    for (; !call.IsDone(); client.Update())
        std::this_thread::sleep_for(std::chrono::microseconds(200));
    return call.Reply();
}

TEST(WebService, LosesNoAcceptedRecordWhenItIsKilled) {
    const TemporaryFolder folder;
    const auto record = [](int number) {
        // The number makes each record different, and the 50,000 letters make it long, so a record
        // cut short or mixed with another would not compare equal.
        return nlohmann::json{{"number", number}, {"filling", std::string(50'000, char('a' + number % 26))}}
            .dump();
    };
    int accepted = 0;
    for (int round = 0; round < 15; ++round) {
        const TestServer server(folder.Path() + "/web.sqlite");
        if (round > 0) {
            // The one under way may have been written without its answer getting out.
            const std::string kept = Fetch(ProgressRequest(server.port, "load")).body;
            ASSERT_TRUE(kept == record(accepted) || kept == record(accepted + 1)) << "round " << round;
        }
        // Where the unanswered record was kept, this sends the same number again: with 7 accepted
        // and 8 found, it saves 8.
        ASSERT_EQ(Fetch(ProgressRequest(server.port, "save", record(++accepted))).body, "OK");

        // The delay grows from 0 to 98 ms over the rounds, so the kill falls at different points
        // of the saving. Declared after the server, the thread is joined before the server is
        // destroyed.
        const std::jthread killer([&] {
            std::this_thread::sleep_for(std::chrono::milliseconds(round * 7));
            server.Kill();
        });
        while (Fetch(ProgressRequest(server.port, "save", record(accepted + 1))).body == "OK")
            ++accepted;
    }
}

constexpr const char* Parts[]{"minimap", "heightmapl", "heightmapr"};

/// All parts of a version of a map say which one it is.
WebRequest MapRequest(int port, const std::string& query) {
    return {.address = "http://127.0.0.1:" + std::to_string(port) + MapsEndpoint::Path + "?" + query,
            .headers = {{HttpServer::KeyHeader, std::string(32, 'k')}}};
}
std::string PictureOf(int version) {
    // The letter repeats after 26 versions, 1 and 27 both having 'b', so the number at the end is
    // what tells those apart.
    return "\x89PNG\r\n\x1A\n" + std::string(100'000, char('a' + version % 26)) + std::to_string(version);
}
bool SaveMap(int port, int version) {
    for (const char* part : Parts) {
        WebRequest request = MapRequest(port, "t=saveimage&mapid=map&image=" + std::string(part));
        request.files = {{"myImage", "a.png", "image/png", PictureOf(version)}};
        if (Fetch(request).body != "OK")
            return false;
    }
    // The record goes last, after all three pictures. A kill before it must leave the old pictures
    // with the old record, which is what the test below checks.
    WebRequest request = MapRequest(port, "t=save&u=Rook&mapid=map&mapname=Valley&maptype=Conquer&status=1");
    request.body = PercentEncoded(R"({"UID":"map","version":)" + std::to_string(version) + "}");
    return Fetch(request).body == "OK";
}

TEST(WebService, HasTheOldMapOrTheNewOneWholeWhenItIsKilled) {
    const TemporaryFolder folder;
    int accepted = 0;
    for (int round = 0; round < 12; ++round) {
        const TestServer server(folder.Path() + "/web.sqlite");
        if (round > 0) {
            const nlohmann::json record =
                nlohmann::json::parse(Fetch(MapRequest(server.port, "t=load&mapid=map")).body);
            const int version = record["version"];
            EXPECT_TRUE(version == accepted || version == accepted + 1) << "round " << round;
            for (const char* part : Parts)
                EXPECT_TRUE(
                    Fetch(MapRequest(server.port, "t=loadimage&mapid=map&image=" + std::string(part))).body ==
                    PictureOf(version))
                    << "round " << round << ", " << part;
            // The killed save may have got through without its answer. Counting on from the
            // version found keeps the next save newer than what the service has.
            accepted = version;
        }
        ASSERT_TRUE(SaveMap(server.port, ++accepted));
        const std::jthread killer([&] {
            std::this_thread::sleep_for(std::chrono::milliseconds(round * 5));
            server.Kill();
        });
        while (SaveMap(server.port, accepted + 1))
            ++accepted;
    }
}

TEST(WebService, RefusesWhatIsTooLargeUnknownOrTooOften) {
    const TemporaryFolder folder;
    const WebService service({{.port = 0, .questionsPerMinute = 4}, folder.Path() + "/web.sqlite"});
    // The same text is too large for "save" but is taken by "saveLog", so the limit depends on the
    // kind of request.
    const std::string large = R"({"a":")" + std::string(600'000, 'a') + "\"}";

    // The refusal comes while the body is on its way, so the sender may only notice a closed line.
    EXPECT_THAT(Fetch(ProgressRequest(service.Port(), "save", large)).status, testing::AnyOf(413, 0));
    // Nothing of the refused save was kept, so the player is still unknown.
    EXPECT_EQ(Fetch(ProgressRequest(service.Port(), "load")).body, "ID not found");
    EXPECT_EQ(Fetch(ProgressRequest(service.Port(), "saveLog", large)).body, "OK");
    EXPECT_EQ(Fetch({.address = "http://127.0.0.1:" + std::to_string(service.Port()) + "/web.sqlite"}).status,
              404);

    // Ten tries are more than the four a minute that the settings allow, so the refusal has to
    // come within the loop.
    int status = 200;
    for (int i = 0; i < 10 && status == 200; ++i)
        status = Fetch(ProgressRequest(service.Port(), "load")).status;
    EXPECT_EQ(status, 429);
}

TEST(WebService, RefusesNothingThatASchoolClassBehindOneAddressDoes) {
    const TemporaryFolder folder;
    WebServiceSettings settings{{.port = 0}, folder.Path() + "/web.sqlite"};
    settings.roomPort = 5055;
    WebService service(settings);
    std::mutex turn;
    std::vector<std::string> refused;
    const auto attend = [&](int number) {
        const std::string name = "Pupil" + std::to_string(number), id = "map" + std::to_string(number);
        const TestCaller pupil{service.Port(), 1, std::string(32, 'k') + name};
        const auto ask = [&](const std::string& path, const std::string& query,
                             const std::optional<std::string>& body = {}) {
            const std::string answer = pupil.Ask(path + ("?" + query), body);
            // The lock lasts for the whole if statement and so covers push_back too. The texts for
            // TooOften contain "again", and an empty answer means that none came.
            if (const std::lock_guard lock(turn); answer.empty() || answer.find("again") != answer.npos)
                refused.push_back(path + query.substr(0, 60) + ": " + answer);
        };
        const std::string hash = Md5(WebServiceSettings().signingPrefix + name + settings.gameId);
        ask(ProgressEndpoint::Path,
            "t=save&gameid=" + settings.gameId + "&u=" + name + "&itchid=" + name + "&hash=" + hash, "{}");
        ask(MapsEndpoint::Path,
            "t=save&status=1&maptype=Conquer&u=" + name + "&mapid=" + id + "&mapname=" + id,
            R"({"UID":")" + id + R"(","version":1})");
        ask(MatchmakingEndpoint::Path, "a=RequestNewMatch&r=0&u=" + name);
        for (int poll = 0; poll < 20; ++poll)
            ask(UsersEndpoint::Path, "t=status&maptype=Available&u=" + name);
        for (int match = 0; match < 6; ++match)
            ask(MatchEndEndpoint::Path, "win=1&boardID=Desert&difficulty=Easy&username=" + name +
                                            "&submitted=" + std::to_string(match));
    };
    {
        // The threads are joined at the end of this block, so `refused` is complete and no longer
        // shared when it is read below.
        std::vector<std::jthread> pupils;
        for (int number = 0; number < 30; ++number)
            pupils.emplace_back(attend, number);
    }
    EXPECT_THAT(refused, testing::IsEmpty());
    EXPECT_THAT(service.TakeHeldOff(), testing::IsEmpty());
}

/// A connection that sends as slowly as it likes.
class Line {
public:
    explicit Line(int port, int neighbour = 1) : line(socket(AF_INET, SOCK_STREAM, 0)) {
        const auto at = [](int host, int port) {
            return sockaddr_in{.sin_family = AF_INET,
                               .sin_port = htons(in_port_t(port)),
                               .sin_addr = {htonl(INADDR_LOOPBACK - 1 + in_addr_t(host))}};
        };
        const sockaddr_in from = at(neighbour, 0), to = at(1, port);
        if (bind(line, reinterpret_cast<const sockaddr*>(&from), sizeof(from)) != 0 ||
            connect(line, reinterpret_cast<const sockaddr*>(&to), sizeof(to)) != 0)
            throw std::runtime_error("The test found no line to the service");
    }
    ~Line() { close(line); }

    bool Send(std::string_view text) const {
        // MSG_NOSIGNAL turns writing to a closed line into a failed send; without it SIGPIPE would
        // end the test program. A text sent only in part counts as failed too.
        return send(line, text.data(), text.size(), MSG_NOSIGNAL) == std::ssize(text);
    }
    std::string Receive() const {
        std::string text(10'000, 0);
        // Takes what one recv gives, 10,000 bytes at most. A closed line (0) and an error (-1)
        // both become an empty text.
        const ssize_t size = recv(line, text.data(), text.size(), 0);
        return text.substr(0, std::size_t(std::max<ssize_t>(size, 0)));
    }

private:
    int line;
};

TEST(WebService, CutsAQuestionThatDripsIn) {
    const TemporaryFolder folder;
    const WebService service({{.port = 0, .secondsForQuestion = 0.5}, folder.Path() + "/web.sqlite"});
    const Line line(service.Port());
    // A drop every 50 ms is never half a second late, so a limit that began anew with each byte
    // would not cut this line. The limit is for the whole question, long before the 200 drops,
    // which take 10 seconds.
    int drops = 0;
    for (; drops < 200 && line.Send("G"); ++drops)
        std::this_thread::sleep_for(std::chrono::milliseconds(50));
    EXPECT_LT(drops, 200);
}

TEST(WebService, GivesEachQuestionOnALineItsOwnTime) {
    const TemporaryFolder folder;
    const WebService service({{.port = 0, .secondsForQuestion = 2}, folder.Path() + "/web.sqlite"});
    const Line line(service.Port());
    // Each question takes 1.2 of its 2 seconds, but the second one ends about 3.6 seconds after
    // the line was opened. One limit for the whole line would cut it.
    const auto pause = [] { std::this_thread::sleep_for(std::chrono::milliseconds(1200)); };
    for (int question = 0; question < 2; ++question) {
        const std::string path = ProgressEndpoint::Path;
        ASSERT_TRUE(line.Send("POST " + path + "?t=save HTTP/1.1\r\nHost: a\r\nContent-Length: 2\r\n\r\n{"));
        pause();
        ASSERT_TRUE(line.Send("}"));
        EXPECT_THAT(line.Receive(), testing::StartsWith("HTTP/1.1 400")) << question;
        pause();
    }
}

TEST(WebService, ABodyWithoutALengthEndsAtItsLimit) {
    const TemporaryFolder folder;
    const WebService service({{.port = 0}, folder.Path() + "/web.sqlite"});
    const Line line(service.Port());
    ASSERT_TRUE(line.Send("POST " + std::string(ProgressEndpoint::Path) +
                          "?t=save HTTP/1.1\r\nHost: a\r\nTransfer-Encoding: chunked\r\n\r\n"));
    // The length of a chunk is hexadecimal: 10000 is 65,536 bytes, the same as 0x10000 letters. As
    // no total is announced, the service can only notice the excess while it reads.
    const std::string piece = "10000\r\n" + std::string(0x10000, 'a') + "\r\n";
    std::size_t sent = 0;
    while (sent < 64 << 20 && line.Send(piece))
        sent += piece.size();
    // Besides what is taken, some fits into the line.
    EXPECT_LT(sent, 16 << 20);
}

TEST(WebService, WhoeverIsSlowGivesWayToNewcomers) {
    const TemporaryFolder folder;
    const WebService service({{.port = 0, .mostConnections = 40}, folder.Path() + "/web.sqlite"});
    std::vector<std::unique_ptr<Line>> slow;
    for (int i = 0; i < 120; ++i) {
        slow.push_back(std::make_unique<Line>(service.Port(), 2 + i % 10));
        slow.back()->Send(i % 2 == 0 ? "GET /"
                                     : "POST /Games/Api/progress.php HTTP/1.1\r\nContent-Length: 9\r\n\r\n");
    }
    for (int i = 0; i < 20; ++i) {
        const auto start = std::chrono::steady_clock::now();
        EXPECT_EQ(Fetch(ProgressRequest(service.Port(), "load")).body, "ID not found");
        EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(2));
    }
}

TEST(HttpServer, AnswersOthersWhileOneWorksAside) {
    struct Slow : Endpoint {
        std::size_t LongestBody(const Question&) const override { return 0; }
        Answer Reply(const Question& question) override {
            if (question["slow"].empty()) {
                question.aside(SlowWork::File, 100'000, [] {});
                return {Answer::Good, "quick"};
            }
            question.aside(SlowWork::File, 8'000'000, [&] {
                hasBegun.set_value();
                // mayEnd holds this work open until the test has its quick answer. The 20 seconds
                // end the wait if the test never gets that far.
                mayEnd.get_future().wait_for(std::chrono::seconds(20));
            });
            return {Answer::Good, "slow"};
        }
        std::promise<void> hasBegun, mayEnd;
    } endpoint;
    const HttpServer server({.port = 0}, {{"/", &endpoint}});
    const std::string address = "http://127.0.0.1:" + std::to_string(server.Port()) + "/";

    std::future<WebReply> slow = std::async([&] { return Fetch({.address = address + "?slow=1"}); });
    // From here on the large work is surely under way, so the quick question below really overlaps
    // with it.
    endpoint.hasBegun.get_future().wait();
    constexpr int Elsewhere = 5;
    EXPECT_EQ((TestCaller{server.Port(), Elsewhere}.Ask("/")), "quick")
        << "small work waits for no large one";
    EXPECT_EQ(slow.wait_for(std::chrono::milliseconds(100)), std::future_status::timeout);
    endpoint.mayEnd.set_value();
    EXPECT_EQ(slow.get().body, "slow");
}

TEST(HttpServer, DoesOneSlowWorkOfAKindAtATimeWhateverTheRequestsAreCalled) {
    struct Slow : Endpoint {
        std::size_t LongestBody(const Question&) const override { return 0; }
        Answer Reply(const Question& question) override {
            question.aside(SlowWork::Picture, 0, [&] {
                // atWork is how many works are inside at this moment, and `most` the highest
                // number seen. With 50 ms each, eight callers at once would overlap if the server
                // let them.
                most = std::max(most.load(), ++atWork);
                std::this_thread::sleep_for(std::chrono::milliseconds(50));
                --atWork;
            });
            return {Answer::Good, "OK"};
        }
        std::atomic<int> atWork = 0, most = 0;
    } endpoint;
    const HttpServer server({.port = 0}, {{"/", &endpoint}});
    std::vector<std::future<std::string>> answers;
    for (int host = 0; host < 8; ++host)
        answers.push_back(std::async(std::launch::async, [&, host] {
            return TestCaller{server.Port(), host}.Ask("/?t=made-up-" + std::to_string(host));
        }));
    for (std::future<std::string>& answer : answers)
        EXPECT_EQ(answer.get(), "OK");
    EXPECT_EQ(endpoint.most, 1);
}

TEST(WebService, HalfSentBodiesGiveWayBeforeTheyFillTheMemory) {
    const TemporaryFolder folder;
    const WebService service({{.port = 0, .mostBytesArriving = 1 << 20}, folder.Path() + "/web.sqlite"});
    std::vector<std::unique_ptr<Line>> slow;
    // Twelve bodies of 300,000 bytes make 3.6 million, while 1,048,576 may be arriving at once:
    // three fit, a fourth does not. Each still lacks 100,000 bytes, so none can finish by itself.
    for (int i = 0; i < 12; ++i) {
        slow.push_back(std::make_unique<Line>(service.Port()));
        slow.back()->Send("POST " + std::string(ProgressEndpoint::Path) +
                          "?t=save HTTP/1.1\r\nHost: a\r\nContent-Length: 400000\r\n\r\n" +
                          std::string(300'000, 'a'));
    }
    std::this_thread::sleep_for(std::chrono::milliseconds(1500));
    const std::string record = R"({"a":")" + std::string(400'000, 'a') + "\"}";
    // On a busy machine its own body may take so long that it has to give way too.
    bool isSaved = false;
    for (int attempt = 0; attempt < 5 && !isSaved; ++attempt)
        isSaved = Fetch(ProgressRequest(service.Port(), "save", record)).body == "OK";
    EXPECT_TRUE(isSaved);
    // The first send to a line that the other side has closed may still succeed, as the reset only
    // comes in reply to it; the second one then fails.
    const auto isCut = [](const auto& line) { return !line->Send("a") || !line->Send("a"); };
    EXPECT_GT(std::ranges::count_if(slow, isCut), 5);
}

TEST(HttpServer, TellsTheBreaksOfAListFromBlanksAndSigns) {
    struct Echo : Endpoint {
        std::size_t LongestBody(const Question&) const override { return 0; }
        Answer Reply(const Question& question) override {
            std::string text;
            for (const std::string& part : question.List("names"))
                text += "[" + part + "]";
            return {Answer::Good, text};
        }
    } endpoint;
    const HttpServer server({.port = 0}, {{"/", &endpoint}});
    // A bare plus divides the list, %20 is a blank within a part and %2B a plus sign. The plus at
    // the end adds no empty part.
    const std::string address = "http://127.0.0.1:" + std::to_string(server.Port()) + "/?names=a%20b+c%2Bd+";
    EXPECT_EQ(Fetch({.address = address}).body, "[a b][c+d]");
}

TEST(WebService, SaysWhyItCannotStart) {
    const TemporaryFolder folder;
    // Holds its port until the test ends. The second service has a database of its own, so the
    // port is all they compete for.
    const WebService first({{.port = 0}, folder.Path() + "/first.sqlite"});
    EXPECT_THAT(
        [&] {
            WebService({{.port = first.Port()}, folder.Path() + "/second.sqlite"});
        },
        testing::ThrowsMessage<std::runtime_error>(testing::HasSubstr("is it taken")));
}

}  // namespace
