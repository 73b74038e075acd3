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

GuestWork::Guest& GuestWork::Known(int player) {
    // In a second a guest may cost a tenth, and at once as much as three frames.
    constexpr double Share = 0.1, Rush = 0.3;
    // Enough to move all things of a full map twice in a row.
    constexpr double Bytes = 100'000, BytesInRush = 12;
    constexpr double Answers = 50, Moment = 1;
    const double now = RealNow();
    return guests
        .try_emplace(player, Guest{{Share, Rush, now}, {Bytes, BytesInRush, now}, {Answers, Moment, now}, {}})
        .first->second;
}

bool GuestWork::MayAnswer(int player) {
    return Known(player).answers.Spend(1, RealNow());
}

bool GuestWork::Take(int player, std::function<void()> work) {
    // Somebody may move all things of a full map together.
    constexpr std::size_t MostWaiting = 1000;
    Guest& guest = Known(player);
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
    while (!guest.waiting.empty() && guest.seconds.IsLeft(RealNow()) && guest.bytes.IsLeft(RealNow())) {
        const auto start = Watch::now();
        const std::function<void()> work = std::move(guest.waiting.front());
        guest.waiting.pop_front();
        elsewhere = 0;
        told = 0;
        work();
        guest.seconds.Take(std::chrono::duration<double>(Watch::now() - start).count() + elsewhere);
        guest.bytes.Take(double(told));
    }
}
