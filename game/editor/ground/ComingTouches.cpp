/*
 * Queues told touches and moves them into a ground strictly from the front, one per call. A quick
 * one is applied on the spot, a slow one to a copy in a side task, whose result then replaces the
 * ground.
 */
#include "game/editor/ground/ComingTouches.h"

#include <algorithm>
#include <chrono>
#include <utility>

#include "engine/time/FramePace.h"

bool ComingTouches::HasAnyOf(int player, int stroke) const {
    return std::ranges::any_of(touches, [&](const GroundTouch& touch) { return touch.IsOf(player, stroke); });
}

void ComingTouches::DropFirst(int count) {
    touches.erase(touches.begin(), touches.begin() + std::clamp(count, 0, Count()));
}

bool ComingTouches::IsWorking() const {
    constexpr std::chrono::minutes Patience{1};
    const auto now = std::chrono::steady_clock::now();
    return work && !work->IsDoneBy(*hasFramePace ? now : now + Patience);
}

std::optional<GroundTouch> ComingTouches::Bring(GroundHistory& ground) {
    constexpr double LongestInFrame = 0.002;
    if (touches.empty() || IsWorking())
        return {};
    // Work that is still there at this point is done and only fetched. Without any, an estimate of
    // 0.001 seconds runs here, and one of 0.05 goes aside.
    if (work || ground.SecondsFor(touches.front()) <= LongestInFrame)
        return BringNow(ground);
    // The touch stays in the queue until `BringNow` takes the result. That replaces the ground as
    // a whole, so changes made to it meanwhile would be lost.
    work.emplace([after = ground, touch = touches.front()]() mutable {
        after.Apply(touch);
        return std::move(after);
    });
    return {};
}

std::optional<GroundTouch> ComingTouches::BringNow(GroundHistory& ground) {
    if (touches.empty())
        return {};
    const GroundTouch touch = touches.front();
    touches.pop_front();
    if (work)
        ground = std::exchange(work, std::nullopt)->Take();
    else
        ground.Apply(touch);
    return touch;
}
