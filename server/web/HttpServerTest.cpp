/*
 * Tests the web server from outside, with real connections: one server runs in this process with a
 * small endpoint, the others as `TestServer`, reached through the openssl program. They check
 * whose address a question gets when it comes through a proxy, how many handshakes one address is
 * given, and what SIGHUP and SIGTERM do. Where files are needed, the temporary folder is declared
 * before the server, so it outlives it.
 */
#include "server/web/HttpServer.h"

#include <gmock/gmock.h>

#include <array>
#include <chrono>
#include <cstdlib>
#include <fstream>
#include <thread>

#include "engine/data/TemporaryFolder.h"
#include "engine/web/WebClient.h"
#include "server/web/ForwardedFor.h"
#include "server/web/TestServer.h"

using testing::HasSubstr;

namespace {

TEST(HttpServer, BelievesOnlyAProxyOnThisComputerAboutWhomItSpeaksFor) {
    const struct {
        const char *connection, *forwardedFor, *asker;
    } cases[]{{"127.0.0.1", "", "127.0.0.1"},
              {"127.0.0.1", "192.0.2.7", "192.0.2.7"},
              {"192.0.2.1", "192.0.2.7", "192.0.2.1"},
              {"127.0.0.1", "10.1.1.1, unknown,192.0.2.7 ", "192.0.2.7"},
              {"127.0.0.1", "192.0.2.7, unknown", "127.0.0.1"},
              {"127.0.0.1", "192.0.2.7:4711", "192.0.2.7"},
              {"127.0.0.1", "::ffff:192.0.2.7", "192.0.2.7"},
              {"127.0.0.1", "2001:db8:1:2:a:b:c:d", "2001:db8:1:2::"},
              {"127.0.0.1", "[2001:db8:1:2::5]:4711", "2001:db8:1:2::"},
              {"127.0.0.1", "[", "127.0.0.1"},
              {"127.0.0.1", "1.2.3.4'; --", "127.0.0.1"}};
    for (const auto& [connection, forwardedFor, asker] : cases)
        EXPECT_EQ(AddressOfAsker(connection, forwardedFor), asker) << connection << " " << forwardedFor;

    struct Echo : Endpoint {
        std::size_t LongestBody(const Question&) const override { return 0; }
        Answer Reply(const Question& question) override { return {Answer::Good, question.address}; }
    } endpoint;
    // With port 0 the system picks a free one, so the address can be put together only after the
    // server has started.
    const HttpServer server({.port = 0}, {{"/", &endpoint}});
    WebClient client;
    const WebCall call =
        client.Send({.address = "http://127.0.0.1:" + std::to_string(server.Port()) + "/",
                     .headers = {{"X-Forwarded-For", "10.1.1.1"}, {"x-forwarded-for", "192.0.2.7"}}});
    for (; !call.IsDone(); client.Update())
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    EXPECT_EQ(call.Reply().body, "192.0.2.7") << "the first has come through the proxy";
}

// The brackets send the errors of a whole pipeline to /dev/null. At most 1000 bytes are returned,
// and `pclose` waits for the command, so files that it writes are complete afterwards.
std::string OutputOf(const std::string& command) {
    FILE* output = popen(("(" + command + ") 2>/dev/null").c_str(), "r");
    std::array<char, 1000> text{};
    const std::size_t size = std::fread(text.data(), 1, text.size(), output);
    pclose(output);
    return {text.data(), size};
}

// Signs itself, and leaves the key without a passphrase, which nobody could type in for the
// server. Files of the same names are replaced.
void MakeCertificate(const std::string& name, const std::string& chain, const std::string& key) {
    OutputOf("openssl req -x509 -newkey ec -pkeyopt ec_paramgen_curve:prime256v1 -nodes -subj /CN=" + name +
             " -keyout " + key + " -out " + chain);
}

TEST(HttpServer, ProvesItselfOnlySoOftenToWhoeverBeginsOneConnectionAfterTheOther) {
    const TemporaryFolder folder;
    const std::string chain = folder.Path() + "/chain.pem", key = folder.Path() + "/key.pem";
    MakeCertificate("keltars", chain, key);
    const TestServer server(folder.Path() + "/web.sqlite",
                            "--web-requests 60 --certificate " + chain + " --private-key " + key);
    const auto proofsFor = [&](const std::string& address) {
        int proofs = 0;
        // Without a handshake there is no certificate for `openssl x509` to print, so empty output
        // means that the server has refused.
        for (int connection = 0; connection < 9; ++connection)
            proofs += !OutputOf("openssl s_client -bind " + address + " -connect 127.0.0.1:" +
                                std::to_string(server.port) + " </dev/null | openssl x509")
                           .empty();
        return proofs;
    };
    EXPECT_EQ(proofsFor("127.0.0.2"), 6);
    // A second address has its own six, though the first has used up its share.
    EXPECT_EQ(proofsFor("127.0.0.3"), 6);
    EXPECT_EQ(proofsFor("127.0.0.1"), 9) << "a proxy brings everybody";
}

TEST(HttpServer, TakesARenewedCertificateWhileItRuns) {
    const TemporaryFolder folder;
    const std::string chain = folder.Path() + "/chain.pem", key = folder.Path() + "/key.pem";
    const auto make = [&](const std::string& name) { MakeCertificate(name, chain, key); };
    make("first");
    const TestServer server(folder.Path() + "/web.sqlite",
                            "--certificate " + chain + " --private-key " + key);
    const std::string address = "127.0.0.1:" + std::to_string(server.port);
    const auto shows = [&](const std::string& name) {
        // Asks up to 50 times with pauses of 50 ms, since a server that starts or has just got a
        // signal needs a moment.
        for (int tries = 0; tries < 50; ++tries, std::this_thread::sleep_for(std::chrono::milliseconds(50)))
            if (OutputOf("openssl s_client -connect " + address +
                         " </dev/null | openssl x509 -noout -subject")
                    .ends_with(name + "\n"))
                return true;
        return false;
    };
    EXPECT_TRUE(shows("first"));
    make("second");
    server.Signal(SIGHUP);
    EXPECT_TRUE(shows("second"));

    const std::string good = OutputOf("cat " + chain);
    make("third");
    // Now the chain is the second one again while the key is the third, so the two don't fit and
    // the server has to stay with the pair it has.
    std::ofstream(chain) << good;
    server.Signal(SIGHUP);
    // The second certificate would be shown before the signal is handled too, so the test gives
    // the server time first.
    std::this_thread::sleep_for(std::chrono::milliseconds(300));
    EXPECT_TRUE(shows("second")) << "the new key belongs to another one";
    server.Signal(SIGTERM);
    EXPECT_THAT(server.LastWords(), HasSubstr("The services end"));
}

TEST(HttpServer, EndsProperlyWithItsTerminal) {
    const TemporaryFolder folder;
    const TestServer server(folder.Path() + "/web.sqlite");
    // This server has no certificate to renew, so the signal that reloads one in the test above
    // ends it here.
    server.Signal(SIGHUP);
    EXPECT_THAT(server.LastWords(), HasSubstr("The services end"));
}

}  // namespace
