#include <algorithm>
#include <array>
#include <charconv>
#include <chrono>
#include <csignal>
#include <cstdio>
#include <exception>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>

#include "engine/rooms/EnetService.h"

// The room service: where copies of the game meet.

namespace {

volatile std::sig_atomic_t isEnding = 0;

struct Option {
    const char* name;
    int EnetServiceSettings::* setting;
    int highest;
};

/// ./serve --help explains them.
constexpr std::array Options{
    Option{"--port", &EnetServiceSettings::port, 65535},
    Option{"--clients", &EnetServiceSettings::mostClients, 4095},
    Option{"--clients-per-address", &EnetServiceSettings::mostClientsPerAddress, 4095},
};

EnetServiceSettings ReadSettings(std::span<char*> words) {
    EnetServiceSettings settings;
    for (std::size_t i = 0; i < words.size(); i += 2) {
        const auto option = std::ranges::find(Options, std::string_view(words[i]), &Option::name);
        if (option == Options.end())
            throw std::invalid_argument("There is no option " + std::string(words[i]) +
                                        "; see ./serve --help");
        const std::string_view text = i + 1 < words.size() ? words[i + 1] : "";
        int& value = settings.*option->setting;
        const auto [end, error] = std::from_chars(text.begin(), text.end(), value);
        if (error != std::errc() || end != text.end() || value < 1 || value > option->highest)
            throw std::invalid_argument(std::string(option->name) + " needs a number from 1 to " +
                                        std::to_string(option->highest));
    }
    return settings;
}

void WriteReport(EnetService& service) {
    const ServiceReport done = service.TakeReport();
    if (done.received > 0)
        std::printf("%d clients in %d rooms; %ld messages received, %ld sent; %d clients lost\n",
                    service.Host().ClientCount(), service.Host().RoomCount(), done.received, done.sent,
                    done.lost);
    for (const auto& [offence, count] : service.Host().TakeOffences())
        std::printf("Dropped %d clients for sending %s\n", count, offence.c_str());
    std::fflush(stdout);
}

void Run(const EnetServiceSettings& settings) {
    EnetService service(settings);
    std::printf("The room service listens on UDP port %d\n", service.Port());
    std::fflush(stdout);
    using Clock = std::chrono::steady_clock;
    for (auto nextReport = Clock::now(); !isEnding;) {
        service.Serve(10);
        if (Clock::now() < nextReport)
            continue;
        nextReport = Clock::now() + std::chrono::minutes(1);
        WriteReport(service);
    }
    std::puts("The room service ends");
}

}  // namespace

int main(int count, char** words) {
    const std::span arguments(words + 1, static_cast<std::size_t>(count - 1));
    std::signal(SIGINT, [](int) { isEnding = 1; });
    std::signal(SIGTERM, [](int) { isEnding = 1; });
    try {
        Run(ReadSettings(arguments));
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
