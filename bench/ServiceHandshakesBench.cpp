#include <arpa/inet.h>
#include <benchmark/benchmark.h>
#include <gnutls/gnutls.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <chrono>
#include <cmath>
#include <cstdlib>
#include <string>
#include <thread>
#include <vector>

#include "engine/data/TemporaryFolder.h"
#include "server/web/TestServer.h"

// Encrypted connections cost the real `./serve` a signature each, and whoever asks for one nothing: the same
// greeting does again and again. What a player elsewhere feels, who begins a connection twice a second, while
// one address does that without end; and what a school class behind one address does, all at once.

namespace {

using Clock = std::chrono::steady_clock;
using Milliseconds = std::chrono::duration<double, std::milli>;

constexpr int HostileHost = 1, HonestHost = 2, Class = 3;

int Connect(int port, int host) {
    const int line = socket(AF_INET, SOCK_STREAM, 0);
    sockaddr_in own{.sin_family = AF_INET},
        other{.sin_family = AF_INET, .sin_port = htons(static_cast<std::uint16_t>(port))};
    own.sin_addr.s_addr = htonl(INADDR_LOOPBACK + static_cast<unsigned>(host));
    other.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    const timeval patience{.tv_sec = 10};
    setsockopt(line, SOL_SOCKET, SO_RCVTIMEO, &patience, sizeof patience);
    if (bind(line, reinterpret_cast<sockaddr*>(&own), sizeof own) == 0 &&
        connect(line, reinterpret_cast<sockaddr*>(&other), sizeof other) == 0)
        return line;
    close(line);
    return -1;
}

/// Speaks as a game does, but believes any certificate.
class Session {
public:
    Session() {
        gnutls_certificate_allocate_credentials(&trust);
        gnutls_init(&session, GNUTLS_CLIENT);
        gnutls_set_default_priority(session);
        gnutls_credentials_set(session, GNUTLS_CRD_CERTIFICATE, trust);
    }
    ~Session() {
        gnutls_deinit(session);
        gnutls_certificate_free_credentials(trust);
    }
    Session(const Session&) = delete;

    /// An answer has come.
    bool Ask(int line) {
        gnutls_transport_set_int(session, line);
        int result = 0;
        while ((result = gnutls_handshake(session)) < 0 && gnutls_error_is_fatal(result) == 0) {
        }
        const std::string question = "GET / HTTP/1.0\r\n\r\n";
        char answer[1000];
        return result == 0 && gnutls_record_send(session, question.data(), question.size()) > 0 &&
               gnutls_record_recv(session, answer, sizeof answer) > 0;
    }
    /// With which it begins.
    std::string Greeting() {
        std::string greeting;
        gnutls_transport_set_ptr(session, &greeting);
        gnutls_transport_set_push_function(
            session, [](gnutls_transport_ptr_t text, const void* bytes, std::size_t size) {
                static_cast<std::string*>(text)->append(static_cast<const char*>(bytes), size);
                return static_cast<ssize_t>(size);
            });
        gnutls_transport_set_pull_function(
            session, [](gnutls_transport_ptr_t, void*, std::size_t) { return ssize_t(0); });
        gnutls_handshake(session);
        return greeting;
    }

private:
    gnutls_certificate_credentials_t trust = nullptr;
    gnutls_session_t session = nullptr;
};

/// In milliseconds; endless when there is no answer.
double TimeToAsk(int port, int host) {
    const auto start = Clock::now();
    const int line = Connect(port, host);
    const bool isAnswered = line >= 0 && Session().Ask(line);
    close(line);
    return isAnswered ? Milliseconds(Clock::now() - start).count() : INFINITY;
}

void Withstand(benchmark::State& state) {
    const TemporaryFolder folder;
    const std::string chain = folder.Path() + "/chain.pem", key = folder.Path() + "/key.pem";
    if (std::system(("openssl req -x509 -newkey rsa:2048 -nodes -subj /CN=localhost -keyout " + key +
                     " -out " + chain + " 2>/dev/null")
                        .c_str()) != 0)
        return state.SkipWithError("There is no certificate");
    const TestServer server(folder.Path() + "/web.sqlite",
                            "--web-requests 6000 --certificate " + chain + " --private-key " + key);
    const std::string greeting = Session().Greeting();
    std::atomic<int> begun = 0, signedFor = 0;
    std::vector<double> times, timesOfClass(30 * 6);
    for (auto _ : state) {
        std::vector<std::jthread> lines;
        for (int line = 0; line < state.range(0); ++line)
            lines.emplace_back([&](const std::stop_token& stop) {
                while (!stop.stop_requested()) {
                    const int connection = Connect(server.port, HostileHost);
                    char answer[5000];
                    if (connection >= 0 &&
                        send(connection, greeting.data(), greeting.size(), MSG_NOSIGNAL) > 0)
                        signedFor += recv(connection, answer, sizeof answer, 0) > 100;
                    close(connection);
                    ++begun;
                }
            });
        for (const auto end = Clock::now() + std::chrono::seconds(10); Clock::now() < end;) {
            times.push_back(TimeToAsk(server.port, HonestHost));
            std::this_thread::sleep_for(std::chrono::milliseconds(500));
        }
        std::vector<std::jthread> pupils;
        for (double& time : timesOfClass)
            pupils.emplace_back([&] { time = TimeToAsk(server.port, Class); });
    }
    std::ranges::sort(times);
    state.counters["p50_ms"] = times[times.size() / 2];
    state.counters["worst_ms"] = times.back();
    state.counters["class_ms"] = std::ranges::max(timesOfClass);
    state.counters["begun"] = begun.load();
    state.counters["signed"] = signedFor.load();
}
BENCHMARK(Withstand)
    ->Name("Long/ServiceBesideHandshakes")
    ->ArgName("lines")
    ->Arg(0)
    ->Arg(200)
    ->Iterations(1)
    ->Unit(benchmark::kSecond)
    ->UseRealTime();

}  // namespace
