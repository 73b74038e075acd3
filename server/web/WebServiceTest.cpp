#include "server/web/WebService.h"

#include <gmock/gmock.h>
#include <signal.h>
#include <sys/wait.h>

#include <cstdio>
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
