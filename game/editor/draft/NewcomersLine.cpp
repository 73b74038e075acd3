#include "game/editor/draft/NewcomersLine.h"

#include <optional>

#include "engine/Game.h"
#include "engine/PerGame.h"
#include "engine/rooms/Allowance.h"
#include "engine/time/Clock.h"

namespace {

/// Of bytes.
PerGame<std::optional<Allowance>> line;

}  // namespace

bool IsNewcomersLineFree() {
    // Two thirds of what the service takes from one player, and at once as much as most maps have.
    constexpr double PerSecond = 340'000, Reserve = 6;
    const double now = Game::Current()->clock.RealNow();
    if (!*line)
        line->emplace(PerSecond, Reserve, now);
    return (*line)->IsLeft(now);
}

void UseNewcomersLine(std::size_t bytes) {
    (*line)->Take(static_cast<double>(bytes));
}
