#pragma once

#include <array>
#include <atomic>
#include <cstdint>
#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <string_view>

#include "server/web/AddressTurns.h"
#include "server/web/Database.h"
#include "server/web/Deadlines.h"
#include "server/web/Endpoint.h"
#include "server/web/Quota.h"
#include "server/web/RareFirst.h"

class Certificate;
struct MHD_Connection;
struct MHD_Daemon;

/// Takes questions from the network to their endpoints, for as long as it lives. Each connection has a
/// thread, but only one is in an endpoint at a time, unless that can answer at once.
class HttpServer {
public:
    /// The header in which the game sends its key.
    static constexpr const char* KeyHeader = "X-Installation-Key";
    /// The header in which it says which games it can play with.
    static constexpr const char* VersionHeader = "X-Game-Version";
    /// The header in which it reads why it was refused.
    static constexpr const char* ReasonHeader = "X-Refusal";
    /// The header in which it reads what else was kept, percent-encoded.
    static constexpr const char* CopyHeader = "X-Kept-Copy";

    struct Settings {
        /// TCP; 0 takes any that is free.
        int port = 8055;
        /// Only for games on the same computer.
        bool isLocal = false;
        /// Files in PEM form. With them it speaks HTTPS, and only that.
        std::string certificate, privateKey;
        /// Of one address. A household that looks through maps asks for hundreds of small pictures, and a
        /// school class that looks for opponents nearly as often as this.
        int questionsPerMinute = 6000;
        /// For a question to arrive, and again for its answer to be taken. A body earns more as it comes.
        double secondsForQuestion = 10;
        /// Beyond these, whoever is slowest gives way to whoever has come last.
        int mostConnections = 900;
        std::size_t mostBytesArriving = 256 << 20;
    };
    /// By path. They must outlive the server.
    using Endpoints = std::map<std::string, Endpoint*, std::less<>>;

    /// Throws when it can't listen. What an endpoint has written into the database is secured before its
    /// answer leaves.
    HttpServer(const Settings& settings, Endpoints endpoints, Database* database = nullptr);
    ~HttpServer();

    int Port() const;
    /// Reads the files of the certificate again, for whoever connects from now on. Where that fails it
    /// throws, and the old one stays.
    void RenewCertificate();
    /// What was held off since the last call, and how often. It says nothing of whom.
    std::map<std::string, int> TakeHeldOff();

private:
    struct Exchange;
    struct Hooks;
    using Seconds = Deadlines::Seconds;

    /// With the head of a question, before its body.
    std::unique_ptr<Exchange> Begin(MHD_Connection* connection, const char* path, std::string_view method);

    /// A piece of its body. False when there is too much of it.
    bool Add(Exchange& exchange, std::string_view piece);
    Answer Reply(Exchange& exchange);
    /// Of that address; one more, or one less.
    void CountLine(std::uint32_t address, bool isNew);
    void CutSlowest(const char* why);
    void NoteHeldOff(const std::string& why);
    void NoteIfTooOften(const Answer& answer);

    Endpoints endpoints;
    Database* database;
    const Seconds patience;
    const int mostConnections;
    const std::size_t mostBytesArriving;
    AddressTurns turnsOfAddresses, slowTurnsOfAddresses;
    std::atomic<int> connections = 0;
    std::atomic<std::size_t> bytesArriving = 0;
    Deadlines deadlines;
    /// Whoever holds it may have an endpoint reply.
    std::mutex turn;
    /// Slow work takes much memory. The second of each kind is for small ones, and for phrases.
    std::array<std::array<RareFirst, 2>, std::size_t(SlowWork::Count)> slowTurns;
    std::mutex quotaTurn;
    Quota questionsOfAddress;
    std::mutex noteTurn;
    std::map<std::string, int> heldOff;
    std::mutex lineTurn;
    std::map<std::uint32_t, unsigned> linesOfAddress;
    /// Encrypted connections that begin: each costs a signature, whatever it asks.
    Quota greetingsOfAddress;
    std::unique_ptr<Certificate> certificate;
    std::unique_ptr<MHD_Daemon, void (*)(MHD_Daemon*)> daemon;
};
