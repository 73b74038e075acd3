#include "server/web/WebService.h"

#include <gmock/gmock.h>
#include <netinet/in.h>
#include <signal.h>
#include <sys/wait.h>

#include <cstdio>
#include <future>
#include <nlohmann/json.hpp>
#include <thread>

#include "engine/data/TemporaryFolder.h"
#include "engine/text/Md5.h"
#include "engine/text/Percent.h"
#include "engine/web/WebClient.h"

namespace {

WebRequest ProgressRequest(int port, const std::string& kind, std::optional<std::string> body = {}) {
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
    for (; !call.IsDone(); client.Update())
        std::this_thread::sleep_for(std::chrono::microseconds(200));
    return call.Reply();
}

/// The real program, as a process of its own.
class RunningServer {
public:
    explicit RunningServer(const std::string& database) {
        const std::string command = "echo $$; exec '" SERVER_PROGRAM
                                    "' --port 0 --web-port 0 --web-requests 1000000 --database '" +
                                    database + "'";
        output = popen(command.c_str(), "r");
        if (std::fscanf(output, "%d %*[^\n] The web service listens on TCP port %d", &process, &port) != 2)
            throw std::runtime_error("The server did not start");
    }
    ~RunningServer() {
        Kill();
        pclose(output);
    }

    void Kill() const { kill(process, SIGKILL); }
    int port = 0;

private:
    FILE* output;
    int process = 0;
};

TEST(WebService, LosesNoAcceptedRecordWhenItIsKilled) {
    const TemporaryFolder folder;
    const auto record = [](int number) {
        return nlohmann::json{{"number", number}, {"filling", std::string(50'000, char('a' + number % 26))}}
            .dump();
    };
    int accepted = 0;
    for (int round = 0; round < 15; ++round) {
        const RunningServer server(folder.Path() + "/web.sqlite");
        if (round > 0) {
            // The one under way may have been written without its answer getting out.
            const std::string kept = Fetch(ProgressRequest(server.port, "load")).body;
            ASSERT_TRUE(kept == record(accepted) || kept == record(accepted + 1)) << "round " << round;
        }
        ASSERT_EQ(Fetch(ProgressRequest(server.port, "save", record(++accepted))).body, "OK");

        const std::jthread killer([&] {
            std::this_thread::sleep_for(std::chrono::milliseconds(round * 7));
            server.Kill();
        });
        while (Fetch(ProgressRequest(server.port, "save", record(accepted + 1))).body == "OK")
            ++accepted;
    }
}

TEST(WebService, RefusesWhatIsTooLargeUnknownOrTooOften) {
    const TemporaryFolder folder;
    const WebService service({{.port = 0, .questionsPerMinute = 4}, folder.Path() + "/web.sqlite"});
    const std::string large = R"({"a":")" + std::string(600'000, 'a') + "\"}";

    // The refusal comes while the body is on its way, so the sender may only notice a closed line.
    EXPECT_THAT(Fetch(ProgressRequest(service.Port(), "save", large)).status, testing::AnyOf(413, 0));
    EXPECT_EQ(Fetch(ProgressRequest(service.Port(), "load")).body, "ID not found");
    EXPECT_EQ(Fetch(ProgressRequest(service.Port(), "saveLog", large)).body, "OK");
    EXPECT_EQ(Fetch({.address = "http://127.0.0.1:" + std::to_string(service.Port()) + "/web.sqlite"}).status,
              404);

    int status = 200;
    for (int i = 0; i < 10 && status == 200; ++i)
        status = Fetch(ProgressRequest(service.Port(), "load")).status;
    EXPECT_EQ(status, 429);
}

TEST(WebService, CutsAQuestionThatDripsIn) {
    const TemporaryFolder folder;
    const WebService service({{.port = 0, .secondsForQuestion = 0.5}, folder.Path() + "/web.sqlite"});
    const int line = socket(AF_INET, SOCK_STREAM, 0);
    const sockaddr_in address{.sin_family = AF_INET,
                              .sin_port = htons(in_port_t(service.Port())),
                              .sin_addr = {htonl(INADDR_LOOPBACK)}};
    ASSERT_EQ(connect(line, reinterpret_cast<const sockaddr*>(&address), sizeof(address)), 0);
    int drops = 0;
    for (; drops < 200 && send(line, "G", 1, MSG_NOSIGNAL) == 1; ++drops)
        std::this_thread::sleep_for(std::chrono::milliseconds(50));
    close(line);
    EXPECT_LT(drops, 200);
}

TEST(HttpServer, AnswersOthersWhileOneWorksAside) {
    struct Slow : Endpoint {
        std::size_t LongestBody(const Question&) const override { return 0; }
        Answer Reply(const Question& question) override {
            if (question["slow"].empty())
                return {Answer::Good, "quick"};
            question.aside([&] {
                hasBegun.set_value();
                mayEnd.get_future().wait_for(std::chrono::seconds(20));
            });
            return {Answer::Good, "slow"};
        }
        std::promise<void> hasBegun, mayEnd;
    } endpoint;
    const HttpServer server({.port = 0}, {{"/", &endpoint}});
    const std::string address = "http://127.0.0.1:" + std::to_string(server.Port()) + "/";

    std::future<WebReply> slow = std::async([&] { return Fetch({.address = address + "?slow=1"}); });
    endpoint.hasBegun.get_future().wait();
    EXPECT_EQ(Fetch({.address = address}).body, "quick");
    EXPECT_EQ(slow.wait_for(std::chrono::milliseconds(100)), std::future_status::timeout);
    endpoint.mayEnd.set_value();
    EXPECT_EQ(slow.get().body, "slow");
}

TEST(WebService, SaysWhyItCannotStart) {
    const TemporaryFolder folder;
    const WebService first({{.port = 0}, folder.Path() + "/first.sqlite"});
    EXPECT_THAT(
        [&] {
            WebService({{.port = first.Port()}, folder.Path() + "/second.sqlite"});
        },
        testing::ThrowsMessage<std::runtime_error>(testing::HasSubstr("is it taken")));
}

}  // namespace
