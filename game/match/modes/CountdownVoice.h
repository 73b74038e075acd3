#pragma once

#include <vector>

#include "engine/sound/Sound.h"

/// Says how much of a countdown is left, each line once.
class CountdownVoice {
public:
    /// The clips are for 2 and 1 minutes, for 30, 10, 5, 4, 3, 2 and 1 seconds, and for 4 and 3 minutes.
    void Say(const std::vector<Sound>& clips, float secondsLeft);
    void Restart() { said = 0; }

private:
    std::size_t said = 0;
};
