#include "game/editor/ground/ComingTouches.h"

#include <algorithm>
#include <utility>

#include "engine/Game.h"
#include "engine/time/Clock.h"

bool ComingTouches::HasAnyOf(int player, int stroke) const {
    return std::ranges::any_of(touches, [&](const GroundTouch& touch) { return touch.IsOf(player, stroke); });
}

void ComingTouches::DropFirst(int count) {
    touches.erase(touches.begin(), touches.begin() + std::clamp(count, 0, Count()));
}

// Films and tests go faster than their clock. There the work gets as much time as in play.
bool ComingTouches::Work::IsDone() const {
    const Clock& clock = Game::Current()->clock;
    const double played = clock.RealNow() - clock.RealFrameTime() - begunInGame;
    return task.IsDoneBy(begun + std::chrono::duration_cast<std::chrono::steady_clock::duration>(
                                     std::chrono::duration<double>(played)));
}

std::optional<GroundTouch> ComingTouches::Bring(GroundHistory& ground) {
    constexpr double LongestInFrame = 0.002;
    if (touches.empty() || (work && !work->IsDone()))
        return {};
    if (work || ground.SecondsFor(touches.front()) <= LongestInFrame)
        return BringNow(ground);
    work.emplace(SideTask<GroundHistory>([after = ground, touch = touches.front()]() mutable {
                     after.Apply(touch);
                     return std::move(after);
                 }),
                 std::chrono::steady_clock::now(), Game::Current()->clock.RealNow());
    return {};
}

std::optional<GroundTouch> ComingTouches::BringNow(GroundHistory& ground) {
    if (touches.empty())
        return {};
    const GroundTouch touch = touches.front();
    touches.pop_front();
    if (work)
        ground = std::exchange(work, std::nullopt)->task.Take();
    else
        ground.Apply(touch);
    return touch;
}
