#pragma once

#include <string>

#include "engine/classes/Ref.h"

class TeleportSnapPoint;
class ZelvorActor;

/// Finds out when to show a headset player how to get on what stands before them: when the match sends them
/// to it, or when they have looked at it for a while. A fight nearby doesn't matter then.
class WayAboard {
public:
    /// The key of what to tell them; empty for nothing. To be asked once a frame, of who is on foot. Whoever
    /// gets onto a tower or bunker meanwhile has done the lesson once more.
    std::string HintNow();

private:
    /// The nearest that can be boarded; none while the player stands on one.
    static Ref<TeleportSnapPoint> PointAtHand();
    static bool IsErrand(const ZelvorActor& ride);

    Ref<TeleportSnapPoint> atHand;
    float secondsLookedAt = 0;
};
