#pragma once

#include "engine/PerGame.h"
#include "game/command_ui/hud/DrawnNearby.h"

/// How far before the eyes of a headset's player words can hang so that nothing stands before them. Each
/// frame looks along a few other ways, as thin things pass between a few, and what was met counts for a
/// while: so the words stay where they are while one walks past a ladder.
class RoomAhead {
public:
    static PerGame<RoomAhead> instance;

    /// Eyes can't join anything nearer; there, words are seen through what stands before them.
    static constexpr float Nearest = 0.5f;
    static constexpr float Farthest = 2;

    /// In metres for a player of usual size.
    float Now();

private:
    /// Along the ways of this frame.
    float Look();

    DrawnNearby drawn;
    int frame = -1;
    int waysSeen = 0;
    /// Least rooms of the present stretch of time, and of that before.
    float latest = Farthest, earlier = Farthest;
    double stretchEnd = 0;
};
