#include "game/editor/draft/GuestWork.h"

#include <chrono>
#include <utility>

#include "engine/Game.h"
#include "engine/time/Clock.h"

namespace {

double RealNow() {
    return Game::Current()->clock.RealNow();
}

}  // namespace

bool GuestWork::Take(int player, std::function<void()> work) {
    // In a second a guest may cost a tenth, and at once as much as three frames.
    constexpr double Share = 0.1, Rush = 0.3;
    // Somebody may move all things of a full map together.
    constexpr std::size_t MostWaiting = 1000;
    Guest& guest = guests.try_emplace(player, Guest{{Share, Rush, RealNow()}, {}}).first->second;
    if (guest.waiting.size() >= MostWaiting)
        return false;
    guest.waiting.push_back(std::move(work));
    if (guest.waiting.size() == 1)
        GoOnWith(guest);
    return true;
}

void GuestWork::Step() {
    for (auto& [player, guest] : guests)
        GoOnWith(guest);
}

void GuestWork::GoOnWith(Guest& guest) {
    using Watch = std::chrono::steady_clock;
    while (!guest.waiting.empty() && guest.seconds.IsLeft(RealNow())) {
        const auto start = Watch::now();
        const std::function<void()> work = std::move(guest.waiting.front());
        guest.waiting.pop_front();
        elsewhere = 0;
        work();
        guest.seconds.Take(std::chrono::duration<double>(Watch::now() - start).count() + elsewhere);
    }
}
