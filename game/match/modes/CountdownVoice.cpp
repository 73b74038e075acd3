#include "game/match/modes/CountdownVoice.h"

#include "game/foundation/sound/SoundManager.h"

void CountdownVoice::Say(const std::vector<Sound>& clips, float secondsLeft) {
    struct Line {
        float below;
        std::size_t clip;
    };
    static constexpr Line Lines[] = {{240, 9}, {180, 10}, {120, 0}, {60, 1}, {30, 2}, {10, 3},
                                     {5, 4},   {4, 5},    {3, 6},   {2, 7},  {1, 8}};
    // A countdown that begins lower, or is joined late, leaves out what is no longer true.
    constexpr float StillTrue = 2;
    for (; said < std::size(Lines) && secondsLeft < Lines[said].below; ++said)
        if (secondsLeft > Lines[said].below - StillTrue && Lines[said].clip < clips.size() &&
            SoundManager::instance)
            SoundManager::instance->Announce(clips[Lines[said].clip], Speech::Urgency::Countdown);
}
