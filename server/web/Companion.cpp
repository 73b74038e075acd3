#include "server/web/Companion.h"

#include <fcntl.h>
#include <netinet/in.h>
#include <poll.h>
#include <sys/file.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <csignal>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <optional>
#include <string>
#include <thread>
#include <vector>

#include "engine/text/NumberText.h"

// This header forgets to say that it is one of C.
extern "C" {
#include <sys/pidfd.h>
}

namespace {

using Clock = std::chrono::steady_clock;
using namespace std::chrono_literals;

constexpr auto Moment = 300ms;

volatile std::sig_atomic_t standsBack = 0;

/// For which port a command line starts a companion; none when it starts something else.
std::optional<int> PortOfCompanion(std::istream& line) {
    std::vector<std::string> words;
    for (std::string word; std::getline(line, word, '\0');)
        words.push_back(word);
    if (words.size() < 2 || !words[0].ends_with("/server") || words[1] != Companion::Option)
        return std::nullopt;
    const auto port = std::ranges::find(words, Companion::PortOption);
    return words.end() - port < 2 ? WebServiceSettings{}.port : ReadInt(port[1]);
}

/// Of this computer and for that port, but for this process itself.
std::vector<pid_t> Others(int port) {
    std::vector<pid_t> found;
    std::error_code gone;
    for (const auto& process : std::filesystem::directory_iterator("/proc", gone)) {
        const int id = ReadInt(process.path().filename().string()).value_or(0);
        std::ifstream line(process.path() / "cmdline");
        if (id > 0 && id != getpid() && PortOfCompanion(line) == port)
            found.push_back(id);
    }
    return found;
}

bool IsFree(int port) {
    const int line = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    const int yes = 1;
    setsockopt(line, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof(yes));
    const sockaddr_in place{.sin_family = AF_INET, .sin_port = htons(static_cast<std::uint16_t>(port))};
    const bool isFree = bind(line, reinterpret_cast<const sockaddr*>(&place), sizeof(place)) == 0;
    close(line);
    return isFree;
}

/// To begin a service. While it lasts, other companions with these records wait for theirs: of two that start
/// together, the second would put aside the new records of the first, or end because the port is taken.
class Turn {
public:
    explicit Turn(const std::string& file) {
        const std::filesystem::path folder = std::filesystem::absolute(file).parent_path();
        std::filesystem::create_directories(folder);
        lock = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
        flock(lock, LOCK_EX);
    }
    ~Turn() { close(lock); }
    Turn(const Turn&) = delete;

private:
    int lock;
};

/// Nobody is there to mend them, and without them there would be no service.
void PutDamagedRecordsAside(const std::string& file) {
    if (!Database::IsDamaged(file))
        return;
    std::string aside;
    for (int number = 1; aside.empty() || std::filesystem::exists(aside); ++number)
        aside = file + ".damaged-" + std::to_string(number);
    // All that belongs to them keeps its place beside them.
    for (const char* part : {"", "-wal", "-shm", "-maps", "-logs"})
        if (std::filesystem::exists(file + part))
            std::filesystem::rename(file + part, aside + part);
    std::fprintf(
        stderr,
        "The web service's records in %s are damaged. They lie in %s now, and new ones begin; each game "
        "brings its progress again.\n",
        file.c_str(), aside.c_str());
}

}  // namespace

Companion::Companion(pid_t game) : game(pidfd_open(game, 0)) {
    std::signal(SIGUSR1, [](int) { standsBack = 1; });
    // What ends one game in a terminal must not end the service of the others.
    setsid();
}

Companion::~Companion() {
    close(game);
}

bool Companion::IsGameAlive() const {
    pollfd end{.fd = game, .events = POLLIN};
    if (game >= 0 && poll(&end, 1, Moment.count()) <= 0)
        return true;
    std::this_thread::sleep_for(Moment);
    return false;
}

void Companion::Serve(const WebServiceSettings& settings, const volatile std::sig_atomic_t& isEnding) {
    std::optional<WebService> service;
    for (Clock::time_point mayServeAt; !isEnding;) {
        if (standsBack) {
            standsBack = 0;
            service.reset();
            mayServeAt = Clock::now() + 5s;
        }
        if (!service && Clock::now() >= mayServeAt && IsFree(settings.port)) {
            const Turn turn(settings.file);
            // Another may have begun meanwhile.
            if (IsFree(settings.port)) {
                PutDamagedRecordsAside(settings.file);
                service.emplace(settings);
            }
        }
        if (!IsGameAlive() && (!service || Others(settings.port).empty()))
            return;
    }
}

void Companion::LetStandBack(int port) {
    if (IsFree(port))
        return;
    const std::vector<pid_t> companions = Others(port);
    for (const pid_t companion : companions)
        kill(companion, SIGUSR1);
    for (const auto end = Clock::now() + 3s; Clock::now() < end && !companions.empty() && !IsFree(port);)
        std::this_thread::sleep_for(20ms);
}
