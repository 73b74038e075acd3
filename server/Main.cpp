/*
 * Starts the room and web services with the settings from the command line and keeps them going
 * until a signal asks for the end. From main the way leads either to a Companion beside one game
 * or to Run, whose loop serves the rooms, reads the certificate again when asked, and writes a
 * report about once a minute. The signal handlers do no more than set two flags, which are acted
 * on outside them. An exception that reaches main is printed and makes the exit code 1.
 */
#include <sys/resource.h>

#include <algorithm>
#include <charconv>
#include <chrono>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <exception>
#include <limits>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>

#include "engine/rooms/EnetService.h"
#include "server/web/Companion.h"
#include "server/web/WebService.h"

// The room service, where copies of the game meet, and the web service, which keeps their progress.

namespace {

// Of this type because a signal handler may interrupt the program anywhere, and a plain write to
// such a flag is allowed there while printing or locking is not.
volatile std::sig_atomic_t isEnding = 0, isRenewing = 0;

struct Settings {
    EnetServiceSettings rooms;
    WebServiceSettings web;
    /// The process of the game for which this is the companion; 0 when it is for everybody.
    int game = 0;
};

int ReadNumber(const std::string& option, std::string_view text, int lowest, int highest) {
    int value = 0;
    const auto [end, error] = std::from_chars(text.begin(), text.end(), value);
    // The whole text must be a number: "80x" stops before the end, an empty text or one too large
    // for an int gives an error, and from_chars takes neither leading spaces nor a plus sign.
    if (error != std::errc() || end != text.end() || value < lowest || value > highest)
        throw std::invalid_argument(option + " needs a number from " + std::to_string(lowest) + " to " +
                                    std::to_string(highest));
    return value;
}

std::string UsualDatabase() {
    // A variable that is set but empty counts as missing, or the path would begin at the root of
    // the file system.
    if (const char* data = std::getenv("XDG_DATA_HOME"); data && *data)
        return std::string(data) + "/keltars-service/web.sqlite";
    if (const char* home = std::getenv("HOME"); home && *home)
        return std::string(home) + "/.local/share/keltars-service/web.sqlite";
    throw std::invalid_argument("The database has no place. Name a file with --database");
}

/// ./serve --help explains the options.
Settings ReadSettings(std::span<char*> words) {
    Settings settings;
    // Words come in pairs of option and value. When an option is given twice, the later value
    // stands.
    for (std::size_t i = 0; i < words.size(); i += 2) {
        const std::string option = words[i];
        // Called only in the branches of known options, so an unknown last word is reported as
        // unknown and not as lacking a value.
        const auto text = [&] {
            if (i + 1 == words.size())
                throw std::invalid_argument(option + " needs a value; see ./serve --help");
            return std::string(words[i + 1]);
        };
        if (option == "--port")
            settings.rooms.port = ReadNumber(option, text(), 0, 65535);
        else if (option == "--clients")
            settings.rooms.mostClients = ReadNumber(option, text(), 1, 4095);
        else if (option == "--clients-per-address")
            settings.rooms.mostClientsPerAddress = ReadNumber(option, text(), 1, 4095);
        else if (option == Companion::PortOption)
            settings.web.port = ReadNumber(option, text(), 0, 65535);
        else if (option == "--web-requests")
            settings.web.questionsPerMinute = ReadNumber(option, text(), 1, 1'000'000);
        else if (option == "--database")
            settings.web.file = text();
        else if (option == "--published")
            settings.web.published = text();
        else if (option == "--galaxy-day")
            settings.web.galaxyDay = ReadNumber(option, text(), 1, 86400);
        else if (option == Companion::Option)
            settings.game = ReadNumber(option, text(), 1, std::numeric_limits<int>::max());
        else if (option == "--certificate")
            settings.web.certificate = text();
        else if (option == "--private-key")
            settings.web.privateKey = text();
        else if (option == "--signing-prefix")
            settings.web.signingPrefix = text();
        else
            throw std::invalid_argument("There is no option " + option + "; see ./serve --help");
    }
    // Asked for after all options are read, so a missing home directory is no error for those who
    // name a file themselves.
    if (settings.web.file.empty())
        settings.web.file = UsualDatabase();
    return settings;
}

void WriteReport(EnetService& service, WebService& web) {
    // The counts are of interest only when something happened, so a quiet minute leaves out its
    // lines.
    const ServiceReport done = service.TakeReport();
    if (done.received > 0)
        std::printf("%d clients in %d rooms; %ld messages received, %ld sent; %d clients lost\n",
                    service.Host().ClientCount(), service.Host().RoomCount(), done.received, done.sent,
                    done.lost);
    if (const int announced = web.TakeAnnounced(); announced > 0)
        std::printf("%d new games were announced\n", announced);
    for (const auto& [why, count] : web.TakeHeldOff())
        std::printf("%d web requests were %s\n", count, why.c_str());
    for (const auto& [offence, count] : service.Host().TakeOffences())
        std::printf("Dropped %d clients for sending %s\n", count, offence.c_str());
    // Output into a file or pipe is held in a buffer, and a report could otherwise show up much
    // later.
    std::fflush(stdout);
}

/// Each connection may be sending a file.
void AllowManyFiles() {
    rlimit files{};
    getrlimit(RLIMIT_NOFILE, &files);
    // Sets the soft limit to 4096, or to the hard limit if that is lower: a hard limit of 1024
    // gives 1024. The hard limit stays as it was, since raising it takes special rights.
    files.rlim_cur = std::min<rlim_t>(files.rlim_max, 4096);
    setrlimit(RLIMIT_NOFILE, &files);
}

// Takes its own copy of the settings, as isLocal is set here and those in main are const.
void RunBesideGame(Settings settings) {
    settings.web.isLocal = true;
    Companion(settings.game).Serve(settings.web, isEnding);
}

// Catches its own errors, so a certificate that can't be read doesn't leave the loop in Run and
// end both services.
void RenewCertificate(WebService& web) try {
    web.RenewCertificate();
    std::puts("The certificate was read again");
    std::fflush(stdout);
} catch (const std::exception& error) {
    std::fprintf(stderr, "The old certificate stays in use. %s\n", error.what());
}

/// With a certificate there may be a new one. Without, the terminal has gone, for all who haven't said that
/// this doesn't matter.
void HeedHangUp(bool hasCertificate) {
    // Without a certificate, the value that signal returns tells what held before. If hang-ups
    // were ignored, as under nohup, that is put back and the services outlive the terminal.
    if (hasCertificate)
        std::signal(SIGHUP, [](int) { isRenewing = 1; });
    else if (std::signal(SIGHUP, [](int) { isEnding = 1; }) == SIG_IGN)
        std::signal(SIGHUP, SIG_IGN);
}

void Run(Settings settings) {
    // The room service comes first because the web service is told its port. The port is asked of
    // the service and not taken from the settings, where it may be 0.
    EnetService service(settings.rooms);
    settings.web.roomPort = service.Port();
    Companion::LetStandBack(settings.web.port);
    WebService web(settings.web);
    std::printf("The room service listens on UDP port %d\n", service.Port());
    std::printf("The web service listens on TCP port %d and keeps its records in %s\n", web.Port(),
                settings.web.file.c_str());
    std::fflush(stdout);
    using Clock = std::chrono::steady_clock;
    // The first report is due at once and later ones a minute after the last. A steady clock keeps
    // this so when the system's time is changed.
    for (auto nextReport = Clock::now(); !isEnding;) {
        service.Serve();
        if (isRenewing) {
            // Cleared before the work, so that a signal which arrives during the renewal leads to
            // another one. Cleared afterwards, it would be lost.
            isRenewing = 0;
            RenewCertificate(web);
        }
        if (Clock::now() < nextReport)
            continue;
        nextReport = Clock::now() + std::chrono::minutes(1);
        WriteReport(service, web);
    }
    std::puts("The services end");
}

}  // namespace

int main(int count, char** words) {
    const std::span arguments(words + 1, static_cast<std::size_t>(count - 1));
    // Set before any service starts, so that a signal during the start is remembered and Run's
    // loop ends at its first look.
    std::signal(SIGINT, [](int) { isEnding = 1; });
    std::signal(SIGTERM, [](int) { isEnding = 1; });
    try {
        const Settings settings = ReadSettings(arguments);
        // Needs the settings, because the meaning of a hang-up depends on whether a certificate
        // was named.
        HeedHangUp(!settings.web.certificate.empty());
        AllowManyFiles();
        settings.game > 0 ? RunBesideGame(settings) : Run(settings);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
