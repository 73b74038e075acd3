/*
 * Serves HTTP through libmicrohttpd, which calls `Hooks` from the threads of its connections.
 * `Admit` lets a connection in and `Watch` counts it; `Take` then has `Begin` make an `Exchange`,
 * `Add` fill it and `Reply` answer it, and `End` frees it. Endpoints reply one at a time under
 * `turn`, except in `ReplyAtOnce` and in work given to `aside`. The counters that threads share
 * are atomic or have a mutex of their own, and `deadlines` limits how long a connection may keep
 * the service waiting.
 */
#include "server/web/HttpServer.h"

#include <arpa/inet.h>
#include <microhttpd.h>
#include <strings.h>

#include <algorithm>
#include <array>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <optional>
#include <stdexcept>
#include <utility>
#include <vector>

#include "engine/text/Percent.h"
#include "server/web/Certificate.h"
#include "server/web/ForwardedFor.h"
#include "server/web/PortOwner.h"
#include "server/web/WebRefusal.h"

namespace {

/// A game has six.
constexpr unsigned MostConnectionsOfAddress = 256;
/// Games keep theirs for all that they ask.
constexpr int QuestionsForConnection = 5;
/// All that grow back in so many seconds may come at once, as when a school class begins.
constexpr double SecondsAtOnce = 30;
// Connections and questions that are refused with this text are counted under the same entry of
// `heldOff`.
constexpr const char* TooManyQuestions = "Too many requests; try again later";
/// So the library of C keeps some forty for the next ones. All threads may have to wait while it gets a new
/// one.
constexpr std::intptr_t StackOfConnection = 1 << 20;
/// Those that have been cut are closed a moment later.
constexpr unsigned SpareConnections = 60;
/// Nobody who sends less waits for those who send more. Maps have some hundred kilobytes.
constexpr std::size_t LargestSmallWork = 1 << 20;
/// Each takes 64 MB and a core for a tenth of a second.
constexpr int PhrasesAtOnce = 2;
/// In bytes a second.
constexpr double SlowestLine = 20'000;

double Now() {
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

// 100,000 bytes earn 5 seconds.
Deadlines::Seconds TimeFor(std::size_t bytes) {
    return Deadlines::Seconds(double(bytes) / SlowestLine);
}

std::string Header(MHD_Connection* connection, const char* name) {
    const char* value = MHD_lookup_connection_value(connection, MHD_HEADER_KIND, name);
    return value ? value : "";
}

// The cast holds because the daemon listens on an IPv4 address only.
in_addr AddressIn(const sockaddr* place) {
    return reinterpret_cast<const sockaddr_in*>(place)->sin_addr;
}

in_addr PeerOf(MHD_Connection* connection) {
    return AddressIn(MHD_get_connection_info(connection, MHD_CONNECTION_INFO_CLIENT_ADDRESS)->client_addr);
}

bool IsThisComputer(in_addr address) {
    return ntohl(address.s_addr) >> 24 == IN_LOOPBACKNET;
}

/// A proxy adds its own behind those that have come.
MHD_Result KeepLastForwarded(void* last, MHD_ValueKind, const char* name, const char* value) {
    // Each match overwrites the one before, so the last of several such headers remains.
    if (strcasecmp(name, "X-Forwarded-For") == 0)
        *static_cast<std::string*>(last) = value ? value : "";
    return MHD_YES;
}

std::string AskerOf(MHD_Connection* connection) {
    const in_addr peer = PeerOf(connection);
    std::array<char, INET_ADDRSTRLEN> text{};
    inet_ntop(AF_INET, &peer, text.data(), text.size());
    std::string forwarded;
    MHD_get_connection_values(connection, MHD_HEADER_KIND, KeepLastForwarded, &forwarded);
    return AddressOfAsker(text.data(), forwarded);
}

int SocketOf(MHD_Connection* connection) {
    return MHD_get_connection_info(connection, MHD_CONNECTION_INFO_CONNECTION_FD)->connect_fd;
}

MHD_Result AddToQuery(void* question, MHD_ValueKind, const char* name, std::size_t nameSize,
                      const char* value, std::size_t size) {
    // The sizes are passed along, so a decoded "%00" does not end the text early. An argument
    // without "=" has a null value and becomes an empty one.
    static_cast<Question*>(question)->query.emplace(std::string(name, nameSize),
                                                    std::string(value ? value : "", size));
    return MHD_YES;
}

/// The library has made a blank of each "+" that joins a list; one that was meant has come as "%20".
std::size_t Decode(void*, MHD_Connection*, char* value) {
    // This must come before the unescaping: "a+b%20c" arrives here as "a b%20c", and afterwards
    // both blanks would look the same.
    std::replace(value, value + std::strlen(value), ' ', Question::ListBreak);
    return MHD_http_unescape(value);
}

MHD_Result Send(MHD_Connection* connection, Answer answer) {
    // The library closes the descriptor of a file together with the response. A text must be
    // copied, since `answer` ends with this function but the sending goes on after it.
    MHD_Response* response =
        answer.file
            ? MHD_create_response_from_fd(answer.file->Size(), answer.file->Descriptor())
            : MHD_create_response_from_buffer(answer.text.size(), answer.text.data(), MHD_RESPMEM_MUST_COPY);
    if (!response)
        return MHD_NO;
    // A browser must not run what a player has sent.
    MHD_add_response_header(response, MHD_HTTP_HEADER_CONTENT_TYPE,
                            answer.file ? "application/octet-stream" : "text/plain; charset=utf-8");
    MHD_add_response_header(response, "X-Content-Type-Options", "nosniff");
    if (!answer.reason.empty())
        MHD_add_response_header(response, HttpServer::ReasonHeader, answer.reason.c_str());
    if (!answer.copy.empty())
        MHD_add_response_header(response, HttpServer::CopyHeader, PercentEncoded(answer.copy).c_str());
    MHD_add_response_header(response, MHD_HTTP_HEADER_CACHE_CONTROL, "no-store");
    const MHD_Result result = MHD_queue_response(connection, answer.status, response);
    // Queueing took a reference of its own, so this gives up only ours, and the response lives
    // until it has been sent.
    MHD_destroy_response(response);
    return result;
}

}  // namespace

/// A question while it arrives.
struct HttpServer::Exchange {
    Question question;
    // Stays null where `refusal` is set; `Begin` sets one of the two.
    Endpoint* endpoint = nullptr;
    std::optional<Answer> refusal;
    /// Takes a form apart, where it is one.
    std::unique_ptr<MHD_PostProcessor, MHD_Result (*)(MHD_PostProcessor*)> form{nullptr,
                                                                                MHD_destroy_post_processor};
    // This question's share of `bytesArriving`, which `End` takes off again.
    std::size_t received = 0;
};

/// What the library calls. It is written in C, so no exception may pass through it.
struct HttpServer::Hooks {
    static MHD_Result Admit(void* self, const sockaddr* from, socklen_t) {
        HttpServer& server = *static_cast<HttpServer*>(self);
        const in_addr address = AddressIn(from);
        // Guards both the counts of lines and `greetingsOfAddress`.
        const std::lock_guard lock(server.lineTurn);
        // A lookup with [] would leave an empty entry for an address that is then refused.
        const auto lines = server.linesOfAddress.find(address.s_addr);
        const bool hasTooMany =
            lines != server.linesOfAddress.end() && lines->second >= MostConnectionsOfAddress;
        // A proxy brings everybody.
        if (hasTooMany && !IsThisComputer(address))
            return MHD_NO;
        // The order matters: the quota is used up only by encrypted connections that do not come
        // from 127.0.0.1.
        if (!server.certificate || ntohl(address.s_addr) == INADDR_LOOPBACK ||
            server.greetingsOfAddress.Take(std::to_string(address.s_addr), Now()))
            return MHD_YES;
        server.NoteHeldOff(std::string("refused: ") + TooManyQuestions);
        return MHD_NO;
    }

    /// First with the head, then with each piece of the body, last with nothing.
    static MHD_Result Take(void* self, MHD_Connection* connection, const char* path, const char* method,
                           const char*, const char* piece, std::size_t* size, void** state) try {
        HttpServer& server = *static_cast<HttpServer*>(self);
        auto* exchange = static_cast<Exchange*>(*state);
        // A null state marks the first call for a question. The library's pointer then owns the
        // exchange until `End` takes it back, even if a later call fails.
        if (!exchange) {
            *state = exchange = server.Begin(connection, path, method).release();
            if (!exchange->refusal)
                return MHD_YES;
            server.NoteIfTooOften(*exchange->refusal);
            return Send(connection, *exchange->refusal);
        }
        // The refusal has been queued already, so a further call for this question ends the
        // connection.
        if (exchange->refusal)
            return MHD_NO;

        if (*size == 0) {
            // The time spent waiting for a turn and working is not the asker's, so no deadline
            // runs meanwhile. Afterwards there is a new one for the sending: with 10 seconds of
            // patience, an answer of 1,000,000 bytes has 60.
            server.deadlines.Lift(SocketOf(connection));
            const Answer answer = server.Reply(*exchange);
            server.NoteIfTooOften(answer);
            server.deadlines.Give(
                SocketOf(connection),
                server.patience + TimeFor(answer.file ? answer.file->Size() : answer.text.size()));
            return Send(connection, answer);
        }
        server.deadlines.Extend(SocketOf(connection), TimeFor(*size), server.patience);
        // Setting the size to 0 tells the library that the whole piece was used; otherwise it
        // would offer the rest again.
        return server.Add(*exchange, {piece, std::exchange(*size, 0)}) ? MHD_YES : MHD_NO;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "The web service failed to take a question: %s\n", error.what());
        return MHD_NO;
    }

    static MHD_Result TakeFile(void* question, MHD_ValueKind, const char* field, const char*, const char*,
                               const char*, const char* piece, std::uint64_t, std::size_t size) {
        // A file comes in several pieces, so each is put behind those before it.
        static_cast<Question*>(question)->files[field ? field : ""].append(piece, size);
        return MHD_YES;
    }

    static void Watch(void* self, MHD_Connection* connection, void**, MHD_ConnectionNotificationCode news) {
        HttpServer& server = *static_cast<HttpServer*>(self);
        const bool isNew = news == MHD_CONNECTION_NOTIFY_STARTED;
        server.CountLine(PeerOf(connection).s_addr, isNew);
        if (isNew) {
            if (server.certificate)
                server.certificate->ProveWith(static_cast<gnutls_session_t>(
                    MHD_get_connection_info(connection, MHD_CONNECTION_INFO_GNUTLS_SESSION)->tls_session));
            server.deadlines.Give(SocketOf(connection), server.patience, true);
            // The new connection is counted too: with a limit of 900, the 901st causes a cut. The
            // library's own limit is higher by `SpareConnections`, so that the new one gets this
            // far.
            if (++server.connections > server.mostConnections)
                server.CutSlowest("cut off, since there were too many connections");
        } else {
            // The system gives the number of a closed socket to a later one, which must not
            // inherit this deadline.
            server.deadlines.Lift(SocketOf(connection));
            --server.connections;
        }
    }

    static void End(void* self, MHD_Connection* connection, void** state, MHD_RequestTerminationCode) {
        HttpServer& server = *static_cast<HttpServer*>(self);
        // Clearing the state makes the next question on this connection start with `Begin` again.
        const std::unique_ptr<Exchange> exchange(static_cast<Exchange*>(std::exchange(*state, nullptr)));
        if (exchange)
            server.bytesArriving -= exchange->received;
        // The connection may stay open for another question, and has this long to send it.
        server.deadlines.Give(SocketOf(connection), server.patience, true);
    }
};

// 6000 questions a minute allow 1200 greetings a minute, thus 600 in 30 seconds. The division is
// one of integers, so fewer than 5 questions would give 0; the maximum keeps it at 1, or nobody
// could connect by HTTPS.
HttpServer::HttpServer(const Settings& settings, Endpoints endpoints, Database* database)
    : endpoints(std::move(endpoints)),
      database(database),
      patience(settings.secondsForQuestion),
      mostConnections(settings.mostConnections),
      mostBytesArriving(settings.mostBytesArriving),
      questionsOfAddress(settings.questionsPerMinute, Quota::Minute),
      greetingsOfAddress(std::max(1, int(settings.questionsPerMinute / QuestionsForConnection *
                                         SecondsAtOnce / Quota::Minute)),
                         SecondsAtOnce),
      daemon(nullptr, MHD_stop_daemon) {
    slowTurns[std::size_t(SlowWork::Phrase)][1].Widen(PhrasesAtOnce);
    unsigned flags = MHD_USE_AUTO_INTERNAL_THREAD | MHD_USE_THREAD_PER_CONNECTION;
    // The library takes the address and the port from here, and then ignores the port in the call
    // that starts it.
    sockaddr_in place{.sin_family = AF_INET,
                      .sin_port = htons(static_cast<std::uint16_t>(settings.port)),
                      .sin_addr = {htonl(settings.isLocal ? INADDR_LOOPBACK : INADDR_ANY)}};
    std::vector<MHD_OptionItem> options{
        {MHD_OPTION_SOCK_ADDR, 0, &place},
        {MHD_OPTION_CONNECTION_LIMIT, settings.mostConnections + SpareConnections},
        {MHD_OPTION_THREAD_STACK_SIZE, StackOfConnection, nullptr},
        {MHD_OPTION_UNESCAPE_CALLBACK, reinterpret_cast<std::intptr_t>(&Decode), nullptr}};
    // Either path alone turns HTTPS on, so leaving one out does not lead to plain HTTP.
    if (!settings.certificate.empty() || !settings.privateKey.empty()) {
        // It must be there before the daemon starts, since `Admit` and `Watch` look at it to tell
        // whether connections are encrypted.
        certificate = std::make_unique<Certificate>(settings.certificate, settings.privateKey);
        flags |= MHD_USE_TLS;
        options.push_back({MHD_OPTION_HTTPS_CERT_CALLBACK, 0, reinterpret_cast<void*>(&Certificate::Choose)});
    }
    options.push_back({MHD_OPTION_END});

    // From here on the hooks may run in other threads, even before the constructor returns, so all
    // that they use must be ready.
    daemon.reset(MHD_start_daemon(flags, static_cast<std::uint16_t>(settings.port), &Hooks::Admit, this,
                                  &Hooks::Take, this, MHD_OPTION_NOTIFY_COMPLETED, &Hooks::End, this,
                                  MHD_OPTION_NOTIFY_CONNECTION, &Hooks::Watch, this, MHD_OPTION_ARRAY,
                                  options.data(), MHD_OPTION_END));
    if (daemon)
        return;
    const std::string other = OtherUserOfPort(settings.port);
    throw std::runtime_error(
        "The web service can't listen on TCP port " + std::to_string(settings.port) +
        (other.empty() ? "; is it taken?"
                       : ", which a program of the user \"" + other +
                             "\" has. A game keeps it as long as it is played: ask them to end it, or choose "
                             "another port with --web-port"));
}

// The daemon is the last member and so goes first: stopping it ends its threads while the mutexes
// and maps they use still exist. The destructor stands here because `Certificate` is incomplete in
// the header.
HttpServer::~HttpServer() = default;

void HttpServer::RenewCertificate() {
    if (certificate)
        certificate->Renew();
}

std::map<std::string, int> HttpServer::TakeHeldOff() {
    const std::lock_guard lock(noteTurn);
    // Taken and emptied under one lock, so no count is lost or told twice.
    return std::exchange(heldOff, {});
}

void HttpServer::NoteHeldOff(const std::string& why) {
    const std::lock_guard lock(noteTurn);
    ++heldOff[why];
}

void HttpServer::NoteIfTooOften(const Answer& answer) {
    // The text is the service's own.
    if (answer.status == Answer::TooOften)
        NoteHeldOff("refused: " + answer.text);
}

void HttpServer::CountLine(std::uint32_t address, bool isNew) {
    const std::lock_guard lock(lineTurn);
    unsigned& count = linesOfAddress[address];
    // The -1 becomes the largest unsigned number, and the sum wraps around: 1 and -1 give 0. This
    // relies on each end having had its start.
    count += isNew ? 1 : -1;
    // Keeps the map no larger than the number of addresses that are connected.
    if (count == 0)
        linesOfAddress.erase(address);
}

void HttpServer::CutSlowest(const char* why) {
    deadlines.CutSlowest();
    NoteHeldOff(why);
}

// Where the settings ask for port 0, this is the one that the system chose.
int HttpServer::Port() const {
    return MHD_get_daemon_info(daemon.get(), MHD_DAEMON_INFO_BIND_PORT)->port;
}

std::unique_ptr<HttpServer::Exchange> HttpServer::Begin(MHD_Connection* connection, const char* path,
                                                        std::string_view method) {
    auto exchange = std::make_unique<Exchange>();
    Question& question = exchange->question;
    question.isPost = method == "POST";
    question.key = Header(connection, KeyHeader);
    question.version = Header(connection, VersionHeader);
    question.address = AskerOf(connection);
    question.time = Now();
    MHD_get_connection_values_n(connection, MHD_GET_ARGUMENT_KIND, AddToQuery, &question);
    // The processor keeps a pointer to `question`, so the exchange must not move; it stays in its
    // place on the heap while its owner changes.
    if (Header(connection, MHD_HTTP_HEADER_CONTENT_TYPE).starts_with("multipart/form-data"))
        exchange->form.reset(MHD_create_post_processor(connection, 16 << 10, &Hooks::TakeFile, &question));
    deadlines.Give(SocketOf(connection), patience);

    const auto found = endpoints.find(path);
    // A missing length counts as 0 and passes here; `Add` then counts what really comes. One too
    // large for the type becomes the largest number and is refused.
    const std::size_t length =
        std::strtoull(Header(connection, MHD_HTTP_HEADER_CONTENT_LENGTH).c_str(), nullptr, 10);
    const auto comesTooOften = [&] {
        // Held only for the count, not while an endpoint is asked for its limit.
        const std::lock_guard lock(quotaTurn);
        return !questionsOfAddress.Take(question.address, question.time);
    };
    // The quota comes first, so questions for unknown paths use it up too. The length is compared
    // last, when `found` is known to be an endpoint.
    if (comesTooOften())
        exchange->refusal = {Answer::TooOften, TooManyQuestions};
    else if (found == endpoints.end() || (method != "GET" && method != "POST"))
        exchange->refusal = {Answer::Unknown, "There is nothing here"};
    else if (length > found->second->LongestBody(question))
        exchange->refusal = {Answer::TooLarge, "This is too large"};
    else
        exchange->endpoint = found->second;
    return exchange;
}

// With a limit of 1000 and 900 received, a piece of 200 is turned down before it is counted, so
// `End` takes off just the 900.
bool HttpServer::Add(Exchange& exchange, std::string_view piece) {
    // One that did not tell its length can only be cut off.
    if (exchange.received + piece.size() > exchange.endpoint->LongestBody(exchange.question))
        return false;
    exchange.received += piece.size();
    // The sum includes this piece, which is still taken in when it goes beyond the limit.
    if ((bytesArriving += piece.size()) > mostBytesArriving)
        CutSlowest("cut off, since too much came at once");
    // What comes in a form goes to `files` by way of `TakeFile`, and `body` stays empty.
    if (exchange.form)
        return MHD_post_process(exchange.form.get(), piece.data(), piece.size()) == MHD_YES;
    exchange.question.body.append(piece);
    return true;
}

Answer HttpServer::Reply(Exchange& exchange) try {
    // No turn is held here, so this may run while another thread is in an endpoint.
    if (std::optional<Answer> answer = exchange.endpoint->ReplyAtOnce(exchange.question))
        return *std::move(answer);
    AddressTurns::Lock fair(turnsOfAddresses, turn, exchange.question.address);
    std::unique_lock lock(fair);
    // Lets an endpoint do slow work without keeping `turn` from the others. The work must not
    // touch what `turn` guards, and what the endpoint read before may have changed when it
    // returns. The function refers to locals of `Reply`, so it must not be called after the
    // endpoint has replied.
    exchange.question.aside = [&](SlowWork kind, std::size_t bytes, const std::function<void()>& work) {
        // 1,048,576 bytes still go to the second queue, one more to the first.
        RareFirst::Lock slowTurn(slowTurns.at(std::size_t(kind)).at(bytes <= LargestSmallWork),
                                 exchange.question.address);
        lock.unlock();
        try {
            AddressTurns::Lock fairSlow(slowTurnsOfAddresses, slowTurn, exchange.question.address);
            // Released at the end of the try block, so no thread waits for `turn` while it holds
            // up other slow work.
            const std::lock_guard slowLock(fairSlow);
            work();
        } catch (...) {
            // The endpoint may catch the exception and go on, so it must have its turn back first.
            lock.lock();
            throw;
        }
        lock.lock();
    };
    // Compared under `turn`, this shows whether something was written. If others write during
    // `aside`, that counts too, and this question secures it as well.
    const long before = database ? database->Written() : 0;
    Answer answer = exchange.endpoint->Reply(exchange.question);
    const bool hasWritten = database && database->Written() != before;
    // Others can have their turn while the database is secured. The answer still waits for it, and
    // if it throws, the asker gets a refusal instead.
    lock.unlock();
    if (hasWritten)
        database->Secure();
    return answer;
} catch (const std::exception& error) {
    std::fprintf(stderr, "The web service failed to answer: %s\n", error.what());
    return Refused(WebRefusal::ServiceHasFailed);
}
