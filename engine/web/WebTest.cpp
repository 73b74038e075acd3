#include <arpa/inet.h>
#include <gmock/gmock.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <filesystem>
#include <functional>
#include <stdexcept>

#include "engine/data/DataFolder.h"
#include "engine/data/TemporaryFolder.h"
#include "engine/web/WebClient.h"

using namespace std::chrono_literals;
using testing::EndsWith;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;
using testing::StartsWith;

namespace {

/// A web server with a few addresses, each of which behaves in its own way.
class TinyServer {
public:
    TinyServer() : listener(socket(AF_INET, SOCK_STREAM, 0)) {
        sockaddr_in place{};
        place.sin_family = AF_INET;
        place.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        socklen_t size = sizeof(place);
        if (bind(listener, reinterpret_cast<sockaddr*>(&place), size) != 0 || listen(listener, 16) != 0 ||
            getsockname(listener, reinterpret_cast<sockaddr*>(&place), &size) != 0)
            throw std::runtime_error("The test server cannot start");
        address = "http://127.0.0.1:" + std::to_string(ntohs(place.sin_port));
        accepting = std::thread([this] {
            for (int client; (client = accept(listener, nullptr, nullptr)) >= 0;)
                answering.emplace_back([this, client] {
                    ++open;
                    Answer(client);
                    close(client);
                    --open;
                });
        });
    }
    ~TinyServer() {
        shutdown(listener, SHUT_RDWR);
        accepting.join();
        for (std::thread& thread : answering)
            thread.join();
        close(listener);
    }

    std::string address;
    std::atomic<int> open = 0;
    /// How often somebody has asked for TLS.
    std::atomic<int> greetings = 0;
    /// Lets the second half of "/halves" go.
    std::atomic<bool> sendsRest = false;

private:
    static std::string Reply(const std::string& status, const std::string& headers, const std::string& body) {
        return "HTTP/1.1 " + status + "\r\nConnection: close\r\n" + headers +
               "Content-Length: " + std::to_string(body.size()) + "\r\n\r\n" + body;
    }

    void Answer(int client) {
        const std::string request = Read(client);
        if (IsTls(request)) {
            ++greetings;
            return;
        }
        const std::string path =
            request.substr(0, request.find_first_of("?\r")).substr(request.find(' ') + 1);
        const auto is = [&](const char* wanted) { return path.starts_with(wanted); };
        if (is("/echo")) {
            Send(client, Reply("200 OK", "X-Colour: red\r\n", request));
        } else if (is("/missing")) {
            Send(client, Reply("404 Not Found", "", "not here"));
        } else if (is("/halves")) {
            Send(client, "HTTP/1.1 200 OK\r\nContent-Length: 200000\r\n\r\n" + std::string(100'000, 'a'));
            while (!sendsRest)
                std::this_thread::sleep_for(1ms);
            Send(client, std::string(100'000, 'b'));
        } else if (is("/unsized")) {
            Send(client, "HTTP/1.1 200 OK\r\nConnection: close\r\n\r\n" + std::string(5'000, 'u'));
        } else if (is("/cut")) {
            Send(client, "HTTP/1.1 200 OK\r\nContent-Length: 200\r\n\r\nhalf a te");
        } else if (is("/moved")) {
            Send(client, Reply("302 Found", "X-Colour: blue\r\nLocation: /echo\r\n", "elsewhere"));
        } else if (is("/trap")) {
            Send(client, Reply("302 Found", "Location: ftp://127.0.0.1:1/\r\n", ""));
        } else if (is("/drip")) {
            Send(client, "HTTP/1.1 200 OK\r\nContent-Length: 1000\r\n\r\n");
            while (send(client, "d", 1, MSG_NOSIGNAL) == 1)
                std::this_thread::sleep_for(50ms);
        } else if (is("/silent")) {
            char byte;
            recv(client, &byte, 1, 0);
        }
    }

    /// Somebody asks for an encrypted connection, which this server doesn't have.
    static bool IsTls(const std::string& request) { return request.starts_with('\x16'); }

    static std::string Read(int client) {
        std::string request;
        std::size_t expected = std::string::npos;
        char part[4096];
        for (ssize_t size; request.size() < expected && (size = recv(client, part, sizeof(part), 0)) > 0;) {
            request.append(part, static_cast<std::size_t>(size));
            if (IsTls(request))
                break;
            const std::size_t end = request.find("\r\n\r\n");
            const std::size_t length = request.find("Content-Length: ");
            if (expected == std::string::npos && end != std::string::npos)
                expected = end + 4 + (length < end ? std::stoul(request.substr(length + 16)) : 0);
        }
        return request;
    }

    static void Send(int client, std::string_view bytes) {
        for (ssize_t size;
             !bytes.empty() && (size = send(client, bytes.data(), bytes.size(), MSG_NOSIGNAL)) > 0;)
            bytes.remove_prefix(static_cast<std::size_t>(size));
    }

    int listener;
    std::thread accepting;
    std::vector<std::thread> answering;
};

class WebTest : public testing::Test {
protected:
    WebTest() { setenv("no_proxy", "*", 1); }

    /// Runs frames until something has come true; false if that takes too long.
    bool Await(const std::function<bool()>& condition) {
        for (const auto end = std::chrono::steady_clock::now() + 10s;
             std::chrono::steady_clock::now() < end;) {
            if (client)
                client->Update();
            if (condition())
                return true;
            std::this_thread::sleep_for(1ms);
        }
        return false;
    }
    WebReply Ask(WebRequest request) {
        const WebCall call = client->Send(std::move(request));
        EXPECT_TRUE(Await([&] { return call.IsDone(); }));
        return call.Reply();
    }

    TinyServer server;
    TemporaryFolder place;
    DataFolder folder{place.Path()};
    std::unique_ptr<WebClient> client = std::make_unique<WebClient>();
};

TEST_F(WebTest, SendsWhatWasAsked) {
    const WebReply got =
        Ask({.address = server.address + "/echo?name=a%20b&list=1+2", .headers = {{"X-Who", "me"}}});
    EXPECT_EQ(got.error, "");
    EXPECT_EQ(got.status, 200);
    EXPECT_EQ(got.Header("x-colour"), "red");
    EXPECT_THAT(got.body, StartsWith("GET /echo?name=a%20b&list=1+2 HTTP/1.1\r\n"));
    EXPECT_THAT(got.body, HasSubstr("\r\nX-Who: me\r\n"));

    const std::string bytes("a=1\0\r\n\xFF", 7);
    const WebReply posted =
        Ask({.address = server.address + "/echo", .body = bytes, .contentType = "text/plain"});
    EXPECT_THAT(posted.body, StartsWith("POST /echo HTTP/1.1\r\n"));
    EXPECT_THAT(posted.body, HasSubstr("\r\nContent-Type: text/plain\r\n"));
    EXPECT_THAT(posted.body, EndsWith("\r\n\r\n" + bytes));
    EXPECT_THAT(Ask({.address = server.address + "/echo", .body = ""}).body, StartsWith("POST "));
    const std::string large(2'000'000, 'x');
    EXPECT_TRUE(Ask({.address = server.address + "/echo", .body = large}).body.ends_with("\r\n\r\n" + large));

    const WebReply uploaded =
        Ask({.address = server.address + "/echo",
             .files = {{"myImage", "a\"\r\nb.png", "image/png", bytes}, {"second", "", "", "2"}}});
    const std::string& form = uploaded.body;
    const std::string start = "\r\nContent-Type: multipart/form-data; boundary=";
    ASSERT_THAT(form, HasSubstr(start));
    const std::size_t at = form.find(start) + start.size();
    const std::string boundary = "--" + form.substr(at, form.find("\r\n", at) - at);
    EXPECT_THAT(
        form,
        HasSubstr(boundary +
                  "\r\nContent-Disposition: form-data; name=\"myImage\"; filename=\"a%22%0D%0Ab.png\"\r\n"
                  "Content-Type: image/png\r\n\r\n" +
                  bytes + "\r\n" + boundary));
    EXPECT_THAT(form, EndsWith("\r\n" + boundary + "--\r\n"));

    const WebReply moved = Ask({.address = server.address + "/moved"});
    EXPECT_THAT(moved.body, StartsWith("GET /echo"));
    EXPECT_EQ(moved.Header("X-Colour"), "red");
}

TEST_F(WebTest, CarriesNoHeadersToWhereAServerPoints) {
    const WebReply reply = Ask({.address = server.address + "/moved", .headers = {{"X-Key", "secret"}}});
    EXPECT_EQ(reply.status, 302);
    EXPECT_EQ(reply.body, "elsewhere");
}

TEST_F(WebTest, GoesOnPlainWithServersThatSpeakNoTls) {
    for (int number = 0; number < 2; ++number) {
        const WebReply reply =
            Ask({.address = server.address + "/echo", .prefersTls = true, .body = "question"});
        EXPECT_EQ(reply.error, "");
        EXPECT_THAT(reply.body, EndsWith("question"));
    }
    EXPECT_EQ(server.greetings, 1);
    // It may have been a server that speaks TLS, but was just starting.
    EXPECT_THAT(Ask({.address = server.address + "/nothing", .prefersTls = true}).error, Not(IsEmpty()));
    EXPECT_EQ(Ask({.address = server.address + "/echo", .prefersTls = true}).error, "");
    EXPECT_EQ(server.greetings, 2);
}

TEST_F(WebTest, DownloadsIntoAFileAndCountsToOne) {
    folder.Write("map", "old");
    const WebCall call =
        client->Send({.address = server.address + "/halves", .downloadTo = folder.PathOf("map")});
    ASSERT_TRUE(Await([&] { return call.Progress() >= 0.5f; }));
    EXPECT_LT(call.Progress(), 0.6f);
    EXPECT_FALSE(call.IsDone());
    EXPECT_EQ(folder.Read("map"), "old");
    server.sendsRest = true;
    ASSERT_TRUE(Await([&] { return call.IsDone(); }));
    EXPECT_EQ(call.Reply().error, "");
    EXPECT_EQ(call.Progress(), 1);
    EXPECT_EQ(folder.Read("map"), std::string(100'000, 'a') + std::string(100'000, 'b'));

    const WebCall unsized =
        client->Send({.address = server.address + "/unsized", .downloadTo = folder.PathOf("map")});
    ASSERT_TRUE(Await([&] { return unsized.IsDone(); }));
    EXPECT_EQ(unsized.Progress(), 1);
    EXPECT_EQ(folder.Read("map"), std::string(5'000, 'u'));

    // What is no file leaves the old one alone.
    EXPECT_THAT(Ask({.address = server.address + "/missing", .downloadTo = folder.PathOf("map")}).error,
                HasSubstr("404"));
    EXPECT_NE(Ask({.address = server.address + "/cut", .downloadTo = folder.PathOf("map")}).error, "");
    EXPECT_THAT(Ask({.address = server.address + "/echo", .downloadTo = folder.PathOf("none/map")}).error,
                HasSubstr("Cannot write"));
    EXPECT_EQ(folder.Read("map"), std::string(5'000, 'u'));
}

TEST_F(WebTest, TellsWhyThereIsNoReply) {
    const WebReply missing = Ask({.address = server.address + "/missing"});
    EXPECT_EQ(missing.error, "");
    EXPECT_EQ(missing.status, 404);
    EXPECT_EQ(missing.body, "not here");

    const std::string query = "?password=secret";
    const std::pair<WebRequest, const char*> cases[]{
        {{.address = "http://127.0.0.1:1/x" + query}, "http://127.0.0.1:1/x: Failed to connect"},
        {{.address = "http://me:secret@127.0.0.1:1/x"}, "http://127.0.0.1:1/x: Failed to connect"},
        {{.address = server.address + "/cut" + query}, "/cut: "},
        {{.address = server.address + "/silent" + query, .patience = 1}, "/silent: "},
        {{.address = server.address + "/drip" + query, .patience = 1}, "/drip: "},
        {{.address = server.address + "/echo" + query, .longestBody = 20}, "longer than 20 bytes"},
        {{.address = server.address + "/unsized", .downloadTo = folder.PathOf("map"), .longestBody = 20},
         "longer than 20 bytes"},
        {{.address = server.address + "/trap" + query}, "not supported or disabled"},
        {{.address = "file:///etc/hostname"}, "not supported or disabled"},
        {{.address = "http://:secret"}, "A malformed address: "},
        {{.address = server.address + "/echo", .headers = {{"X-Who", "me\r\nX-Admin: yes"}}}, "line breaks"},
        {{.address = server.address + "/echo", .body = "", .contentType = "a\nX-Admin: yes"}, "line breaks"},
        {{.address = server.address + "/echo", .headers = {{"content-type", "application/json"}}},
         "Content-Type"},
    };
    for (const auto& [request, problem] : cases) {
        const WebReply reply = Ask(request);
        EXPECT_THAT(reply.error, HasSubstr(problem));
        EXPECT_THAT(reply.error, Not(HasSubstr("secret")));
        EXPECT_EQ(reply.body, "");
    }
}

TEST_F(WebTest, RunsSideBySideAndCallsListenersInUpdate) {
    std::vector<WebCall> calls;
    std::vector<int> statuses;
    calls.push_back(client->Send({.address = server.address + "/silent"}));
    for (int i = 0; i < 8; ++i)
        calls.push_back(client->Send({.address = server.address + "/echo"}, [&](const WebReply& reply) {
            statuses.push_back(reply.status);
            if (statuses.size() == 1)
                calls.push_back(client->Send({.address = server.address + "/missing"},
                                             [&](const WebReply& next) { statuses.push_back(next.status); }));
            if (statuses.size() == 2)
                throw std::runtime_error("a listener's own mistake");
        }));
    std::this_thread::sleep_for(20ms);
    EXPECT_THAT(statuses, IsEmpty());

    const auto allHaveCome = [&] { return statuses.size() == 9; };
    EXPECT_THROW(Await(allHaveCome), std::runtime_error);
    EXPECT_TRUE(Await(allHaveCome));
    EXPECT_EQ(std::ranges::count(statuses, 404), 1);
    EXPECT_FALSE(calls.front().IsDone());
}

TEST_F(WebTest, HoldsSixConnectionsToAServerWhileTheRestWaitsItsTurn) {
    std::vector<WebCall> silent;
    for (int i = 0; i < 9; ++i)
        silent.push_back(client->Send({.address = server.address + "/silent"}));
    ASSERT_TRUE(Await([&] { return server.open == 6; }));
    // Waiting for one's turn is no silence of the server.
    const WebCall patient = client->Send({.address = server.address + "/echo", .patience = 1});
    std::this_thread::sleep_for(2s);
    EXPECT_EQ(server.open, 6);
    EXPECT_FALSE(patient.IsDone());
    silent.clear();
    ASSERT_TRUE(Await([&] { return patient.IsDone(); }));
    EXPECT_EQ(patient.Reply().error, "");
}

TEST_F(WebTest, EndsWhatNobodyWaitsFor) {
    bool isCalled = false;
    const auto listener = [&](const WebReply&) { isCalled = true; };
    WebCall dropped =
        client->Send({.address = server.address + "/silent", .downloadTo = folder.PathOf("map")}, listener);
    WebCall aborted = client->Send({.address = server.address + "/silent"}, listener);
    ASSERT_TRUE(Await([&] { return server.open == 2; }));

    WebCall copy = dropped;
    dropped = {};
    aborted.Abort();
    EXPECT_TRUE(aborted.IsDone());
    EXPECT_NE(aborted.Reply().error, "");
    ASSERT_TRUE(Await([&] { return server.open == 1; }));
    EXPECT_FALSE(copy.IsDone());
    copy = {};
    EXPECT_TRUE(Await([&] { return server.open == 0 && std::filesystem::is_empty(place.Path()); }));

    // The end of the client ends the rest, and those who still wait learn of it.
    const WebCall orphan =
        client->Send({.address = server.address + "/silent", .downloadTo = folder.PathOf("map")}, listener);
    ASSERT_TRUE(Await([&] { return server.open == 1; }));
    const WebCall unseen = client->Send({.address = server.address + "/silent"}, listener);
    const auto start = std::chrono::steady_clock::now();
    client.reset();
    EXPECT_LT(std::chrono::steady_clock::now() - start, 1s);
    for (const WebCall& call : {orphan, unseen}) {
        EXPECT_TRUE(call.IsDone());
        EXPECT_NE(call.Reply().error, "");
    }
    EXPECT_TRUE(std::filesystem::is_empty(place.Path()));
    EXPECT_FALSE(isCalled);
}

}  // namespace
