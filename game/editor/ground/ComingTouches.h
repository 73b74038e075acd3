#pragma once

#include <deque>
#include <optional>

#include "engine/time/SideTask.h"
#include "game/editor/ground/GroundHistory.h"

/// Touches that were told, but aren't in the ground yet. They come there one after the other. One that takes
/// long, such as another size of the land, is worked out beside the game, and the next ones wait for it.
class ComingTouches {
public:
    void Add(const GroundTouch& touch) { touches.push_back(touch); }
    int Count() const { return int(touches.size()); }
    bool HasAnyOf(int player, int stroke) const;
    /// The first ones are in the ground already.
    void DropFirst(int count);

    /// Brings the next one into that ground, and returns it: none while it is being worked out, and when all
    /// are there.
    std::optional<GroundTouch> Bring(GroundHistory& ground);
    /// The same, but waits for it.
    std::optional<GroundTouch> BringNow(GroundHistory& ground);

private:
    bool IsWorking() const;

    std::deque<GroundTouch> touches;
    /// The ground after the first of them.
    std::optional<SideTask<GroundHistory>> work;
};
